#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "app/scenes.h"
#include "home/shell/header_controller.h"

// What the engine loads for a scene's name that has no file: a word to the player, and the way home.
class MissingScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override;
  void DoStart() override;
  void OnBackBtnClicked();
};
REGISTER(MissingScene, AppFw::SceneBase, OnBackBtnClicked)

Task MissingScene::DoAwake() {
  HeaderController::SetMainTiele("エラー");
  HeaderController::SetSubTiele("画面を表示できませんでした");
  co_return;
}

void MissingScene::DoStart() { HeaderController::instance()->AddButtonEvent({this, &MissingScene::OnBackBtnClicked}); }

void MissingScene::OnBackBtnClicked() { AppSceneManager::ChangeScene<MyRoomScene>(false); }
