#pragma once
#include "app/team_info.h"

// The teams introduce themselves, a page each with a text and a voice, above a gauge. The first page is the park's.
class ResourceLoadingUI : public Component {
 public:
  FIELDS(BeforeSwitchingGo, AfterSwitchingGo, ProgressBarGo, TouchScreenGo)
  Ref<Object> BeforeSwitchingGo;  // the page that is left
  Ref<Object> AfterSwitchingGo;   // the page that comes
  Ref<Object> ProgressBarGo;
  Ref<Object> TouchScreenGo;  // in place of the gauge when it is full

  // 0 to 1.
  void UpdateProgressBar(float ratio);

  void OnLeftArrowBtnClicked() { Turn(-1); }

  void OnRightArrowBtnClicked() { Turn(1); }

 protected:
  void OnEnable() override;

 private:
  void Turn(int by);

  int currentTeamIndex_ = 0;
};

// The lines of text of a loading screen.
class FullScreenLoadingUI : public Component {
 public:
  FIELDS(LineText)
  std::vector<Ref<Text>> LineText;
};
