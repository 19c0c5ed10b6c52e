#pragma once
#include <map>
#include "app/engine.h"

// What the levels of the park's areas give each team in a battle.
class BattleAreaBonus {
 public:
  enum class AreaBonusBuffType { HP = 1, ATK, DEF };

  // Per cent of a hero's base values.
  struct TeamBuff {
    float hp = 0, atk = 0, def = 0;
  };

  // Every team, with nothing.
  BattleAreaBonus();

  // Takes the levels that the player's areas have now.
  void Init();

  // The rows of that area up to that level, in the order of their table.
  void InitAreaBonus(std::int64_t areaId, int areaLv);

  // value: {"id":2,"type":1,"buff":5}. It replaces what the team had in that value.
  void SetTeamByAreaBonusBuff(const std::string& value);

  // Nothing for an unknown team.
  TeamBuff GetTeamBuff(int teamId) const;

 private:
  std::map<int, TeamBuff> teamBuffDic;
};
