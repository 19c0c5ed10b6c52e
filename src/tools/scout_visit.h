#pragma once
#include "tools/player.h"

// The moves of a player at the scouts, for tests, walks and measurements.
class ScoutVisit {
 public:
  explicit ScoutVisit(Player& player) : player_(player) {}

  // From the room, until the first scout is shown.
  void Enter();

  // Taps the banner of that scout.
  void Choose(std::uint32_t scoutId);

  // Taps a draw button, counted from the right, and waits for its popup.
  void TapOption(int index);

  // Says yes, until the show runs.
  void Confirm();

  // Until the first card is being shown.
  void WaitForCards();

  // Until the result takes taps.
  void SkipToResult();

  // From anywhere with a footer through a whole draw, and back to the scouts.
  void DrawFirstOffer();
  void CloseReceipts();

 private:
  Player& player_;
};
