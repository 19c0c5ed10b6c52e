#pragma once
#include <limits>

#include "walk.h"

// Seeds or pictures, counted from 1.
struct Numbers {
  // "7" is that one alone, "3-9" these seven, "3-" all from the third on, "1-99/4" every fourth.
  static Numbers Read(const char* text);

  int first = 1, last = std::numeric_limits<int>::max(), step = 1;
};

// Hasty fingers take over at these pictures of the chapters, once with each seed. Every run has a line with its name,
// "cards-7-seed3"; `walk FOLDER cards --fingers 3 --at 7` repeats that one. Returns whether the game came through.
// Where it did not, a picture and a text file with all that the fingers did are saved.
bool PlayFingers(const std::vector<const Chapter*>& chapters, const std::string& folder, Numbers seeds,
                 Numbers pictures);
