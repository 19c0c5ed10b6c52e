#pragma once
#include "app/panel_base.h"
#include "assets/audio_manager.h"

namespace AdvEngine {
class AdvPanelBase;

// The menu in a scenario's corner: auto mode, a clear view, backlog, options, skip.
class Menu : public AppFw::PanelBase {
 public:
  MEMBER_ENUM(MenuState, Close, Open)
  FIELDS(autoButton, autoButtonCover, autoIcon, hideUIList, AdvPanel, logContent)

  Task DoAwake() override;
  Task OnBusiness() override;

  // Folds it out, or in.
  void OnClickMenuButton();

  void SetAutoButtonActive(bool isAuto);
  void OnClickAutoButton();

  // Takes the windows and buttons away, or brings them back.
  void OnClickHidden();

  void OnClickLog();
  void OnClickOption();
  void OnClickSkip();

  // The player has confirmed the skip. A new player still gets the opening's movie.
  void OKSkip();

  MenuState menuState = MenuState::Close;
  bool IsAuto = false, IsHide = false;
  Ref<Object> logContent;  // the backlog's entries lie below it

 private:
  Ref<Object> autoButton, autoButtonCover, autoIcon;
  std::vector<Ref<Group>> hideUIList;
  Ref<AdvPanelBase> AdvPanel;
};

// Popup AdvSkip: asks before a scenario is skipped.
class AdvSkip : public Component {
 public:
  FIELDS()
  void OKSkip();
  void CancelSkip();
};

// Popup MovieSkip, over a scenario's movie that has been paused for it.
class MovieSkip : public Component {
 public:
  FIELDS()

  // Right after it was opened. sound: may be none. end: ends the movie.
  void SetVideo(Ref<VideoPlayer> video, Ref<Button> videoButton, Shared<SheetPlayer> sound, Callback<void()> end);

  void OnOkBtn();

  // Also the cross, the back key and a tap outside.
  void OnCancelBtn();

 private:
  Ref<VideoPlayer> videoPlayer;
  Ref<Button> videolBtn;  // none: there is nothing to answer
  Shared<SheetPlayer> videoSE;
  Callback<void()> endAction;
};
}  // namespace AdvEngine
