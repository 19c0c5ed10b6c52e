#pragma once
#include <deque>

#include "app/singleton.h"
#include "net/records/names.h"
#include "net/table_watch.h"

class BattleUnit;
struct DeckData;

// The two timelines of a special attack: its motion, and the picture that announces it.
ENUM(SpecialAttackType, SPECIAL_ATTACK, CUT_IN)

// The super move of a deck.
struct SpecialAttackData {
  // A timeline.
  struct Data {
    SpecialAttackType Type = SpecialAttackType::SPECIAL_ATTACK;
    std::string Name;
  };

  std::int64_t SpecialAttackID = 0;
  std::string Name, Info;
  float MotionCoeff = 0;
  std::vector<std::int64_t> HeroList;             // all of these heroes can use it together
  std::vector<Data> SpecialAttackEffectNameList;  // played in this order
  int TargetNum = 0;                              // how many of CardList can, too
  std::vector<std::int64_t> CardList;             // master cards
};

// The save "SpecialAttack".
struct SpecialAttackSaveData {
  FIELDS(SpecialAttackValue)
  std::int32_t SpecialAttackValue = 0;
};

// All special attacks, who can use them, and the gauge that is carried from one battle to the next.
// New master data makes new records; those handed out before stay readable for the whole run.
class SpecialAttackDataManager : public Singleton<SpecialAttackDataManager> {
 public:
  // The timelines of these three show the deck's own heroes.
  static constexpr int DEFAULT_SPECIAL_ATTACK_ID = 5001;
  static constexpr int ANNIV1_SPECIAL_ATTACK_ID = 16;
  static constexpr int DISTRESS_SPECIAL_ATTACK_ID = 17;

  static constexpr int MAX_SPECIAL_ATTACK_VALUE = 100;

  // A new record. It is listed only when its id is not yet.
  SpecialAttackData& createSpecialAttackData(std::int64_t id, std::string name, std::string info, float motionCoeff,
                                             std::string cutIn, std::string motion, int targetNum,
                                             std::vector<std::int64_t> heroes = {});

  // The default one for an unknown id.
  const SpecialAttackData& GetSpecialAttackData(std::int64_t id);

  // All, the default one first.
  std::vector<const SpecialAttackData*> GetSpecialAttackDataList();

  // Those that the deck has the members for, full or not.
  std::vector<const SpecialAttackData*> GetSpecialAttackDataList(const DeckData&);

  // Never with an empty slot.
  bool CanUseThisSpecialAttack(const DeckData&, std::int64_t id);

  // In battle a hero counts while alive, a card always.
  bool CanUseThisSpecialAttack(const std::vector<Ref<BattleUnit>>& heroes, std::int64_t id);

  // The gauge, 0 to 100. Setting it does not save it.
  int SpecialAttackValue() const;
  void SetSpecialAttackValue(int value);
  void Save();

 protected:
  void init() override;

 private:
  static constexpr const char* SAVE_DATA = "SpecialAttack";

  // Builds the catalogue when the master data is new.
  void FollowMasterData();

  // Null when it is not listed.
  SpecialAttackData* Listed(std::int64_t id) const;

  // The records that a column "[3,12]" names, made when they are not listed yet.
  std::vector<SpecialAttackData*> NamedIn(const std::string& ids);

  std::deque<SpecialAttackData> records_;
  std::vector<SpecialAttackData*> SpecialAttackDict;  // in the order in which they came
  SpecialAttackSaveData saveData;
  TableWatch<DB::Unit, DB::Card, DB::SuperSkill> masterData_;
};
