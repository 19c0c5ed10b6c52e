#include "scenario/stage/adv_atom_player.h"

#include <algorithm>

#include "app/game_const.h"
#include "assets/audio_manager.h"

REGISTER(AdvEngine::AdvAtomPlayer, Component)

namespace AdvEngine {
void AdvAtomPlayer::Initialize(KIND kind, std::string cueSheetName, std::string cueName, bool loop) {
  m_kind = kind;
  m_cueSheetName = std::move(cueSheetName);
  m_cueName = std::move(cueName);
  m_loop = loop;
  SetVolume(ScenarioVolume());
}

void AdvAtomPlayer::OnStart() {
  if (AudioManager::GetPlayer(m_cueSheetName)->cues) return Begin();
  AudioManager::PreLoadAdb(m_cueSheetName, {this, &AdvAtomPlayer::Begin});
}

void AdvAtomPlayer::Begin() {
  if (m_state != STATE::Stop) return;
  source.SetCue(AudioManager::GetPlayer(m_cueSheetName)->cues, m_cueName);
  source.SetLoop(m_loop);
  SetVolume(ScenarioVolume());
  source.Start();
  m_state = STATE::Play;
}

void AdvAtomPlayer::OnUpdate() {
  if (m_state != STATE::Play) return;
  if (source.GetStatus() != Sound::Player::Status::Playing) return Destroy(GetObject());
  SetVolume(ScenarioVolume());
}

void AdvAtomPlayer::Stop(bool isFade) {
  if (!isFade) return Destroy(GetObject());
  m_state = STATE::FadeOut;
  StartTask(FadeAway());
}

Task AdvAtomPlayer::FadeAway() {
  constexpr float step = .2f;
  while (m_volume > 0) {
    SetVolume(std::max(0.f, m_volume - step));
    co_await Seconds(Common::Global::m_fs);
  }
  Destroy(GetObject());
}

void AdvAtomPlayer::SetVolume(float volume) {
  m_volume = volume;
  source.SetVolume(volume);
  source.Update();
}

float AdvAtomPlayer::ScenarioVolume() const {
  using namespace Common::Global;
  return m_kind == KIND::BGM ? *m_BGMVolume : m_kind == KIND::SE ? *m_SEVolume : *m_VoiceVolume;
}
}  // namespace AdvEngine
