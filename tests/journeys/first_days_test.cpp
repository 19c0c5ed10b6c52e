// A new player always has a next thing to do and the means for it, and the header never lies.
#include "tools/first_days.h"

#include <gtest/gtest.h>

#include "engine/core/log_watch.h"

TEST(FirstDays, EveryStepCanBeTakenAndTheCountersFollowTheServer) {
  Screen::Open({1280, 720}, true);
  const int errorsBefore = Log::ErrorCount();
  Visit visit(Begin::Tutorial);
  for (const FirstDays::Step& step : FirstDays::Steps()) {
    SCOPED_TRACE(step.name);
    step.play(visit);
    EXPECT_EQ(FirstDays::CompareCounters(visit), "");
    ASSERT_EQ(Log::ErrorCount(), errorsBefore);
  }
}
