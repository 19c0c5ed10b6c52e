#pragma once
#include <map>
#include "app/engine.h"
#include "net/records/names.h"

namespace EventArea {
// What the player and the cards of the deck had before a charge, for the result to count up from.
class DeckResultInfoEntity {
 public:
  template <class T>
  struct ResultParam {
    T preValue{}, currentValue{};
  };

  // Notes the player's rank points.
  DeckResultInfoEntity();

  // Notes experience and trust of the player's copy of that master card.
  void EntryPreData(std::int64_t cardId);

  // Chooses the card about which the last two answer. One that was not noted has gained nothing.
  void SetUserCardData(std::int64_t cardId);

  ResultParam<int> GetUserRankPoint() const;
  ResultParam<int> GetExpParam() const;
  ResultParam<int> GetTrustParam() const;

 private:
  struct UserData {
    int rank_point = 0;
  };

  struct UserCardData {
    int exp = 0, trust = 0;
  };

  UserCardData Before() const;

  UserData _preUserData;
  std::map<std::int64_t, UserCardData> _preUserCardData;
  const DB::UserCard* _currentUserCard = nullptr;
};
}  // namespace EventArea
