#pragma once
#include "app/engine.h"

class BattleUnit;
struct BattlePayload;
enum class BattleOperation : int;

// The health of a fighter on the field. A boss's bar stays at the top of the screen; all others show over their
// fighter while a loss drains away.
class BattleUnitHpBar : public Component {
 public:
  FIELDS(middleGo, frontGo, BuffIconGo, AttrGo, BossNameText)
  static constexpr float ACTIVE_HP_TIME = .3f;  // seconds of a drain

  void Initialze(Ref<BattleUnit> unit);

  // Only for losses.
  void OnHPChanged(int hpBefore, int hpAfter);

  // What the fighter has now, without a trail.
  void ResetHP();

  // Over its fighter. False: there is none, or no canvas to show it on.
  bool updateHpBarPosition();

  void OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  float partOf(int hp) const;
  float shownTrail() const;
  void showBuffIcons();

  Ref<Object> middleGo, frontGo;  // the trail, and the bar in front of it
  Ref<Object> BuffIconGo;
  Ref<Object> AttrGo;      // the names of its children hold the number of their element
  Ref<Text> BossNameText;  // only the boss's bar has one

  Ref<BattleUnit> battleUnit;
  bool isDoActiveHP = false;        // a drain is running …
  float beforeHP = 0, afterHP = 0;  // … between these parts of the whole
  float elapsedTime = 0;
};
