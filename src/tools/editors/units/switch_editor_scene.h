#pragma once
#include "app/singleton.h"
#include "battle/sim/battle_unit_path.h"
#include "battle/sim/units/battle_anim_data.h"

// What the editor of motions and the editor of effects hand to each other. It is kept for the run.
class SwitchEditorScene : public Singleton<SwitchEditorScene> {
 public:
  std::string HeroID;
  BattleAnimType AnimType = BattleAnimType::IDLE;
  BattleUnitPathType PathType = BattleUnitPathType::HERO;

  void SetCurrentHeroData(std::string heroID, BattleAnimType animType, BattleUnitPathType pathType) {
    HeroID = std::move(heroID);
    AnimType = animType;
    PathType = pathType;
  }

  // Nothing has been handed over yet.
  bool IsDefaultValue() const {
    return HeroID.empty() && AnimType == BattleAnimType::IDLE && PathType == BattleUnitPathType::HERO;
  }
};
