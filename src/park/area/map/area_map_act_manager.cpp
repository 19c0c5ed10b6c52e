#include "park/area/map/area_map_act_manager.h"

#include <algorithm>

#include "app/unity_android.h"
#include "home/shell/header_controller.h"
#include "net/client_api.h"
#include "net/records/park.h"
#include "net/table_manager.h"

REGISTER(AreaMapActManager, Component)

namespace ClientAPI = Utility::ClientAPI;

namespace {
constexpr const char* kMapInClip = "Ani_AreaMapAct_ParkRankUpAnimationMapIn";
constexpr int kLayers = 3;
constexpr float kLongestEntrance = 5;  // seconds; a clip that never ends must not hold the player
constexpr float kSecondsUntilWheel = 1.5f;

// The first area speaks for all.
bool RaisesLevelLimit(int parkRank) {
  constexpr std::int64_t kFirstArea = 201;
  for (const DB::AreaLevelTable& level : TableManager<DB::AreaLevelTable>::GetData())
    if (level.area_id == kFirstArea && level.park_rank_limit == parkRank) return true;
  return false;
}
}  // namespace

Shared<Picture> AreaMapActManager::EmblemOfParkRank(const std::vector<Shared<Picture>>& emblems) {
  if (emblems.empty()) return {};
  return emblems[std::clamp(ClientAPI::GetParkRank(), 1, int(emblems.size())) - 1];
}

void AreaMapActManager::Show(Callback<void()> end) {
  openAction = end;
  const int rank = ClientAPI::GetParkRank();
  HeaderController::instance()->SetParkRankAnimation(false);
  rankImage->picture = EmblemOfParkRank(rankIconSprite);
  detail->text = RaisesLevelLimit(rank) ? "エリアLｖの上限がアップしました！" : "";
  isFerrisOpen = rank == Utility::Const::FERRIS_WHEEL_OPEN_LEVEL;
  if (isFerrisOpen) {
    detail->text += "\n観覧車が開放されました！";
    Block();
  }
  rankUpEff->SetActive(true);
  PlayAll("In");
  StartTask(WaitForAnime(), "WaitForAnime");
}

void AreaMapActManager::Block() {
  blocked_ = rankUpAnimeList.front()->GetObject().AllBelow<Button>(WithHidden);
  blocked_.push_back(FerrisBtn);
  for (const Ref<Button>& button : blocked_) button->interactable = false;
  backStays_ = HeaderController::HoldBackButton();
  footerStays_ = HeaderController::HoldFooter();
  backKeyRests_ = UnityAndroid::HoldEscape();
}

void AreaMapActManager::Unblock() {
  for (const Ref<Button>& button : blocked_) button->interactable = true;
  blocked_.clear();
  backStays_ = {};
  footerStays_ = {};
  backKeyRests_ = {};
}

void AreaMapActManager::PlayAll(const std::string& state) {
  const char* timeOfDay = ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NOON ? "Noon" : "Night";
  for (int i = 0; i < std::ssize(rankUpAnimeList); ++i) {
    const Ref<Animator>& animator = rankUpAnimeList[i];
    const int layer = i % kLayers;
    animator->Play(animator->Layer("ActBack") == layer ? timeOfDay + state : state, layer, 0);
  }
}

Task AreaMapActManager::WaitForAnime() {
  co_await NextFrame();
  rankUpAnimeList.front()->AddEvent(kMapInClip, -1, {this, &AreaMapActManager::OnAnimeFinish});
  co_await Seconds(kLongestEntrance);
  OnAnimeFinish();
}

void AreaMapActManager::OnAnimeFinish() {
  StopTasks("WaitForAnime");
  ScreenButton->clicked.Set({this, &AreaMapActManager::Close});
}

void AreaMapActManager::Close() {
  PlayAll("Out");
  if (isFerrisOpen) After(kSecondsUntilWheel, openAction);
  ScreenButton->clicked.Clear();
  ScreenButton->GetObject().SetActive(false);
  HeaderController::instance()->SetParkRankAnimation(true);
}
