#include "scout/top/scout_top_panel.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/feature_hooks.h"
#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "assets/my_room_audio.h"
#include "cards/widgets/common_card_s.h"
#include "home/shell/header_controller.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "scout/popups/scout_select_popup_panel.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "scout/scout_draw.h"
#include "scout/top/gacha_btn_ui.h"
#include "scout/top/scout_banner_ui.h"
#include "scout/top/scout_pickup_display.h"
#include "ui/until_text.h"

REGISTER(ScoutTopScene, AppFw::SceneBase)
REGISTER(ScoutTopPanel, AppFw::PanelBase, OnClickedTrade)

using ConsumeType = ScoutData::ConsumeType;
using ScoutType = ScoutData::ScoutType;
using Utility::Const::ItemType;
namespace ItemManager = Utility::ItemManager;

namespace {
constexpr std::uint32_t kPlainCoinScout = 3010;  // has no featured prizes
constexpr float kFirstButtonX = 356, kButtonStep = 244;
constexpr float kVeiled = .6f;  // of the veil's way in

void SetX(Ref<Object> object, float x) {
  Vec3 place = object->LocalPosition();
  place.x = x;
  object->SetLocalPosition(place);
}

bool IsUsedUp(const ScoutData& scout) {
  return !scout.CachaInfoList.empty() &&
         std::ranges::all_of(scout.CachaInfoList, [](const Shared<GachaInfo>& option) { return option->IsUsedUp(); });
}

// The options that get a button. All tickets share one.
std::vector<Shared<GachaInfo>> Offered(const ScoutData& scout) {
  std::vector<Shared<GachaInfo>> offered;
  bool hasTicket = false;
  for (const Shared<GachaInfo>& option : scout.CachaInfoList) {
    if (option->LimitType == ScoutData::UseLimitType::COUNTDOWN && option->IsUsedUp()) continue;
    if (option->ConsumeType == ConsumeType::TICKET) {
      const bool eligible =
          scout.Type == ScoutType::SELECT_SCOUT || option->Held() >= option->ItemNum || option->IsPromotedNow();
      if (!eligible || hasTicket) continue;
      hasTicket = true;
    }
    offered.push_back(option);
  }
  return offered;
}

// A card of which a scout holds only so many.
struct LimitedPrize {
  DB::Card* card;
  int limit, left;
};

// Other scouts may hold the same card: what was drawn there counts there.
int LeftOf(const DB::GachaLimit& limit) {
  int left = limit.limit_num;
  for (const DB::UserGachaApply* drawn : OwnRows<DB::UserGachaApply>())
    if (drawn->limit_id == limit.id) left -= drawn->count;
  return left;
}

std::vector<LimitedPrize> LimitedPrizesOf(const ScoutData& scout) {
  std::vector<LimitedPrize> prizes;
  for (const DB::GachaLimit& limit : TableManager<DB::GachaLimit>::GetData()) {
    if (limit.gacha_id != scout.ScoutID) continue;
    const DB::GachaTable* prize = TableManager<DB::GachaTable>::Get(limit.gacha_table_id);
    if (DB::Card* card = prize ? TableManager<DB::Card>::Get(prize->prize_id) : nullptr)
      prizes.push_back({card, limit.limit_num, LeftOf(limit)});
  }
  return prizes;
}

void ShowLimitedPrize(Ref<Object> entry, const LimitedPrize& prize) {
  entry->Get<Text>("OnNumText")->text = fmt::format("{}/{}", prize.left, prize.limit);
  entry->Get<Text>("OffNumText")->text = fmt::format("0/{}", prize.limit);
  entry->Child("OnNumText")->SetActive(prize.left > 0);
  entry->Child("OffNumText")->SetActive(prize.left < 1);
  entry->Child("Cmn_GetStamp01")->SetActive(prize.left < 1);
  Ref<CommonCardS> widget = entry->Get<CommonCardS>("CommonCardS");
  widget->Set(prize.card, nullptr, nullptr, CommonCardBase::SceneFilter::ScoutResult);
  widget->SetBlackOut(prize.left < 1);
}

void BackToRoom() {
  AppSceneManager::ChangeScene<MyRoomScene>();
  *ScoutTopPanel::LastUseScout = {};
}
}  // namespace

void FeatureHooks::ForgetScout() { *ScoutTopPanel::LastUseScout = {}; }

Task ScoutTopScene::DoAwake() {
  Ref<HeaderController> header = HeaderController::instance();
  HeaderController::SetMainTiele("スカウト");
  HeaderController::SetSubTiele("利用するスカウトを選んでください");
  HeaderController::SetUserInfoUI();
  header->AddButtonEvent([] { BackToRoom(); });
  if (OwnRows<DB::UserCard>().empty()) co_await APIManager::Get("card/get");
}

void ScoutTopScene::DoStart() {
  ShowPanel(GetObject().GetBelow<ScoutTopPanel>(WithHidden));
  MyRoomAudio::PlayMyRoomBgm();
}

Task ScoutTopPanel::DoAwake() {
  co_await APIManager::Get("gacha/get");
  co_await NextFrame();
}

Task ScoutTopPanel::OnBusiness() {
  if (!OwnProfile()) co_await APIManager::Get("my_profile/get");
  ScoutManager::instance().createScoutData(OwnProfile());
  ScoutManager::instance().RegisterScoutCallback({this, &ScoutTopPanel::onReceiveScoutCallback});
  InitializeBanner();
  co_await Until([this] { return !BgShadow->Get<Image>()->catches; });  // the first scout is there
  GachaBtnAnimator->Play("In", 0, 0);
  Destroy(screenBg);
}

void ScoutTopPanel::OnDisable() {
  ScoutManager::instance().UnRegisterScoutCallback({this, &ScoutTopPanel::onReceiveScoutCallback});
}

void ScoutTopPanel::InitializeBanner() {
  ScoutManager& catalogue = ScoutManager::instance();
  scoutBannerUIList.clear();
  Ref<ScoutBannerUI> chosen;
  while (Shared<ScoutData> scout = catalogue.GetSouctDataByIndex(int(scoutBannerUIList.size()))) {
    if (IsUsedUp(*scout)) {
      catalogue.RemoveScoutData(scout->ScoutID);
      continue;
    }
    Ref<Object> made = Copy(bannerPrefab, bannerParent);
    made->SetActive(true);
    Ref<ScoutBannerUI> banner = made->Get<ScoutBannerUI>();
    banner->Initialize(scout);
    scoutBannerUIList.push_back(banner);
    if (!chosen || (*LastUseScout && (*LastUseScout)->ScoutID == scout->ScoutID)) chosen = banner;
  }
  chosenView->SetActive(bool(chosen));
  emptyView->SetActive(!chosen);
  if (!chosen) return;
  OnSelectBanner(chosen);

  const float last = float(std::max(1, catalogue.GetScoutNum() - 1));
  scrollRect->content->LayoutNow();
  scrollRect->SetPosition({0, 1 - float(catalogue.GetIndexByScoutData(bannerSelected)) / last});
}

void ScoutTopPanel::OnBannerCreated(int index, Ref<Object> item) {
  if (Shared<ScoutData> scout = ScoutManager::instance().GetSouctDataByIndex(index))
    item->Get<ScoutBannerUI>()->Initialize(scout);
}

void ScoutTopPanel::OnSelectBanner(Ref<ScoutBannerUI> chosen) {
  bannerSelected = chosen->ScoutData;
  *LastUseScout = bannerSelected;
  for (Ref<ScoutBannerUI> banner : scoutBannerUIList) banner->UpdateSelecte(banner == chosen);
  scrollRect->Stop();
  StopTasks("ShowSelected");
  StartTask(ShowSelected(), "ShowSelected");
}

Task ScoutTopPanel::ShowSelected() {
  Ref<Animator> veil = BgShadow->Get<Animator>();
  BgShadow->Get<Image>()->catches = true;
  veil->Play("In", 0, screenBg ? 1 : 0);  // at first there is nothing to hide
  Finally lift([this, veil] {
    BgShadow->Get<Image>()->catches = false;
    veil->Play("Out", 0, 0);
  });
  co_await NextFrame();
  co_await Until([veil] { return veil->State().time >= kVeiled; });

  pickup->initializeHeroUI(*bannerSelected);
  initializeScoutBtn();
  initializeBgImage();
  initializePaging();
  initializeDetailBtns();
  initializeFeaturedProducts();
  initializeLimitTime();
  initializeItemUI(false);
  GachaBtnAnimator->Play("In", 0, 0);
}

void ScoutTopPanel::initializeScoutBtn() {
  for (Ref<Object> button : gachaBtnGoList) button->SetActive(false);
  std::vector<Shared<GachaInfo>>& options = bannerSelected->CachaInfoList;
  if (bannerSelected->IsCoin()) {
    std::erase_if(options, [](const Shared<GachaInfo>& option) { return option->CardNum < 1; });
    std::ranges::stable_partition(options, [](const Shared<GachaInfo>& option) { return option->CardNum > 1; });
  }

  const std::vector<Shared<GachaInfo>> offered = Offered(*bannerSelected);
  SetX(BtnBase, 960 - 240 * float(std::min(int(offered.size()), 4)));
  for (std::size_t i = 0; i < offered.size(); ++i) {
    Ref<Object> button = TakeButton(i);
    button->Get<GachaBtnUI>()->InitializeGachaBtn(bannerSelected, offered[i]);
    SetX(button, kFirstButtonX - kButtonStep * float(i));
  }
}

Ref<Object> ScoutTopPanel::TakeButton(std::size_t index) {
  if (index == gachaBtnGoList.size()) gachaBtnGoList.push_back(Copy(GachaBtnTemplate, GachaBtnAnimator->GetObject()));
  gachaBtnGoList[index]->SetActive(true);
  return gachaBtnGoList[index];
}

void ScoutTopPanel::initializeBgImage() {
  const bool coin = bannerSelected->IsCoin();
  const bool diamonds = std::ranges::any_of(bannerSelected->CachaInfoList, [](const Shared<GachaInfo>& option) {
    return option->ConsumeType == ConsumeType::DIAMOND || option->ConsumeType == ConsumeType::DIAMOND_FREE;
  });
  headerType = coin ? HeaderType::GACHA : HeaderType::SCOUT;
  CoinGachaHeaderObj->SetActive(coin);
  PremierScoutHeaderObj->SetActive(!coin && diamonds);
  scoutDetailButton->Get<Image>("Icon")->picture = detailBtnImage.at(coin ? 1 : 0);
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Scout/Bg/ScoutBg{}.png", bannerSelected->ScoutID), BgImage);
}

void ScoutTopPanel::initializePaging() {
  if (!_isEnablePaging) return;
  const ScoutManager& catalogue = ScoutManager::instance();
  while (pagingParent->ChildCount() < catalogue.GetScoutNum()) Copy(pagingObj, pagingParent)->SetActive(true);
  const int chosen = catalogue.GetIndexByScoutData(bannerSelected);
  for (Ref<Object> dot : pagingParent->Children()) {
    dot->Child("Cmn_PageControlOn01")->SetActive(dot->Index() == chosen);
    dot->Child("Cmn_PageControlOff01")->SetActive(dot->Index() != chosen);
  }
}

void ScoutTopPanel::initializeDetailBtns() {
  const auto& options = bannerSelected->CachaInfoList;
  const std::int64_t blue = ItemManager::VelkwinBlueID();
  const bool givesBlue = blue != 0 && !options.empty() && options.front()->BonusID == blue;
  TradeBtnGo->SetActive(givesBlue);
  HoldWingObj->SetActive(givesBlue);
  CardDetailBtnGo->SetActive(!options.empty() && !bannerSelected->HeroID.empty());
  scoutContentDetailButton->GetObject().SetActive(bannerSelected->Type == ScoutType::BOX_SCOUT);

  scoutDetailButton->clicked.Set({this, [this] { ScoutTopPopupPanel->OpenScoutDetailGo(bannerSelected); }});
  cardDetailButton->clicked.Set({this, [this] { ScoutTopPopupPanel->OpenCardDetailGo(bannerSelected); }});
  scoutContentDetailButton->clicked.Set({this, [this] { ScoutTopPopupPanel->OpenContentDetailGo(bannerSelected); }});
}

void ScoutTopPanel::initializeFeaturedProducts() {
  const bool featured =
      bannerSelected->IsCoin() && bannerSelected->ScoutID != kPlainCoinScout && !bannerSelected->CachaInfoList.empty();
  FeaturedProductListGo->SetActive(featured);
  if (!featured) return;
  const std::vector<LimitedPrize> prizes = LimitedPrizesOf(*bannerSelected);
  for (Ref<Object> list : FeaturedProductListGo->Children()) {  // one for each number of prizes, up to three
    list->SetActive(list->name == fmt::format("FeaturedProductList{}", prizes.size()));
    if (!list->Active()) continue;
    for (std::size_t i = 0; i < prizes.size(); ++i)
      ShowLimitedPrize(list->Child(fmt::format("List0{}", i + 1)), prizes[i]);
  }
}

void ScoutTopPanel::initializeLimitTime() {
  limitObj->SetActive(bannerSelected->ScoutID != ScoutData::EndlessID);
  limitTime->text = UntilText(bannerSelected->EndTime);
}

void ScoutTopPanel::initializeItemUI(bool isScoutCallback) {
  const int paid = ItemManager::GetNum(ItemType::PAID_DIA);
  DiamondText->text = std::to_string(paid);
  FreeDiamondText->text = std::to_string(ItemManager::GetNum(ItemType::DIA) - paid);
  const auto& options = bannerSelected->CachaInfoList;
  ParkCoinText->text = std::to_string(bannerSelected->IsCoin() && !options.empty() ? options.front()->Held() : 0);
  if (isScoutCallback) return;
  const std::int64_t blue = ItemManager::VelkwinBlueID();
  WingBlueText->text = std::to_string(blue != 0 ? ItemManager::GetNum(ItemType::ITEM, blue) : 0);
}

void ScoutTopPanel::OnClickedTrade() { ScoutPage::GoToShop(MenuInfo::Shop::Trade); }

void ScoutTopPanel::onReceiveScoutCallback(ScoutManager::ScoutOperation, Shared<GachaInfo> option,
                                           ScoutData::Choice choice) {
  StartTask(Draw(option, choice));
}

Task ScoutTopPanel::Draw(Shared<GachaInfo> option, ScoutData::Choice choice) {
  const auto stay = HeaderController::HoldBackButton();
  if (co_await ScoutDraw::Send(bannerSelected, option, choice)) {
    initializeItemUI(true);
    ChangeScene<ScoutActScene>();
    co_return;
  }
  initializeScoutBtn();  // the use stays counted
}
