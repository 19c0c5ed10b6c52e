// Trigger texts look like JSON, {"usc": 2} or {"uti": 5, "n": 3}, but are read by position: a number begins with the
// second character after its colon.
#include "battle/stage/challenge_data.h"
#include <fmt/format.h>
#include <algorithm>
#include "app/texts.h"
#include "net/records/quests.h"

REGISTER(ChallengeData, void)

namespace {
struct Trigger {
  std::string_view key;
  ChallengeType type;
  int numbers;
};

// The first key that a text holds decides.
constexpr Trigger Triggers[] = {
    {"uui", ChallengeType::UNIT, 1},
    {"usc", ChallengeType::SKILL, 1},
    {"ussf", ChallengeType::SPECIAL_ATTACK, 1},
    {"ncf", ChallengeType::NOT_CONTINUEOUS, 0},
    {"ndf", ChallengeType::ALL_ALIVE, 0},
    {"ooe", ChallengeType::TEAM_PROPERTY, 1},
    {"uti", ChallengeType::TEAM, 2},
    {"tpmt", ChallengeType::STRENGTH_UP, 1},
    {"tplt", ChallengeType::STRENGTH_DOWN, 1},
};

std::optional<std::uint32_t> NumberBetween(std::string_view text, std::size_t colon, std::size_t end) {
  if (colon == text.npos || end == text.npos || colon + 2 >= end) return {};
  return ToNumber<std::uint32_t>(Trimmed(text.substr(colon + 2, end - colon - 2)));
}
}  // namespace

void ChallengeData::Parse(const DB::QuestChallenge& row) {
  ChallengeId = row.id;
  const std::string_view text = row.trigger_value;
  const auto* trigger = std::ranges::find_if(Triggers, [&](auto& t) { return Contains(text, t.key); });
  if (trigger == std::end(Triggers)) return;

  std::optional<std::uint32_t> first = 0;
  std::optional<std::uint32_t> second = 0;
  if (trigger->numbers == 1) first = NumberBetween(text, text.find(':'), text.rfind('}'));
  if (trigger->numbers == 2) {
    first = NumberBetween(text, text.find(':'), text.rfind(','));
    second = NumberBetween(text, text.rfind(':'), text.rfind('}'));
  }
  if (!first || !second) {
    Log::Error(fmt::format("challenge {}: no number in {}", row.id, text));
    return;
  }
  Type = trigger->type;
  Param1 = *first;
  Param2 = *second;
}
