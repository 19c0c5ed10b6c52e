#include "scout/popups/scout_page.h"

#include "app/scenes.h"
#include "app/unity_android.h"
#include "net/error_popup_panel.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/scout_draw.h"

REGISTER(ScoutPopupHost, PopupUIBase)
REGISTER(ScoutPage, Component, OnCancelBtnClicked)

void ScoutPopupHost::ShowPage(Ref<Object> page) {
  for (Ref<ScoutPage> other : GetObject().AllBelow<ScoutPage>(WithHidden)) other->GetObject().SetActive(false);
  page->Parent()->SetActive(true);
  page->SetActive(true);
  PopUpInAnimation();
  Show();
}

void ScoutPopupHost::PopUpInAnimation() {
  Ref<Animator> animator = Get<Animator>("..");
  animator->SetEnabled(true);
  animator->Play("In", 0, 0);
}

void ScoutPopupHost::PopUpOutAnimation() {
  Ref<Animator> animator = Get<Animator>("..");
  animator->Play("Out", 0, 0);
  StartTask(ReportEnd(animator));
}

Task ScoutPopupHost::ReportEnd(Ref<Animator> animator) {
  co_await NextFrame();
  co_await Until([animator] { return animator->State().time >= 1; });
  Log::Debug("AnimationEnd");
}

Ref<ScoutPopupHost> ScoutPage::Host() { return GetObject().GetAbove<ScoutPopupHost>(); }

void ScoutPage::OnEnable() {
  const Callback<void()> cancel{this, &ScoutPage::OnCancelBtnClicked};
  tapOutside_.WindowOpens();
  Host()->PopupBlack()->clicked.Set({this, [this] {
    if (tapOutside_.Counts()) OnCancelBtnClicked();
  }});
  UnityAndroid::StackEscapeCallback(cancel);
}

void ScoutPage::OnDisable() {
  ReleaseBackKey();
  CanCancelBtn = true;
}

void ScoutPage::ReleaseBackKey() { UnityAndroid::ReleaseEscapeCallback({this, &ScoutPage::OnCancelBtnClicked}); }

void ScoutPage::Remember(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  scoutData = scout;
  gachaInfo = option;
  confirmed_ = false;
  if (RestrictionObj) RestrictionObj->SetActive(false);
}

void ScoutPage::OnCancelBtnClicked() { Close(); }

void ScoutPage::Close() {
  if (!CanCancelBtn) return;
  CanCancelBtn = false;
  Host()->ClosePopUp();
  StartTask(CloseSoon());
}

Task ScoutPage::CloseSoon() {
  co_await Seconds(kCloseSeconds);
  Host()->OnCloseBtnClicked();
  GetObject().SetActive(false);
  GetObject().Parent()->SetActive(false);
}

void ScoutPage::Draw(ScoutData::Choice choice) {
  if (confirmed_ || !CanCancelBtn || !gachaInfo) return;
  if (ScoutDraw::RefuseExpired(*scoutData, errorPopupPanel)) return;
  confirmed_ = true;
  if (RestrictionObj) RestrictionObj->SetActive(true);
  if (GetObject().GetAbove<ScoutActScene>()) {
    StartTask(DrawAgain(choice));
    return;
  }
  gachaInfo->OnScout(choice);
  Close();
}

Task ScoutPage::DrawAgain(ScoutData::Choice choice) {
  if (co_await ScoutDraw::Send(scoutData, gachaInfo, choice)) {
    // Or the result would offer a draw that the server refuses.
    if (gachaInfo->LimitType != ScoutData::UseLimitType::NONE) ++gachaInfo->UsedValue;
    GetObject().GetAbove<ScoutActScene>()->Initialize();
  }
  Close();
}

void ScoutPage::GoToShop(MenuInfo::Shop page) {
  auto& menu = SceneInfoManager::GetSceneInfo<MenuInfo>();
  menu.Init();
  menu.SetMenu(MenuInfo::Menu::Shop);
  menu.SetShop(page);
  menu.SetReturnBtn(MenuInfo::ReturnBtn::SCOUT);
  AppSceneManager::ChangeScene<MenuTopScene>();
}
