// The first two days of a new player: the room after each thing that was done.
#include "tools/first_days.h"
#include "walk.h"

namespace {
void Play(Walk& walk) {
  for (const FirstDays::Step& step : FirstDays::Steps()) {
    step.play(walk);
    walk.Save(step.name);
    if (const std::string wrong = FirstDays::CompareCounters(walk); !wrong.empty())
      throw Player::Stuck(std::string("after ") + step.name + ": " + wrong);
  }
}

const Chapter firstDays("first-days", Begin::Tutorial, Play);
}  // namespace
