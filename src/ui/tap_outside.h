#pragma once
#include "engine/core/time.h"

// A tap beside a window closes it, and one on a card in it may choose, but not the second tap of a double tap that has
// opened it.
class TapOutside {
 public:
  void WindowOpens() { openedAt_ = Clock::realTime; }

  bool Counts() const { return Clock::realTime - openedAt_ >= kDoubleTapSeconds; }

 private:
  static constexpr double kDoubleTapSeconds = .45;  // of slow fingers
  double openedAt_ = -kDoubleTapSeconds;
};
