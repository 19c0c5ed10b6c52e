#include "scenario/player/menu.h"

#include "app/unity_android.h"
#include "home/menu/popup_option.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/player/backlog.h"
#include "ui/pop_up_manager.h"

REGISTER(AdvEngine::Menu, AppFw::PanelBase, OnClickMenuButton, OnClickAutoButton, OnClickHidden, OnClickLog,
         OnClickOption, OnClickSkip)
REGISTER(AdvEngine::AdvSkip, Component, OKSkip, CancelSkip)
REGISTER(AdvEngine::MovieSkip, Component, OnOkBtn, OnCancelBtn)

namespace AdvEngine {
using PopUpType = PopUpManager::PopUpType;

Task Menu::DoAwake() { co_await NextFrame(); }

Task Menu::OnBusiness() { co_await NextFrame(); }

void Menu::OnClickMenuButton() {
  menuState = menuState == MenuState::Close ? MenuState::Open : MenuState::Close;
  Get<Animator>()->Play(menuState == MenuState::Open ? "In" : "Out", 0, 0);
}

void Menu::SetAutoButtonActive(bool isAuto) {
  IsAuto = isAuto;
  autoButton->SetActive(!isAuto);
  autoButtonCover->SetActive(isAuto);
  autoIcon->SetActive(isAuto);
}

void Menu::OnClickAutoButton() { SetAutoButtonActive(!IsAuto); }

void Menu::OnClickHidden() {
  SetAutoButtonActive(false);
  IsHide = !IsHide;
  for (Ref<Group> group : hideUIList) {
    group->opacity = IsHide ? 0 : 1;
    group->interactive = group->catches = !IsHide;
  }
}

void Menu::OnClickLog() {
  SetAutoButtonActive(false);
  PopUpManager::OpenPopUp<AdvLog>(PopUpType::AdvLog)->Initialize();
}

void Menu::OnClickOption() {
  SetAutoButtonActive(false);
  PopUpManager::OpenPopUp<PopupOption>(PopUpType::Option)->Initialize();
}

void Menu::OnClickSkip() {
  SetAutoButtonActive(false);
  PopUpManager::OpenPopUp(PopUpType::AdvSkip);
}

void Menu::OKSkip() {
  if (!AdvPanel) return;
  if (AdvPanel->type == AdvInfo::ScenarioType::Tutorial && AdvPanel->IsMovie())
    AdvPanel->PlayMovie();
  else
    AdvPanel->Exit();
}

// ---- skipping a scenario --------------------------------------------------------------------------------------------

void AdvSkip::OKSkip() {
  Ref<Menu> menu = Find<Menu>(WithHidden);
  PopUpManager::ClosePopUp(0, {menu, [menu] { menu->OKSkip(); }});
}

void AdvSkip::CancelSkip() { PopUpManager::ClosePopUp(0); }

// ---- skipping a movie -----------------------------------------------------------------------------------------------

// The title shows the same window with answers of its own, so the markup binds no button.
void MovieSkip::SetVideo(Ref<VideoPlayer> video, Ref<Button> videoButton, Shared<SheetPlayer> sound,
                         Callback<void()> end) {
  videoPlayer = video;
  videolBtn = videoButton;
  videoSE = sound;
  endAction = end;
  const Callback<void()> ok{this, &MovieSkip::OnOkBtn}, cancel{this, &MovieSkip::OnCancelBtn};
  for (auto [name, answer] : {std::pair{"OkBtn", ok}, {"CancelBtn", cancel}, {"CloseBtn", cancel}}) {
    Ref<Button> button = Get<Button>(name);
    if (!button) continue;
    button->clicked.Remove(answer);
    button->clicked.Add(answer);
  }
  PopUpManager::SetOutBtnAction(cancel);
  UnityAndroid::ReleaseEscapeCallback();
  UnityAndroid::StackEscapeCallback(cancel);
}

void MovieSkip::OnOkBtn() {
  if (!std::exchange(videolBtn, {})) return;
  PopUpManager::ClosePopUp(0);
  videoPlayer->url.clear();
  endAction();
  if (!videoSE) return;
  videoSE->Stop();
  videoSE->Pause(false);  // the sheet has other sounds too
}

void MovieSkip::OnCancelBtn() {
  Ref<Button> button = std::exchange(videolBtn, {});
  if (!button) return;
  button->interactable = true;
  videoPlayer->Play();
  if (videoSE) videoSE->Pause(false);
  PopUpManager::ClosePopUp(0);
}
}  // namespace AdvEngine
