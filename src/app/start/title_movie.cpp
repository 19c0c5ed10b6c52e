// The title's film: over the whole screen, with music of its own and a way out at any time.
#include "app/scenes.h"
#include "app/start/slide_in_menu.h"
#include "app/start/title_menu.h"
#include "app/start/title_panel.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "net/network_config.h"
#include "ui/pop_up_manager.h"

namespace {
constexpr const char* sheet = "Sound_OnROM";

void PlayMusic(const char* cue) {
  AudioManager::GetPlayer(sheet)->Pause(false);
  for (const char* other : {"BGM_Title", "BGM_Movie"}) AudioManager::StopPlayback(sheet, other);
  AudioManager::PlayOnRom(sheet, cue);
}
}  // namespace

void TitlePanel::callback_TitleMenu() {
  PopUpManager::OpenPopUp<PopupTitleMenu>(PopUpManager::PopUpType::TitleMenu)
      ->OpenTitleMenuPopUp({this, &TitlePanel::PlayMovie});
}

void TitlePanel::ForgetMovie() {
  video_->Stop();
  video_->target = {};
  video_->url = "";
  VideoRawImage->texture = {};
}

void TitlePanel::PrepareMovie(Callback<void()> prepared) {
  video_->Stop();
  video_->target = {};
  video_->url = Network::NetworkConfig::GetAssetBundleURL() + "/as/video/pv2.mp4";
  video_->loop = true;
  video_->prepared.Set(std::move(prepared));
  video_->loopPoint.Set({this, &TitlePanel::EndProcess});
  video_->Prepare();
}

void TitlePanel::EndProcess() { isMovieEnd_ = true; }

void TitlePanel::PlayMovie() { movie_ = TaskManager::StartCoroutine(ShowMovie()); }

Task TitlePanel::ShowMovie() {
  ForgetMovie();
  menuMove->GetObject().SetActive(true);
  moveBack->SetActive(true);
  UIRoot->SetActive(false);
  TitleBgGo->SetActive(false);
  // From the start: the film may be long in coming.
  UnityAndroid::StackEscapeCallback({this, &TitlePanel::OnMenuMoveBackGraoundClickded});
  co_await NextFrame();
  PlayMusic("BGM_Movie");
  Answer<> prepared;
  PrepareMovie(prepared);
  co_await prepared;
  co_await CallbackVideoPlayer();
}

// The film is ready: it plays to its end.
Task TitlePanel::CallbackVideoPlayer() {
  co_await Until([] { return !PopUpManager::isExistOpenPopup(); });  // the player may be asked whether to skip it
  menuMove->texture = video_->target;
  menuMove->Get<Rect>()->size = video_->Size();
  isMovieEnd_ = false;
  video_->Play();
  co_await Until([this] { return isMovieEnd_; });
  UnityAndroid::ReleaseEscapeCallback({this, &TitlePanel::OnMenuMoveBackGraoundClickded});
  co_await BackToTitle();
  LeaveMovie();
  callback_TitleMenu();
}

Task TitlePanel::BackToTitle() {
  video_->Stop();
  menuMove->GetObject().SetActive(false);
  moveBack->SetActive(false);
  UIRoot->SetActive(true);
  co_await NextFrame();
  PlayMove();
}

// Behind the title, at rest until the next time.
void TitlePanel::PlayMove() {
  PrepareMovie({this, [this] { StartTask(Video_prepareCompleted()); }});
}

Task TitlePanel::Video_prepareCompleted() {
  co_await Until([this] { return !ScreenTransitionAnimator || ScreenTransitionAnimator->State().time >= 1; });
  VideoRawImage->texture = video_->target;
}

void TitlePanel::LeaveMovie() {
  TitleBgGo->SetActive(true);
  PlayMusic("BGM_Title");
}

void TitlePanel::OnMenuMoveBackGraoundClickded() {
  if (!movie_.Running() || PopUpManager::isExistOpenPopup()) return;
  video_->Pause();
  AudioManager::GetPlayer(sheet)->Pause(true);
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::TitleMoveSkip, {this, &TitlePanel::callback_Close},
                          {this, &TitlePanel::callback_Skip});
}

void TitlePanel::callback_Close() {
  video_->Play();
  AudioManager::GetPlayer(sheet)->Pause(false);
}

void TitlePanel::callback_Skip() {
  movie_.Stop();
  TaskManager::StartCoroutine(BackToTitle());
  UnityAndroid::ReleaseEscapeCallback({this, &TitlePanel::OnMenuMoveBackGraoundClickded});
  LeaveMovie();
  PopUpManager::SwitchPopUp<PopupTitleMenu>(PopUpManager::PopUpType::TitleMenu)
      ->OpenTitleMenuPopUp({this, &TitlePanel::PlayMovie});
}

// ---- the menu that slides in ----------------------------------------------------------------------------------------

void TitlePanel::OnMenuBtnClicked() { SlideInMenu::Open(Get<Animator>(), MenuGo); }

Task TitlePanel::OnCancelBtnClicked() { return SlideInMenu::Close(Get<Animator>(), MenuGo); }

void TitlePanel::OnMovieBtnClicked() {
  state_ = titleState::MOVIE_PLAY;
  UIRoot->SetActive(false);
  video_->Stop();
  video_->Play();
  StartTask(OnCancelBtnClicked());
}

void TitlePanel::OnBackgroundClicked() {
  if (state_ == titleState::MOVIE_PLAY) {
    state_ = titleState::DEFAULT;
    UIRoot->SetActive(true);
    return;
  }
  AudioManager::PreLoadAdb("BGM_Park");
  AudioManager::PreLoadAdb("SE_Common");
  ForgetMovie();
  Scene()->ChangeScene(ClassName<MyRoomScene>());
}
