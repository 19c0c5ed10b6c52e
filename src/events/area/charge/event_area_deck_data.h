#pragma once
#include "decks/deck_data.h"

namespace EventArea {
// A charge deck in the form in which the choice of cards knows decks.
class EventAreaDeckData {
 public:
  // From 1.
  explicit EventAreaDeckData(int deckNo);

  static constexpr int kAllSlots = -1;

  // Reads that slot from the data store; one without a row stays as it is.
  void UpdateDeckData(int slotIndex);

  DeckData& GetDeckData() { return deckData; }

 private:
  DeckData deckData;
  int deckNo;
};
}  // namespace EventArea
