#include "battle/screens/hud/damage_panel.h"

#include <algorithm>
#include <cmath>

#include "battle/screens/hud/hud_utility.h"
#include "battle/sim/battle_manager.h"
#include "ui/showing.h"

REGISTER(DamageSprite, void)
REGISTER(DamageTextEffect, Component)
REGISTER(DamagePanel, Component)

using DamageType = BattleUnit::DamageType;

// ---- the panel ------------------------------------------------------------------------------------------------------

void DamagePanel::OnStart() {
  constexpr int kNumbersAhead = 10;
  for (int i = 0; i < kNumbersAhead; ++i) damageTextEffectQueue.push_back(makeNumber());
  BattleManager::instance()->RegisterBattleCallback({this, &DamagePanel::onReceiveBattleCallback});
}

void DamagePanel::OnDestroy() {
  if (const Ref<BattleManager> director = BattleManager::instance())
    director->UnRegisterBattleCallback({this, &DamagePanel::onReceiveBattleCallback});
}

Ref<DamageTextEffect> DamagePanel::makeNumber() {
  return Copy(DamageTextGo, &GetObject(), Keep::Nothing)->GetBelow<DamageTextEffect>(WithHidden);
}

void DamagePanel::onReceiveBattleCallback(BattleOperation operation, Ref<BattleUnit> unit,
                                          const BattlePayload& payload) {
  // A stage of their own begins: the blows before it are no part of it.
  if (operation == BattleOperation::SKILL_START || operation == BattleOperation::SPECIAL_ATTACK_START) parkAll();
  if (operation != BattleOperation::HERO_HP_CHANGED || !payload.showDamageText) return;
  if (unit->UnitGo && unit->GetCurrentUnitState() != UnitState::DEAD) onDamageOccurred(unit);
}

void DamagePanel::onDamageOccurred(Ref<BattleUnit> unit) {
  if (!unit->UnitGo) return;
  if (damageTextEffectQueue.empty()) damageTextEffectQueue.push_back(makeNumber());
  const Ref<DamageTextEffect> number = damageTextEffectQueue.front();
  damageTextEffectQueue.pop_front();

  const Ref<Rect> rect = Get<Rect>();
  Vec3 start = HudUtility::FieldToLocal(*rect, unit->UnitGo->Position() + Vec3{0, 1.5f, 0});
  std::vector<Ref<DamageTextEffect>>& flying = battleUnitDamageTextUIDict[unit->Id()];
  if (!flying.empty()) {
    const Vec3 below = flying.back()->GetObject().LocalPosition() - Vec3{0, 20, 0};
    if (start.y > below.y) start = below;
  }
  flying.push_back(number);

  const float rise = unit->DamageTypeValue == DamageType::RECOVER ? 30 : 56;
  number->GetObject().SetIndex(GetObject().ChildCount() - 1);
  number->StartEffect(rect->Size().x, unit, start, start + Vec3{0, rise, 0}, unit->DamageValue, unit->DamageTypeValue,
                      unit->IsCritial);
}

void DamagePanel::parkAll() {
  for (const auto& [unit, flying] : std::exchange(battleUnitDamageTextUIDict, {})) {
    for (Ref<DamageTextEffect> number : flying) {
      number->GetObject().SetActive(false);
      damageTextEffectQueue.push_back(number);
    }
  }
}

// By now the unit may have gone with its wave.
void DamagePanel::OnDamageEffectFinished(Ref<BattleUnit>, Ref<DamageTextEffect> number) {
  damageTextEffectQueue.push_back(number);
  for (auto& [unit, flying] : battleUnitDamageTextUIDict) std::erase(flying, number);
}

// ---- one number -----------------------------------------------------------------------------------------------------

void DamageTextEffect::StartEffect(float canvasWith, Ref<BattleUnit> unit, Vec3 startPos, Vec3 endPos, int damage,
                                   DamageType type, bool isCritical) {
  battleUnit = unit;
  elapsedTime = 0;
  isMiss = damage == 0;
  fades = isMiss || type == DamageType::RECOVER;

  textGo = getDamageTextGo(damage, isCritical);
  ShowOnly(GetObject().Children(), textGo);
  textGo->GetOrAdd<Group>()->opacity = fades ? 0 : 1;
  if (!isMiss) setDamageText(damage, type);

  const float beyondEdge = std::max(0.f, startPos.x + textGo->Get<Rect>()->Size().x / 2 - canvasWith / 2);
  StartPosition = startPos - Vec3{beyondEdge, 0, 0};
  EndPosition = endPos - Vec3{beyondEdge, 0, 0};
  GetObject().SetLocalPosition(StartPosition);
  GetObject().SetActive(true);
  if (!fades) StartTask(ShakeObject(textGo, {.5f, .5f}, .25f));
}

Ref<Object> DamageTextEffect::getDamageTextGo(int damage, bool isCritial) const {
  if (damage == 0) return MissGo;
  return Child(isCritial ? "CriticalNum" : "DefaultNum");
}

// "Digit1" shows the ones. What has more than six digits shows as six nines.
void DamageTextEffect::setDamageText(int value, DamageType type) {
  constexpr int kPlaces = 6;
  const auto set = std::find_if(DamageImageList.begin(), DamageImageList.end(),
                                [type](const DamageSprite& digits) { return digits.Type == type; });
  if (set == DamageImageList.end()) return;
  int rest = std::min(std::abs(value), 999999);
  for (int place = 1; place <= kPlaces; ++place, rest /= 10) {
    const Ref<Object> digit = textGo->FindBelow("Digit" + std::to_string(place));
    digit->SetActive(rest > 0);
    digit->Get<Image>()->picture = set->SpriteList.at(std::size_t(rest % 10));
    digit->Get<Image>()->colour = set->Tint;
  }
}

void DamageTextEffect::OnUpdate() {
  constexpr float kFadeTime = .3f;  // in, and then out
  elapsedTime += Clock::delta;
  const float progress = std::min(1.f, elapsedTime / (isMiss ? APPEAR_TIME : MOVE_TIME));
  if (!isMiss) GetObject().SetLocalPosition(Lerp(StartPosition, EndPosition, progress));
  if (fades) textGo->Get<Group>()->opacity = std::max(0.f, 1 - std::abs(elapsedTime / kFadeTime - 1));
  if (progress < 1) return;
  GetObject().SetActive(false);
  DamagePanel->OnDamageEffectFinished(battleUnit, this);
}
