#include "cards/growth/pop_up_card_level_up.h"

#include <fmt/format.h>

#include "assets/audio_manager.h"
#include "cards/card_status.h"
#include "cards/growth/pop_up_limit_break.h"
#include "heroes/road/hero_road_cost_ui.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"

REGISTER(PopUpCardLevelUp, CardGrowthPopup, PlayLevelUpVoice)
REGISTER(LevelUpAnimationPopUp, Component)

using PopUpType = PopUpManager::PopUpType;

// ---- showing --------------------------------------------------------------------------------------------------------
void PopUpCardLevelUp::Set(DB::UserCard& own, Ref<CommonCardS> cell, CommonCardBase::AccessoriesFilter filter) {
  Begin(own, cell, "LvChange/ChangeLvNum", "LvChange/ResetBtn");
  UpdateData();
  BindButtons(filter);
  ShowLargeCard(CommonCardBase::SceneFilter::None);
}

void PopUpCardLevelUp::UpdateData() {
  SetData();
  CheckNext();
  CheckPrev();
}

int PopUpCardLevelUp::GetNowLv() const { return CardStatus::GetNowLv(userCard); }

void PopUpCardLevelUp::SetData() {
  kiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  nowLv = GetNowLv();
  maxLv = CardUtility::GetCurrentMaxLevel(*card, *userCard);
  upLv = nowLv < maxLv ? 1 : 0;
  const CardStatusData now = CardStatus::GetStatus(card, nowLv);
  Write("NumText", std::to_string(nowLv));
  Write("HpBeforeNumText", std::to_string(now.hp));
  Write("AtkBeforeNumText", std::to_string(now.atk));
  Write("DefBeforeNumText", std::to_string(now.def));
  UpdateDataText();
}

void PopUpCardLevelUp::UpdateDataText() {
  const int target = nowLv + upLv;
  useKiseki = std::max(0, CardStatus::GetNextNeedExp(userCard, target - 1));
  noLvUp = useKiseki > kiseki && target <= maxLv;
  warningText->SetActive(noLvUp);
  WriteHoldings(kiseki, kiseki - useKiseki, noLvUp);
  Write("CostNumText", std::to_string(useKiseki));
  Write("LvNumText", fmt::format("Lv.{}", target));

  const CardStatusData after = CardStatus::GetStatus(card, target);
  const auto value = [this](int stat) { return upLv > 0 ? std::to_string(stat) : ""; };
  Write("HpAfterNumText", value(after.hp));
  Write("AtkAfterNumText", value(after.atk));
  Write("DefAfterNumText", value(after.def));
}

bool PopUpCardLevelUp::CheckNext() {
  const bool belowCap = nowLv + upLv < maxLv;
  const bool payable = CardStatus::GetNextNeedExp(userCard, nowLv + upLv) <= kiseki;
  if (belowCap && !payable) warningText->SetActive(true);
  maxText->SetActive(!belowCap);
  SetUsable(plusButton, belowCap && payable);
  SetUsable(maxButton, belowCap && payable);
  SetConfirmUsable(upLv > 0 && !noLvUp);
  return belowCap && payable;
}

bool PopUpCardLevelUp::CheckPrev() {
  SetUsable(minusButton, upLv > 1);
  SetUsable(resetButton, upLv > 1);
  return upLv > 1;
}

// ---- choosing -------------------------------------------------------------------------------------------------------
void PopUpCardLevelUp::ClickPlus() {
  ++upLv;
  UpdateDataText();
}

void PopUpCardLevelUp::ClickMinus() {
  --upLv;
  UpdateDataText();
}

void PopUpCardLevelUp::BindStepButton(Ref<Object> object, int step) {
  const auto hold = [this, step] {
    longPress.Stop();
    longPress = StartTask(step > 0 ? LongPressPlusButton() : LongPressMinusButton());
  };
  const auto tap = [this, step] {
    if (!wasHeld_) OnStep(step);  // letting go of a held button is no tap
  };
  Ref<ButtonExtention> button = object->Get<ButtonExtention>();
  button->clicked.Set({this, tap});
  button->onLongPress.Set({this, hold});
  button->endLongPress.Set({this, [this] { longPress.Stop(); }});
}

Task PopUpCardLevelUp::LongPressPlusButton() {
  wasHeld_ = true;
  const Finally released([this] { wasHeld_ = false; });
  while (CheckNext()) {
    ClickPlus();
    CheckPrev();
    if (CheckNext()) PlayTick();
    co_await NextFrame();
  }
}

Task PopUpCardLevelUp::LongPressMinusButton() {
  wasHeld_ = true;
  const Finally released([this] { wasHeld_ = false; });
  while (CheckPrev()) {
    ClickMinus();
    CheckNext();
    if (CheckPrev()) PlayTick();
    co_await NextFrame();
  }
}

void PopUpCardLevelUp::ResetAmount() { UpdateData(); }

// ---- growing --------------------------------------------------------------------------------------------------------
void PopUpCardLevelUp::OnConfirm() {
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  Send("card/add_exp", {{"card_id", card->id}, {"kiseki", useKiseki}}, Refresh());
}

Callback<void()> PopUpCardLevelUp::Refresh() {
  const auto refresh = [this, cell = CellRefresh(CommonCardBase::SceneFilter::LevelUp, filter_)] {
    UpdateData();
    cell();
  };
  return {this, refresh};
}

void PopUpCardLevelUp::Celebrate() {
  Write("ReachedText", fmt::format("Lv.{}", GetNowLv()));
  AudioManager::Play("SE_Common", "SE_Hero_LvUP");
}

void PopUpCardLevelUp::PlayLevelUpVoice() { PlayHeroVoice("VO_HERO_021"); }

void PopUpCardLevelUp::Celebrated() {
  if (nowLv < maxLv) return;
  const auto breakLimit = [this] {
    PopUpManager::SwitchPopUp<PopUpLimitBreak>(PopUpType::LimmitBreak)->Set(*userCard, cardUi, filter_, Refresh());
  };
  if (CardUtility::IsLimitBreakMax(*card, *userCard))
    PopUpManager::SwitchPopUp(PopUpType::LevelUpMax);
  else
    PopUpManager::SwitchPopUp(PopUpType::LevelUpLimit, {}, {this, breakLimit});
  if (Ref<HeroRoadCostUI> road = RoadBehind()) road->callback_LvUp();
}

// ---- the banner -----------------------------------------------------------------------------------------------------
void LevelUpAnimationPopUp::Show(const std::string& name, int level) {
  attractionName->text = name;
  beforeLevel->text = std::to_string(level - 1);
  afterLevel->text = std::to_string(level);
  GetObject().SetActive(true);
}

void LevelUpAnimationPopUp::Hide() { GetObject().SetActive(false); }
