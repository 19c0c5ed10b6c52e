// Runs the tests of one folder: no window, no sound device, data in a folder that goes away.
#include <gtest/gtest.h>
#include <cstdlib>

int main(int count, char** words) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  testing::InitGoogleTest(&count, words);
  return RUN_ALL_TESTS();
}
