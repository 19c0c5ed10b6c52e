// Any bytes as a bundle: every entry is listed and read as what its name promises.
#include <unistd.h>
#include "engine/data.h"
using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  static const std::string file = "/tmp/funfair-fuzz-bundle-" + std::to_string(getpid());
  WriteFile(file, {data, size}, FileAccess::Private, false);
  if (auto bundle = Bundle::Open(file))
    for (auto& name : bundle->Names()) {
      (void)bundle->Bytes(name);
      (void)bundle->LoadAny(name);
    }
  Loop::Reset();
  unlink(file.c_str());
  (void)Gunzip({data, size});  // the other packed thing that comes from outside
  return 0;
}
