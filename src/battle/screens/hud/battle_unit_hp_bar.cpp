#include "battle/screens/hud/battle_unit_hp_bar.h"

#include <algorithm>

#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "net/records/cards.h"
#include "net/table_manager.h"

REGISTER(BattleUnitHpBar, Component)

void BattleUnitHpBar::Initialze(Ref<BattleUnit> unit) {
  battleUnit = unit;
  isDoActiveHP = false;
  const DB::Card* card = TableManager<DB::Card>::Get(unit->BattleUnitData.CardID);
  if (BossNameText)
    BossNameText->text = card ? card->name : "";
  else
    GetObject().SetActive(false);
  UICommonUtility::ShowHideChildGo(AttrGo, std::to_string(card ? card->elem : unit->BattleUnitData.Property));
  showBuffIcons();
  frontGo->Get<Image>()->fill = partOf(unit->CurrentHP());
  middleGo->Get<Image>()->fill = partOf(unit->CurrentHP());
}

void BattleUnitHpBar::OnEnable() {
  const Ref<BattleManager> director = BattleManager::instance();
  if (!director) return;
  director->RegisterBattleCallback({this, &BattleUnitHpBar::OnReceiveBattleInfo});
  showBuffIcons();
}

void BattleUnitHpBar::OnDisable() {
  if (const Ref<BattleManager> director = BattleManager::instance())
    director->UnRegisterBattleCallback({this, &BattleUnitHpBar::OnReceiveBattleInfo});
}

void BattleUnitHpBar::OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload&) {
  if (operation == BattleOperation::HERO_BUFF_STATUS_CHANGED && unit == battleUnit) showBuffIcons();
}

void BattleUnitHpBar::OnHPChanged(int hpBefore, int hpAfter) {
  if (!updateHpBarPosition()) return;
  GetObject().SetActive(true);
  middleGo->SetActive(true);
  middleGo->Get<Image>()->fill = partOf(hpBefore);
  frontGo->Get<Image>()->fill = partOf(hpAfter);
  UICommonUtility::ShowHideChildGo(AttrGo, std::to_string(battleUnit->BattleUnitData.Property));

  // A running drain goes on from what it shows, unless healing in between has put the new end above that.
  const float shown = shownTrail();
  afterHP = partOf(hpAfter);
  if (isDoActiveHP && afterHP < shown) {
    elapsedTime = ACTIVE_HP_TIME * (shown - beforeHP) / (afterHP - beforeHP);
  } else {
    beforeHP = partOf(hpBefore);
    elapsedTime = 0;
  }
  isDoActiveHP = true;
}

void BattleUnitHpBar::OnUpdate() {
  if (!isDoActiveHP) return;
  elapsedTime += Clock::delta;
  middleGo->Get<Image>()->fill = shownTrail();
  const bool isThere = updateHpBarPosition() && battleUnit->UnitGo->Active();
  if (isThere && elapsedTime < ACTIVE_HP_TIME) return;
  isDoActiveHP = false;
  middleGo->SetActive(false);
  if (!BossNameText) GetObject().SetActive(false);
}

void BattleUnitHpBar::ResetHP() {
  middleGo->SetActive(false);
  frontGo->Get<Image>()->fill = partOf(battleUnit->CurrentHP());
}

bool BattleUnitHpBar::updateHpBarPosition() {
  if (!battleUnit || !battleUnit->UnitGo) return false;
  if (BossNameText) return true;
  const Ref<Canvas> canvas = GetObject().GetAbove<Canvas>();
  if (!canvas) return false;
  const Vec3 head = battleUnit->UnitGo->Position() + Vec3{0, BattleUtility::CHARACTER_HEIGHT, 0};
  GetObject().SetLocalPosition(HudUtility::FieldToLocal(*canvas->Get<Rect>(), head));
  return true;
}

float BattleUnitHpBar::partOf(int hp) const { return float(hp) / float(std::max(1, battleUnit->CurrentMaxHP)); }

float BattleUnitHpBar::shownTrail() const {
  return Lerp(beforeHP, afterHP, std::min(1.f, elapsedTime / ACTIVE_HP_TIME));
}

void BattleUnitHpBar::showBuffIcons() {
  UICommonUtility::ShowBuffIcon(BattleManager::instance()->BuffIconPrefabList, BuffIconGo, battleUnit, 1);
}
