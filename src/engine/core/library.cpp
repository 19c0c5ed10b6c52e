#include "engine/core/library.h"
#include <dlfcn.h>
#include <string>
#include "engine/core/internal.h"

namespace engine {
bool OpenLibraries(std::initializer_list<const char*> names) {
  bool all = true;
  for (const char* name : names)
    if (!dlopen((std::string("lib") + name + ".so").c_str(), RTLD_LAZY | RTLD_GLOBAL)) {
      Log::Error(std::string("a library cannot be opened: ") + dlerror());
      all = false;
    }
  return all;
}
}  // namespace engine
