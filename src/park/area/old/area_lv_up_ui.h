#pragma once
#include "app/panel_base.h"
#include "app/team_info.h"

// A full-screen cheer for an area's new level, closed by a tap. The areas themselves use CommonAreaActEffect.
class AreaLvUpUI : public AppFw::PanelBase {
 public:
  FIELDS(TeamType, PlayAnimatorList, TeamBackgroundImage, TouchScreenGo, TouchScreenAnimator, BeforeLvText, AfterLvText,
         AreaNameText)

  // Shows the panel when its team's area can rise.
  void OnLvUpBtnClicked();

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  ::TeamType TeamType = ::TeamType::PELMORA;

 private:
  void initializeBgImage();
  void playAnimator(std::string_view stateName);
  Task startToCloseIEnuator();

  std::vector<Ref<Animator>> PlayAnimatorList;  // "In", "Out"
  Ref<Image> TeamBackgroundImage;
  Ref<Object> TouchScreenGo;
  Ref<Animator> TouchScreenAnimator;                               // a tap counts in its state "Loop"
  std::vector<Ref<Text>> BeforeLvText, AfterLvText, AreaNameText;  // they read what the markup says

  bool isPlayTouchScreen = false, startToClose = false;
  std::uint64_t startFrameCount = 0;
};
