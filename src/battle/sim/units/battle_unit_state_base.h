#pragma once
#include "battle/sim/units/battle_unit.h"

// What all states of a fighter share: the current one hears the keys of its motion, and turns them into effects,
// shots, shakes and hits.
class BattleUnitStateBase : public utility::State<BattleUnitFSM> {
 public:
  FIELDS()
  void Initialize(Ref<BattleUnitFSM> fsm);
  void Enter() override;
  void Exit() override;

 protected:
  using KeyValue = BattleUnitAnimation::KeyValue;
  using Around = BattleAnimKeyData::Around;

  // A blow has landed, or a shot has arrived.
  virtual void onAnimKeyHitOccured() {}

  // Hits of that motion from this fraction of it on.
  int countHits(BattleAnimType animType, float from) const;

  Ref<BattleUnit> unit;
  std::vector<Ref<Object>> selfGoList, enemyGoList;  // the two ends of its effects
  int attackFlyNum = 0;                              // shots that are still in the air

 private:
  static bool isHitKey(const KeyValue& keyValue);
  void onAnimKeyOccured(const KeyValue& keyValue);
  void pushTargets(Vec3 push);
  Vec3 targetCentre() const;
  Task onAnimKeyEffectOccured(std::string effectName, float flySpeed, Around around);
  Task shoot(BattleAnimKeyData::StartToAttack shot);
  Task onAttackFlying(float speed);
  Task playCharacterCamera(Ref<Object> rig, std::string animName);
};
