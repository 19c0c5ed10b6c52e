#pragma once
#include <array>
#include "battle/stage/challenge_data.h"
struct BattleUnitData;

// The extra goals of the running battle: counts what the battle does towards them and says which are met.
// An index outside the slots gives false or the empty text.
class ChallengeSystem : public Entity {
 public:
  static constexpr int MAX_CHALLENGE_NUM = 3;

  // What the rules need to know of a battle.
  struct Party {
    std::vector<const BattleUnitData*> heroes;  // living or not
    bool wonWithoutLoss = false;
  };

  std::array<ChallengeData, MAX_CHALLENGE_NUM> Datas;  // an empty slot has the type NONE
  int UseSpecialAttackNum = 0, UseSkillNum = 0;
  bool UseContinuous = false;

  // Takes the challenges of the battle's quest, or of the one named, and starts counting anew.
  void Initialize();
  void Initialize(std::int64_t quest);

  // Writes a slot of a restored battle.
  void SetChallengeData(int index, std::int64_t challengeId, ChallengeType, std::uint32_t param1, std::uint32_t param2,
                        std::optional<bool> isClear);

  void OnUseSpecialAttack() { ++UseSpecialAttackNum; }

  // Only the skills of heroes count.
  void OnUseSkill() { ++UseSkillNum; }

  void OnUseContinuous() { UseContinuous = true; }

  int GetChallengeNum() const;

  // In an earlier battle.
  bool IsChallengeCleared(int index) const;

  // The same; a restored battle has it from its file.
  bool WasClearedBefore(int index) const;

  // Met at this moment, by the running battle's heroes or by these.
  bool IsChallengeClear(int index) const;
  bool IsChallengeClear(int index, const Party&) const;

  // No slot says that it is still open from earlier battles.
  bool CheckChallengeAllClear();

  // What that has found; none unless it was asked, as for a restored battle.
  std::optional<bool> IsAllClear() const { return isAllClear; }

  // The goal in words.
  std::string GetChallengeString(int index) const;
  static std::string GetChallengeString(const ChallengeData&);

  // "challenge" of the result's request: the goals that only the client can judge.
  std::string GetChallengeInfo() const;

 private:
  const ChallengeData* Slot(int index) const;

  std::optional<bool> isAllClear;
  std::vector<std::int64_t> isCleardChallengeIds;
};
