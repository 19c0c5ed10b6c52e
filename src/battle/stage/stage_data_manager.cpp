// Quests, what opens them, and what they give. Battle events stand in stage_data_events.cpp.
#include "battle/stage/stage_data_manager.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/time_info.h"
#include "battle/stage/stage_type.h"
#include "net/client_api.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/events.h"
#include "net/table_manager.h"

using DB::Model::Quest;
using Verdict = StageDataManager::StageOpenCondition;

namespace {
enum class EventSpecialBossStatus { CLOSE, OPEN };  // DB::UserSpecialRaid::status
constexpr int SingleChallenge = 1;                  // DB::QuestChallenge::type; 2 is the prize for meeting all of them

bool IsShow(const Quest& quest) { return ::IsShow(StageType(quest.type)); }

bool IsSpecialBoss(const Quest& quest) {
  return StageType(quest.type) == StageType::EVENT_BOSS && quest.difficulty > QuestDifficulty::Hard;
}

bool IsCleared(const Quest& quest) {
  for (auto& own : TableManager<DB::UserQuest>::GetData())
    if (own.quest_id == quest.id) return own.clear_count > 0;
  return false;
}

// 0 when the player's park is good enough.
int MissingParkRank(const Quest& quest) {
  return quest.park_rank > 0 && Utility::ClientAPI::GetParkRank() < quest.park_rank ? quest.park_rank : 0;
}

// The hardest of the easier quests of its group that has not been cleared; 0 for none.
int MissingDifficulty(const Quest& quest) {
  int missing = 0;
  for (auto& lower : TableManager<Quest>::GetData()) {
    if (lower.group_id != quest.group_id || lower.difficulty >= quest.difficulty) continue;
    if (!IsCleared(lower)) missing = std::max(missing, lower.difficulty);
  }
  return missing;
}

std::vector<DB::QuestChallenge*> ChallengesOf(const Quest& quest, std::vector<DB::QuestChallenge*> rows) {
  std::erase_if(rows, [&](auto* row) { return row->quest_id != quest.id || row->type != SingleChallenge; });
  return rows;
}

std::vector<DB::QuestChallenge*> ChallengesOf(const Quest& quest) {
  return ChallengesOf(quest, TableManager<DB::QuestChallenge>::GetList());
}
}  // namespace

bool StageDataManager::HeroShowOpenResult::IsOpen() const {
  return Difficulty == 0 && ParkRank == 0 && EventPoint == 0 && BoosAppear && IsItemOpen;
}

// ---- quests ---------------------------------------------------------------------------------------------------------
Quest* StageDataManager::GetQuest(std::int64_t quest) const { return TableManager<Quest>::Get(quest); }

std::vector<Quest*> StageDataManager::GetQuestList(StageType type) const {
  return FindRows<Quest>([&](auto& quest) { return StageType(quest.type) == type; });
}

std::vector<std::int64_t> StageDataManager::GetHeroShowQuestList(TeamType team) const {
  std::vector<std::int64_t> ids;
  for (auto& quest : TableManager<Quest>::GetData())
    if (TeamInfo::GetTeamIdByGroupId(quest.group_id) == TeamInfo::GetTeamId(team)) ids.push_back(quest.id);
  return ids;
}

Quest* StageDataManager::GetHeroShowQuestList(int group, int difficulty) const {
  return FindRow<Quest>([&](auto& quest) { return quest.group_id == group && quest.difficulty == difficulty; });
}

Quest* StageDataManager::GetHeroShowDefaultQuestList() const {
  return GetHeroShowQuestList(TeamInfo::GetTeamId(TeamType::PELMORA) * 100 + 1, QuestDifficulty::Easy);
}

std::vector<std::int64_t> StageDataManager::GetSortieQuestList(StageType type) const {
  std::vector<std::int64_t> ids;
  for (auto& raid : TableManager<DB::UserRaid>::GetData()) {
    const Quest* quest = GetQuest(raid.quest_id);
    if (quest && StageType(quest->type) == type) ids.push_back(raid.quest_id);
  }
  return ids;
}

bool StageDataManager::ContainSortieData(StageType type) const {
  for (auto& raid : TableManager<DB::UserRaid>::GetData()) {
    const Quest* quest = GetQuest(raid.quest_id);
    if (quest && StageType(quest->type) == type && raid.closed_at > TimeInfo::NowData()) return true;
  }
  return false;
}

std::string StageDataManager::GetDifficultyText(const Quest& quest) const {
  return IsSpecialBoss(quest) ? "Special" : GetDifficultyText(quest.difficulty);
}

std::string StageDataManager::GetDifficultyText(int difficulty) const {
  switch (difficulty) {
    case QuestDifficulty::Easy: return "EASY";
    case QuestDifficulty::Normal: return "NORMAL";
    case QuestDifficulty::Hard: return "HARD";
    default: return "EXPERT";
  }
}

bool StageDataManager::IsWeekBonus(const Quest& quest) const {
  return quest.weekly_bonus == TimeInfo::NowData().WeekDay();
}

// ---- what is open ---------------------------------------------------------------------------------------------------
bool StageDataManager::IsShowLocked(const Quest& quest, std::int64_t event) const {
  std::vector<Quest*> chain;
  if (StageType(quest.type) == StageType::HERO_SHOW) {
    chain = GetQuestList(StageType::HERO_SHOW);
    std::erase_if(chain, [&](auto* other) { return other->group_id != quest.group_id; });
  } else {
    for (auto* battle : GetEventBattleList(event, StageType::EVENT_SHOW)) chain.push_back(GetQuest(battle->quest_id));
  }
  for (const Quest* other : chain)
    if (other->difficulty < quest.difficulty && !IsCleared(*other)) return true;
  return MissingParkRank(quest) != 0;
}

Verdict StageDataManager::IsOpen(const Quest& quest, std::int64_t event) const {
  if (StageType(quest.type) == StageType::SORTIE || quest.difficulty == QuestDifficulty::Easy)
    return Verdict::SUCCESSFUL;
  if (IsShow(quest)) return IsShowLocked(quest, event) ? Verdict::NOT_OPEN_ERROR : Verdict::SUCCESSFUL;
  if (quest.difficulty > QuestDifficulty::Hard) {
    if (!IsSpecialBossApear(quest)) return Verdict::BOSS_NO_APPEAR_ERROR;
    return GetLeftTime(quest) == TimeSpan{} ? Verdict::TIME_LIMIT_ERROR : Verdict::SUCCESSFUL;
  }
  const DB::EventBattle* battle = GetEventBattle(event, quest.id);
  if (!battle) return Verdict::NOT_OPEN_ERROR;
  if (GetEventPoint(event) < battle->open_need_point) return Verdict::EVENT_POINT_ERROR;
  return IsUseItemToAppearQuest(*battle) ? Verdict::SUCCESSFUL : Verdict::CONSUME_ITEM_ERROR;
}

StageDataManager::HeroShowOpenResult StageDataManager::GetStageOpenResult(const Quest& quest,
                                                                          std::int64_t event) const {
  if (IsShow(quest) && quest.difficulty != QuestDifficulty::Easy)
    return {.Difficulty = MissingDifficulty(quest), .ParkRank = MissingParkRank(quest)};
  if (IsShow(quest) || StageType(quest.type) == StageType::SORTIE) return {};
  if (quest.difficulty > QuestDifficulty::Hard) return {.BoosAppear = IsSpecialBossApear(quest)};
  const DB::EventBattle* battle = GetEventBattle(event, quest.id);
  if (!battle) return {.IsItemOpen = false};
  if (GetEventPoint(event) < battle->open_need_point) return {.EventPoint = battle->open_need_point};
  return {.IsItemOpen = IsUseItemToAppearQuest(*battle)};
}

Verdict StageDataManager::CanPlay(const Quest& quest, std::int64_t event, bool bpConfirm) const {
  if (!IsShow(quest) && StageType(quest.type) != StageType::EVENT_BOSS) {
    const DB::UserRaid* raid = GetRaid(quest.id);
    if (!raid) return Verdict::NOT_OPEN_ERROR;
    if (raid->closed_at < TimeInfo::NowData()) return Verdict::TIME_LIMIT_ERROR;
  }
  const Verdict open = IsOpen(quest, event);
  if (open != Verdict::SUCCESSFUL) return open;
  return bpConfirm && GetBp() < QuestCost ? Verdict::BP_ERROR : Verdict::SUCCESSFUL;
}

DB::UserRaid* StageDataManager::GetRaid(std::int64_t quest) const {
  return FindRow<DB::UserRaid>([&](auto& raid) { return raid.quest_id == quest; });
}

DB::UserSpecialRaid* StageDataManager::GetSpecialRaid(std::int64_t quest) const {
  return OwnRow<DB::UserSpecialRaid>([&](auto& raid) { return raid.quest_id == quest; });
}

bool StageDataManager::IsSpecialBossApear(const Quest& quest) const {
  const DB::UserSpecialRaid* raid = GetSpecialRaid(quest.id);
  return raid && EventSpecialBossStatus(raid->status) == EventSpecialBossStatus::OPEN;
}

bool StageDataManager::IsUseItemToAppearQuest(const DB::EventBattle& battle) const {
  return GetRaid(battle.quest_id) != nullptr;
}

bool StageDataManager::IsUseItemToAppearQuest(std::int64_t event, std::int64_t quest) const {
  const DB::EventBattle* battle = GetEventBattle(event, quest);
  return battle && IsUseItemToAppearQuest(*battle);
}

TimeSpan StageDataManager::GetLeftTime(const Quest& quest) const {
  if (IsShow(quest)) return {};
  const auto until = [](const auto* raid) {
    return raid ? std::max(TimeSpan{}, raid->closed_at - TimeInfo::NowData()) : TimeSpan{};
  };
  return IsSpecialBoss(quest) ? until(GetSpecialRaid(quest.id)) : until(GetRaid(quest.id));
}

int StageDataManager::GetBp() const { return OwnUser() ? OwnUser()->GetBP() : 0; }

int StageDataManager::GetMaxBp() const { return OwnUser() ? OwnUser()->GetMaxBP() : 0; }

// ---- prizes, challenges, traps, skipping ----------------------------------------------------------------------------
std::vector<DB::QuestPrize*> StageDataManager::GetQuestPrize(const Quest& quest) const {
  std::vector<DB::QuestPrize*> prizes;
  for (auto& prize : TableManager<DB::QuestPrize>::GetData()) {
    const auto same = [&](auto* other) { return other->type == prize.type && other->prize_id == prize.prize_id; };
    if (prize.quest_id == quest.id && std::ranges::none_of(prizes, same)) prizes.push_back(&prize);
  }
  return prizes;
}

std::vector<ChallengeData> StageDataManager::GetChallengeData(const Quest& quest) const {
  std::vector<ChallengeData> challenges;
  for (const auto* row : ChallengesOf(quest)) challenges.emplace_back().Parse(*row);
  return challenges;
}

bool StageDataManager::IsChallengeClear(const Quest& quest, int index,
                                        const std::vector<DB::QuestChallenge*>* challenges) const {
  const auto rows = challenges ? ChallengesOf(quest, *challenges) : ChallengesOf(quest);
  if (index < 0 || index >= std::ssize(rows)) return false;
  for (auto& own : TableManager<DB::UserQuestChallenge>::GetData())
    if (own.quest_id == quest.id && own.challenge_id == rows[std::size_t(index)]->id) return true;
  return false;
}

bool StageDataManager::IsAllChallengeClear(const Quest& quest) const {
  std::size_t cleared = 0;
  for (auto& own : TableManager<DB::UserQuestChallenge>::GetData())
    if (own.quest_id == quest.id) ++cleared;
  return cleared == ChallengesOf(quest).size();
}

std::vector<DB::QuestTrap*> StageDataManager::GetDistressTrapData(const Quest& quest) const {
  std::vector<DB::QuestTrap*> traps;
  for (auto& wave : TableManager<DB::QuestWave>::GetData()) {
    if (wave.quest_id != quest.id || wave.trap_id == 0) continue;
    if (auto* trap = TableManager<DB::QuestTrap>::Get(wave.trap_id)) traps.push_back(trap);
  }
  return traps;
}

bool StageDataManager::IsSkipOpened(const Quest& quest, float power) const {
  return StageType(quest.type) != StageType::SORTIE && power >= float(quest.skip_total_power) &&
         IsAllChallengeClear(quest) && Utility::ClientAPI::GetParkRank() >= quest.skip_park_rank;
}

StageDataManager::SkipOpenCondition StageDataManager::GetSkipOpenCondition(const Quest& quest) const {
  return {quest.skip_total_power, quest.skip_park_rank};
}

std::vector<std::string> StageDataManager::GetSkipConditionList(const Quest& quest) const {
  std::vector<std::string> texts{fmt::format("総合値{}以上", quest.skip_total_power), "チャレンジをすべてクリア"};
  const auto label = GetParkRankLabel(quest.skip_park_rank);
  if (quest.skip_park_rank > 0 && label) texts.push_back(fmt::format("遊園地RANKが{}以上", *label));
  return texts;
}

std::optional<std::string> StageDataManager::GetParkRankLabel(int rank) const {
  for (auto& row : TableManager<DB::ParkRankTable>::GetData())
    if (row.rank == rank) return row.park_rank;
  return {};
}
