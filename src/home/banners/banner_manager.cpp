#include "home/banners/banner_manager.h"

#include <algorithm>
#include <cmath>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "events/event_utility.h"
#include "home/shell/header_controller.h"
#include "net/network_config.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/room/notice_popup.h"
#include "scenario/adv_info.h"
#include "scout/scout_data.h"
#include "scout/top/scout_banner_ui.h"
#include "scout/top/scout_top_panel.h"
#include "shop/shop_data_manager.h"
#include "ui/showing.h"

REGISTER(BannerScrollRect, ScrollView)
REGISTER(BannerUI, Component, OnBannerTap)
REGISTER(BannerManager, Component)
REGISTER(BannerScrollSetup, IInfiniteScrollSetup)

namespace {
constexpr float kPause = 3;  // seconds
constexpr Vec2 kDot{19, 15};
constexpr int kLeastItems = 4;  // what the endless row needs to have something on both sides
}  // namespace

// ---- the strip ------------------------------------------------------------------------------------------------------
void BannerManager::Set(std::vector<std::int32_t> ids) {
  GetObject().SetActive(!ids.empty());
  if (ids.empty()) return;
  banerData.clear();
  for (auto& row : TableManager<DB::SlideBanner>::GetData())
    if (std::ranges::find(ids, std::int32_t(row.id)) != ids.end()) banerData.push_back(&row);
  std::ranges::stable_sort(banerData, {}, &DB::SlideBanner::order_num);
  const int count = int(banerData.size());
  bannerScrollRect->SetEnabled(count > 0);
  if (!count) return;

  Callback<void(int, Ref<Object>)> fill{this, [this, count](int index, Ref<Object> item) {
    const int number = CommonUtility::Mod(index, count);
    item->GetOrAdd<BannerUI>()->Initialize(number, *banerData[number]);
  }};
  infiniteScroll->Get<BaseItemControllerInfinite>()->SetAction(fill);
  // An item then keeps its banner wherever it wanders.
  infiniteScroll->instantateItemCount = count * ((kLeastItems + count - 1) / count);
  infiniteScroll->InitScroll();
  InitPage(count);
  bannerScrollRect->SetChangePageAction(
      {this, [this, count](int number) { SetPage(CommonUtility::Mod(number, count)); }});
  SetPage(0);
}

void BannerManager::InitPage(int count) {
  while (int(pageGoList.size()) > count) {
    Destroy(pageGoList.front());
    pageGoList.erase(pageGoList.begin());
  }
  pageRect->size = {float(count) * kDot.x, kDot.y};
  while (int(pageGoList.size()) < count) {
    Ref<Object> dot = Copy(pageGoList.front(), pageRect->GetObject(), Keep::Local);
    dot->Child(0)->SetActive(true);
    dot->Child(1)->SetActive(false);
    pageGoList.push_back(dot);
  }
}

void BannerManager::SetPage(int number) {
  for (int i = 0; i < int(pageGoList.size()); ++i) pageGoList[i]->Child(1)->SetActive(i == number);
}

// ---- its movement ---------------------------------------------------------------------------------------------------
void BannerScrollRect::SetChangePageAction(Callback<void(int)> act) { changePageAction = act; }

void BannerScrollRect::OnStart() { StartAutoScroll(false); }

void BannerScrollRect::OnEnable() {
  ScrollView::OnEnable();
  if (!isResumeAutoScroll && !autoScrolls_) return;
  autoScrollColutine.Stop();
  StartAutoScroll(!isWaitAutoScroll);
}

void BannerScrollRect::StartAutoScroll(bool resume) {
  autoScrollColutine.Stop();
  autoScrollColutine = StartTask(AutoScroll(resume), "AutoScroll");
  isResumeAutoScroll = !GetObject().ActiveInTree();
  autoScrolls_ = !isResumeAutoScroll;
}

Task BannerScrollRect::AutoScroll(bool resume) {
  if (!resume) {
    isWaitAutoScroll = true;
    co_await Seconds(kPause);
    isWaitAutoScroll = false;
  }
  offsetColutine = StartTask(OffsetBannerPosition(-1), "OffsetBannerPosition");
}

void BannerScrollRect::Take(PointerKind kind, const PointerEvent& event) {
  if (kind == PointerKind::potentialDrag) {
    offsetColutine.Stop();
    autoScrollColutine.Stop();
    autoScrolls_ = false;
  }
  if (kind == PointerKind::drag) {
    dragDir = event.delta.x;
    draggedAt_ = Clock::frame;
  }
  // A finger that rested before gives no direction.
  if (kind == PointerKind::endDrag)
    offsetColutine =
        StartTask(OffsetBannerPosition(Clock::frame - draggedAt_ < 3 ? dragDir : 0), "OffsetBannerPosition");
  ScrollView::Take(kind, event);
}

Task BannerScrollRect::OffsetBannerPosition(float direction) {
  if (!content) co_return;
  auto banners = content->GetObject().AllBelow<BannerUI>();
  auto place = [](const Ref<BannerUI>& banner) { return banner->Get<Rect>()->pos.x; };
  std::ranges::stable_sort(banners, {}, place);
  const float edge = -content->pos.x;       // the banner that is seen lies here
  float best = 0, target = content->pos.x;  // best 0: none yet, so a banner at rest gives way to its neighbour
  for (auto& banner : banners) {
    const float x = place(banner), distance = std::abs(x - edge);
    if ((direction < 0 && x < edge) || (direction > 0 && x > edge) || (best != 0 && distance >= best)) continue;
    best = distance;
    target = -x;
    currentBanner = ToNumber<int>(banner->GetObject().name).value_or(0);
  }
  changePageAction(currentBanner);

  const bool left = direction < 0 || (direction == 0 && content->pos.x > target);
  for (;; co_await NextFrame()) {
    content->pos.x += left ? -VELOCITY : VELOCITY;
    if (left ? content->pos.x < target : content->pos.x > target) break;
  }
  content->pos.x = target;
  StartAutoScroll(false);
}

// ---- a banner -------------------------------------------------------------------------------------------------------
void BannerUI::Initialize(int number, const DB::SlideBanner& data) {
  if (bannerData) return;  // it keeps the one that it got first
  bannerData = &data;
  GetObject().name = std::to_string(number);
  Ref<Image> image = GetObject().GetBelow<Image>(WithHidden);
  ShowWhenLoaded(image, "Assets/AssetBundle/Images/Banner/M/" + data.file_name + ".png");
  GetObject().GetBelow<Button>(WithHidden)->clicked.Set({this, &BannerUI::OnBannerTap});
}

void BannerUI::OnBannerTap() {
  constexpr int kToScene = 1, kToNews = 2;
  const auto link = SplitText(bannerData->link, ',');
  if (link.size() < 2) return;
  const auto kind = ToNumber<int>(link[0]);
  if (kind == kToScene) CallSceneTransition(link);
  if (kind == kToNews) CallWebView(link);
}

void BannerUI::CallWebView(const std::vector<std::string>& link) {
  const auto article = ToNumber<int>(link[1]);
  auto notices = Find<NoticePopup>(WithHidden);
  if (!article || !notices) return;
  *Utility::URLManager::specifiedNewsId = *article;
  notices->Open();
  if (auto strip = GetObject().GetAbove<BannerScrollRect>()) strip->StartAutoScroll(false);
}

namespace {
// "…,5,page" opens a page of the special shop, "…,3,kind" or "…,3,main,sub" a kind of decoration. False: the link leads
// nowhere.
bool PointShopTo(const std::vector<std::string>& link, int tab) {
  using Kind = ShopDataManager::DecorationShopType;
  static constexpr std::pair<int, Kind> kinds[] = {
      {21, Kind::Furniture_Desk},     {22, Kind::Furniture_Chair}, {23, Kind::Furniture_Storage},
      {24, Kind::Furniture_Lighting}, {25, Kind::Furniture_Other}, {31, Kind::Interior_Knickknack},
      {32, Kind::Interior_Plant},     {33, Kind::Interior_Screen}, {34, Kind::Interior_Poster},
      {35, Kind::Interior_Other},     {41, Kind::Theme_Floor},     {42, Kind::Theme_Wallpaper},
      {43, Kind::Theme_Other}};
  auto& shop = ShopDataManager::instance();
  shop.directLinkShopType = ShopType(tab);
  if (tab == int(ShopType::SPECIAL_SHOP)) {
    if (link.size() < 4) return false;
    shop.SpecialShopLink = ToNumber<int>(link[3]).value_or(0);
  }
  if (tab != int(ShopType::DECORATION_SHOP)) return true;
  if (link.size() == 4) {
    constexpr int kPickUp = 1, kOther = 5;
    const auto kind = ToNumber<int>(link[3]);
    if (kind == kOther) shop.DecorationLinkShopType = Kind::Other;
    if (kind == kPickUp) shop.DecorationLinkShopType = Kind::PickUp;
  }
  if (link.size() == 5)
    for (auto& [code, kind] : kinds)
      if (ToNumber<int>(link[3] + link[4]) == code) shop.DecorationLinkShopType = kind;
  return true;
}

// The mission screen asks for its tab as soon as it is there.
Lasting<Callback<void(const std::string&, LoadMode)>> missionPage;

void MissionPage(int tab) {
  Scenes::loaded.Remove(*missionPage);
  HeaderController::instance()->LoadedMissionTabChange(tab);
}

void OpenMissionsAt(int tab) {
  Scenes::loaded.Remove(*missionPage);
  *missionPage = {anyone, [tab](const std::string&, LoadMode) { MissionPage(tab); }};
  Scenes::loaded.Add(*missionPage);
}
}  // namespace

void BannerUI::CallSceneTransition(const std::vector<std::string>& link) {
  const auto number = link.size() > 2 ? ToNumber<int>(link[2]) : 0;
  if (!number) return;
  std::string scene = link[1];
  if (scene == "ScoutTopScene") {
    Shared<ScoutData>& wanted = *ScoutTopPanel::LastUseScout;
    if (!wanted) wanted = new ScoutData;
    wanted->ScoutID = std::uint32_t(*number);
  } else if (scene == "ShopScene") {
    if (PointShopTo(link, *number)) HeaderController::instance()->OnclickShop("");
    return;
  } else if (scene == "MissionScene") {
    OpenMissionsAt(*number);
  } else if (scene == "BattleTopScene") {
    *PrepareBattleScene::ToEventID = *number;
    scene = ClassName<PrepareBattleScene>();
  } else if (scene == "StoryScene") {
    auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
    story.Type = AdvInfo::ScenarioType(*number == 1 ? 0 : *number);
    story.ShowTopFlag = true;
    if (link.size() > 3) {
      const auto place = ToNumber<int>(link[3]);
      if (!place) return;
      if (*number == int(AdvInfo::ScenarioType::Event)) {
        story.EventID = *place;
        story.ShowTopFlag = false;
      } else {
        story.part = *place;
      }
    }
  } else if (scene == "EventAreaTopScene") {
    EventUtility::EntryEventId(*number);
  } else if (!Scenes::Exists(scene)) {
    return;  // a name that is no scene
  }
  AppSceneManager::ChangeScene(scene, false);
}

// ---- the scout screen's row -----------------------------------------------------------------------------------------
void BannerScrollSetup::OnUpdateItem(int index, Ref<Object> item) {
  if (auto panel = GetObject().GetAbove<ScoutTopPanel>()) panel->OnBannerCreated(index, item);
}

void BannerScrollSetup::OnPostSetupItems() {
  auto panel = GetObject().GetAbove<ScoutTopPanel>();
  auto first = GetObject().GetBelow<ScoutBannerUI>();
  if (panel && first) panel->OnSelectBanner(first);
}
