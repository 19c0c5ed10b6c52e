// The pump, the player's taps, and the way out.
#include "scenario/player/adv_panel_base.h"

#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "scenario/actor.h"
#include "scenario/player/adv_text.h"
#include "scenario/player/backlog.h"
#include "scenario/player/menu.h"
#include "scenario/stage/shake.h"
#include "scenario/stage/title_anim.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/touch_effect.h"

REGISTER(AdvEngine::AdvPanelBase, Component, OnClickDisplay, MessageSkip, PopUpMovieSkip)
REGISTER(AdvEngine::AdvButtonListener, Component, OnClick)

namespace AdvEngine {
namespace {
constexpr float STANDARD_VOICE_PEAK_LEVEL = .2f;  // a louder voice moves the mouth
constexpr int kTicksForAMouth = 10;               // open, and as long closed
constexpr float WAIT_AUTO_TITLE = 2;
constexpr float kTransitionLimit = 1.5f;  // real seconds: a wipe stands still with the game's time
}  // namespace

void AdvPanelBase::OnCreate() { sepiaMaterial = new Material(sepiaMaterial); }

void AdvPanelBase::OnDestroy() {
  SoundStop(m_atomPlayerBGMList);
  SoundStop(m_atomPlayerVoiceList);
  Sound::Meter(false);
}

// ---- the pump -------------------------------------------------------------------------------------------------------

void AdvPanelBase::OnUpdate() {
  if (!isAnalys) return;
  if (isVideoEnd) FinishMovie();
  if (m_state == state::START) {
    m_state = state::INIT;
  } else if (m_state == state::INIT) {
    m_state = state::IDLE;
  } else if (m_state == state::IDLE) {
    m_timeElapsed += Clock::unscaledDelta;
    if (m_timeElapsed >= Common::Global::m_fs) Tick();
  }
  DoFixedUpdate();
}

void AdvPanelBase::Tick() {
  m_timeElapsed = 0;
  if (IsAnalyze()) ScenarioAnalyze();
  mWaitObject->SetActive(mActiveCanvasText->IsPause());
  MoveMouths();
}

bool AdvPanelBase::ShowsTitle() const { return normalTitle->Enable || specialTitle->Enable; }

bool AdvPanelBase::IsAnalyze() {
  if (mActiveCanvasText->IsPlay() || mActiveCanvasText->IsPause() || fadeFlg) return false;
  if (transFadeFlg && !transFadeOutFlg) EndTransition();
  if (transFadeFlg && !transitionLimit.Running())
    transitionLimit = After(kTransitionLimit, {this, &AdvPanelBase::EndTransition}, Timing::Real);
  if (m_drop && m_drop->dropShake) return false;
  m_drop = {};
  if (m_shake && !m_shake->m_isEnd) return false;
  if (ShowsTitle()) {
    if (menu && menu->IsAuto && !std::exchange(isTitleAuto, true))
      After(WAIT_AUTO_TITLE, {this, &AdvPanelBase::HideTitle}, Timing::Real);
    return false;
  }
  return !isStoryClear && !isVideoPlay;
}

void AdvPanelBase::ScenarioAnalyze() {
  isChangeCommand = false;
  while (!isWait && !transFadeFlg && !fadeFlg && !ShowsTitle()) {
    const ScenarioCommand cmd = m_scenarioAnalyzer->ReadScenarioCommand();
    const bool keep = SetScenarioBreakCommand(cmd);
    if (!isChangeCommand)
      SetScenarioCommand(cmd);
    else if (keep)
      changeScenarioCommands.push_back(cmd);
    if (!keep) return;
  }
}

void AdvPanelBase::PlayChangeCommand() {
  if (!std::exchange(isChangeCommand, false)) return;
  for (const ScenarioCommand& cmd : std::exchange(changeScenarioCommands, {})) SetScenarioCommand(cmd);
}

void AdvPanelBase::PlayPauseCommands() {
  if (pauseScenarioCommands.empty()) return;
  const std::vector<ScenarioCommand> group = std::move(pauseScenarioCommands.front());
  pauseScenarioCommands.pop_front();
  for (const ScenarioCommand& cmd : group) {
    SetScenarioBreakCommand(cmd);
    SetScenarioCommand(cmd);
  }
}

void AdvPanelBase::MoveMouths() {
  const float level = std::max(Sound::Peak(Sound::Category::VO, 0), Sound::Peak(Sound::Category::VO, 1));
  const bool loud = level > STANDARD_VOICE_PEAK_LEVEL;
  m_mouthCnt = loud ? m_mouthCnt + 1 : 0;
  for (const std::string& key : m_senderName)
    if (Ref<Actor> actor = FindActor(key)) actor->ChangeOpenMouth(loud && m_mouthCnt / kTicksForAMouth % 2 == 0);
}

// ---- taps -----------------------------------------------------------------------------------------------------------

void AdvPanelBase::OnClickDisplay() {
  if (menu && menu->IsAuto && !isStoryClear)
    menu->SetAutoButtonActive(false);
  else
    MessageSkip();
}

void AdvPanelBase::MessageSkip() {
  if (!mActiveCanvasText) return;
  if (mActiveCanvasText->IsStop) {
    mActiveCanvasText->IsStop = false;
    VoiceStop();
    return PlayPauseCommands();
  }
  if (isActorFade || isJump || actorMoveCount > 0) return;
  if (menu && menu->IsHide) return menu->OnClickHidden();
  PlayChangeCommand();
  if (mActiveCanvasText->Skip()) VoiceStop();
  if (transFadeFlg) return;
  HideTitle();
  if (!isWait) isStoryClear = false;
}

void AdvPanelBase::HideTitle() {
  const Callback<void()> gone{this, [this] { novel->SetActive(m_activeCanvas == TEXT_CANVAS::SCREEN_CANVAS); }};
  normalTitle->Hide(TitleAnim::AnimType::Normal, gone);
  specialTitle->Hide(TitleAnim::AnimType::Special, gone);
}

// ---- the way out ----------------------------------------------------------------------------------------------------

void AdvPanelBase::Exit() {
  // A script that is skipped may still reach its end: the tutorial must not take two steps for it.
  if (std::exchange(exitOnce, true)) return;
  AudioManager::Play("SE_Common", "Lv_BGM_Reset");
  Ref<TutorialManager> tutorial = Find<TutorialManager>();
  if (type == AdvInfo::ScenarioType::Tutorial && tutorial)
    tutorial->UpdateSeqNo();
  else if (!tutorialMode)
    ReturnToScene(false);
}

void AdvPanelBase::ReturnToScene(bool force) {
  if (Ref<TouchEffect> sparks = Find<TouchEffect>(WithHidden)) sparks->PlayTouchEffect = true;
  const std::string& back = SceneInfoManager::GetSceneInfo<AdvInfo>().BackScene;
  AppSceneManager::ChangeScene(back.empty() ? ClassName<StoryScene>() : back, force);
}

void AdvButtonListener::OnClick() {
  for (Ref<Object> at = GetObject(); !m_parentPanel && at->Parent(); at = at->Parent())
    m_parentPanel = at->Get<AdvPanelBase>();
  if (m_parentPanel) m_parentPanel->AdvButtonListener(GetObject().name);
}
}  // namespace AdvEngine
