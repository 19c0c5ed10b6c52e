#pragma once
#include "battle/sim/battle_unit_path.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/quest/quest_data.h"
struct DeckData;

// What the battle scene prepares behind its loading screen.
namespace BattleSetup {
// The deck's heroes in the order of its slots. A deck that is not legal gets the fallback team.
std::vector<BattleUnitData> createHeroBattleUnitData(const DeckData& deck);

// The fallback team: the five heroes of the first team, as far as the player has any cards.
std::vector<BattleUnitData> createHeroBattleUnitData();

// All enemies, wave by wave.
std::vector<BattleUnitData> GetWaveEnemyList(const std::vector<WaveData>& waves);

// Hands the prizes that the server has drawn to the enemies: kiseki is shared among all of them, anything else is
// carried by one. prizeCsv: ids of DB::QuestPrize.
void SpreadDrops(QuestData& quest, const std::string& prizeCsv);

// Where the files of a fighter lie.
BattleUnitPathType PathTypeOf(const BattleUnitData& unit, bool heroOrEnemy);
EffectManager::EffectFolderType EffectFolderOf(const BattleUnitData& unit, bool heroOrEnemy);

// What an enemy's figure is filed under: "007".
std::string EnemyNameOf(const BattleUnitData& enemy);

// Fetches figures, sounds and effects, so that no blow has to wait for one. False: a fighter has no figure. A battle
// can do without anything else.
TaskOf<bool> preLoadEffectData(std::vector<BattleUnitData> heroDataList, std::vector<WaveData> waveList);
}  // namespace BattleSetup
