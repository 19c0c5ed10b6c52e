#include "assets/loading_manager.h"

// From the first download on, the loading screen's picture lies over the title: the title does not come back for a
// moment between that loading screen and the room's.
class TitleCover : public Component {
 public:
  FIELDS(picture)
  Ref<Object> picture;

 protected:
  void OnUpdate() override {
    if (*LoadingManager::inLoadingType == LoadingManager::LoadingType::PRE_LOADING) picture->SetActive(true);
  }
};

REGISTER(TitleCover, Component)
