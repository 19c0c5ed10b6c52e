#include "app/app_scene_manager.h"
#include "app/scenes.h"

// Popup BackTitle: whether to go back to the title.
class BackTitlePanel : public Component {
 public:
  FIELDS()

  void OnOkBtnClicked() { AppSceneManager::ChangeScene<TitleScene>(false); }
};
REGISTER(BackTitlePanel, Component, OnOkBtnClicked)
