#include "tools/menu/developer_scene.h"

#include "app/unity_android.h"
#include "home/shell/header_controller.h"

REGISTER(DeveloperScene, Component, Go)
REGISTER(DefaultScene, AppFw::SceneBase)
REGISTER(DefaultPanel, AppFw::PanelBase)

bool IsDeveloper() {
  const std::string setting = Config::Text("developer");
  return !setting.empty() && setting != "0";
}

void DeveloperScene::Go(std::string scene) {
  Clock::scale = 1;  // the change itself waits in the game's time
  AppSceneManager::ChangeScene(std::move(scene));
}

Ref<Object> DeveloperScene::AddRow(Ref<Object> list, const std::string& text, Callback<void()> tapped) {
  Ref<Object> row = Copy(Templates::Get("Tools/Row"), list);
  row->Get<Text>("Text")->text = text;
  row->Get<Button>()->clicked.Set(std::move(tapped));
  return row;
}

void DeveloperScene::OnStart() {
  if (!IsDeveloper()) return AppSceneManager::ChangeScene("TitleScene", true);
  *Log::debug = true;
  StartTask(TakeOver());
}

Task DeveloperScene::TakeOver() {
  const auto scene = GetObject().GetAbove<AppFw::SceneBase>();
  co_await Until([scene] { return !scene->inLoading; });
  const std::string above = Scenes::Active() == "SystemMenuScene" ? "MyRoomScene" : "SystemMenuScene";
  UnityAndroid::StackEscapeCallback({this, [this, above] { Go(above); }});
}

// In every frame: the start of a scene brings them back at a moment of its own.
void DeveloperScene::OnLateUpdate() {
  if (!HeaderController::instance() || !IsDeveloper()) return;
  HeaderController::HideHeader();
  HeaderController::HideFooter();
}

// An editor may have stopped or hurried the game's time.
void DeveloperScene::OnDestroy() {
  Clock::scale = 1;
  *Log::debug = false;
}

Task DefaultScene::DoAwake() { co_await NextFrame(); }

Task DefaultPanel::DoAwake() { co_await NextFrame(); }

Task DefaultPanel::OnBusiness() { co_await NextFrame(); }
