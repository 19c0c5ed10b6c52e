#include "park/area/common_area_act_effect.h"

#include <fmt/format.h>

#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "park/stage/spine_manager.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "ui/showing.h"

REGISTER(Common::CommonAreaActEffect, Component)
REGISTER(Common::AreaLevelUpAnimation, Component, Hide)

namespace Common {
static constexpr int kFramesUntilTap = 20, kFramesOfLeaving = 30;

void CommonAreaActEffect::ShowAreaLevelUp(Callback<void()> storyPopupAct) {
  storyPopup = storyPopupAct;
  backKeyRests_ = UnityAndroid::HoldEscape();  // it would close what lies unseen below
  ShowArea(scene->AreaInfo().GetAreaLevel(), {this, &CommonAreaActEffect::Hide});
}

void CommonAreaActEffect::TutorialShowAreaLevelUp() { ShowArea(2, {this, &CommonAreaActEffect::OnTutorialTap}); }

void CommonAreaActEffect::ShowArea(int level, Callback<void()> onTap) {
  AssetBundleManager::GetTexture(
      fmt::format("Assets/AssetBundle/Images/Park/AreaLvUpBg/AreaLvUpBg{}.png", scene->AreaPk()), areaBgImage);
  areaName->text = TeamInfo::GetTeamAreaName(scene->teamType);
  mainAttractionBefor->text = std::to_string(level - 1);
  mainAttractionAfter->text = std::to_string(level);
  Begin(true, onTap);
}

void CommonAreaActEffect::ShowAttractionLevelUp(const std::string& name, int level, const std::string& imagePath,
                                                bool isMainAttraction) {
  const int stall = scene->CurrentTimeAttractionIndex;
  const int shown = isMainAttraction ? 0 : stall == 0 ? 1 : 2;
  ShowOnly(attractionImage, shown);
  AssetBundleManager::GetTexture(
      isMainAttraction ? AreaLook::MainAttractionPicture(imagePath) : AreaLook::TimeAttractionPicture(stall, imagePath),
      attractionImage[std::size_t(shown)]->Get<Image>());
  timeAttractionName->text = name;
  timeAttractionBefor->text = std::to_string(level - 1);
  timeAttractionAfter->text = std::to_string(level);
  backKeyRests_ = UnityAndroid::HoldEscape();
  Begin(false, {this, &CommonAreaActEffect::Hide});
}

void CommonAreaActEffect::Begin(bool ofArea, Callback<void()> onTap) {
  StopTasks();
  HideAll();
  (ofArea ? areaLevelUp : attractionLevelUp)->SetActive(true);
  footerRests_ = HeaderController::HoldFooter();
  AudioManager::Play("SE_Common", ofArea ? "SE_AreaLvUP" : "SE_AttractionLvUP");
  button->GetObject().SetActive(true);
  button->clicked.Clear();
  StartTask(Arm(onTap));
}

Task CommonAreaActEffect::Arm(Callback<void()> onTap) {
  co_await Frames(kFramesUntilTap);
  button->clicked.Set(onTap);
}

void CommonAreaActEffect::Hide() { StartTask(Leave()); }

Task CommonAreaActEffect::Leave() {
  button->GetObject().SetActive(false);
  for (auto& animator : lvUpAnimator) animator->Play("Out", 0, 0);
  co_await Frames(kFramesOfLeaving);
  HideAll();
  backKeyRests_ = {};
  AudioManager::Play("SE_Common", "Lv_BGM_Reset");
  std::exchange(storyPopup, {})();
}

void CommonAreaActEffect::HideAll() {
  button->GetObject().SetActive(false);
  areaLevelUp->SetActive(false);
  attractionLevelUp->SetActive(false);
  footerRests_ = {};
}

void CommonAreaActEffect::OnTutorialTap() {
  TutorialHide();
  auto goOn = [] {
    if (auto guide = Find<TutorialAdv>(WithHidden)) guide->NextEvent(true);
  };
  StartTask(WaitTime(0, {this, goOn}));
}

void CommonAreaActEffect::TutorialHide() {
  Clock::scale = 0;
  scene->spineManager->ShowSpineUnitList();
  HideAll();
  AudioManager::Play("SE_Common", "Lv_BGM_Reset");
}

Task CommonAreaActEffect::WaitTime(float time, Callback<void()> action) {
  co_await RealSeconds(time);
  action();
}
}  // namespace Common
