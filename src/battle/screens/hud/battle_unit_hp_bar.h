#pragma once
#include "app/engine.h"
class BattleUnit;

// Over a fighter's head.
class BattleUnitHpBar : public Component {
 public:
  FIELDS()
  void Initialze(Ref<BattleUnit> unit);
  void OnHPChanged(int before, int after);
  void ResetHP();
};
