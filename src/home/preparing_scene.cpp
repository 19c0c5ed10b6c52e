#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "app/scenes.h"
#include "home/header_controller.h"

// Stands in for every scene that does not exist yet: header and footer work as they will there, and there is a way back.
class PreparingScene : public AppFw::SceneBase {
 public:
  FIELDS(wanted)
  Task DoAwake() override;
  void DoStart() override;
  void OnBackBtnClicked();
 private:
  Ref<Text> wanted;                                    // the name of the missing scene, written by the engine
};
REGISTER(PreparingScene, AppFw::SceneBase, OnBackBtnClicked)

namespace {
constexpr std::pair<std::string_view, const char*> titles[] = {
  {"StoryScene", "ストーリー"}, {"ScoutTopScene", "スカウト"}, {"PrepareBattleScene", "ヒーローショー"}, {"HeroScene", "ヒーロー"}, {"AreaMapScene", "パーク"}, {"MissionScene", "ミッション"},
  {"PresentBox", "プレゼント"}, {"ItemListScene", "アイテム"}, {"AlbumScene", "アルバム"}, {"FriendScene", "フレンド"}, {"MyProfileScene", "プロフィール"}, {"EventAreaTopScene", "イベント"}, {"FerrisWheelScene", "観覧車"}};
}

Task PreparingScene::DoAwake() {
  auto title = std::ranges::find(titles, std::string_view(wanted->text), &std::pair<std::string_view, const char*>::first);
  HeaderController::SetMainTiele(title != std::end(titles) ? title->second : "準備中");
  HeaderController::SetSubTiele("ただいま準備中です。もう少しお待ちください");
  co_return;
}
void PreparingScene::DoStart() { HeaderController::instance()->AddButtonEvent({this, &PreparingScene::OnBackBtnClicked}); }

void PreparingScene::OnBackBtnClicked() {
  const std::string before = AppSceneManager::PrevSceneName();
  const bool leadsOn = Scenes::Exists(before) && before != ClassName<TitleScene>();      // never to and fro between two of these
  AppSceneManager::ChangeScene(leadsOn ? before : ClassName<MyRoomScene>(), false);
}
