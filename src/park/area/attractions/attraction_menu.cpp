#include "park/area/attractions/attraction_menu.h"

#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_pop_up.h"
#include "park/area/popups/boost_result_popup.h"
#include "park/area/popups/info_pop_up.h"
#include "park/area/popups/level_up_pop_up.h"
#include "park/area/popups/reduce_time_attraction_popup.h"
#include "park/stage/spine_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/pop_up_watch.h"
#include "ui/ui_common_utility.h"

REGISTER(Common::AttractionMenuBase, Component)
REGISTER(Common::AttractionMenu, Common::AttractionMenuBase, OnClickBoost, OnClickShort, OnClickLevelUp, OnClickInfo,
         OnClickResult)
REGISTER(Common::TimeAttractionMenu, Common::AttractionMenuBase, OnClickLevelUp, OnClickInfo, OnClickShort)
REGISTER(Common::CommonAreaMenuPanel, AppFw::PanelBase, HideMenu)
REGISTER(Common::ErrorBoost, Common::BasePopup, OnclickResultConfirm)
REGISTER(Common::ResultPopUp, Common::BasePopup, ReBoost, Hide)

namespace Common {
using PopUpType = PopUpManager::PopUpType;

// ---- both menus -----------------------------------------------------------------------------------------------------
void AttractionMenuBase::Open(Ref<Animator> attraction) {
  const bool changes = select && animator != attraction;
  if (changes) Close();  // for the other stall it goes and comes again
  animator = attraction;
  if (otherMenu->Select()) {
    GetObject().SetActive(false);
    otherMenu->Close({this, [this] { GetObject().SetActive(select); }});
  } else {
    GetObject().SetActive(true);
  }
  SetSelect(true);
  *SpineManager::IsDontTouch = true;
  AudioManager::Play("SE_Common", "SE_AreaWindowIn");
}

void AttractionMenuBase::SetSelect(bool open) {
  if (std::exchange(select, open) == open) return;
  GetObject().GetOrAdd<Group>()->interactive = open;
  if (open)
    UnityAndroid::StackEscapeCallback({this, &AttractionMenuBase::OnBackKey});
  else
    UnityAndroid::ReleaseEscapeCallback({this, &AttractionMenuBase::OnBackKey});
}

void AttractionMenuBase::OnBackKey() { Hide(); }

void AttractionMenuBase::Hide() { Hide({}); }

void AttractionMenuBase::Hide(Callback<void()> act) {
  if (!select) return;
  Close(act);
  *SpineManager::IsDontTouch = false;
}

void AttractionMenuBase::Close(Callback<void()> act) {
  SetSelect(false);
  if (animator) animator->Play("Default");
  if (!GetObject().Active()) return act();  // it was still waiting for the other one to go
  auto slidOut = [this, act] {
    act();
    OnSlidOut();
  };
  popUpAnimation->Hide({this, slidOut});
}

void AttractionMenuBase::OnSlidOut() {
  if (select)
    popUpAnimation->Show();
  else
    GetObject().SetActive(false);
}

void AttractionMenuBase::ShowLevel(const AttractionInfoBase& attraction) {
  name->text = attraction.GetName();
  level->text = AreaLook::Level(attraction.Level);
  const bool atTop = attraction.Level >= attraction.MaxLevel;
  levelUpButton->GetObject().SetActive(!atTop);
  levelUpOffButton->SetActive(atTop);
  levelMaxObject->SetActive(atTop);
}

// ---- the main attraction --------------------------------------------------------------------------------------------
void AttractionMenu::Show(Ref<Animator> attraction) {
  Open(attraction);
  const AttractionInfo& model = scene->AttractionInfo();
  ShowLevel(model);
  if (model.GetState() == MainAttractionState::Default) ShowButtons(model.CanBoost(), !model.CanBoost(), false);
  if (model.GetState() == MainAttractionState::Boost) ShowButtons(false, false, true);
}

void AttractionMenu::ShowButtons(bool boost, bool lacksTickets, bool shorten) {
  if (boostButton) boostButton->GetObject().SetActive(boost);  // the tutorial replaces it by one of its own
  boostDisableButton->SetActive(lacksTickets);
  boostAttention->SetActive(lacksTickets);
  shortButton->SetActive(shorten);
}

void AttractionMenu::OnClickBoost() {
  Hide();
  BoostPopUp::Offer(scene);
}

void AttractionMenu::OnClickShort() { OnClickBoost(); }

void AttractionMenu::OnClickLevelUp() {
  Hide();
  PopUpManager::OpenPopUp<LevelUpPopUp>(PopUpType::AttractionLvUp)->ShowMainAttraction(scene, scene->effect);
}

void AttractionMenu::OnClickInfo() {
  Hide();
  PopUpManager::OpenPopUp<InfoPopUp>(PopUpType::MainAttraction)->ShowMainAttraction(scene);
}

void AttractionMenu::OnClickResult() {
  Hide();
  PopUpManager::OpenPopUp<BoostResultPopup>(PopUpType::BoostResult)->Show(std::nullopt, scene, scene->effect);
}

void AttractionMenu::TutorialShow(Ref<Animator> attraction, int state) {
  Open(attraction);
  ShowLevel(scene->AttractionInfo());
  level->text = AreaLook::Level(1);
  ShowButtons(state == BoostPopUp::kWithTicket, false, state == BoostPopUp::kWithDiamonds);
}

void AttractionMenu::TutorialOnClickBoost(int state) {
  if (state != BoostPopUp::kWithDiamonds) TutorialHide();
  PopUpManager::OpenPopUp<BoostPopUp>(PopUpType::ReduceBoost)->TutorialShow(scene, scene->effect, state);
  PopUpManager::RemoveOutSideButton();
}

void AttractionMenu::TutorialHide() { Close(); }

// ---- time attractions -----------------------------------------------------------------------------------------------
void TimeAttractionMenu::Show(int stall, Ref<Animator> attraction) {
  Open(attraction);
  index = stall;
  const TimeAttractionInfo& model = scene->CurrentTimeAttraction();
  ShowLevel(model);
  const bool mayFill = model.CanShort() == 0;
  shortOnButton->SetActive(mayFill);
  shortOffButton->SetActive(!mayFill);
  attention02->SetActive(!mayFill);
  OnUpdate();
}

void TimeAttractionMenu::OnUpdate() {
  const TimeSpan left = GeStocktRemainingTime();
  const bool pending = left > TimeSpan{};
  timer->GetObject().Parent()->SetActive(pending);
  if (pending) SetTime(UICommonUtility::GetRemainingTimeString(left));
}

void TimeAttractionMenu::SetTime(std::string text) { timer->text = std::move(text); }

TimeSpan TimeAttractionMenu::GeStocktRemainingTime() const {
  return scene->TimeAttractionInfo().at(std::size_t(index)).GetNextStockRemainingTime();
}

void TimeAttractionMenu::OnClickLevelUp() {
  Hide();
  PopUpManager::OpenPopUp<LevelUpPopUp>(PopUpType::AttractionLvUp)->ShowTimeAttraction(scene, scene->effect);
}

void TimeAttractionMenu::OnClickInfo() {
  Hide();
  PopUpManager::OpenPopUp<InfoPopUp>(PopUpType::TimeAttraction)->ShowTimeAttraction(index, scene);
}

void TimeAttractionMenu::OnClickShort() {
  Hide();
  PopUpManager::OpenPopUp<ReduceTimeAttractionPopup>(PopUpType::ReduceTimeAttraction)->Show(scene);
}

// ---- the panel ------------------------------------------------------------------------------------------------------
Task CommonAreaMenuPanel::DoAwake() {
  // Menus are drawn over popups, so they leave when anybody opens one.
  PopUpWatch::opened.Add({this, [this](const std::string&) { HideMenu(); }});
  co_await NextFrame();
}

Task CommonAreaMenuPanel::OnBusiness() { co_await NextFrame(); }

void CommonAreaMenuPanel::ShowMainAttraction(Ref<Animator> _anim) {
  Show();
  MainAttraction->Show(_anim);
}

void CommonAreaMenuPanel::ShowTimeAttraction(int index, Ref<Animator> _anim) {
  Show();
  TimeAttraction->Show(index, _anim);
}

void CommonAreaMenuPanel::HideMenu() {
  if (!MainAttraction->Select() && !TimeAttraction->Select()) return;
  MainAttraction->Hide();
  TimeAttraction->Hide();
  AudioManager::Play("SE_Common", "SE_AreaWindowOut");
}

void CommonAreaMenuPanel::TutorialShowMainAttraction(Ref<Animator> _anim, bool state) {
  GetObject().Parent()->Parent()->Child(0)->GetBelow<Button>()->interactable = false;
  Show();
  MainAttraction->TutorialShow(_anim, state);
}

// ---- notes ----------------------------------------------------------------------------------------------------------
void ErrorBoost::OnclickResultConfirm() {
  attractionMenu->OnClickResult();
  Hide();
}

void ResultPopUp::Show(const AttractionInfoBase& info) {
  const auto& levels = info.AttaractionDataList;
  const bool described = info.Level >= 1 && info.Level <= std::ssize(levels);
  name->text = (described ? levels[std::size_t(info.Level - 1)].Name : info.GetName()) + AreaLook::Level(info.Level);
  BasePopup::Show();
}

void ResultPopUp::ReBoost() {
  attractionMenu->OnClickBoost();
  Hide();
}

void ResultPopUp::Hide() {
  BasePopup::Hide();
  attractionMenu->Hide();
}
}  // namespace Common
