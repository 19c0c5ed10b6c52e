// Music, sounds and voices of a scenario.
#include <algorithm>

#include "scenario/actor.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/backlog.h"
#include "scenario/script/script_words.h"

namespace AdvEngine {
namespace {
void Remember(AdvPanelBase::Players& players, Shared<SheetPlayer> player) {
  if (std::ranges::none_of(players, [&](auto& kept) { return kept.Get() == player.Get(); })) players.push_back(player);
}
}  // namespace

void AdvPanelBase::PlayCue(const std::string& sheet, const std::string& cue, const char* kind,
                           Callback<void(Shared<SheetPlayer>)> started) {
  if (CueSheets::SheetNumber(sheet) < 0) return Log::Error("the script plays the unknown sheet " + sheet);
  const auto play = [=, this] {
    soundDic.try_emplace(sheet, kind);
    Shared<SheetPlayer> player = AudioManager::GetPlayer(sheet);
    AudioManager::SetCue(sheet, cue, std::string_view(kind) == "BGM");
    player->Start();
    player->SetLoop(false);  // for whoever uses the sheet next
    started(player);
  };
  // Not by soundDic: a panel that outlives a scene change loses its sheets.
  if (AudioManager::GetPlayer(sheet)->cues)
    play();
  else
    AudioManager::PreLoadAdb(sheet, {this, play});
}

void AdvPanelBase::BGMPlay(const std::string& cueSheetName, const std::string& cueName, bool stack) {
  const auto started = [this, stack](Shared<SheetPlayer> player) {
    if (stack) Remember(m_atomPlayerBGMList, player);
  };
  PlayCue(cueSheetName, cueName, "BGM", {this, started});
}

void AdvPanelBase::SEPlay(const std::string& cueSheetName, const std::string& cueName, bool stack, bool video) {
  const auto started = [this, stack, video](Shared<SheetPlayer> player) {
    if (stack) Remember(m_atomPlayerSEList, player);
    if (video) videoSEPlayer = player;
  };
  PlayCue(cueSheetName, cueName, "SE", {this, started});
}

void AdvPanelBase::VoicePlay(const std::string& cueSheetName, const std::string& cueName, std::vector<std::string> keys,
                             bool stack, bool replayVoice) {
  if (replayVoice) keys.clear();
  const auto started = [this, stack, keys](Shared<SheetPlayer> player) {
    if (stack) Remember(m_atomPlayerVoiceList, player);
    m_senderName.clear();
    for (const std::string& key : keys) {
      if (Ref<Actor> actor = FindActor(key)) actor->DoMouseAnimation(player);
      if (key != "OFF") m_senderName.push_back(key);
    }
  };
  PlayCue(cueSheetName, cueName, "VOICE", {this, started});
}

Task AdvPanelBase::PlayVoice(ScenarioCommand cmd) {
  const std::vector<std::string>& args = cmd.m_textList;
  std::vector<std::string> speakers(args.size() > 2 ? args.begin() + 2 : args.end(), args.end());
  if (const auto delay = speakers.empty() ? std::nullopt : ReadSeconds(speakers.back())) {
    speakers.pop_back();
    if (*delay > 0) co_await Seconds(*delay);
  }
  VoiceStop();
  VoicePlay(cmd.Arg(0), cmd.Arg(1), speakers, true, false);
  if (logPop) logPop->OnVoice(cmd.Arg(0), cmd.Arg(1), speakers);
}

void AdvPanelBase::SoundStop(const Players& playerList) {
  for (const Shared<SheetPlayer>& player : playerList) player->Stop();
}

void AdvPanelBase::VoiceStop() {
  SoundStop(m_atomPlayerVoiceList);
  StopCharacterVoice();
}

void AdvPanelBase::StopCharacterVoice() {
  for (Ref<Actor> actor : actorContent->AllBelow<Actor>()) actor->DeleteAdvAtomPlayer();
}

bool AdvPanelBase::CheckCharacterVoice() {
  return std::ranges::any_of(actorContent->AllBelow<Actor>(),
                             [](Ref<Actor> actor) { return bool(actor->advAtomPlayer); });
}
}  // namespace AdvEngine
