#include "assets/click_sound.h"

#include "assets/audio_manager.h"
#include "assets/my_room_audio.h"
#include "engine/ui/clicks.h"

namespace {
Lasting<std::optional<std::uint64_t>> frameOfOtherSound;

bool HasOwnSound(Ref<Object> button) {
  const Ref<SoundPlayer> player = button->Get<SoundPlayer>();
  return (player && player->CueName.empty()) || button->Get<CommonSE>();
}

void OnClick(Ref<Object> button) {
  if (*frameOfOtherSound == Clock::frame || (button && HasOwnSound(button))) return;
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
}

const bool listens = (Clicks::Listen(&OnClick), true);
}  // namespace

void ClickSound::NoteOtherSound() { *frameOfOtherSound = Clock::frame; }
