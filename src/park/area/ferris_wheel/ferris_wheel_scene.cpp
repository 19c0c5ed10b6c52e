#include "park/area/ferris_wheel/ferris_wheel_scene.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"

REGISTER(FerrisWheelScene, AppFw::SceneBase)

Task FerrisWheelScene::DoAwake() {
  HeaderController::SetUserInfoUI();
  HeaderController::SetMainTiele("遊園地 -観覧車-");
  HeaderController::SetSubTiele("キセキを投入してヒーローを強化しましょう！");
  HeaderController::instance()->AddButtonEvent({this, [] { AppSceneManager::ChangeScene<AreaMapScene>(); }});
  co_await NextFrame();
}

Task FerrisWheelScene::UpdateData() { co_await APIManager::Get("gondola/get_list"); }

Task FerrisWheelScene::UpdateFerrisWheel(int unitID, float value) {
  co_await APIManager::Get("gondola/inject_item", {}, {}, {{"unit_id", unitID}, {"value", value}});
}
