#include "battle/sim/flow/battle_states.h"

#include <algorithm>

#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/field/battle_background.h"
#include "battle/sim/field/battle_camera.h"
#include "battle/sim/skills/skill_manager.h"
#include "battle/sim/talk/quest_talk_manager.h"
#include "battle/stage/stage_data_manager.h"
#include "net/api_manager.h"
#include "net/models.h"

REGISTER(BattleIdleState, utility::StateBase)
REGISTER(BattleMoveState, utility::StateBase)
REGISTER(BattleDialogueState, utility::StateBase)
REGISTER(BattleStartState, utility::StateBase)
REGISTER(BattleState, utility::StateBase)
REGISTER(BattleFinishState, utility::StateBase)
REGISTER(BattleResultState, utility::StateBase)

namespace {
using Flow = BattleFSM::BattleState;

constexpr float pauseBetweenWaves = .2f;
constexpr float walkInTime = .5f;
constexpr float pauseAfterStart = 1;
constexpr float tutorialBonusDelay = .5f;
constexpr float slowMotionSpeed = .1f;
constexpr float pauseAfterWin = 2, pauseAfterDefeat = 1.5f;

BattleManager& Battle() { return *BattleManager::instance(); }

const DB::Model::Quest* CurrentQuest() { return StageDataManager::instance().GetQuest(Battle().QuestID); }

void ClearEffects() {
  if (const auto effects = EffectManager::instance()) effects->ClearAllUsingSfx();
}

// What the boss has lost in this battle.
int DamageToBoss() {
  for (Ref<BattleUnit> enemy : Battle().WaveBattle->EnemyBattleUnitList) {
    if (!enemy->IsBoss) continue;
    const int full = enemy->BattleUnitData.HP;
    const int atStart = Battle().SpecialBossHpAtStart < 0 ? full : Battle().SpecialBossHpAtStart;
    return std::clamp(atStart - enemy->CurrentHP(), 0, full);
  }
  return 0;
}

Task ReportSpecialBossDefeat(std::int64_t eventID, int damage) {
  Answer<> reply;
  co_await APIManager::Get("event_battle/giveup", reply, {}, {{"event_id", eventID}, {"damage", damage}});
  if (reply.Given()) co_await StageDataManager::instance().GetEventBattleData(eventID);
}
}  // namespace

// ---- IDLE ----

void BattleIdleState::Enter() {
  elapsedTime = 0;
  isStartWave = false;
  state = State::WAIT;
  waitTime = machine->PreviousStateEnum == Flow::BATTLE ? pauseBetweenWaves : 0;
  ClearEffects();
  if (const auto wave = Battle().WaveBattle)
    for (Ref<BattleUnit> hero : wave->HeroBattleUnitList) hero->RecordNextCommand(UnitState::IDLE);
}

void BattleIdleState::OnUpdate() {
  if (state != State::WAIT) return;
  elapsedTime += Clock::delta;
  if (elapsedTime < waitTime) return;
  state = State::ANIM_STATE;
  ClearEffects();
  Battle().StartTask(Battle().PrepareNextWave(), "PrepareNextWave");
}

void BattleIdleState::OnAnimStateFin() {
  if (machine->CurrentStateEnum == Flow::IDLE) StartTask(startWhenBuilt(), "startWhenBuilt");
}

Task BattleIdleState::startWhenBuilt() {
  co_await Until([] { return Battle().WaveBattle->IsInit; });
  if (!std::exchange(isStartWave, true)) Battle().StartNextWave();
}

void BattleIdleState::Exit() { StopTasks(); }

// ---- MOVE ----

void BattleMoveState::Enter() {
  Battle().BattleCamera->MoveCameraToFocusMiddleTwoCamp();
  for (Ref<BattleUnit> unit : Battle().WaveBattle->AllUnits())
    if (unit->IsAlive()) unit->Move(MoveType::TIME, walkInTime, unit->BattlePosition());
  AudioManager::Play("SE_Common", "SE_Battle_Move");
  state = moveState::MOVE;
}

void BattleMoveState::OnUpdate() {
  if (state == moveState::Wait) {
    elapsedTime += Clock::delta;
    if (elapsedTime >= MOVE_TIME) machine->SwitchState(Flow::DIALOGUE);
  } else if (BattleUtility::IsFinMove(true) && BattleUtility::IsFinMove(false)) {
    elapsedTime = 0;
    state = moveState::Wait;
  }
}

// ---- DIALOGUE ----

void BattleDialogueState::Enter() {
  BattleManager& battle = Battle();
  state = dialogueState::FIN;
  if (battle.CurrentWaveIndex > 0 || battle.IsTutorial) return;

  const WaveBattle& wave = *battle.WaveBattle;
  QuestTalkManager& talks = *battle.QuestTalkMgr;
  const auto* talk = talks.SelectQuestTalk(talks.GetQuestTalkData(battle.QuestID, wave.HeroBattleUnitList));
  if (!talk) return;

  state = dialogueState::DIALOGUE;
  if (battle.BackGroundGo) battle.BattleBg->ShowHideMask(true);
  battle.RegisterBattleCallback({this, &BattleDialogueState::onBattleInfo});
  oriSpeed = battle.Speed();
  battle.SetSpeed(1);
  StartTask(talks.PlayTalk(talk, wave.HeroBattleUnitList, wave.EnemyBattleUnitList), "PlayTalk");
}

void BattleDialogueState::onBattleInfo(BattleOperation operation, Ref<BattleUnit>, const BattlePayload&) {
  if (operation != BattleOperation::QUEST_TALK_END) return;
  BattleManager& battle = Battle();
  if (battle.BackGroundGo) battle.BattleBg->ShowHideMask(false);
  battle.UnRegisterBattleCallback({this, &BattleDialogueState::onBattleInfo});
  state = dialogueState::FIN;
  battle.SetSpeed(oriSpeed);
}

void BattleDialogueState::OnUpdate() {
  if (state == dialogueState::FIN) machine->SwitchState(Battle().CurrentWaveIndex > 0 ? Flow::BATTLE : Flow::START);
}

void BattleDialogueState::Exit() {
  if (Battle().CurrentWaveIndex > 0) BattleUtility::TowardToBattleUnit();
}

// ---- START ----

void BattleStartState::Enter() { elapsedTime = 0; }

void BattleStartState::OnUpdate() {
  elapsedTime += Clock::delta;
  if (state == State::WAIT && elapsedTime >= WAIT_FOR_START) {
    state = State::ANIM_STATE;
    Battle().SendBattleCallback(BattleOperation::BATTLE_START);
  } else if (state == State::ANIM_STATE && UIEffectAnimator && BattleUtility::IsAnimFin(*UIEffectAnimator)) {
    state = State::AFTER_WAIT;
    elapsedTime = 0;
    Battle().SendBattleCallback(BattleOperation::BATTLE_START_END);
  } else if (state == State::AFTER_WAIT && elapsedTime >= pauseAfterStart) {
    state = State::NON;
    machine->SwitchState(Flow::BATTLE);
  }
}

void BattleStartState::Exit() {
  BattleUtility::TowardToBattleUnit();
  if (Battle().IsTutorial)
    After(tutorialBonusDelay, {this, [] { Battle().InitializeLinkBonusEffect(true); }});
  else
    Battle().InitializeLinkBonusEffect(true);
  Battle().InitializeDistressTrap();
}

// ---- BATTLE ----

void BattleState::Enter() { Battle().WaveBattle->FinishIfSideIsEmpty(); }

// ---- FINISH ----

void BattleFinishState::Enter() {
  if (Battle().Win) {
    StartTask(celebrate(), "celebrate");
    AudioManager::Play("SE_Common", "SE_Battle_Finish");
  } else {
    StartTask(fail(), "fail");
  }
}

void BattleFinishState::Exit() { StopTasks(); }

Task BattleFinishState::SlowMotion(float speedAfter) {
  const Ref<BattleManager> battle = BattleManager::instance();
  battle->SetSpeed(slowMotionSpeed);
  Finally back([battle, speedAfter] {
    if (battle) battle->SetSpeed(speedAfter);
  });
  for (float counter = 0; counter <= SLOW_MOTION_TIME;) {
    co_await NextFrame();
    if (!battle->IsGameStop) counter += Clock::fixedDelta;
  }
}

Task BattleFinishState::celebrate() {
  co_await SlowMotion(1);
  for (Ref<BattleUnit> hero : BattleUtility::GetAllAliveBattleUnits(true, *Battle().WaveBattle))
    hero->SwitchState(UnitState::IDLE);
  co_await Seconds(pauseAfterWin);
  machine->SwitchState(Flow::RESULT);
}

Task BattleFinishState::fail() {
  co_await Seconds(pauseAfterDefeat);
  const DB::Model::Quest* quest = CurrentQuest();
  if (quest && quest->cotinue == 1)
    Battle().SendBattleCallback(BattleOperation::BATTLE_FAILURE);
  else
    machine->SwitchState(Flow::RESULT);
}

// ---- RESULT ----

void BattleResultState::Enter() {
  BattleManager& battle = Battle();
  battle.SetSpeed(1);
  battle.SendBattleCallback(BattleOperation::BATTLE_RESULT);
  SkillManager::instance().Clear();

  // The report outlives the scene, however quickly the player leaves; the next scene's requests queue up behind it.
  if (!battle.Win) {
    const DB::Model::Quest* quest = CurrentQuest();
    if (quest && quest->IsEventSpecialBoss())
      APIManager::Instance().StartTask(ReportSpecialBossDefeat(battle.EventID, DamageToBoss()));
    else
      APIManager::Instance().StartTask(APIManager::Get("battle/giveup"));
  }
  BattleUtility::ClearData();
}
