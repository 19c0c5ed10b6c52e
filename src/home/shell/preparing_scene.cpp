#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "app/scenes.h"
#include "home/shell/header_controller.h"

// Stands in for every scene that does not exist yet: header and footer work as they will there, and there is a way
// back.
class PreparingScene : public AppFw::SceneBase {
 public:
  FIELDS(wanted, host)
  Task DoAwake() override;
  void DoStart() override;
  void OnBackBtnClicked();

 private:
  Ref<Text> wanted;  // the name of the missing scene, written by the engine
  Ref<Figure> host;
};
REGISTER(PreparingScene, AppFw::SceneBase, OnBackBtnClicked)

namespace {
// Who keeps the visitors company.
struct Page {
  std::string_view scene;
  const char *title, *hero;
};

constexpr Page pages[] = {{"HeroScene", "ヒーロー", "201_B001"},
                          {"StoryScene", "ストーリー", "301_B001"},
                          {"EventAreaTopScene", "イベント", "404_B001"}};
}  // namespace

Task PreparingScene::DoAwake() {
  auto page = std::ranges::find(pages, std::string_view(wanted->text), &Page::scene);
  const bool known = page != std::end(pages);
  HeaderController::SetMainTiele(known ? page->title : "準備中");
  HeaderController::SetSubTiele("ただいま準備中です。もう少しお待ちください");
  if (known && host) host->hero = page->hero;
  co_return;
}

void PreparingScene::DoStart() {
  HeaderController::instance()->AddButtonEvent({this, &PreparingScene::OnBackBtnClicked});
}

void PreparingScene::OnBackBtnClicked() {
  const std::string before = AppSceneManager::PrevSceneName();
  // Never to and fro between two of these.
  const bool leadsOn = Scenes::Exists(before) && before != ClassName<TitleScene>();
  AppSceneManager::ChangeScene(leadsOn ? before : ClassName<MyRoomScene>(), false);
}
