#include "net/models.h"
#include <fmt/format.h>
#include <algorithm>
#include <climits>
#include <cmath>
#include "app/time_info.h"
#include "assets/audio_manager.h"
#include "net/api_manager.h"
#include "net/find_rows.h"
#include "net/own_rows.h"
#include "net/table_manager.h"

namespace DB::Model {

// A reply may hold any number: sums are made in 64 bits and kept within 32.
static int Bounded(std::int64_t number) { return int(std::clamp<std::int64_t>(number, INT_MIN, INT_MAX)); }

// ---- battle points: BPT is the time at which the recovering ones are full, OBP come on top ----
static std::int64_t SecondsToFull(const User& user) {
  constexpr std::int64_t kFar = std::int64_t(1) << 40;
  return Bounded(std::clamp<std::int64_t>(user.BPT, -kFar, kFar) - TimeUtil::GetUnixTime(TimeInfo::NowData()));
}

static TimeSpan MinutesAndSeconds(std::int64_t minutes, std::int64_t seconds) {
  return {(minutes * 60 + seconds) * 10'000'000};
}

int User::GetMaxBP() const {
  auto* rank = GetRankRecordByRank(GetRank());
  return Bounded(std::int64_t(max_BP) + (rank ? rank->max_BP_add : 0));
}

int User::GetBP() const {
  float missing = float(std::max<std::int64_t>(SecondsToFull(*this), 0));
  return Bounded(OBP + std::int64_t(float(GetMaxBP()) - std::ceil(missing / Utility::Const::BP_RECOVERY_SECONDS)));
}

TimeSpan User::GetBpRecoveryTimeSpan() const {
  auto left = SecondsToFull(*this);
  return MinutesAndSeconds(left / 60 % 3, left % 60);
}

TimeSpan User::GetBpRecoveryNotificationTimeSpan() const {
  auto left = SecondsToFull(*this);
  return MinutesAndSeconds(left / 60, left % 60);
}

std::string User::GetBpRecoveryTimeText() const {
  TimeSpan left = std::max(GetBpRecoveryTimeSpan(), TimeSpan{});
  return fmt::format("あと {:02}:{:02} ", left.Minutes(), left.Seconds());
}

// ---- rank: need_exp is the sum of points at which a rank ends -------------------------------------------------------
static int Given(const User& user, int point) { return point == -1 ? user.rank_point : point; }

DB::RankUserTable* User::GetRankRecord(int point) const {
  return FindRow<DB::RankUserTable>([&](auto& rank) { return rank.need_exp > Given(*this, point); });
}

DB::RankUserTable* User::GetPreRankRecord(int point) const {
  DB::RankUserTable* last = nullptr;
  for (auto& rank : TableManager<DB::RankUserTable>::GetData())
    if (rank.need_exp <= Given(*this, point)) last = &rank;
  return last;
}

DB::RankUserTable* User::GetRankRecordByRank(int rank) const { return TableManager<DB::RankUserTable>::Get(rank); }

int User::GetRank(int point) const {
  auto* rank = GetRankRecord(point);
  if (!rank) rank = GetPreRankRecord(point);  // past the end of the table: the highest
  return rank ? int(rank->id) : 0;
}

int User::GetNextRankPont() const {
  auto* rank = GetRankRecord();
  return rank ? rank->need_exp : 0;
}

int User::GetPreNextRankPont(int point) const {
  auto* rank = GetPreRankRecord(point);
  return rank ? rank->need_exp : 0;
}

int User::GetNeedNextRankPont(int point) const {
  auto* rank = GetRankRecord(point);
  return rank ? rank->need_exp - Given(*this, point) : 0;
}

int User::GetNeedNextRankMaxPont(int point) const {
  auto* rank = GetRankRecord(point);
  return rank ? rank->need_exp - (rank->id >= 2 ? GetPreNextRankPont(point) : 0) : 0;
}

int User::GetNeedNextRankMaxPontByRank(int rank) const {
  auto* row = GetRankRecordByRank(rank);
  auto* before = rank >= 2 ? GetRankRecordByRank(rank - 1) : nullptr;
  return row ? row->need_exp - (before ? before->need_exp : 0) : 0;
}

float User::GetNeedNextRankPontRate() const {
  int width = GetNeedNextRankMaxPont();
  return width > 0 ? float(GetNeedNextRankPont()) / float(width) : 0;
}

// ---- quests ---------------------------------------------------------------------------------------------------------
constexpr int Sortie = 2, EventBoss = 4;  // Quest::type
constexpr int Special = 4;                // Quest::difficulty
constexpr int BossEnemy = 2;              // QuestWaveEnemy::type

// How often the player has been here.
static int LevelOf(const Quest& quest) {
  const auto ofQuest = [&](auto& row) { return row.quest_id == quest.id; };
  if (quest.IsEventSpecialBoss()) {
    const auto* raid = OwnRow<DB::UserSpecialRaid>(ofQuest);
    return raid ? raid->level : 0;
  }
  const auto* own = OwnRow<DB::UserQuest>(ofQuest);
  return own ? own->clear_count + 1 : 0;
}

// That of the last wave; null when it has none.
static const DB::Card* BossOf(const Quest& quest) {
  const auto waves = FindRows<DB::QuestWave>([&](auto& wave) { return wave.quest_id == quest.id; });
  if (waves.empty()) return nullptr;
  const auto* boss = FindRow<DB::QuestWaveEnemy>(
      [&](auto& enemy) { return enemy.wave_id == waves.back()->id && enemy.type == BossEnemy; });
  return boss ? TableManager<DB::Card>::Get(boss->enemy_id) : nullptr;
}

bool Quest::IsEventSpecialBoss() const { return type == EventBoss && difficulty == Special; }

int Quest::GetStatusRate() const {
  if ((type != Sortie && type != EventBoss) || status_min_rate == status_max_rate) return status_max_rate;
  const int level = LevelOf(*this);
  const DB::Card* boss = BossOf(*this);
  if (!boss || level <= 1) return status_min_rate;
  if (level >= boss->max_level) return status_max_rate;

  // Tenths, halves to even.
  float step = std::nearbyint(10.f * float(status_max_rate - status_min_rate) / float(boss->max_level - 1));
  return 10 * int(std::ceil((step / 10.f * float(level - 1) + float(status_min_rate)) / 10.f));
}

// ---- hero road ------------------------------------------------------------------------------------------------------
std::optional<HeroRoad::RewardValue> HeroRoad::GetRewardValueObj() const {
  auto reward = Json::Parse(reward_value);  // {"item_1201":3}: the first member counts
  if (!reward || reward->Members().empty()) return {};
  auto& [kind, amount] = reward->Members().front();
  return RewardValue{kind, std::strtoll(amount.Text().c_str(), nullptr, 10)};
}

std::int64_t HeroRoad::GetRewardValue() const {
  auto reward = GetRewardValueObj();
  return reward ? reward->value : 0;
}

// ---- short talks ----------------------------------------------------------------------------------------------------
constexpr int Attraction = 1;  // MyRoomUnit::SD_TYPE

enum Place { AtAttraction = 1, InDates, InHours, OnDay, OnBirthday };

static std::vector<PetitAdv*> TalksOf(std::int64_t hero, int kind) {
  return FindRows<PetitAdv>([&](auto& talk) {
    return talk.unit_id == hero &&
           (kind == Attraction ? talk.place == AtAttraction : talk.place >= InDates && talk.place <= OnBirthday);
  });
}

// Dates, or times of the present day.
static bool IsWithin(const std::string& start, const std::string& end) {
  DateTime now = TimeInfo::NowData(), from, to;
  auto read = [&](const std::string& text, DateTime& time) {
    return DateTime::Parse(text, time) || DateTime::Parse(now.Format("yyyy/MM/dd ") + text, time);
  };
  return read(start, from) && read(end, to) && from <= now && now <= to;
}

static bool IsDue(const PetitAdv& talk, const std::string& userBirthday) {
  const DateTime now = TimeInfo::NowData();
  switch (talk.place) {
    case OnDay: return talk.term_start == now.Format("MM/dd");
    case InHours: return IsWithin(talk.time_start, talk.time_end);
    case OnBirthday: return now.Format("M/d") == userBirthday;
    default: return !talk.target_unit_id && IsWithin(talk.term_start, talk.term_end);
  }
}

PetitAdv* PetitAdv::GetAdvListByUnitId(std::int64_t hero, const std::vector<std::int64_t>& partners, int kind) {
  int all = 3000 * (int(partners.size()) - 1);
  int drawn = all > 0 ? Random::LookInt(0, all) : 0;
  for (auto* talk : TalksOf(hero, kind))
    for (auto partner : partners) {
      if (partner != talk->target_unit_id) continue;
      if (talk->rate >= drawn && partner != hero) return talk;
      drawn -= talk->rate;
    }
  return nullptr;
}

PetitAdv* PetitAdv::GetStartAdvListByUnitId(std::int64_t hero, const std::string& userBirthday, int kind) {
  constexpr Place kOccasions[] = {OnDay, InHours, OnBirthday, InDates};
  // One is drawn; without a talk there the hero says nothing.
  const Place occasion = kOccasions[Random::LookInt(0, int(std::size(kOccasions)))];
  for (auto* talk : TalksOf(hero, kind))
    if (talk->place == occasion && IsDue(*talk, userBirthday)) return talk;
  return nullptr;
}

// Sheet VO_Hero_201 holds the cues VO_HERO_001 …
void PetitAdv::AdvInfo::PlayVoice() const {
  if (s.size() < 4) return;
  std::string sheet = s.substr(0, s.size() - 4);
  const char* cue = sheet == "VO_Hero" ? "VO_HERO_" : sheet == "VO_Birthday" ? "VO_BIRTH_" : nullptr;
  if (cue) AudioManager::Play(s, fmt::format("{}{:03}", cue, i), false);
}

// ---- diamonds, ages -------------------------------------------------------------------------------------------------
// 0: of both.
static int Sum(int type) {
  std::int64_t sum = 0;
  for (auto& grant : TableManager<UserDiamond>::GetData())
    if (!type || grant.type == type) sum += grant.amount;
  return Bounded(sum);
}

int UserDiamond::GetTotalBalance() { return Sum(0); }

int UserDiamond::GetPaidBalance() { return Sum(int(amountType::PAID)); }

int UserDiamond::GetFreeBalance() { return Sum(int(amountType::FREE)); }

std::string UnitInfo::GetAgeNotation() const { return age == AGE_UNKNOWN ? "不詳" : std::to_string(age) + "歳"; }

}  // namespace DB::Model
