#include "heroes/road/road_rules.h"

#include "app/texts.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/find_rows.h"
#include "net/models.h"
#include "net/table_manager.h"

namespace RoadRules {
const char* NameOf(GridType type) {
  static constexpr const char* names[] = {"HP", "ATK", "DEF", "ADVANCE", "VOICE", "STORY"};
  return std::size_t(type) < std::size(names) ? names[int(type)] : "";
}

bool IsStat(GridType type) { return type == GridType::HP || type == GridType::ATK || type == GridType::DEF; }

int AmountOf(const HeroRoadData::GridData& data) {
  const std::size_t colon = data.Value.find(':');
  if (colon == std::string::npos) return 0;
  return int(FirstNumberIn(data.Value.substr(colon + 1)));
}

float StatOf(const DB::UserCard& card, GridType type) {
  if (type == GridType::HP) return float(UserCardUtility::GetHP(&card));
  return type == GridType::ATK ? UserCardUtility::GetAtk(&card) : UserCardUtility::GetDefense(&card);
}

std::int64_t SquareId(std::int64_t card, int square) { return card * 100 + square + 1; }

bool IsOutOfReach(HeroRoadOpenResult result) {
  return result == HeroRoadOpenResult::FAILURE_CARD_LEVEL || result == HeroRoadOpenResult::FAILURE_CARD_ADVANCE_LEVEL;
}

Progress ProgressOf(const DB::UserCard& card) {
  Progress progress;
  const auto& rows = CardDataManager::instance().GetUserHeroRoads(card.id);
  if (rows.empty()) return progress;
  for (const std::int64_t id : NumbersIn(rows.front()->hero_road_id_csv)) {
    if (id == SquareId(card.card_id, kBloomSquare))
      progress.bloomed = true;
    else
      ++progress.squares;
  }
  return progress;
}

int OpenedOf(const DB::UserCard& card) {
  return CardDataManager::instance().GetHeroRoadIndex(card.id) + int(ProgressOf(card).bloomed);
}

Tally TallyOf(const DB::UserCard& card, const HeroRoadData& road, GridType type) {
  Tally tally;
  for (int square = 0; square < std::ssize(road.GridList); ++square) {
    const HeroRoadData::GridData& data = road.GridList[square].GridValue;
    if (data.Type != type) continue;
    const int amount = IsStat(type) ? AmountOf(data) : 0;
    const bool open =
        square == kBloomSquare ? ProgressOf(card).bloomed : CardDataManager::instance().IsHeroRoadOpen(card, square);
    ++tally.count;
    tally.amount += amount;
    if (!open) continue;
    ++tally.opened;
    tally.openedAmount += amount;
  }
  return tally;
}

const DB::Model::HeroRoad* SquareThatGives(GridType type, std::int64_t reward) {
  return FindRow<DB::Model::HeroRoad>(
      [&](auto& square) { return square.square_type == int(type) + 1 && square.GetRewardValue() == reward; });
}
}  // namespace RoadRules
