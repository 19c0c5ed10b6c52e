#include "park/area/old/area_lv_up_ui.h"

#include <algorithm>

#include "park/area/area_info.h"

REGISTER(AreaLvUpUI, AppFw::PanelBase, OnLvUpBtnClicked)

constexpr int kFramesUntilPrompt = 120;

void AreaLvUpUI::OnLvUpBtnClicked() {
  const AreaInfo* area = AreaInfoManager::instance().GetAreaInfo(TeamType);
  if (area && area->IsCanLvUp()) Show();
}

Task AreaLvUpUI::DoAwake() { co_await NextFrame(); }

Task AreaLvUpUI::OnBusiness() {
  initializeBgImage();
  isPlayTouchScreen = false;
  startToClose = false;
  TouchScreenGo->SetActive(false);
  TouchScreenAnimator->SetEnabled(false);
  startFrameCount = Clock::frame;
  playAnimator("In");
  co_await NextFrame();
}

void AreaLvUpUI::initializeBgImage() {
  const std::string team = TeamInfo::GetTeamName(TeamType, false);
  TeamBackgroundImage->picture = Picture::Find("Images/Park/AreaLvUpBg/AreaLvUpBg" + team);
}

void AreaLvUpUI::playAnimator(std::string_view stateName) {
  for (const Ref<Animator>& animator : PlayAnimatorList) animator->Play(stateName, 0, 0);
}

void AreaLvUpUI::DoUpdate() {
  if (!isPlayTouchScreen) {
    if (Clock::frame - startFrameCount < kFramesUntilPrompt) return;
    isPlayTouchScreen = true;
    TouchScreenGo->SetActive(true);
    TouchScreenAnimator->SetEnabled(true);
  } else if (!startToClose && TouchScreenAnimator->State().name == "Loop" && Pointer::Pressed()) {
    startToClose = true;
    StartTask(startToCloseIEnuator());
  }
}

Task AreaLvUpUI::startToCloseIEnuator() {
  playAnimator("Out");
  const auto isLeaving = [](const Ref<Animator>& animator) {
    return animator->State().name == "Out" && animator->State().time < 1;
  };
  do co_await NextFrame();
  while (std::ranges::any_of(PlayAnimatorList, isLeaving));
  Hide();
}
