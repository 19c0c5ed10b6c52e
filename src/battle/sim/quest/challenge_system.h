#pragma once
#include "battle/stage/challenge_data.h"

// Three extra tasks of a quest.
class ChallengeSystem : public Entity {
 public:
  void Initialize();
  void OnUseContinuous();
  void SetChallengeData(int index, std::int64_t id, ChallengeType, std::uint32_t param1, std::uint32_t param2,
                        std::optional<bool> isClear);

  // At the end of a battle.
  void CheckChallengeAllClear();

  int GetChallengeNum() const;

  // In an earlier battle.
  bool IsChallengeCleared(int index) const;

  // The task in words.
  std::string GetChallengeString(int index) const;

  ChallengeData Challenges[3];
  int UseSpecialAttackNum = 0, UseSkillNum = 0;
  bool UseContinuous = false;
};
