#include "events/area/charge/deck_result_info_entity.h"

#include "battle/screens/results/result_steps.h"
#include "net/models.h"
#include "net/own_rows.h"

namespace EventArea {
static const DB::UserCard* OwnCard(std::int64_t cardId) {
  return OwnRow<DB::UserCard>([cardId](auto& row) { return row.card_id == cardId; });
}

DeckResultInfoEntity::DeckResultInfoEntity() : _preUserData{ResultSteps::Player().rank_point} {}

void DeckResultInfoEntity::EntryPreData(std::int64_t cardId) {
  if (const auto* card = OwnCard(cardId)) _preUserCardData[cardId] = {card->exp, card->trust};
}

void DeckResultInfoEntity::SetUserCardData(std::int64_t cardId) { _currentUserCard = OwnCard(cardId); }

DeckResultInfoEntity::UserCardData DeckResultInfoEntity::Before() const {
  const auto noted = _preUserCardData.find(_currentUserCard->card_id);
  return noted != _preUserCardData.end() ? noted->second : UserCardData{_currentUserCard->exp, _currentUserCard->trust};
}

DeckResultInfoEntity::ResultParam<int> DeckResultInfoEntity::GetUserRankPoint() const {
  return {_preUserData.rank_point, ResultSteps::Player().rank_point};
}

DeckResultInfoEntity::ResultParam<int> DeckResultInfoEntity::GetExpParam() const {
  if (!_currentUserCard) return {};
  return {Before().exp, _currentUserCard->exp};
}

DeckResultInfoEntity::ResultParam<int> DeckResultInfoEntity::GetTrustParam() const {
  if (!_currentUserCard) return {};
  return {Before().trust, _currentUserCard->trust};
}
}  // namespace EventArea
