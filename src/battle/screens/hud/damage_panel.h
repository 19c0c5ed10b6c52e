#pragma once
#include <deque>
#include <map>

#include "battle/sim/units/battle_unit.h"

class DamagePanel;
struct BattlePayload;
enum class BattleOperation : int;

// The ten digits for one kind of change.
struct DamageSprite {
  FIELDS(Type, SpriteList, Tint)
  BattleUnit::DamageType Type = BattleUnit::DamageType::NORMAL_DAMAGE;
  std::vector<Shared<Picture>> SpriteList;
  Colour Tint;
};

// One number over a fighter. Damage shakes and rises, healing rises and fades, a miss fades where it is.
class DamageTextEffect : public Component {
 public:
  FIELDS(DamageImageList, MissGo, DamagePanel)
  static constexpr float MOVE_TIME = .8f;    // seconds of a number
  static constexpr float APPEAR_TIME = .6f;  // of a miss

  Vec3 StartPosition, EndPosition;

  // damage 0: a miss. It stays inside the right edge of a canvas of that width.
  void StartEffect(float canvasWith, Ref<BattleUnit> unit, Vec3 startPos, Vec3 endPos, int damage,
                   BattleUnit::DamageType type, bool isCritical);

 protected:
  void OnUpdate() override;

 private:
  Ref<Object> getDamageTextGo(int damage, bool isCritial) const;
  void setDamageText(int value, BattleUnit::DamageType type);

  std::vector<DamageSprite> DamageImageList;
  Ref<Object> MissGo;
  Ref<::DamagePanel> DamagePanel;

  Ref<BattleUnit> battleUnit;
  Ref<Object> textGo;  // the look that is shown
  float elapsedTime = 0;
  bool isMiss = false, fades = false;
};

// Starts a number for every change of a fighter's health. Distances are in the units of its own rectangle, which may be
// scaled so that large numbers keep clear of each other.
class DamagePanel : public Component {
 public:
  FIELDS(DamageTextGo)

  void onDamageOccurred(Ref<BattleUnit> unit);
  void OnDamageEffectFinished(Ref<BattleUnit> unit, Ref<DamageTextEffect> number);

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  void onReceiveBattleCallback(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload);
  Ref<DamageTextEffect> makeNumber();
  void parkAll();

  Ref<Object> DamageTextGo;
  std::deque<Ref<DamageTextEffect>> damageTextEffectQueue;                                 // parked, oldest first
  std::map<std::uint32_t, std::vector<Ref<DamageTextEffect>>> battleUnitDamageTextUIDict;  // in flight, by unit Id
};
