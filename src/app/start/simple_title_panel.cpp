#include "app/start/simple_title_panel.h"

#include "app/account.h"
#include "app/scenes.h"
#include "app/start/slide_in_menu.h"
#include "app/start/title_menu.h"
#include "app/time_info.h"
#include "home/account/data_migration.h"
#include "net/network_config.h"
#include "ui/pop_up_manager.h"

REGISTER(PopUpTitleMoveSkipCheck, AppFw::PanelBase, Login, OnMenuMoveBackGraoundClickded, OnMenuBtnClicked,
         OnCancelBtnClicked, OnMovieBtnClicked, OnBackgroundClicked, OnTakeOverBtnClicked)

Task PopUpTitleMoveSkipCheck::DoAwake() { co_await NextFrame(); }

Task PopUpTitleMoveSkipCheck::OnBusiness() {
  state_ = titleState::DEFAULT;
  co_await NextFrame();
}

void PopUpTitleMoveSkipCheck::DoStart() {
  menuMove->GetObject().SetActive(false);
  movie_ = StartTask(PlayMove(VideoRawImage, true));
  const std::string id = APIManager::userId();
  userIDText->text = id.empty() ? "" : "ID：" + id;
  titleMenuButton->clicked.Set({this, &PopUpTitleMoveSkipCheck::callback_TitleMenu});
}

// In place of the film that ran before.
Task PopUpTitleMoveSkipCheck::PlayMove(Ref<RawImage> screen, bool loop) {
  if (video_) Destroy(video_->GetObject());
  VideoRawImage->texture = {};
  video_ = Object::Create("VideoPlayer")->Add<VideoPlayer>();
  video_->url = Network::NetworkConfig::GetURL() + "/raw/video/pv2.mp4";
  video_->loop = loop;
  video_->sound = true;
  Answer<> prepared;
  video_->prepared.Set(prepared);
  video_->Prepare();
  co_await prepared;
  co_await Until([this] { return !ScreenTransitionAnimator || ScreenTransitionAnimator->State().time >= 1; });
  screen->texture = video_->target;
  video_->Play();
}

void PopUpTitleMoveSkipCheck::Login() {
  if (!login_.Running()) login_ = StartTask(LogIn());
}

Task PopUpTitleMoveSkipCheck::LogIn() {
  const auto login = co_await Account::LogIn();
  if (!login) co_return;
  TimeInfo::SetServerTime(login->server_time);
  Account::Keep(*login);
  EnterRoom();
}

void PopUpTitleMoveSkipCheck::EnterRoom() {
  movie_.Stop();
  if (video_) video_->Stop();
  VideoRawImage->texture = {};
  Scene()->ChangeScene(ClassName<MyRoomScene>());
}

void PopUpTitleMoveSkipCheck::callback_TitleMenu() {
  PopUpManager::OpenPopUp<PopupTitleMenu>(PopUpManager::PopUpType::TitleMenu)
      ->OpenTitleMenuPopUp({this, &PopUpTitleMoveSkipCheck::PlayMenuMovie});
}

void PopUpTitleMoveSkipCheck::PlayMenuMovie() {
  movie_.Stop();
  menuMove->GetObject().SetActive(true);
  UIRoot->SetActive(false);
  movie_ = StartTask(PlayMove(menuMove, false));
}

// And leads back to the title, whose buttons were hidden for it.
void PopUpTitleMoveSkipCheck::OnMenuMoveBackGraoundClickded() {
  movie_.Stop();
  UIRoot->SetActive(true);
  DoStart();
}

void PopUpTitleMoveSkipCheck::OnMenuBtnClicked() { SlideInMenu::Open(Get<Animator>(), MenuGo); }

Task PopUpTitleMoveSkipCheck::OnCancelBtnClicked() { return SlideInMenu::Close(Get<Animator>(), MenuGo); }

void PopUpTitleMoveSkipCheck::OnMovieBtnClicked() {
  state_ = titleState::MOVIE_PLAY;
  UIRoot->SetActive(false);
  video_->Stop();
  video_->Play();
  StartTask(OnCancelBtnClicked());
}

void PopUpTitleMoveSkipCheck::OnBackgroundClicked() {
  if (state_ == titleState::DEFAULT) return EnterRoom();
  state_ = titleState::DEFAULT;
  UIRoot->SetActive(true);
}

void PopUpTitleMoveSkipCheck::OnTakeOverBtnClicked() {
  PopUpManager::OpenPopUp<DataMigrationMenuPopup>(PopUpManager::PopUpType::DataMigrationMenu)->Initialize();
}
