#include "assets/my_room_audio.h"
#include <fmt/format.h>
#include "assets/audio_manager.h"

REGISTER(SoundPlayer, Component)
REGISTER(AnimSoundPlayer, Component, PlaySE)
REGISTER(CommonSE, Component)

// One tune goes on through the whole park. The cue of each place only fades to that place's mix of it.
namespace MyRoomAudio {
namespace {
void PlayMix(const std::string& place) {
  if (AudioManager::IsPlayingSound("BGM_Park", "CMN_BGM_002")) {
    AudioManager::Play("SE_Common", place);
    return;
  }
  AudioManager::Play("BGM_Park", "CMN_BGM_002", "ParkBGM_Change", 0, true);
  AudioManager::PlayCoroutine(.1f, "SE_Common", place);  // a mix reaches only music that has begun
}
}  // namespace

void PlayMyRoomBgm() { PlayMix("BGM_Room"); }

void PlayAreaBgm(int area) {
  static constexpr struct {
    int area;
    const char* cue;
  } kMixes[] = {{0, "BGM_Park"},      {201, "BGM_Pelmora"},  {301, "BGM_ZOR"},      {401, "BGM_Vizadozu"},
                {501, "BGM_QuenvaR"}, {601, "BGM_Dolvinne"}, {701, "BGM_Marrowin"}, {801, "BGM_Room"}};

  for (auto& mix : kMixes)
    if (mix.area == area) return PlayMix(mix.cue);
  Log::Error(fmt::format("no music for area {}", area));
}
}  // namespace MyRoomAudio

namespace {
void PlayFrom(SoundPlayer::LoadType from, const std::string& sheet, const std::string& cue) {
  if (from == SoundPlayer::LoadType::ON_ROM)
    AudioManager::PlayOnRom(sheet, cue);
  else
    AudioManager::Play(sheet, cue);
}
}  // namespace

void SoundPlayer::OnStart() { SetButtonSE(); }

void SoundPlayer::SetButtonSE() {
  if (CueName.empty()) return;
  if (auto button = Get<Button>()) button->clicked.Add({this, [this] { PlayFrom(loadType, SheetName, CueName); }});
}

void AnimSoundPlayer::PlaySE(std::string cue) { PlayFrom(loadType, SheetName, cue); }

void CommonSE::OnCreate() {
  auto events = GetObject().GetOrAdd<PointerEvents>();
  if (taptype == TapType::Down)
    events->down.Add({this, &CommonSE::OnPointerDownDelegate});
  else
    events->up.Add({this, &CommonSE::OnPointerUpDelegate});
}

void CommonSE::OnPointerDownDelegate(const PointerEvent&) { AudioManager::Play("SE_Common", seType); }

void CommonSE::OnPointerUpDelegate(const PointerEvent&) { AudioManager::Play("SE_Common", seType); }
