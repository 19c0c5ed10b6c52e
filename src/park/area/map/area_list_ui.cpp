#include "park/area/map/area_list_ui.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "home/shell/header_controller.h"
#include "park/area/map/area_buttons.h"

REGISTER(AreaListUI, Component, Toggle, Show, Hide, OnShadeClicked)

void AreaListUI::Toggle() {
  if (AreaListGo->ActiveInTree())
    Hide();
  else
    Show();
}

void AreaListUI::Show() {
  Initialize();
  AreaListGo->SetActive(true);
  tapOutside_.WindowOpens();
  footerRests_ = HeaderController::HoldFooter();
  UnityAndroid::ReleaseEscapeCallback({this, &AreaListUI::Hide});
  if (!hideAnimating) UnityAndroid::StackEscapeCallback({this, &AreaListUI::Hide});
}

void AreaListUI::Hide() {
  if (hideAnimating) return;
  hideAnimating = true;
  UnityAndroid::ReleaseEscapeCallback({this, &AreaListUI::Hide});
  TaskManager::StartCoroutine(PlayOut());
}

void AreaListUI::OnShadeClicked() {
  if (tapOutside_.Counts()) Hide();
}

Task AreaListUI::PlayOut() {
  if (Ref<Animator> animator = AreaListGo->Get<Animator>()) {
    animator->Play("Out", 0, 0);
    co_await Until([animator] { return animator->Finished(); });
  }
  AreaListGo->SetActive(false);
  footerRests_ = {};
  hideAnimating = false;
}

void AreaListUI::Initialize() {
  notificationList.clear();
  areaLevelTextList.clear();
  for (const Ref<Button>& button : AreaButtonList) {
    const std::string name = button->GetObject().name;
    button->clicked.Clear();
    if (AreaButtons::IsArea(name))
      button->clicked.Add({this, [name] {
        AreaButtons::Choose(name);
        ChangeScene<CommonAreaScene>();
      }});
    notificationList.push_back(button->Child("Cmn_AttentionIcon01_AreaMap"));
    notificationList.back()->SetActive(false);
    areaLevelTextList.push_back(button->Get<Text>("LvText"));
  }
  SetNotification();
  ChangeAreaLevel();
}

void AreaListUI::SetNotification() { AreaButtons::MarkRequests(notificationList, AreaButtons::Requests::All); }

void AreaListUI::ChangeAreaLevel() { AreaButtons::ShowLevels(areaLevelTextList); }

int AreaListUI::GetIndexForAreaID(std::int64_t areaID) { return AreaButtons::SlotOf(areaID); }

void AreaListUI::Reload() { AppSceneManager::ReloadScene(); }
