// Whoever plays all evening must not need more and more memory.
#include "tools/round_trip.h"

#include <gtest/gtest.h>

#include "engine/core/census.h"

TEST(RoundTrip, LeavesNoObjectTaskOrListenerBehind) {
  Screen::Open({1280, 720}, true);
  Visit visit(Begin::Advanced);
  // The room's characters live by themselves; the menu stands still.
  const auto playAndCount = [&visit] {
    PlayRoundTrip(visit);
    visit.Tap("Group/Menu");
    visit.WaitForScene("MenuTopScene");
    visit.Wait(3);
    return Census::Take();
  };
  const Census first = playAndCount();
  const Census second = playAndCount();
  EXPECT_LE(second.entities, first.entities);
  EXPECT_LE(second.tasks, first.tasks);
  EXPECT_LE(second.listeners, first.listeners);
}
