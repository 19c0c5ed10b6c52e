#include "park/area/map/area_map_scene.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/my_room_audio.h"
#include "home/shell/header_controller.h"
#include "scenario/mini_tutorial.h"
#include "scenario/tutorial/tutorial_manager.h"

REGISTER(AreaMapScene, AppFw::SceneBase)

Task AreaMapScene::DoAwake() {
  HeaderController::SetUserInfoUI();
  HeaderController::SetMainTiele("遊園地");
  HeaderController::SetSubTiele("好きなエリアを選んでください");
  HeaderController::instance()->AddButtonEvent({this, [] { AppSceneManager::ChangeScene<MyRoomScene>(); }});
  if (!TutorialManager::instance()) MiniTutorial::OpenOnce("ParkScene", MiniTutorial::MiniTutorialType::ParkScene);
  co_await NextFrame();
}

void AreaMapScene::DoStart() { MyRoomAudio::PlayAreaBgm(0); }
