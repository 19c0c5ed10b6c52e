// Any bytes as a save file, as preferences and as settings.
#include <unistd.h>
#include "engine/data.h"
using namespace engine;

struct SavedUnit {
  std::int32_t hp = 0;
  std::vector<float> buffs;
  FIELDS(hp, buffs)
};

struct SavedBattle {
  std::int32_t wave = 0;
  std::vector<SavedUnit> units;
  FIELDS(wave, units)
};
REGISTER(SavedUnit, void)
REGISTER(SavedBattle, void)

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  static const std::string folder = "/tmp/funfair-fuzz-save-" + std::to_string(getpid());
  const std::string_view bytes(data, size);
  Paths::Use(folder);
  (void)Unseal<SavedBattle>(bytes);
  (void)Unseal<SavedBattle>(SealText(TypeOf<SavedBattle>(), bytes));  // past the check sum
  WriteFile(Paths::Data() + "/preferences.json", bytes, FileAccess::Private, false);
  WriteFile(Paths::Data() + "/funfair.conf", bytes, FileAccess::Private, false);
  Prefs().Set("name", bytes);
  (void)Prefs().Secret("name");
  Prefs().SetSecret("name", bytes);
  if (Prefs().Secret("name") != bytes) __builtin_trap();
  (void)Config::Text("key");
  // The key stays: writing it waits for the disk.
  Loop::Reset();
  RemoveFile(Paths::Data() + "/preferences.damaged");
  return 0;
}
