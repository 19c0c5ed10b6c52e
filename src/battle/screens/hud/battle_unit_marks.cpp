#include "battle/screens/hud/battle_unit_marks.h"

#include <algorithm>

#include "battle/screens/hud/battle_unit_hp_bar.h"
#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/stage/stage_type.h"

REGISTER(BattleUnitMarks, Component)

void BattleUnitMarks::OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit,
                                          const BattlePayload& payload) {
  if (operation == BattleOperation::TOWARD_NEXT_WAVE) {
    forgetBoss();
  } else if (operation == BattleOperation::HPBAR_CREATED) {
    createHpBar(unit);
  } else if (operation == BattleOperation::HERO_HP_CHANGED) {
    const Ref<BattleUnitHpBar> bar = BarOf(unit);
    if (!bar) return;
    if (payload.showDamageText && unit->CurrentHP() < payload.hpBefore)
      bar->OnHPChanged(payload.hpBefore, unit->CurrentHP());
    else
      bar->ResetHP();
  }
}

Ref<BattleUnitHpBar> BattleUnitMarks::BarOf(Ref<BattleUnit> unit) const {
  const auto mark = std::ranges::find(marks, unit, &Mark::unit);
  return mark == marks.end() ? Ref<BattleUnitHpBar>() : mark->bar;
}

void BattleUnitMarks::createHpBar(Ref<BattleUnit> unit) {
  removeBarsOfTheGone();
  const bool isFirstBoss = unit->IsBoss && !boss;
  const Ref<Object> bar = isFirstBoss ? takeBossBar(unit) : Copy(HpBarGo, &GetObject(), Keep::Nothing);
  bar->SetActive(true);
  marks.push_back({unit, bar->Get<BattleUnitHpBar>()});
  marks.back().bar->Initialze(unit);
}

Ref<Object> BattleUnitMarks::takeBossBar(Ref<BattleUnit> newBoss) {
  const bool isRaid = IsBossFight(StageType(BattleUtility::GetStageType(BattleManager::instance()->QuestID)));
  boss = newBoss;
  bossIcon = isRaid ? SortieBossIconGo : BossIconGo;
  BossHpBarGo->Child("Cmn_BattleBossIcon02")->SetActive(!isRaid);
  BossHpBarGo->Child("Cmn_BattleSortieBossIcon02")->SetActive(isRaid);
  return BossHpBarGo;
}

void BattleUnitMarks::forgetBoss() {
  boss = {};
  for (Ref<Object> ofBoss : {BossHpBarGo, BossIconGo, SortieBossIconGo}) ofBoss->SetActive(false);
}

void BattleUnitMarks::removeBarsOfTheGone() {
  std::erase_if(marks, [this](const Mark& mark) {
    if (mark.unit) return false;
    if (mark.bar && &mark.bar->GetObject() != BossHpBarGo) Destroy(mark.bar->GetObject());
    return true;
  });
}

void BattleUnitMarks::OnLateUpdate() {
  constexpr float kHeight = 2;  // over the boss's feet, in units of the field
  if (!boss) return;
  bossIcon->SetActive(boss->UnitGo->Active());
  const Vec3 head = boss->UnitGo->Position() + Vec3{0, kHeight, 0};
  bossIcon->SetLocalPosition(HudUtility::FieldToLocal(*Get<Rect>(), head));
}
