// The file from which a battle goes on when the program has ended after a paid continue.
#include <algorithm>

#include "app/common_utility.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "decks/link_data_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"

namespace {
BattleUnitSaveData createBattleUnitSaveData(Ref<BattleUnit> unit) {
  return {.UnitData = unit->BattleUnitData,
          .Hp = unit->CurrentHP(),
          .SkillValue = unit->CurrentSkillValue(),
          .AttackElapsedTime = unit->ElapsedAttackTime,
          .buffList = unit->CloneBuffList()};
}

void SaveChallenges(const ChallengeSystem& challenges, BattleSaveData& save) {
  save.ChallengeSaveData.resize(ChallengeSystem::MAX_CHALLENGE_NUM);
  for (int slot = 0; slot < challenges.GetChallengeNum(); ++slot)
    save.ChallengeSaveData[std::size_t(slot)] = {challenges.Datas[std::size_t(slot)],
                                                 challenges.WasClearedBefore(slot)};
  save.UseSpecialAttackNum = challenges.UseSpecialAttackNum;
  save.UseSkillNum = challenges.UseSkillNum;
  save.UseContinuous = challenges.UseContinuous;
}

void RestoreChallenges(const BattleSaveData& save, ChallengeSystem& challenges) {
  std::vector<ChallengeSaveData> slots = save.ChallengeSaveData;
  slots.resize(ChallengeSystem::MAX_CHALLENGE_NUM);
  for (int slot = 0; const auto& [data, isClear] : slots)
    challenges.SetChallengeData(slot++, data.ChallengeId, data.Type, data.Param1, data.Param2, isClear);
  challenges.CheckChallengeAllClear();
  challenges.UseSpecialAttackNum = save.UseSpecialAttackNum;
  challenges.UseSkillNum = save.UseSkillNum;
  challenges.UseContinuous = save.UseContinuous;
}

void SaveDrops(const std::vector<WaveData>& waves, BattleSaveData& save) {
  for (int index = 0; const WaveData& wave : waves) {
    DropItemSaveData drops{.WaveIndex = index++, .ItemInfoList = {}};
    for (const BattleUnitData& enemy : wave.BattleUnitDataList)
      drops.ItemInfoList.insert(drops.ItemInfoList.end(), enemy.DropItemInfo.begin(), enemy.DropItemInfo.end());
    save.DropItemSaveDataList.push_back(std::move(drops));
  }
}

// Those of the waves that are won count as picked up. They too go back to an enemy, where the next save finds them.
void RestoreDrops(const BattleSaveData& save, std::vector<WaveData>& waves, DropItemManager& collected) {
  for (const DropItemSaveData& drops : save.DropItemSaveDataList) {
    if (drops.WaveIndex < 0 || drops.WaveIndex >= std::ssize(waves)) continue;
    std::vector<BattleUnitData>& enemies = waves[std::size_t(drops.WaveIndex)].BattleUnitDataList;
    if (enemies.empty()) continue;
    const bool isWon = drops.WaveIndex < save.WaveIndex;
    for (const BattleUnitData::ItemInfo& item : drops.ItemInfoList) {
      if (isWon) collected.AddItem({}, item);
      const int carrier = isWon ? 0 : Random::Int(0, int(enemies.size()));
      enemies[std::size_t(carrier)].DropItemInfo.push_back(item);
    }
  }
}
}  // namespace

void BattleManager::SaveBattleData() { CommonUtility::SaveData(BattleUtility::BATTLE_SAVE_FILE_NAME, snapshot()); }

void BattleManager::SaveBeforeContinue() {
  const auto rows = OwnRows<DB::UserBattle>();
  BattleSaveData save = snapshot();
  save.StandingBeforePayment = BattleSaveData::Standing(rows.empty() ? DB::UserBattle() : *rows.front());
  for (BattleUnitSaveData& hero : save.HeroUnitSaveDataList) hero.IsFresh = true;
  save.BattleElapsedTime = 0;
  save.UseContinuous = true;
  CommonUtility::SaveData(BattleUtility::BATTLE_SAVE_FILE_NAME, save);
}

BattleSaveData BattleManager::snapshot() const {
  BattleSaveData save;
  save.EventID = EventID;
  save.QuestID = QuestID;
  save.WaveIndex = CurrentWaveIndex;
  for (Ref<BattleUnit> hero : WaveBattle->HeroBattleUnitList)
    save.HeroUnitSaveDataList.push_back(createBattleUnitSaveData(hero));
  for (Ref<BattleUnit> enemy : WaveBattle->EnemyBattleUnitList)
    save.EnemyUnitSaveDataList.push_back(createBattleUnitSaveData(enemy));
  save.SpecialAttackValue = specialAttackValue;
  save.SpeialAttackID = SpecialAttackData ? SpecialAttackData->SpecialAttackID : 0;
  save.BattleElapsedTime = BattleElapsedTime;
  save.linkBonus = *linkBonus;
  SaveChallenges(*ChallengeSys, save);
  SaveDrops(WaveDataList, save);
  return save;
}

void BattleManager::Initialize(const BattleSaveData& save) {
  battleSaveData = save;
  EventID = save.EventID;
  QuestID = save.QuestID;
  HeroBattleUnitDataList.clear();
  for (const BattleUnitSaveData& hero : save.HeroUnitSaveDataList) HeroBattleUnitDataList.push_back(hero.UnitData);
  WaveDataList = QuestDataManager::instance().GetQuestData(QuestID)->QuestInfo.WaveList;
  CurrentWaveIndex = save.WaveIndex - 1;  // the saved wave is the next one
  SpecialAttackData = &SpecialAttackDataManager::instance().GetSpecialAttackData(save.SpeialAttackID);
  specialAttackValue = std::clamp(save.SpecialAttackValue, 0, MAX_SPECIAL_ATTACK_VALUE);
  *linkBonus = save.linkBonus;
  linkDataList = LinkDataManager::instance().GetLinkDataList(save.linkBonus);
  readQuestValues();
  createParts();
  RestoreChallenges(save, *ChallengeSys);
  RestoreDrops(save, WaveDataList, *DropItemMgr);
}
