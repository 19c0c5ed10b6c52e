#include "heroes/road/hero_road_cost_ui.h"

#include <fmt/format.h>

#include <algorithm>

#include "cards/card_status.h"
#include "cards/growth/pop_up_card_level_up.h"
#include "cards/growth/pop_up_limit_break.h"
#include "heroes/popups/item_slots.h"
#include "heroes/popups/open_confirmations.h"
#include "heroes/popups/road_results.h"
#include "heroes/road/hero_road_act.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/road_rules.h"
#include "home/shell/header_controller.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroRoadCostUI, Component, JemUseActionButton)

using ButtonSet = HeroRoadData::InfoButtonType;
using ItemCosts = std::vector<HeroRoadData::ItemCost>;
using PopUpType = PopUpManager::PopUpType;
using RoadRules::kBloomSquare;
using Utility::Const::ItemType;

namespace {
constexpr Colour kMet{13 / 255.f, 36 / 255.f, 78 / 255.f, 1}, kUnmet{1, 0, 0, 1};
constexpr float kItemButtonBesideDiamonds = 112.5f, kItemButtonAlone = 1.5f;

// Where the price, its "×" and the diamond stand on their button, by the number of digits.
struct PricePlaces {
  float label, subText, icon;
};

constexpr PricePlaces kPricePlaces[] = {
    {-21.5f, -40.5f, -55}, {-31.5f, -50.5f, -65}, {-41.5f, -60.5f, -75}, {-50.5f, -67.5f, -80}, {-60.5f, -76.5f, -87}};

CardDataManager& Cards() { return CardDataManager::instance(); }

void Bind(Ref<Object> object, Callback<void()> action) {
  if (Ref<Button> button = object ? object->Get<Button>() : nullptr) button->clicked.Set(action);
}
}  // namespace

// ---- filling --------------------------------------------------------------------------------------------------------
void HeroRoadCostUI::SetBaseComponent(Ref<HeroRoadPanel> board) {
  heroRoadPanel = board;
  HasBoard();
}

bool HeroRoadCostUI::HasBoard() const {
  if (!heroRoadPanel) Log::Error(" --- script get error --- ");
  return bool(heroRoadPanel);
}

void HeroRoadCostUI::OpenInfoWindow(int gridIndex, std::int64_t userCard, Ref<CommonCardS> cell) {
  DB::UserCard* card = Cards().GetUserCard(userCard);
  if (!card) return Log::Error(" *** DB ERROR *** ");
  userCardDB = card;
  commonCardS = cell;
  selectGridIndex = gridIndex;

  const CardDataManager::Need need = Cards().GetNeddItemNum(*card, gridIndex + 1);
  diamondCost = need.diamondCost;
  Fill(Cards().GetTotalItemNum(*card, gridIndex).ItemCostList, need, JemButtonOpenType::Normal);
  ShowDiamondPrice();
  Bind(diamondUseButton, {this, &HeroRoadCostUI::OnDiamondBtnClicked});
}

void HeroRoadCostUI::InitializeOpenBlooming(std::int64_t card) {
  DB::UserCard* own = Cards().GetUserCardByCardID(card);
  if (!own) return Log::Error(" *** DB ERROR *** ");
  userCardDB = own;
  selectGridIndex = kBloomSquare;
  const HeroRoadData::Grid& bloom = Selected();
  Fill(bloom.ItemCostList, {bloom.NeedCardLevel, bloom.NeedCardAdvanceNum}, JemButtonOpenType::Bloom);
}

void HeroRoadCostUI::Fill(const ItemCosts& items, const CardDataManager::Need& need, JemButtonOpenType mode) {
  const HeroRoadOpenResult result = Cards().GetStatusLimit(*userCardDB, selectGridIndex);
  ShowMessage(result, RoadRules::IsOutOfReach(result));
  SetItemJemType(items);
  ShowNeeds(need);
  ShowButtons();

  jemUseButton->Get<Rect>()->pos.x = mode == JemButtonOpenType::Bloom ? kItemButtonAlone : kItemButtonBesideDiamonds;
  Bind(jemUseButton, {this, [this, mode] { OnItemBtnClicked(mode); }});
  Bind(lvUpButton, {this, &HeroRoadCostUI::OnLvUpBtnClicked});
  Bind(limitOverButton, {this, &HeroRoadCostUI::OnLimitBreakBtnClicked});
}

void HeroRoadCostUI::SetItemJemType(const ItemCosts& items) {
  isJemUButton = true;
  for (const ItemSlot& slot : ShowItemSlots(ItemCostGoList, items)) {
    const bool tooFew = slot.owned < slot.cost.Num;
    isJemUButton = isJemUButton && !tooFew;
    if (tooFew) slot.count->text = fmt::format("<color=red>{}</color>/{}", slot.owned, slot.cost.Num);
    const auto showDetails = [item = slot.cost.ItemID] { UICommonUtility::OpenInfoPopup(ItemType::ITEM, item); };
    slot.icon->GetObject().GetOrAdd<Button>()->clicked.Set({this, showDetails});
  }
  UICommonUtility::ShowHideButton(GemsUseBtnGo, isJemUButton);
}

void HeroRoadCostUI::ShowNeeds(const CardDataManager::Need& need) {
  LevelCostText->text = fmt::format("・Lv.{}以上", need.cardLv);
  AdvanceLvText->text = fmt::format("・限界突破{}以上", need.cardAdvanceLv);
  AdvanceLvText->GetObject().SetActive(need.cardAdvanceLv != 0);
  AdvanceStarList.at(0)->Parent()->SetActive(need.cardAdvanceLv != 0);
  for (int star = 0; star < std::ssize(AdvanceStarList); ++star)
    AdvanceStarList[star]->SetActive(star < need.cardAdvanceLv);
  ColourNeeds(need.cardLv, need.cardAdvanceLv);
}

void HeroRoadCostUI::ColourNeeds(int level, int limitBreaks) {
  LevelCostText->colour = UserCardUtility::GetUserCardLevel(userCardDB) < level ? kUnmet : kMet;
  AdvanceLvText->colour = userCardDB->over_limit_count < limitBreaks ? kUnmet : kMet;
}

void HeroRoadCostUI::ShowDiamondPrice() {
  UICommonUtility::ShowHideButtonOnOnly(DiamondGo, true);
  if (!DiamondOnText) return;
  DiamondOnText->Get<Text>()->text = fmt::format("{}で開放", diamondCost);
  const std::size_t digits = std::to_string(diamondCost).size();
  if (digits > std::size(kPricePlaces)) return;
  const PricePlaces& places = kPricePlaces[digits - 1];
  DiamondOnText->SetLocalPosition({places.label, 2, 0});
  DiamondSubText->SetLocalPosition({places.subText, -1, 0});
  DiamondIcon->SetLocalPosition({places.icon, 2.5f, 0});
}

void HeroRoadCostUI::ShowButtons() {
  const ButtonSet set = GetInfoButtonType();
  jemUseButton->SetActive(set == ButtonSet::NO_COND || set == ButtonSet::BLOOM);
  diamondUseButton->SetActive(set == ButtonSet::NO_COND);
  lvUpButton->SetActive(set == ButtonSet::LVUP);
  limitOverButton->SetActive(set == ButtonSet::OVER);
}

void HeroRoadCostUI::ShowMessage(HeroRoadOpenResult result, bool isError) {
  InfoText->GetObject().SetActive(!isError);
  ErrorText->GetObject().SetActive(isError);
  (isError ? ErrorText : InfoText)->text = getCardOpenResultString(result);
}

void HeroRoadCostUI::SetOpenItemBtnState(bool btnInteractable) {
  for (const Ref<Object>& object : {jemUseButton, diamondUseButton})
    if (Ref<Button> button = object ? object->Get<Button>() : nullptr) button->interactable = btnInteractable;
}

// ---- conditions -----------------------------------------------------------------------------------------------------
const HeroRoadData::Grid& HeroRoadCostUI::Selected() const {
  return Cards().GetHeroRoadData(userCardDB->card_id)->GridList.at(std::size_t(selectGridIndex));
}

int HeroRoadCostUI::RangeLength() const { return selectGridIndex - Cards().GetHeroRoadIndex(userCardDB->id); }

ButtonSet HeroRoadCostUI::GetInfoButtonType() const {
  if (userCardDB->over_limit_count < Selected().NeedCardAdvanceNum) return ButtonSet::OVER;
  if (UserCardUtility::GetUserCardLevel(userCardDB) < Selected().NeedCardLevel) return ButtonSet::LVUP;
  return selectGridIndex == kBloomSquare ? ButtonSet::BLOOM : ButtonSet::NO_COND;
}

std::string HeroRoadCostUI::SuccessMessgeText() const {
  if (!HasBoard()) return "";
  if (RangeLength() < 2) return "選択中のマスを開放します。";
  return fmt::format("まとめて<color=#00a0e9>{}個</color>のマスを開放します。", RangeLength());
}

std::string HeroRoadCostUI::getCardOpenResultString(HeroRoadOpenResult result) const {
  if (result == HeroRoadOpenResult::FAILURE_CARD_ADVANCE_LEVEL) return "限界突破数が不足しているため、開放できません。";
  if (result == HeroRoadOpenResult::FAILURE_CARD_LEVEL) return "カードLv.が不足しているため、開放できません。";
  if (std::ranges::count(AllOf<HeroRoadOpenResult>(), result)) return SuccessMessgeText();
  Log::Error(fmt::format(" --- 謎の結果 --- = {}", int(result)));
  return "";
}

// ---- growing first --------------------------------------------------------------------------------------------------
void HeroRoadCostUI::OnLvUpBtnClicked() {
  PopUpManager::OpenPopUp<PopUpCardLevelUp>(PopUpType::LevelUp, {this, &HeroRoadCostUI::callback_LvUp})
      ->Set(*userCardDB, commonCardS, CommonCardBase::AccessoriesFilter::None);
}

void HeroRoadCostUI::OnLimitBreakBtnClicked() {
  PopUpManager::OpenPopUp<PopUpLimitBreak>(PopUpType::LimmitBreak, {this, &HeroRoadCostUI::callback_LimitBreak})
      ->Set(*userCardDB, commonCardS, CommonCardBase::AccessoriesFilter::None);
}

void HeroRoadCostUI::callback_LvUp() {
  UpdateCostUI();
  UpdateSideMenu();
}

void HeroRoadCostUI::callback_LimitBreak() { callback_LvUp(); }

void HeroRoadCostUI::UpdateCostUI() {
  if (!userCardDB) return;
  const HeroRoadOpenResult result = Cards().CanOpen(*userCardDB, selectGridIndex, false);
  const bool refused = result != HeroRoadOpenResult::SUCCESS;
  if (refused) Log::Debug(fmt::format(" **** 開放条件に達していない **** = {}", ToText(result)));
  ShowMessage(result, refused);
  ShowButtons();
  ColourNeeds(Selected().NeedCardLevel, Selected().NeedCardAdvanceNum);
}

void HeroRoadCostUI::UpdateSideMenu() {
  if (heroRoadPanel) heroRoadPanel->UpdateSideMenu();
}

// ---- asking ---------------------------------------------------------------------------------------------------------
void HeroRoadCostUI::OnItemBtnClicked(JemButtonOpenType mode) {
  if (!isJemUButton) return Log::Debug(" --- error type ---");
  if (mode == JemButtonOpenType::Bloom) {
    PopUpManager::OpenPopUp<PopUpJemUse>(PopUpType::JemUseCheck, {}, {this, [this] {
      StartTask(BloomAnimation());
    }})->Set(userCardDB, "以下のアイテムを使用して\n選択中のマスを開放しますか?", 0, kBloomSquare);
    return;
  }
  const int count = RangeLength();
  const std::string question =
      fmt::format("以下のアイテムを使用して\n<color=#00a0e9>{}個</color>のマスを開放しますか？", count);
  PopUpManager::OpenPopUp<PopUpJemUse>(PopUpType::JemUseCheck, {}, {this, &HeroRoadCostUI::OnOpenGridByGems})
      ->Set(userCardDB, question, count, selectGridIndex);
}

void HeroRoadCostUI::OnDiamondBtnClicked() {
  const int count = RangeLength();
  const std::string question =
      count == 1 ? "ダイヤを使用して\n選択中のマスを開放しますか？"
                 : fmt::format("ダイヤを使用して\n<color=#00a0e9>{}個</color>のマスを開放しますか？", count);
  PopUpManager::OpenPopUp<PopUpDiamondUse>(PopUpType::DiamondUseCheck, {},
                                           {this, &HeroRoadCostUI::onOkToOpenGridByDiamond})
      ->Set(question, diamondCost);
}

// ---- paying ---------------------------------------------------------------------------------------------------------
void HeroRoadCostUI::JemUseActionButton() { OnOpenGridByGems(); }

void HeroRoadCostUI::OnOpenGridByGems() {
  if (HasBoard() && userCardDB && Cards().CanOpen(*userCardDB, selectGridIndex, false) == HeroRoadOpenResult::SUCCESS)
    StartTask(OpenRange(Payment::Items));
}

void HeroRoadCostUI::onOkToOpenGridByDiamond() {
  if (HasBoard() && userCardDB) StartTask(OpenRange(Payment::Diamonds));
}

Task HeroRoadCostUI::OpenRange(Payment payment) {
  if (co_await RequestOpening(payment)) callback_OpenGridSuccessful();
}

TaskOf<bool> HeroRoadCostUI::RequestOpening(Payment payment) {
  if (std::exchange(paying_, true)) co_return false;
  const Finally ended([this] { paying_ = false; });
  Log::Debug(" --- hero_road/open リクエストapi ---");
  Answer<> reply;
  co_await APIManager::Get("hero_road/open", reply, {},
                           {{"user_card_id", userCardDB->id}, {"hero_road_id", Selected().GridId}, {"type", payment}});
  if (!reply.Given()) callback_OpenGridFailure();
  co_return reply.Given();
}

void HeroRoadCostUI::callback_OpenGridSuccessful() {
  if (!HasBoard()) return;
  PopUpManager::CloseAllPopUp();
  heroRoadPanel->OnOpenGrid(selectGridIndex);
  UpdateSideMenu();
  HeaderController::SetUserInfoUI();
}

void HeroRoadCostUI::callback_OpenGridFailure() { Log::Debug(" --- エラー処理 --- "); }

// ---- blooming -------------------------------------------------------------------------------------------------------
// The board keeps the card's old looks until the cut-scene has shown the new ones.
Task HeroRoadCostUI::BloomAnimation() {
  const DB::Card* card = userCardDB ? Cards().GetCard(userCardDB->card_id) : nullptr;
  if (!card || !co_await RequestOpening(Payment::Items)) co_return;
  Log::Debug(" *** 開花成功 *** ");
  PopUpManager::CloseAllPopUp();
  Ref<HeroRoadAct> act = Copy(Templates::Get("prefabs/Hero/HeroRoadAct/HeroRoadAct"))->Get<HeroRoadAct>();
  if (act)
    act->SetDataInfo(*card, {this, &HeroRoadCostUI::OnBloomEnd});
  else
    OnBloomEnd(nullptr);
}

void HeroRoadCostUI::OnBloomEnd(const DB::CardEvolution* evolution) {
  callback_OpenGridSuccessful();
  const auto next = [card = userCardDB] { PopUpStatusUp::AnnounceDecoration(*card); };
  PopUpManager::OpenPopUp<PopUpStatusUp>(PopUpType::StatusUp, {this, next})->SetBloomOpenWindow(evolution, *userCardDB);
  SetOpenItemBtnState(true);
}

void HeroRoadCostUI::callback_Blooming() { bloomingObj->SetActive(true); }
