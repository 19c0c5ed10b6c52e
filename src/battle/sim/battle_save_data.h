#pragma once
#include "battle/sim/units/battle_unit_buff.h"
#include "battle/sim/units/battle_unit_data.h"
#include "battle/stage/challenge_data.h"
#include "net/records/names.h"

// A fighter as it was when the battle was saved.
struct BattleUnitSaveData {
  FIELDS(UnitData, Hp, SkillValue, AttackElapsedTime, buffList, IsFresh)
  BattleUnitData UnitData;
  std::int32_t Hp = 0, SkillValue = 0;
  float AttackElapsedTime = 0;
  std::vector<BattleUnitBuffData> buffList;
  bool IsFresh = false;  // it goes on as it first entered the battle, whatever the rest says
};

struct ChallengeSaveData {
  FIELDS(ChallengeData, IsClear)
  ::ChallengeData ChallengeData;
  std::optional<bool> IsClear;  // in an earlier battle
};

// What the enemies of one wave carry.
struct DropItemSaveData {
  FIELDS(WaveIndex, ItemInfoList)
  std::int32_t WaveIndex = 0;
  std::vector<BattleUnitData::ItemInfo> ItemInfoList;
};

// A battle after a paid continue: CommonUtility::LoadData<BattleSaveData>("BattleSave").
struct BattleSaveData {
  FIELDS(EventID, QuestID, WaveIndex, HeroUnitSaveDataList, EnemyUnitSaveDataList, SpecialAttackValue, SpeialAttackID,
         BattleElapsedTime, linkBonus, ChallengeSaveData, UseSpecialAttackNum, UseSkillNum, UseContinuous,
         DropItemSaveDataList, StandingBeforePayment)
  std::int64_t EventID = 0, QuestID = 0;
  std::int32_t WaveIndex = 0;
  std::vector<BattleUnitSaveData> HeroUnitSaveDataList, EnemyUnitSaveDataList;
  std::int32_t SpecialAttackValue = 0;
  std::int64_t SpeialAttackID = 0;
  float BattleElapsedTime = 0;
  std::string linkBonus;
  std::vector<::ChallengeSaveData> ChallengeSaveData;
  std::int32_t UseSpecialAttackNum = 0, UseSkillNum = 0;
  bool UseContinuous = false;
  std::vector<DropItemSaveData> DropItemSaveDataList;

  // Empty, unless the save was made while the continue was being asked for: then the `Standing` of that moment.
  std::string StandingBeforePayment;

  // What the server's row says of continues. It changes with each one that is paid.
  static std::string Standing(const DB::UserBattle&);

  bool IsPaid(const DB::UserBattle& now) const { return StandingBeforePayment != Standing(now); }
};

// The player's choice of speed and automatic skills, kept from battle to battle.
struct BattleSettingSaveData {
  FIELDS(Speed, Auto)
  float Speed = 1;
  bool Auto = true;
};
