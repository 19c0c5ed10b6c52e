#include "scenario/mini_tutorial.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "app/feature_hooks.h"
#include "app/scene_cover.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assets/asset_bundle_manager.h"
#include "assets/audio_manager.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "ui/pop_up_manager.h"

REGISTER(MiniTutorial, Component, OnclickRightBtn, OnclickLeftBtn, OnclickCloseBtn, OnCancelBtnClicked)
REGISTER(MiniTutorialFerrisWheel, Component, FinishFerrisWheelOpenAnimation)

namespace {
constexpr const char* rootPath = "Assets/AssetBundle/Images/Tutorial/";
constexpr float tipsSpace = 962;  // the width of a page
constexpr int iconSpace = 20;     // from dot to dot
constexpr float kTurnSeconds = .2f;
constexpr float kSwipeDistance = tipsSpace * .125f;  // a shorter swipe springs back

struct HelpSet {
  const char* prefix;  // of its pictures, which count from 1
  int pages;
};

// In the order of MiniTutorialType.
constexpr HelpSet kSets[] = {
    {"", 0},
    {"MiniTutorialRoom_", 3},
    {"MiniTutorialMission_", 2},
    {"MiniTutorialHeroroad_", 2},
    {"MiniTutorialLimit_", 3},
    {"MiniTutorialDeck_", 4},
    {"MiniTutorialPark_", 6},
    {"MiniTutorialStory_", 2},
    {"MiniTutorialEventBattle_", 3},
    {"MiniTutorialEventArea_", 6},
    {"MiniTutorialSummary_", 2},
};

const HelpSet& SetOf(MiniTutorial::MiniTutorialType type) {
  return kSets[std::size_t(type) < std::size(kSets) ? std::size_t(type) : 0];
}
}  // namespace

bool MiniTutorial::OpenOnce(const std::string& screen, MiniTutorialType type, Callback<void()> closed) {
  const std::string key = "MiniTutorial" + screen;
  if (Prefs().Integer(key, -1) != -1) return false;
  Prefs().Set(key, 1);
  Prefs().Save();
  PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)->Initialize(type, closed);
  return true;
}

void FeatureHooks::OpenHelp(int screen, Callback<void()> closed) {
  PopUpManager::OpenPopUp<MiniTutorial>(PopUpManager::PopUpType::MiniTutorial)
      ->Initialize(MiniTutorial::MiniTutorialType(screen), closed);
}

void MiniTutorial::Initialize(MiniTutorialType type, Callback<void()> closed) {
  action = closed;
  anime = GetObject().GetAbove<Animator>();
  if (type != tutorialType) {
    tutorialType = type;
    BuildPages();
  }
  Show();
}

void MiniTutorial::Show() {
  PopUpManager::RemoveOutSideButton();
  StopTasks();
  isScroll = false;
  isClose = false;
  pageCount = 0;
  oldPosX = content->pos.x = 0;
  GetObject().SetActive(true);
  UnityAndroid::StackEscapeCallback({this, &MiniTutorial::OnclickCloseBtn});
}

void MiniTutorial::BuildPages() {
  const HelpSet& set = SetOf(tutorialType);
  maxPageNum = set.pages;
  DestroyChildObj(content->GetObject());
  DestroyChildObj(page);
  content->size.x = float(std::max(0, maxPageNum - 1)) * tipsSpace;
  for (int i = 0; i < maxPageNum; ++i) {
    Ref<Object> sheet = Copy(tips, content->GetObject());
    sheet->name = fmt::format("{}{}", set.prefix, i + 1);
    sheet->Get<Rect>()->pos.x = float(i) * tipsSpace;
    sheet->SetActive(false);
    AssetBundleManager::GetTexture(rootPath + sheet->name + ".png", sheet->Get<Image>(),
                                   {sheet, [sheet] { sheet->SetActive(true); }});

    const int x = iconSpace * (i - maxPageNum / 2) + (maxPageNum % 2 == 0 ? iconSpace / 2 : 0);
    Copy(pageControl, page)->Get<Rect>()->pos = {float(x), 0};
  }
  loadingFlg = true;
}

void MiniTutorial::DestroyChildObj(Ref<Object> parent) {
  for (Ref<Object> child : parent->Children()) DestroyNow(child);
}

void MiniTutorial::OnclickRightBtn() {
  if (pageCount + 1 < maxPageNum) StartTurn(-tipsSpace);
}

void MiniTutorial::OnclickLeftBtn() {
  if (pageCount > 0) StartTurn(tipsSpace);
}

void MiniTutorial::StartTurn(float distance) {
  if (!isScroll && distance != 0) StartTask(Turn(distance));
}

Task MiniTutorial::Turn(float distance) {
  isScroll = true;
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0010_Slide");
  const float start = content->pos.x;
  const int goal = std::clamp(int(std::lrint(-(start + distance) / tipsSpace)), 0, std::max(0, maxPageNum - 1));
  const float target = -float(goal) * tipsSpace;
  co_await Tween(start, target, kTurnSeconds, Ease::linear, {this, [this](float x) { content->pos.x = x; }});
  oldPosX = target;
  pageCount = goal;
  isScroll = false;
}

void MiniTutorial::OnUpdate() {
  if (!isScroll && Pointer::Released()) FollowSwipe();
  ShowButtons();
  ShowDots();
}

// The scroll view has dragged the strip; it must come to rest on a page.
void MiniTutorial::FollowSwipe() {
  const float moved = content->pos.x - oldPosX;
  if (std::abs(moved) < .002f) {
    content->pos.x = oldPosX;
    return;
  }
  const float offset = std::abs(moved) >= kSwipeDistance ? std::copysign(tipsSpace, moved) : 0;
  StartTask(Turn(offset - moved));
}

void MiniTutorial::ShowButtons() {
  const bool opening = !isClose && anime && anime->Enabled() && anime->State().time < 1;
  if (opening) content->pos.x = 0;
  const float x = content->pos.x;
  const float width = content->size.x;
  leftBtn->SetActive(!opening && x < -460);
  rightBtn->SetActive(!opening && x > 460 - width);
  closeBtn->SetActive(!opening && x < 20 - width);
}

void MiniTutorial::ShowDots() {
  for (int i = 0; i < page->ChildCount(); ++i) page->Child(i)->Child(1)->SetActive(i == pageCount);
}

void MiniTutorial::OnclickCloseBtn() {
  if (isClose) return;
  isClose = true;
  UnityAndroid::ReleaseEscapeCallback({this, &MiniTutorial::OnclickCloseBtn});
  if (const int open = PopUpManager::GetOpenPopUpCount(); open > 0) PopUpManager::ClosePopUp(open - 1, action);
}

void MiniTutorial::OnCancelBtnClicked() {
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  if (Ref<PopupUIBase> popup = GetObject().GetAbove<PopupUIBase>())
    TaskManager::StartCoroutine(PopupUIBase::HideContent(popup, GetObject()));
}

// ---- the ferris wheel -----------------------------------------------------------------------------------------------

void MiniTutorialFerrisWheel::OnCreate() { StartTask(StartWithScene()); }

// While the scene is on its way in, there is nothing to explain.
Task MiniTutorialFerrisWheel::StartWithScene() {
  co_await Until([] { return !SceneCover::IsNeeded(); });
  StartIfDue();
}

void MiniTutorialFerrisWheel::FinishFerrisWheelOpenAnimation() { StartIfDue(); }

void MiniTutorialFerrisWheel::StartIfDue() {
  constexpr const char* guide = "Prefabs/Tutorial/TutorialAdv";
  if (Prefs().Integer(KEY_NAME, -1) != DUE || SceneCover::IsChanging()) return;
  Ref<Object> root = Copy(Templates::Get(guide));
  root->Persist();
  root->SetPosition({});
  root->name = "TAdv";
  root->SetActive(true);
  root->Child(0)->Get<TutorialAdv>()->FerrisWheelTutorialAdvInit();
  Prefs().Set(KEY_NAME, DONE);
  Prefs().Save();
}
