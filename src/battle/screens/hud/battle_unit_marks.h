#pragma once
#include "app/engine.h"

class BattleUnit;
class BattleUnitHpBar;
struct BattlePayload;
enum class BattleOperation : int;

// What follows the fighters about the field: a bar over each of them, and the mark over a boss's head. The boss's own
// bar, at the top of the screen, is kept here too. Of two bosses in a wave the first has it, and the mark.
class BattleUnitMarks : public Component {
 public:
  FIELDS(HpBarGo, BossHpBarGo, BossIconGo, SortieBossIconGo)

  // The battle's news. The display hands them on, for it listens before the first fighter is made.
  void OnReceiveBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload);

  // None for a fighter that has gone.
  Ref<BattleUnitHpBar> BarOf(Ref<BattleUnit> unit) const;

 protected:
  void OnLateUpdate() override;

 private:
  struct Mark {
    Ref<BattleUnit> unit;
    Ref<BattleUnitHpBar> bar;
  };

  void createHpBar(Ref<BattleUnit> unit);
  Ref<Object> takeBossBar(Ref<BattleUnit> newBoss);
  void forgetBoss();
  void removeBarsOfTheGone();

  Ref<Object> HpBarGo;  // what each fighter's bar is copied from
  Ref<Object> BossHpBarGo, BossIconGo, SortieBossIconGo;

  std::vector<Mark> marks;
  Ref<BattleUnit> boss;
  Ref<Object> bossIcon;  // the one of the two that this boss wears
};
