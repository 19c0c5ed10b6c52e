#include "park/area/old/area_scene.h"

REGISTER(AreaScene, AppFw::SceneBase)
REGISTER(AreaPanel01, AppFw::PanelBase, ChangeSystemMenuScene)
REGISTER(PelmoraAreaScene, AppFw::SceneBase)

class SystemMenuScene;

Task AreaScene::DoAwake() { co_await NextFrame(); }

Task AreaPanel01::DoAwake() { co_await NextFrame(); }

Task AreaPanel01::OnBusiness() { co_await NextFrame(); }

void AreaPanel01::ChangeSystemMenuScene() { ChangeScene<SystemMenuScene>(); }

Task PelmoraAreaScene::DoAwake() { co_await NextFrame(); }
