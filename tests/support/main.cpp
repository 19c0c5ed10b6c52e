// Runs the tests of one folder: no window, no sound device, data in a folder that goes away.
#include <gtest/gtest.h>
#include <cstdlib>

// What libraries keep until the end of the process is no leak of ours.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:libpango\nleak:librsvg\nleak:libglib\nleak:_dri.so\nleak:libLLVM\nleak:libGL\nleak:"
         "libEGL\nleak:libopusfile\n";
}

extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

int main(int count, char** words) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  testing::InitGoogleTest(&count, words);
  return RUN_ALL_TESTS();
}
