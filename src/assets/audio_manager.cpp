#include "assets/audio_manager.h"

void AudioManager::PlayOnRom(std::string, std::string, bool) {}
void AudioManager::Play(std::string, std::string, bool) {}
void AudioManager::Play(std::string, int) {}
void AudioManager::Play(std::string, std::string, std::string, float, bool) {}
void AudioManager::PlayCoroutine(float, std::string, std::string) {}
void AudioManager::PreLoadAdb(std::string, Callback<void()> done) { done(); }
void AudioManager::Stop(const std::string&) {}
void AudioManager::StopPlayback(const std::string&, const std::string&) {}
bool AudioManager::IsPlayingSound(const std::string&, const std::string&) { return false; }
void AudioManager::StopAll() {}
void AudioManager::PauseAll() {}
void AudioManager::ResumeAll() {}
Sound::Player& AudioManager::GetPlayer(const std::string&) { static Sound::Player player; return player; }
void AudioManager::SetCue(const std::string&, const std::string&, bool) {}
void AudioManager::SetLoop(const std::string&, bool) {}
void AudioManager::SetAisac(const std::string&, float) {}
void AudioManager::InitAudioVolume() {}
void AudioManager::SetCategoryVolume(CategoryType, float) {}
void AudioManager::SetCueSheetsList(const std::string&) {}
void AudioManager::Reset() {}
void AudioManager::RemoveCache() {}

namespace CueSheets {
int SheetNumber(std::string_view) { return -1; }
const std::string& SheetName(int) { static const std::string none; return none; }
const std::vector<std::string>& Cues(std::string_view) { static const std::vector<std::string> none; return none; }
}  // namespace CueSheets
