// Any bytes as a sound sheet: cues up to the first empty line, then waves.
#include <unistd.h>
#include "engine/data.h"
#include "engine/media.h"
using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
  static const std::string folder = "/tmp/funfair-fuzz-sound-" + std::to_string(getpid());
  const std::string_view bytes(data, size);
  const auto cut = std::min(bytes.find("\n\n"), size);
  WriteFile(folder + "/cues", bytes.substr(0, cut), FileAccess::Shared, false);
  WriteFile(folder + "/waves", bytes.substr(std::min(cut + 2, size)), FileAccess::Shared, false);
  auto sheet = Sound::LoadSheet(folder + "/cues", folder + "/waves");
  Sound::Meter(true);  // or nothing is decoded
  Sound::Player player;
  for (int cue = 0; cue < 4 && player.SetCue(sheet, cue); ++cue) {
    player.Start();
    Sound::Advance(.1);
    player.SetControl("Mix", float(cue));
    player.Update();
  }
  Sound::Advance(.5);
  Loop::Reset();
  return 0;
}
