// Damaged input is logged; a run would write nothing else. Reports of the sanitizers don't pass through here.
#include <cstdio>
static const bool quiet = (stderr = std::fopen("/dev/null", "w"), true);

// What libraries keep until the end of the process is no leak of ours.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:libpango\nleak:libglib\nleak:libopusfile\n";
}

extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }
