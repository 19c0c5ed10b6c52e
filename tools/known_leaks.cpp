// Part of every program and test: what libraries keep until the end of the process is no leak of ours.
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\n"
         "leak:libpango\n"
         "leak:librsvg\n"
         "leak:libglib\n"
         "leak:_dri.so\n"
         "leak:libgallium\n"
         "leak:libLLVM\n"
         "leak:libGL\n"
         "leak:libEGL\n"
         "leak:libopusfile\n"
         "leak:libdbus\n";
}

extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

// Freed memory is watched for 64 MB instead of 256: fresh pages are dear, and the tests take a quarter less time.
extern "C" const char* __asan_default_options() { return "quarantine_size_mb=64"; }
