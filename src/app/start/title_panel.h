#pragma once
#include "app/panel_base.h"
#include "net/records/replies.h"
#include "rewards/mission_notice.h"

// The title: settles which servers and which list of bundles this run uses, logs the player in at a tap, and plays the
// park's film.
class TitlePanel : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(titleState, DEFAULT, MOVIE_PLAY)
  FIELDS(VideoRawImage, menuMove, moveBack, MenuGo, UIRoot, ScreenTransitionAnimator, TitleBgGo, tutorialToggle,
         userIDText, titleMenuButton, versionText)
  Ref<RawImage> VideoRawImage, menuMove;            // the film at rest behind the title, and in full size
  Ref<Object> moveBack, MenuGo, UIRoot, TitleBgGo;  // MenuGo: a menu that slides in, may be absent
  Ref<Animator> ScreenTransitionAnimator;
  Ref<Toggle> tutorialToggle;  // for developers: off skips the tutorial
  Ref<Text> userIDText, versionText;
  Ref<Button> titleMenuButton;

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // A tap on the title.
  void Login();

  void StartTutorial(bool on);

  // A tap on the film, or the back key: whether to skip it.
  void OnMenuMoveBackGraoundClickded();

  void OnMenuBtnClicked();
  Task OnCancelBtnClicked();
  void OnMovieBtnClicked();
  void OnBackgroundClicked();
  void OnTakeOverBtnClicked();

 private:
  Task PrepareRun();
  TaskOf<bool> PrepareBundleList(std::string hash);
  void SetUp(const std::string& hash);
  Task PlayTitleMusic();

  Task ExecuteLogin();
  void Cheer();
  void SetControls(bool on);

  void HideUI() { SetControls(false); }

  void AskForTerms(int agreed, bool isTutorial);
  Task Preload(bool isTutorial);
  Task GoOn(bool isTutorial);
  void ForgetMovie();

  void callback_TitleMenu();
  void PlayMovie();
  Task ShowMovie();
  Task CallbackVideoPlayer();
  void EndProcess();
  Task BackToTitle();
  void LeaveMovie();
  void callback_Skip();
  void callback_Close();
  void PrepareMovie(Callback<void()> prepared);
  void PlayMove();
  Task Video_prepareCompleted();

  titleState state_ = titleState::DEFAULT;
  std::optional<std::string> userID_;  // none until the title is set up, "" for a player without an account
  bool tutorial_ = true, isLoginConnect_ = false, preloadStarted_ = false;
  bool isSlow_ = false;  // the servers should have answered by now
  Ref<VideoPlayer> video_;
  bool isMovieEnd_ = false;
  TaskHandle movie_;
  Hold missionsIgnored_;  // until the first scene begins
};
