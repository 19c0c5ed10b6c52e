// The one movie that a scenario may have. The engine ends a movie that is broken or shows no picture for ten seconds.
#include "assets/asset_bundle_manager.h"
#include "net/network_config.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/menu.h"
#include "scenario/script/script_words.h"
#include "ui/pop_up_manager.h"

namespace AdvEngine {
namespace {
constexpr int kLastLevelWithoutStreaming = 28;
}  // namespace

Task AdvPanelBase::PrepareMovie(std::string name) {
  if (!videoPlayer) co_return;
  if (!IsPlainName(name)) co_return Log::Error("no name for a movie: " + name);
  const std::string folder = std::string(kAdvAssets) + "Video/";
  Answer<std::string> cached;
  AssetBundleManager::GetVideoFile(folder, name, cached);
  const std::string file = co_await cached;
  if (file.empty()) co_return Log::Error("the scenario lacks the movie " + name);

  Ref<Object> screen = co_await FetchTemplate(folder + name + ".prefab");
  Ref<VideoPlayer> model = screen ? screen->Get<VideoPlayer>() : Ref<VideoPlayer>();
  videoPlayer->Stop();
  videoPlayer->url = "file://" + file;
  if (model) videoPlayer->target = model->target;
  videoPlayer->loop = false;  // its last picture stays until the next scene covers it
  videoPlayer->Prepare();
}

bool AdvPanelBase::IsMovie() const { return videoPlayer && !videoPlayer->url.empty(); }

void AdvPanelBase::PlayMovie() {
  if (!videoPlayer || isVideoPlay || movieStart.Running()) return;
  if (type == AdvInfo::ScenarioType::Tutorial) {
    Phone::Track(Config::Text("tutorial_movie_token", "mv7t2a"));
    if (Phone::ApiLevel() > kLastLevelWithoutStreaming) {
      videoPlayer->url = Network::NetworkConfig::GetAssetBundleURL() + "/as/video/pv2.mp4";
      videoPlayer->Prepare();
    }
  }
  if (!IsMovie()) return;
  SoundStop(m_atomPlayerBGMList);
  SoundStop(m_atomPlayerSEList);
  VoiceStop();
  if (menu) menu->SetAutoButtonActive(false);

  videoPanel->SetActive(true);
  videoButton->interactable = true;

  isWait = true;
  videoPlayer->loopPoint.Set({this, &AdvPanelBase::EndProcess});
  videoPlayer->Play();
  movieStart = StartTask(CheckVideoPlay());
}

Task AdvPanelBase::CheckVideoPlay() {
  co_await Until([this] { return videoPlayer->Playing(); });
  videoButton->Get<RawImage>()->texture = videoPlayer->target;
  isVideoPlay = true;
  if (videoCueSheetName.empty()) co_return;
  SEPlay("SE_ADV", "ADV_SE_955", true, false);
  SEPlay(videoCueSheetName, videoCueName, true, true);
}

void AdvPanelBase::PauseMovie() {
  videoPlayer->Pause();
  if (videoSEPlayer) videoSEPlayer->Pause(true);
}

void AdvPanelBase::PopUpMovieSkip() {
  if (!IsMovie() || !videoButton->interactable) return;
  videoButton->interactable = false;
  PauseMovie();
  PopUpManager::OpenPopUp<MovieSkip>(PopUpManager::PopUpType::MovieSkip)
      ->SetVideo(videoPlayer, videoButton, videoSEPlayer, {this, &AdvPanelBase::EndProcess});
}

void AdvPanelBase::EndProcess() { isVideoEnd = true; }

// Also of a movie that has never shown a picture.
void AdvPanelBase::FinishMovie() {
  movieStart.Stop();
  videoPlayer->Stop();
  videoPlayer->url.clear();
  if (videoSEPlayer) videoSEPlayer->Stop();
  isWait = isVideoEnd = false;
  // The opening ends with its movie, which covers the stage until the next scene comes.
  isVideoPlay = type == AdvInfo::ScenarioType::Tutorial;
  if (isVideoPlay)
    Exit();
  else
    videoPanel->SetActive(false);
}
}  // namespace AdvEngine
