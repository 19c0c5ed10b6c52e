#include "battle/sim/field/battle_bgm.h"

#include <algorithm>

#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/records/quests.h"
#include "net/table_manager.h"

namespace {
const DB::QuestWave* FindWave(std::int64_t questID, int waveIndex) {
  return FindRow<DB::QuestWave>([&](auto& wave) { return wave.quest_id == questID && wave.no == waveIndex + 1; });
}
}  // namespace

void BattleBGM::PlayBGM(std::int64_t questID, int waveIndex) {
  const DB::QuestWave* wave = FindWave(questID, waveIndex);
  if (!wave) return;
  if (wave->bgm_sheet_id == sheet && wave->bgm_id == cue) return;
  if (sheet.empty()) AudioManager::Stop(wave->bgm_sheet_id);
  sheet = wave->bgm_sheet_id;
  cue = wave->bgm_id;
  AudioManager::Play(sheet, cue);
}

void BattleBGM::PlayBossBGM(std::int64_t questID, int waveIndex) {
  const std::vector<WaveData>& waves = BattleManager::instance()->WaveDataList;
  if (std::size_t(waveIndex) >= waves.size()) return;
  const std::vector<BattleUnitData>& enemies = waves[std::size_t(waveIndex)].BattleUnitDataList;
  if (std::none_of(enemies.begin(), enemies.end(), [](const BattleUnitData& enemy) { return enemy.IsBoss; })) return;

  const DB::Model::Quest* quest = TableManager<DB::Model::Quest>::Get(questID);
  const bool isSpecial = quest && quest->IsEventSpecialBoss();
  AudioManager::Play("SE_Common", isSpecial ? "SE_Battle_SpBoss" : "SE_Battle_Boss");
}
