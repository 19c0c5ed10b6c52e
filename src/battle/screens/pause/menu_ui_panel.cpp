#include "battle/screens/pause/menu_ui_panel.h"

#include "app/common_utility.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "battle/screens/hud/battle_unit_info.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/stage/stage_look.h"
#include "home/menu/popup_option.h"
#include "ui/pop_up_manager.h"

REGISTER(MenuUIPanel, Component, OnCloseBtnClicked, OnSettingBtnClicked, OnLeaveBtnClicked, Revert)

using PopUpType = PopUpManager::PopUpType;

namespace {
constexpr const char* kSounds = "SE_Common";
constexpr float kCellPitch = 115;

// Effects and voices; the music goes on.
void stopBattleSound() {
  AudioManager::Stop("SE_Battle");
  const int last = CueSheets::SheetNumber("VO_Battle_804");
  for (int sheet = CueSheets::SheetNumber("SE_ADV"); sheet <= last; ++sheet)
    AudioManager::Stop(CueSheets::SheetName(sheet));
}

// Moves a state from its start to its end in so many real seconds from `start`.
Task DriveByRealTime(Ref<Animator> animator, std::string state, int layer, double start, float length) {
  for (float part = 0; part < 1; part = float(Clock::realTime - start) / length) {
    animator->Play(state, layer, part);
    co_await NextFrame();
  }
  animator->Play(state, layer, 1);
}
}  // namespace

void MenuUIPanel::OnEnable() {
  if (!BattleManager::instance()) return;
  isClick = false;
  PopUpManager::RemoveOutSideButton();  // one way out: the level's own would end the pause a second time, and later
  PopUpManager::SetOutBtnAction({this, &MenuUIPanel::OnCloseBtnClicked});
  StartTask(open());
}

Task MenuUIPanel::open() {
  UnityAndroid::StackEscapeCallback({this, &MenuUIPanel::OnCloseBtnClicked});  // the level releases it as it closes
  BattleManager::instance()->SendBattleCallback(BattleOperation::POPUP_ON);
  BattleManager::instance()->SetGameStop(true);
  co_await NextFrame();

  showQuest();
  for (Ref<Animator> animator : PopUpManager::instance()->GetObject().AllBelow<Animator>(WithHidden))
    animator->unscaled = true;
  co_await RealSeconds(.5f);
  if (BattleManager::instance()->Speed() == 0) stopBattleSound();
}

void MenuUIPanel::showQuest() {
  HeroShowGo->SetActive(IsShow(RunningBattle::Type()));
  SortieGo->SetActive(IsBossFight(RunningBattle::Type()));
  Ref<Object> layout;
  if (HeroShowGo->Active()) {
    layout = HeroShowGo;
    showChallenges(layout->Child("ChallengeList"));
    StageLook::ShowTitle(layout->Child("StageTitle"), RunningBattle::Quest());
  } else if (SortieGo->Active()) {
    layout = SortieGo;
    RunningBattle::ShowBoss(layout->Get<Text>("BossTitle/NameText"), layout->Get<Text>("BossTitle/LvText"));
  } else {
    return;
  }
  StageLook::ShowDifficulty(layout->Child("DifficultyIcon"), RunningBattle::Quest());
  RunningBattle::ShowDrops(layout->Get<Text>("Kiseki/Text"), layout->Get<Text>("Treasure/Icon01/Text"),
                           layout->Get<Text>("Treasure/Icon02/Text"), layout->Get<Text>("Treasure/Icon03/Text"));
  showHeroes(layout->Get<ScrollView>("CardScrollView")->content->GetObject());
}

// The stars are those of earlier battles.
void MenuUIPanel::showChallenges(Ref<Object> list) {
  const ChallengeSystem& challenges = *BattleManager::instance()->ChallengeSys;
  for (int slot = 0; slot < ChallengeSystem::MAX_CHALLENGE_NUM; ++slot) {
    const Ref<Object> row = list->Child("List0" + std::to_string(slot + 1));
    const std::string words = challenges.GetChallengeString(slot);
    const bool cleared = challenges.WasClearedBefore(slot);
    row->SetActive(!words.empty());
    row->Get<Text>("Text")->text = words;
    row->Child("On")->SetActive(cleared);
    row->Child("Off")->SetActive(!cleared);
    for (const int layer : {0, 1}) row->Get<Animator>("On")->Play("In", layer, 0);
  }
}

void MenuUIPanel::showHeroes(Ref<Object> content) {
  CommonUtility::DestroyAllChilds(content);
  for (int place = 0; Ref<BattleUnit> hero : RunningBattle::Heroes()) {
    const Ref<Object> copy = Copy(HeroIconTemplate, content, Keep::Nothing);
    copy->SetLocalPosition({kCellPitch * float(place++), 0, 0});
    copy->SetActive(true);
    const Ref<BattleUnitInfo> cell = copy->Get<BattleUnitInfo>();
    cell->Initialize(hero->BattleUnitData);
    cell->UpdateHP(hero);
    cell->UpdateSkillValue(hero);
  }
}

// ---- its buttons ----------------------------------------------------------------------------------------------------

void MenuUIPanel::OnCloseBtnClicked() {
  if (std::exchange(isClick, true)) return;
  if (const Ref<BattleManager> battle = BattleManager::instance()) {
    battle->SendBattleCallback(BattleOperation::POPUP_OFF);
    battle->SetGameStop(false);
  }
  PopUpManager::ClosePopUp(0);
  AudioManager::Play(kSounds, "SE_00CMN_0004_PopClose");
}

void MenuUIPanel::OnSettingBtnClicked() {
  if (std::exchange(isClick, true)) return;
  const Callback<void()> closed{this, &MenuUIPanel::onUpperPopupClosed};
  PopUpManager::OpenPopUp<PopupOption>(PopUpType::Option, closed)->Initialize(closed, closed);
  AudioManager::Play(kSounds, "SE_00CMN_0007_Choose", "", 0);
}

void MenuUIPanel::OnLeaveBtnClicked() {
  if (std::exchange(isClick, true)) return;
  PopUpManager::OpenPopUp(PopUpType::LeaveBattle, {this, &MenuUIPanel::onUpperPopupClosed});
  AudioManager::Play(kSounds, "SE_00CMN_0004_PopClose", "", 0);
}

void MenuUIPanel::Revert() { PopUpManager::OpenPopUp(PopUpType::BattleMenu); }

// ---- motions in real time -------------------------------------------------------------------------------------------

Task MenuUIPanel::playSwitchPopupAnimation() {
  const Ref<Animator> animator = Get<Animator>();
  const double start = Clock::realTime;
  animator->SetEnabled(true);
  animator->Play("SwitchingIn", 0, 0);
  co_await NextFrame();
  HeroShowGo->SetActive(false);
  SortieGo->SetActive(false);
  co_await DriveByRealTime(animator, "SwitchingIn", 0, start, animator->State().length);
  AudioManager::Play(kSounds, "SE_00CMN_0003_PopUP");
}

Task MenuUIPanel::onPopupOpen(Ref<Animator> animator) {
  animator->SetEnabled(true);
  animator->Play("In");
  co_await Until([animator] { return BattleUtility::IsAnimFin(animator); });
  AudioManager::Play(kSounds, "SE_00CMN_0003_PopUP");
}

Task MenuUIPanel::playAnimator(Ref<Animator> animator, std::string state, int layer) {
  co_await NextFrame();
  const std::vector<const Clip*> clips = animator->Clips();
  if (!clips.empty()) co_await DriveByRealTime(animator, state, layer, Clock::realTime, clips.front()->length);
}
