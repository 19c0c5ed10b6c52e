#pragma once
#include <random>

#include "tools/player.h"

// Somebody who does not look where the finger goes. The same seed does the same.
class HastyFingers {
 public:
  HastyFingers(Player& player, unsigned seed) : player_(player), draw_(seed) {}

  // Taps, double taps, drags and the back key, half of them on buttons, with short pauses or none.
  void TapBlindly(int times);

  // From wherever the game is to a room that answers, by what a person would try. Stuck when there is no way.
  void FindWayHome();

 private:
  int Below(int limit) { return int(draw_() % unsigned(limit)); }

  Vec2 AnyPlace();

  // The middle of a button that a tap would reach; any place when there is none.
  Vec2 AnyButton();

  bool IsHome();

  Player& player_;
  std::mt19937 draw_;
};
