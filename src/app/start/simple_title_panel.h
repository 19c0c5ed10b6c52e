#pragma once
#include "app/panel_base.h"

// A simpler title: the park's film runs behind it with its own sound, and a tap leads straight into the room, without
// terms, preload or tutorial. No scene of the game uses it.
class PopUpTitleMoveSkipCheck : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(titleState, DEFAULT, MOVIE_PLAY)
  FIELDS(VideoRawImage, menuMove, MenuGo, UIRoot, ScreenTransitionAnimator, userIDText, titleMenuButton)
  Ref<RawImage> VideoRawImage, menuMove;  // the film behind the title, and in full size
  Ref<Object> MenuGo, UIRoot;
  Ref<Animator> ScreenTransitionAnimator;  // may be absent
  Ref<Text> userIDText;
  Ref<Button> titleMenuButton;

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoStart() override;

  // A tap on the title.
  void Login();

  // A tap on the film in full size stops it.
  void OnMenuMoveBackGraoundClickded();

  void OnMenuBtnClicked();
  Task OnCancelBtnClicked();
  void OnMovieBtnClicked();
  void OnBackgroundClicked();
  void OnTakeOverBtnClicked();

 private:
  Task PlayMove(Ref<RawImage> screen, bool loop);
  Task LogIn();
  void callback_TitleMenu();
  void PlayMenuMovie();
  void EnterRoom();

  titleState state_ = titleState::DEFAULT;
  Ref<VideoPlayer> video_;
  TaskHandle movie_, login_;
};
