#include "cards/growth/pop_up_limit_break.h"

#include <fmt/format.h>

#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "cards/card_status.h"
#include "cards/widgets/card_parts.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "net/find_rows.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/results/receives_result_single_popup.h"
#include "ui/pop_up_manager.h"

REGISTER(PopUpLimitBreak, CardGrowthPopup, PlayLimitBreakVoice)

using PopUpType = PopUpManager::PopUpType;
using Utility::Const::ItemType;

namespace {
constexpr int kLimitBreakItem = 4;  // DB::Item::type

// Null when the master data has none.
const DB::Item* ItemFor(const DB::Card& card) {
  return FindRow<DB::Item>([&](auto& item) { return item.type == kLimitBreakItem && item.rarity == card.rarity; });
}

// What the card gives for its last break.
std::optional<Utility::BaseItemData> DecorationOf(const DB::Card& card) {
  if (card.over_limit_decoration_id == 0) return std::nullopt;
  return Utility::ItemManager::GetItem(ItemType::DECO, card.over_limit_decoration_id, 1);
}
}  // namespace

// ---- showing --------------------------------------------------------------------------------------------------------
void PopUpLimitBreak::Set(DB::UserCard& own, Ref<CommonCardS> cell, CommonCardBase::AccessoriesFilter filter,
                          Callback<void()> levelled) {
  lvAction = levelled;
  Begin(own, cell, "LimitBreak/ChangeLimitBreakNum", "LimitBreak/ResetBtn");
  SetData();
  BindButtons(filter);
  ShowLargeCard(CommonCardBase::SceneFilter::LimmitBreak);

  const DB::Item* item = ItemFor(*card);
  Ref<Image> icon = Get<Image>("Cost/ItemIcon");
  icon->SetEnabled(false);
  if (item) AssetBundleManager::GetItemTextureForID(ItemType::ITEM, item->id, Utility::Const::Size::M, icon);
  Write("ItemNameText", item ? item->name : "");
}

void PopUpLimitBreak::SetData() {
  const DB::Item* item = ItemFor(*card);
  nowAmount = item ? Utility::ItemManager::GetNum(ItemType::ITEM, item->id) : 0;
  nowLimit = userCard->over_limit_count;
  upLimit = 1;
  CardParts::LightIcons(Child("LimitBreak/BeforeLimitBreak/LimitBreakIcon"), nowLimit);
  UpdateDataText();
  CheckNext();
  CheckPrev();
}

void PopUpLimitBreak::UpdateDataText() {
  const bool noamount = nowAmount < 1;
  const int cost = CardUtility::IsLimitBreakMax(*card, *userCard) ? 0 : upLimit;
  const int cap = CardUtility::GetCurrentMaxLevel(*card, *userCard);
  warningText->SetActive(noamount);
  WriteHoldings(nowAmount, std::max(0, nowAmount - cost), noamount);
  Write("CostNumText", std::to_string(cost));
  Write("BeforeNumText", std::to_string(cap));
  Write("AfterNumText", std::to_string(cap + cost * Utility::Const::OVERLIMIT_UPLV));
  Write("BeforeNum", fmt::format("{}／{}", nowLimit, card->limit_count));
  Write("LvNumText", fmt::format("{}／{}", nowLimit + cost, card->limit_count));
  CardParts::LightIcons(Child("LimitBreak/AfterLimitBreakIcon"), noamount ? nowLimit : nowLimit + upLimit);
}

bool PopUpLimitBreak::CheckNext() {
  const int breaksLeft = card->limit_count - (nowLimit + upLimit);
  const int itemsLeft = nowAmount - upLimit;
  const bool more = breaksLeft > 0 && itemsLeft > 0;
  if (breaksLeft > 0 && itemsLeft == 0) warningText->SetActive(true);
  maxText->SetActive(breaksLeft <= 0);
  SetUsable(plusButton, more);
  SetUsable(maxButton, more);
  SetConfirmUsable(breaksLeft >= 0 && itemsLeft >= 0);
  return more;
}

bool PopUpLimitBreak::CheckPrev() {
  SetUsable(minusButton, upLimit != 1);
  SetUsable(resetButton, upLimit != 1);
  return upLimit != 1;
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void PopUpLimitBreak::ClickPlus() {
  ++upLimit;
  UpdateDataText();
}

void PopUpLimitBreak::ClickMinus() {
  --upLimit;
  UpdateDataText();
}

void PopUpLimitBreak::ResetAmount() { SetData(); }

// ---- growing --------------------------------------------------------------------------------------------------------
void PopUpLimitBreak::OnConfirm() {
  const auto others = lvAction ? lvAction : CellRefresh(CommonCardBase::SceneFilter::LimmitBreak, filter_);
  const auto refresh = [this, others] {
    SetData();
    others();
  };
  Send("card/over_limit", {{"card_id", card->id}, {"amount", upLimit}}, {this, refresh});
}

void PopUpLimitBreak::Celebrate() {
  for (int i = nowLimit; i < userCard->over_limit_count; ++i) largeCard->PlayLimitBreakAnimation(i);
  largeCard->OverLimitAnimation(CardUtility::IsLimitBreakMax(*card, *userCard));
  Write("ReachedText", fmt::format("上限 Lv.{}", CardUtility::GetCurrentMaxLevel(*card, *userCard)));
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  AudioManager::Play("SE_Common", "SE_Hero_Evo");
}

void PopUpLimitBreak::PlayLimitBreakVoice() { PlayHeroVoice("VO_HERO_023"); }

bool PopUpLimitBreak::BroughtGift() const {
  return CardUtility::IsLimitBreakMax(*card, *userCard) && DecorationOf(*card);
}

void PopUpLimitBreak::Celebrated() {
  if (!CardUtility::IsLimitBreakMax(*card, *userCard)) return;
  if (const auto decoration = DecorationOf(*card))
    PopUpManager::SwitchPopUp<ReceivesResultSinglePopup>(PopUpType::ReceivesResultSingle)
        ->Open(ReceivesResultSinglePopup::Type::LIMIT_BREAK, *decoration);
  else
    PopUpManager::SwitchPopUp(PopUpType::LimmitBreakMax);
  if (Ref<HeroRoadCostUI> road = RoadBehind()) road->callback_LimitBreak();
}
