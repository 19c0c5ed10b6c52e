#include "battle/sim/quest/quest_data_manager.h"
#include <algorithm>
#include <unordered_map>
#include "battle/stage/stage_data_manager.h"
#include "cards/card_status.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "net/table_manager.h"

using DB::Model::Quest;

namespace {
constexpr int WaveBoss = 2;                 // DB::QuestWaveEnemy::type
constexpr int EnemyCard = 5, BossCard = 6;  // DB::Card::type

// `e_type` is "[1,1,1]": the growth curves of hit points, attack and defence.
int Curve(const DB::Card& card, std::size_t value) {
  const std::size_t at = 1 + 2 * value;
  return at < card.e_type.size() ? card.e_type[at] - '0' : 0;
}

BattleUnitData createBattleUnitData(const DB::Card& card, int level, int convoy, bool isBoss) {
  const auto grown = [&](std::size_t value, int first, int last) {
    return UserCardUtility::GetStatusValue(Curve(card, value), level, card.max_level, float(first), float(last));
  };
  BattleUnitData unit;
  unit.HeroID = std::uint32_t(card.unit_id);
  unit.CardID = std::uint32_t(card.id);
  unit.UserCardID = unit.CardID;
  unit.ClothID = card.unit_id;
  unit.Level = level;
  unit.HP = int(grown(0, card.HP, card.max_HP));
  unit.Attack = grown(1, card.ATK, card.max_ATK);
  unit.Defense = grown(2, card.DEF, card.max_DEF);
  unit.Convoy = std::uint8_t(convoy);
  unit.Property = std::uint8_t(card.elem);
  unit.SkillID = std::uint32_t(card.skill_id);
  unit.IsBoss = isBoss;
  unit.IsBossUnit = card.type == BossCard;
  return unit;
}

// A raid grows with each victory. None: the enemies keep the levels of their rows.
std::optional<int> RaidLevel(const Quest& quest) {
  const auto level = [](const auto* raid) { return raid ? std::optional(std::max(1, raid->level)) : std::nullopt; };
  const auto& stages = StageDataManager::instance();
  if (quest.IsEventSpecialBoss()) return level(stages.GetSpecialRaid(quest.id));
  if (IsBossFight(StageType(quest.type))) return level(stages.GetRaid(quest.id));
  return {};
}

// Waves by their quest and enemies by their wave, each in the order of its table.
struct WaveTables {
  std::unordered_map<std::int64_t, std::vector<const DB::QuestWave*>> waves;
  std::unordered_map<std::int64_t, std::vector<const DB::QuestWaveEnemy*>> enemies;

  WaveTables() {
    for (auto& wave : TableManager<DB::QuestWave>::GetData()) waves[wave.quest_id].push_back(&wave);
    for (auto& enemy : TableManager<DB::QuestWaveEnemy>::GetData()) enemies[enemy.wave_id].push_back(&enemy);
  }
};

QuestData createQuestData(const Quest& quest, WaveTables& tables) {
  const std::optional<int> raidLevel = RaidLevel(quest);
  QuestData data;
  data.QuestID = quest.id;
  for (const auto* row : tables.waves[quest.id]) {
    WaveData& wave = data.QuestInfo.WaveList.emplace_back();
    wave.BgID = row->bg_id;
    wave.TrapID = row->trap_id;
    for (const auto* enemy : tables.enemies[row->id]) {
      const DB::Card* card = TableManager<DB::Card>::Get(enemy->enemy_id);
      if (!card) continue;
      wave.BattleUnitDataList.push_back(
          createBattleUnitData(*card, raidLevel.value_or(enemy->level), enemy->position, enemy->type == WaveBoss));
    }
  }
  return data;
}

// ---- the tutorial ---------------------------------------------------------------------------------------------------
struct TutorialEnemy {
  struct Range {
    int first, last;
  };

  int wave, level, row;
  int card, unit, type, element, skill, maxLevel;
  Range hp, attack, defense;
  const char* name;
};

// clang-format off
constexpr TutorialEnemy TutorialEnemies[] = {
    {2000, 1, 1, 510037,   37, EnemyCard, 2, 1118, 100, {60, 12500}, {3, 52},  {4, 45}, "1_2_紙影獣(小)_一番前の敵1体に小攻撃"},
    {2000, 2, 2, 510056,   56, EnemyCard, 4, 1144, 100, {63, 15000}, {6, 48},  {4, 32}, "2_4_紙影獣(中)_敵全体に極小攻撃"},
    {2001, 1, 1, 510018,   18, EnemyCard, 1, 1093, 20,  {60, 400},   {7, 14},  {0, 10}, "Easy出撃_影獣_Easy_前_D"},
    {2001, 1, 1, 510013,   13, EnemyCard, 1, 1092, 20,  {60, 400},   {7, 14},  {0, 10}, "Easy出撃_影獣_Easy_前_E"},
    {2002, 1, 2, 51003501, 35, EnemyCard, 1, 1094, 20,  {100, 100},  {10, 18}, {5, 12}, "Easy出撃_影人_Easy_中_H"},
    {2002, 1, 2, 51003502, 35, EnemyCard, 1, 1094, 20,  {100, 100},  {10, 18}, {5, 12}, "Easy出撃_影人_Easy_中_I"},
    {2002, 1, 1, 610010,   10, BossCard,  1, 1095, 20,  {100, 100},  {10, 22}, {5, 15}, "小影獣 改"},
};
// clang-format on

struct TutorialWave {
  int id, quest, no;
  const char* music;
  int background;
};

constexpr TutorialWave TutorialWaves[] = {
    {2000, QuestDataManager::TUTORIAL_QUEST_ID, 1, "Battle_BGM_006", 10201},
    {2001, QuestDataManager::SORTIE_TUTORIAL_QUEST_ID, 1, "Battle_BGM_002", 20101},
    {2002, QuestDataManager::SORTIE_TUTORIAL_QUEST_ID, 2, "Battle_BGM_004", 30101},
};

DB::Card createTutorialCardData(const TutorialEnemy& enemy) {
  DB::Card card;
  card.id = enemy.card;
  card.unit_id = enemy.unit;
  card.type = enemy.type;
  card.elem = enemy.element;
  card.name = enemy.name;
  card.skill_id = enemy.skill;
  card.max_level = enemy.maxLevel;
  card.HP = enemy.hp.first;
  card.max_HP = enemy.hp.last;
  card.ATK = enemy.attack.first;
  card.max_ATK = enemy.attack.last;
  card.DEF = enemy.defense.first;
  card.max_DEF = enemy.defense.last;
  card.asset_id = std::to_string(enemy.unit);
  card.rarity = 1;
  card.e_type = "[1,1,1]";
  card.max_trust = 25;
  return card;
}

DB::QuestWave createQuestWave(const TutorialWave& wave) {
  DB::QuestWave row;
  row.id = wave.id;
  row.quest_id = wave.quest;
  row.no = wave.no;
  row.bgm_sheet_id = "BGM_Battle";
  row.bgm_id = wave.music;
  row.bg_id = wave.background;
  return row;
}

Quest TutorialQuest(int id, StageType type, bool canContinue, int strength) {
  Quest quest;
  quest.id = id;
  quest.type = int(type);
  quest.difficulty = QuestDifficulty::Easy;
  quest.cotinue = canContinue;
  quest.batte_time = 90;
  quest.element_bonus = 2;
  quest.status_min_rate = strength;
  quest.status_max_rate = strength;
  return quest;
}
}  // namespace

int QuestData::GetBattleUnitNum() const {
  int count = 0;
  for (const WaveData& wave : QuestInfo.WaveList) count += int(wave.BattleUnitDataList.size());
  return count;
}

void QuestData::ClearData() {
  for (WaveData& wave : QuestInfo.WaveList)
    for (auto& enemy : wave.BattleUnitDataList) enemy.DropItemInfo.clear();
}

void QuestDataManager::init() { CreateQuestData(); }

void QuestDataManager::CreateQuestData() {
  if (IsTutorial) createTutorialQuestData();
  if (!QuestDataDict.empty()) return;
  WaveTables tables;
  for (auto& quest : TableManager<Quest>::GetData()) QuestDataDict[quest.id] = createQuestData(quest, tables);
}

QuestData* QuestDataManager::GetQuestData(std::int64_t stageID) {
  const Quest* quest = StageDataManager::instance().GetQuest(stageID);
  const bool ofTutorial = stageID == TUTORIAL_QUEST_ID || stageID == SORTIE_TUTORIAL_QUEST_ID;
  if (quest && !ofTutorial && IsBossFight(StageType(quest->type))) {
    WaveTables tables;
    QuestDataDict[stageID] = createQuestData(*quest, tables);
  }
  if (!QuestDataDict.contains(stageID)) {
    QuestDataDict.clear();
    CreateQuestData();
  }
  const auto found = QuestDataDict.find(stageID);
  return found == QuestDataDict.end() ? nullptr : &found->second;
}

std::vector<std::string> QuestDataManager::GetAllQuestsName() const {
  std::vector<std::string> names;
  for (const auto& [id, data] : QuestDataDict) {
    const Quest* quest = StageDataManager::instance().GetQuest(id);
    names.push_back(quest ? quest->name : "");
  }
  return names;
}

void QuestDataManager::createTutorialQuestData() {
  QuestDataDict.erase(TUTORIAL_QUEST_ID);
  QuestDataDict.erase(SORTIE_TUTORIAL_QUEST_ID);
  for (const TutorialWave& plan : TutorialWaves) {
    QuestData& quest = QuestDataDict[plan.quest];
    quest.QuestID = plan.quest;
    WaveData& wave = quest.QuestInfo.WaveList.emplace_back();
    wave.BgID = plan.background;
    for (const TutorialEnemy& enemy : TutorialEnemies) {
      if (enemy.wave != plan.id) continue;
      wave.BattleUnitDataList.push_back(
          createBattleUnitData(createTutorialCardData(enemy), enemy.level, enemy.row, enemy.type == BossCard));
    }
    LocalRows::Add(createQuestWave(plan));
  }
}

void QuestDataManager::CreateTutorialCardData() {
  for (const TutorialEnemy& enemy : TutorialEnemies) LocalRows::Add(createTutorialCardData(enemy));
}

void QuestDataManager::AddTempQuest() {
  LocalRows::Add(TutorialQuest(TUTORIAL_QUEST_ID, StageType::HERO_SHOW, true, 100));
  LocalRows::Add(TutorialQuest(SORTIE_TUTORIAL_QUEST_ID, StageType::SORTIE, false, 200));
}

void QuestDataManager::RemoveTempQuest() {
  LocalRows::Remove<Quest>(TUTORIAL_QUEST_ID);
  LocalRows::Remove<Quest>(SORTIE_TUTORIAL_QUEST_ID);
}
