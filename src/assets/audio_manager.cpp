#include "assets/audio_manager.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include <fmt/format.h>

#include "app/game_const.h"
#include "app/game_setting.h"
#include "app/texts.h"
#include "assetfw/facade.h"
#include "assets/asset_bundle_manager.h"
#include "assets/click_sound.h"
#include "engine/data/sums.h"
#include "engine/media/sound_hold.h"

namespace {
struct LoadedSheet {
  Shared<SheetPlayer> player = new SheetPlayer;
  bool hasWaves = false;
  std::map<std::string, std::string> labels;  // by selector
};

// Sheet and cue.
using SoundName = std::pair<std::string, std::string>;

struct State {
  std::map<std::string, LoadedSheet, std::less<>> sheets;
  std::map<SoundName, Sound::Playback> playbacks;  // the first one of each cue, while it plays
  std::set<std::string> keptSheets;
  std::map<std::string, std::uintmax_t> wholeFiles;  // of the cache, looked through in this run, with their sizes
};

Lasting<State> state;

bool Exists(const std::string& file) { return ::access(file.c_str(), R_OK) == 0; }

std::string ReadPath(const std::string& sheet, const char* ending) { return Paths::Cache() + "/" + sheet + ending; }

std::string StreamingAssetsPath(const std::string& sheet, const char* ending) {
  return Paths::Resources() + "/sound/" + sheet + ending + ".bytes";
}

std::string BundledFile(const std::string& sheet, const char* ending) {
  return "Assets/AssetBundle/Sound/" + sheet + ending + ".bytes";
}

// Names come from data and scripts too: nothing is looked up on disk before the catalogue knows them.
bool Known(const std::string& sheet) {
  if (CueSheets::SheetNumber(sheet) >= 0) return true;
  Log::Error("no sound sheet is named \"" + sheet + "\"");
  return false;
}

// Opens the sheet unless it is open. Null: there is none of that name.
LoadedSheet* SetPlayer(const std::string& sheet, bool builtIn = false) {
  if (!Known(sheet)) return nullptr;
  auto& loaded = state->sheets[sheet];
  if (loaded.player->cues && loaded.hasWaves) return &loaded;
  const auto file = builtIn ? StreamingAssetsPath : ReadPath;
  const std::string cues = file(sheet, ".acb"), waves = file(sheet, ".awb");
  const bool hasWaves = Exists(waves);
  if (!Exists(cues) || (loaded.player->cues && !hasWaves)) return &loaded;
  loaded.player->cues = Sound::LoadSheet(cues, hasWaves ? waves : "");
  loaded.hasWaves = hasWaves;
  return &loaded;
}

bool Offered(const std::string& sheet, const char* ending) {
  return Brisklet::AssetBundle_IsAssetBundleFeatureReady() &&
         Brisklet::AssetBundle_IsAssetExist(BundledFile(sheet, ending));
}

// Beside the cache stands what each file was when it came: its size and its sum.
std::string NoteFile(const std::string& sheet, const char* ending) {
  return Paths::Cache() + "/sizes/" + sheet + ending;
}

std::string NoteOf(std::uintmax_t size, std::uint32_t sum) { return fmt::format("{} {:08x}", size, sum); }

// Whether the file is in the cache. One that has lost a part or is spoilt is taken out, so that it is fetched again.
bool Cached(const std::string& sheet, const char* ending) {
  const std::string file = ReadPath(sheet, ending);
  std::error_code missing;
  const auto size = std::filesystem::file_size(file, missing);
  if (missing) return false;
  if (const auto known = state->wholeFiles.find(file); known != state->wholeFiles.end() && known->second == size)
    return true;
  const auto noted = ReadFile(NoteFile(sheet, ending));
  if (!noted && Offered(sheet, ending))
    return false;  // nobody knows whether it is whole; it stays until the new one is there
  const auto sum = SumOfFile(file);
  if (sum && (!noted || *noted == NoteOf(size, *sum))) {
    state->wholeFiles[file] = size;
    return true;
  }
  Log::Error("a sound in the cache is damaged and is fetched again: " + file);
  RemoveFile(file);
  return false;
}

bool Complete(const std::string& sheet) {
  return Cached(sheet, ".acb") && (Cached(sheet, ".awb") || !Offered(sheet, ".awb"));
}

Task FetchFile(std::string sheet, const char* ending, Callback<void(bool)> done) {
  auto* asset = dynamic_cast<TextAsset*>((co_await AssetBundleManager::LoadAny(BundledFile(sheet, ending))).Get());
  bool there = Complete(sheet);  // another sound of the sheet was faster
  if (!there && asset) {
    WriteFile(NoteFile(sheet, ending), NoteOf(asset->text.size(), Crc32(asset->text)), FileAccess::Shared, false);
    there = WriteFile(ReadPath(sheet, ending), asset->text, FileAccess::Shared, false);
    if (there) state->wholeFiles[ReadPath(sheet, ending)] = asset->text.size();
    if (auto open = state->sheets.find(sheet); open != state->sheets.end())
      open->second.hasWaves = false;  // of the old file
  }
  done(there);
}

// Puts a bundled file into the cache. `done` hears whether it is there, also after a scene change.
void Fetch(const std::string& sheet, const char* ending, Callback<void(bool)> done) {
  AssetBundleManager::instance()->StartTask(FetchFile(sheet, ending, std::move(done)));
}

// A sheet's two files belong together: when one is missing, both are fetched. Without its waves a sheet can still act
// on others.
void WithFiles(const std::string& sheet, Callback<void(bool)> done) {
  if (!Known(sheet)) return done(false);
  if (Complete(sheet)) return done(true);
  if (!Exists(ReadPath(sheet, ".acb"))) RemoveFile(ReadPath(sheet, ".awb"));
  Fetch(sheet, ".acb", {anyone, [sheet, done](bool) {
    if (Complete(sheet) || !Exists(ReadPath(sheet, ".acb"))) return done(Exists(ReadPath(sheet, ".acb")));
    Fetch(sheet, ".awb", {anyone, [done](bool) { done(true); }});
  }});
}

void SetPlayback(const std::string& sheet, const std::string& cue, Sound::Playback playback) {
  std::erase_if(state->playbacks, [](auto& entry) { return !entry.second.Playing(); });
  Log::Debug("SetPlayBackName:" + sheet + "-" + cue);
  state->playbacks.try_emplace({sheet, cue}, playback);
}

void PlayNow(const std::string& sheet, const std::string& cue, bool stopOther, bool builtIn) {
  LoadedSheet* loaded = SetPlayer(sheet, builtIn);
  if (!loaded) return;
  if (!loaded->player->SetCue(loaded->player->cues, cue)) Log::Debug(fmt::format("no sound {} in {}", cue, sheet));
  if (stopOther) {
    if (AudioManager::IsPlayingSound(sheet, cue)) return;
    AudioManager::StopAll();
  }
  SetPlayback(sheet, cue, loaded->player->Start());
}

Task PlayLater(float delay, std::string sheet, std::string cue) {
  co_await Seconds(delay);
  AudioManager::Play(sheet, cue);
}
}  // namespace

void AssetBundleManager::SetAwbFile(const std::string& sheet, Callback<void()> done) {
  WithFiles(sheet, {anyone, [done](bool there) {
    if (there) done();
  }});
}

// ---- play -----------------------------------------------------------------------------------------------------------
void AudioManager::PlayOnRom(std::string sheet, std::string cue, bool stopOther) {
  ClickSound::NoteOtherSound();
  PlayNow(sheet, cue, stopOther, true);
}

void AudioManager::Play(std::string sheet, std::string cue, bool stopOther) {
  ClickSound::NoteOtherSound();
  WithFiles(sheet, {anyone, [sheet, cue, stopOther](bool there) {
    if (there) PlayNow(sheet, cue, stopOther, false);
  }});
}

void AudioManager::Play(std::string sheet, int cueId) {
  ClickSound::NoteOtherSound();
  WithFiles(sheet, {anyone, [sheet, cueId](bool there) {
    LoadedSheet* loaded = there ? SetPlayer(sheet) : nullptr;
    if (!loaded) return;
    loaded->player->SetCue(loaded->player->cues, cueId);
    SetPlayback(sheet, std::to_string(cueId), loaded->player->Start());
  }});
}

// Unlike the plain form, this one lets its own sheet's other cues go on: they are layers of the same music.
void AudioManager::Play(std::string sheet, std::string cue, std::string control, float value, bool stopOther) {
  WithFiles(sheet, {anyone, [=](bool there) {
    LoadedSheet* loaded = there ? SetPlayer(sheet) : nullptr;
    if (!loaded) return;
    loaded->player->SetCue(loaded->player->cues, cue);
    SetAisac(control, value);
    if (stopOther) {
      if (IsPlayingSound(sheet, cue)) return;
      for (auto& [name, other] : state->sheets)
        if (name != sheet) other.player->Stop();
    }
    SetPlayback(sheet, cue, loaded->player->Start());
  }});
}

void AudioManager::PlayCoroutine(float delay, std::string sheet, std::string cue) {
  Instance().StartTask(PlayLater(delay, std::move(sheet), std::move(cue)));
}

void AudioManager::PreLoadAdb(std::string sheet, Callback<void()> done) {
  WithFiles(sheet, {anyone, [sheet, done](bool there) {
    if (there) SetPlayer(sheet);
    done();  // also without the sheet: battles and stories begin only when all have answered
  }});
}

// ---- what plays -----------------------------------------------------------------------------------------------------
void AudioManager::Stop(const std::string& sheet) {
  if (auto* loaded = SetPlayer(sheet)) loaded->player->Stop();
}

bool AudioManager::IsPlayingSound(const std::string& sheet, int cueId) {
  return IsPlayingSound(sheet, std::to_string(cueId));
}

void AudioManager::SetLabel(const std::string& sheet, const std::string& selectorName, const std::string& labelName) {
  LoadedSheet* loaded = SetPlayer(sheet);
  if (!loaded) return;
  const std::string before = std::exchange(loaded->labels[selectorName], labelName);
  if (!before.empty()) loaded->player->SetControl(selectorName + "=" + before, 0);
  loaded->player->SetControl(selectorName + "=" + labelName, 1);
}

void AudioManager::StopPlayback(const std::string& sheet, const std::string& cue) {
  if (auto found = state->playbacks.find({sheet, cue}); found != state->playbacks.end()) found->second.Stop();
}

bool AudioManager::IsPlayingSound(const std::string& sheet, const std::string& cue) {
  auto found = state->playbacks.find({sheet, cue});
  return found != state->playbacks.end() && found->second.Playing();
}

void AudioManager::StopAll() {
  for (auto& [name, sheet] : state->sheets) sheet.player->Stop();
}

void AudioManager::PauseAll() { Sound::Hold(true); }

void AudioManager::ResumeAll() { Sound::Hold(false); }

Shared<SheetPlayer> AudioManager::GetPlayer(const std::string& sheet) { return state->sheets[sheet].player; }

void AudioManager::SetCue(const std::string& sheet, const std::string& cue, bool loop) {
  auto found = state->sheets.find(sheet);
  if (found == state->sheets.end()) return Log::Error("sound sheet " + sheet + " is not loaded yet");
  found->second.player->SetCue(found->second.player->cues, cue);
  found->second.player->SetLoop(loop);
}

void AudioManager::SetLoop(const std::string& sheet, bool loop) {
  if (auto* loaded = SetPlayer(sheet)) loaded->player->SetLoop(loop);
}

void AudioManager::SetAisac(const std::string& control, float value) {
  for (auto& [name, sheet] : state->sheets) {
    sheet.player->SetControl(control, value);
    sheet.player->Update();
  }
}

// ---- volumes --------------------------------------------------------------------------------------------------------
void AudioManager::InitAudioVolume() {
  auto& settings = GameSetting::instance().GameSettingValues;
  *Common::Global::m_BGMVolume = settings.BGMVolume();
  *Common::Global::m_SEVolume = settings.SeVolume();
  *Common::Global::m_VoiceVolume = settings.VoiceVolume();
  SetCategoryVolume(CategoryType::BGM_MasterV, settings.BGMVolume());
  SetCategoryVolume(CategoryType::SE_MasterV, settings.SeVolume());
  SetCategoryVolume(CategoryType::VO_MasterV, settings.VoiceVolume());
}

void AudioManager::SetCategoryVolume(CategoryType category, float volume) {
  using Sound::Category;
  Sound::SetCategoryVolume(category == CategoryType::BGM_MasterV  ? Category::BGM
                           : category == CategoryType::SE_MasterV ? Category::SE
                                                                  : Category::VO,
                           volume);
}

// The players' own volumes, by what their sheets hold.
void AudioManager::SetVolume(float bgm, float se, float voice) {
  for (auto& [name, sheet] : state->sheets) {
    for (auto [part, volume] : {std::pair{"BGM", bgm}, {"SE", se}, {"VO", voice}}) {
      if (!Contains(name, part)) continue;
      sheet.player->SetVolume(volume);
      sheet.player->Update();
      break;
    }
  }
}

// ---- what stays loaded ----------------------------------------------------------------------------------------------
void AudioManager::SetCueSheetsList(const std::string& sheet) { state->keptSheets.insert(sheet); }

void AudioManager::Reset() {
  Log::Debug("==================== 音声データを破棄します ====================");
  std::set<std::string> keep{"BGM_Park", "Sound_OnROM", "SE_Common"};
  for (auto& [name, playback] : state->playbacks)
    if (playback.Playing()) keep.insert(name.first);
  keep.insert(state->keptSheets.begin(), state->keptSheets.end());
  for (auto sheet = state->sheets.begin(); sheet != state->sheets.end();) {
    if (keep.contains(sheet->first)) {
      ++sheet;
      continue;
    }
    Log::Debug("reset acb player [" + sheet->first + "]");
    if (Brisklet::AssetBundle_IsAssetBundleFeatureReady())
      for (const char* ending : {".acb", ".awb"})
        Brisklet::AssetBundle_UnloadOnMemoryAsset(BundledFile(sheet->first, ending));
    sheet = state->sheets.erase(sheet);
  }
}

void AudioManager::DestroyAll() {
  state->sheets.clear();
  state->wholeFiles.clear();
}

void AudioManager::RemoveCache() {
  const auto remove = [](const char* sheet, const char* ending) {
    const std::string file = ReadPath(sheet, ending);
    Log::Debug("CHECK DELETE : " + file);
    if (!Exists(file)) return;
    Log::Debug("CACHE DELETE : " + file);
    RemoveFile(file);
  };
  for (const char* sheet : {"BGM_ADV", "SE_Battle", "SE_ADV", "VO_Card_40402003"}) remove(sheet, ".acb");
  for (const char* sheet : {"BGM_ADV", "VO_Card_40402003"}) remove(sheet, ".awb");
}
