#pragma once
#include "app/singleton.h"
#include "battle/sim/units/battle_unit.h"

struct SpecialAttackData {
  // 1 cut-in, 0 motion; played in this order.
  struct Data {
    int Type = 0;
    std::string Name;
  };

  std::int64_t SpecialAttackID = 0;
  std::string Name, Info;
  float MotionCoeff = 0;
  std::vector<std::int64_t> HeroList, CardList;  // heroes that the deck needs; or TargetNum of these cards
  int TargetNum = 0;
  std::vector<Data> SpecialAttackEffectNameList;
};

class SpecialAttackDataManager : public Singleton<SpecialAttackDataManager> {
 public:
  static constexpr int DEFAULT_SPECIAL_ATTACK_ID = 5001, ANNIV1_SPECIAL_ATTACK_ID = 16, DISTRESS_SPECIAL_ATTACK_ID = 17,
                       MAX_SPECIAL_ATTACK_VALUE = 100;

  // The default one for an unknown id.
  const SpecialAttackData& GetSpecialAttackData(std::int64_t id) const;

  std::vector<const SpecialAttackData*> GetSpecialAttackDataList() const;
  bool CanUseThisSpecialAttack(const struct DeckData&, std::int64_t id) const;
  bool CanUseThisSpecialAttack(const std::vector<Ref<BattleUnit>>& heroes, std::int64_t id) const;
  int SpecialAttackValue() const;

  // The gauge that is kept between battles.
  void SetSpecialAttackValue(int);

  void Save();
};
