#include "battle/sim/battle_manager.h"

#include <algorithm>

#include "app/common_utility.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/field/battle_background.h"
#include "battle/sim/field/battle_bgm.h"
#include "battle/sim/field/battle_camera.h"
#include "battle/sim/flow/battle_skill_state.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/special_attack_data_manager.h"
#include "battle/sim/talk/quest_talk_manager.h"
#include "battle/sim/traps/distress_trap_system.h"
#include "battle/stage/stage_data_manager.h"
#include "net/models.h"
#include "net/own_rows.h"

REGISTER(BattleManager, Component)

namespace {
constexpr float restartDelay = 2;

// Ends a part of the battle, and forgets it at once.
template <class T>
void Drop(Ref<T>& part) {
  Destroy(part);
  part = {};
}
}  // namespace

// ---- Life ----

void BattleManager::Init() {
  BattleCamera = new ::BattleCamera;
  battleSettingSaveData =
      CommonUtility::LoadData<BattleSettingSaveData>(BATTLE_SETTING_SAVE_DATA).value_or(BattleSettingSaveData{});
  SetSpecialAttackValue(SpecialAttackDataManager::instance().SpecialAttackValue());
}

void BattleManager::Initialize(std::int64_t questID, std::int64_t eventID) {
  QuestID = questID;
  EventID = eventID;
  isGameFin = false;
  Drop(BattleBg);
  BattleBg = new BattleBackground;
  if (!BackGroundGo) return;
  BattleBg->Initialize(BackGroundGo);
  BattleBg->UpdateBackGround(questID, 0);
}

void BattleManager::Initialize(std::vector<BattleUnitData> heroDataList, std::vector<WaveData> waveList,
                               std::int64_t specialAttackID, std::vector<LinkDataInst*> links, bool isTutorial) {
  IsTutorial = isTutorial;
  HeroBattleUnitDataList = std::move(heroDataList);
  WaveDataList = std::move(waveList);
  CurrentWaveIndex = -1;
  SpecialAttackData = &SpecialAttackDataManager::instance().GetSpecialAttackData(specialAttackID);
  linkDataList = std::move(links);
  IsGameStop = false;
  readQuestValues();
  createParts();
}

void BattleManager::readQuestValues() {
  const auto ofThisQuest = [this](const auto& row) { return row.quest_id == QuestID; };
  const DB::Model::Quest* quest = StageDataManager::instance().GetQuest(QuestID);
  const DB::UserRaid* raid = OwnRow<DB::UserRaid>(ofThisQuest);
  const DB::UserSpecialRaid* specialRaid = OwnRow<DB::UserSpecialRaid>(ofThisQuest);

  if (quest && quest->IsEventSpecialBoss())
    QuestLv = specialRaid ? specialRaid->level : 1;
  else
    QuestLv = raid ? raid->level : 1;
  battleLimitTime = quest ? float(quest->batte_time) : 0;
  SpecialBossHpAtStart = specialRaid ? specialRaid->health : -1;
}

void BattleManager::createParts() {
  WaveBattle = new ::WaveBattle;
  DropItemMgr = new DropItemManager;
  ChallengeSys = new ChallengeSystem;
  ChallengeSys->Initialize();
  BattleFSM = new ::BattleFSM;
  BattleFSM->Initialize();
  distressTrapSystem = new DistressTrapSystem;
  QuestTalkMgr = new QuestTalkManager;
  QuestTalkMgr->Init();

  ParentGo = Object::Create("ParentGo");
  HeroGo = Object::Create("Heros", ParentGo);
  EnemyGo = Object::Create("Enemy", ParentGo);

  if (IsTutorial) {
    SetSkillAuto(false);
    SetSpecialAttackValue(0);
  } else {
    SetSpeed(battleSettingSaveData.Speed > 0 ? battleSettingSaveData.Speed : 1);
    isSkillAuto = battleSettingSaveData.Auto;
  }

  battleBGM = new BattleBGM;
  battleBGM->PlayBGM(QuestID, CurrentWaveIndex + 1);
}

void BattleManager::RemoveData() {
  StopTasks();
  if (WaveBattle) WaveBattle->RemoveData();
  if (BattleFSM) BattleFSM->RemoveData();
  Drop(WaveBattle);
  Drop(ParentGo);
  Drop(BattleFSM);
  Drop(DropItemMgr);
  Drop(BattleBg);
  Drop(ChallengeSys);
  Drop(QuestTalkMgr);
  Drop(distressTrapSystem);
  Drop(battleBGM);
  pushedObjects.clear();
  characterMoveRequestQueue.clear();
}

void BattleManager::OnDestroy() {
  RemoveData();
  Drop(BattleCamera);
  if (instance() != this) return;
  BattleUnitBuffFactory::Clear();
  Clock::scale = 1;
}

// ---- News ----

void BattleManager::RegisterBattleCallback(Listener listener) { battleCallback.Add(std::move(listener)); }

void BattleManager::UnRegisterBattleCallback(const Listener& listener) { battleCallback.Remove(listener); }

void BattleManager::SendBattleCallback(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload) {
  battleCallback(operation, unit, payload);
}

// ---- Settings and gauge ----

void BattleManager::SetSpeed(float value) {
  speed = value;
  Clock::scale = value;
}

void BattleManager::SetSkillAuto(bool value) {
  isSkillAuto = value;
  SendBattleCallback(BattleOperation::SKILL_AUTO_CHANGED);
}

void BattleManager::SetSpecialAttackValue(int value) {
  specialAttackValue = std::clamp(value, 0, MAX_SPECIAL_ATTACK_VALUE);
  SendBattleCallback(BattleOperation::SPECIAL_ATTACK_VALUE_CHANGED);
}

void BattleManager::SetUnitAnimaSpeed(float value) {
  unitAnimSpeed = value;
  if (WaveBattle) WaveBattle->OnChangeBattleUnitAnimSpeed(value);
}

// ---- Each frame ----

void BattleManager::OnFixedUpdate() {
  if (!IsClockRunning()) return;
  const int secondsBefore = int(BattleElapsedTime);
  BattleElapsedTime += Clock::fixedDelta;
  if (int(BattleElapsedTime) > secondsBefore) SendBattleCallback(BattleOperation::BATTLE_TIME_CHANGED);
}

void BattleManager::OnUpdate() {
  if (IsIn(Flow::BATTLE)) distressTrapSystem->Update();
}

void BattleManager::OnLateUpdate() {
  if (WaveBattle) WaveBattle->Update();
  if (IsClockRunning() && BattleElapsedTime >= battleLimitTime) OnBattleFinish(false, Flow::FINISH);
}

// ---- Course ----

bool BattleManager::IsIn(Flow state) const { return BattleFSM && BattleFSM->CurrentStateEnum == state; }

bool BattleManager::IsClockRunning() const { return IsIn(Flow::BATTLE) && WaveBattle->EnemyAliveNum > 0; }

bool BattleManager::HaveNextWave() const { return CurrentWaveIndex + 1 < std::ssize(WaveDataList); }

Task BattleManager::PrepareNextWave() {
  ++CurrentWaveIndex;
  characterMoveRequestQueue.clear();
  moveWorker.Stop();

  if (CurrentWaveIndex > 0) {
    if (BackGroundGo) BattleBg->UpdateBackGround(QuestID, CurrentWaveIndex);
    battleBGM->PlayBGM(QuestID, CurrentWaveIndex);
  }

  BattleElapsedTime = 0;
  SendBattleCallback(BattleOperation::BATTLE_TIME_CHANGED);
  SendBattleCallback(BattleOperation::TOWARD_NEXT_WAVE);

  const WaveData wave = WaveDataList.at(std::size_t(CurrentWaveIndex));
  if (battleSaveData) {
    co_await WaveBattle->InitializeWave(battleSaveData->HeroUnitSaveDataList, battleSaveData->EnemyUnitSaveDataList);
    SetSpecialAttackValue(battleSaveData->SpecialAttackValue);  // enemies that had fallen do not count again
    battleSaveData.reset();
  } else {
    std::vector<BattleUnitData> newHeroes;
    if (CurrentWaveIndex == 0) newHeroes = HeroBattleUnitDataList;
    co_await WaveBattle->InitialzeWave(newHeroes, wave.BattleUnitDataList);
  }

  SendBattleCallback(BattleOperation::WAVE_CHANGE_START);
  distressTrapSystem->SetQuestTrapEffect(wave.TrapID);
}

void BattleManager::StartNextWave() {
  if (!isGameFin) BattleFSM->SwitchState(Flow::MOVE);
}

void BattleManager::UseSkill(Ref<BattleUnit> user) {
  BattleFSM->GetState<BattleSkillState>(Flow::SKILL)->UseSkillBattleUnit = user;
  BattleFSM->SwitchState(Flow::SKILL);
}

bool BattleManager::CanUseSpecialAttack() const {
  return specialAttackValue >= MAX_SPECIAL_ATTACK_VALUE && SpecialAttackData && WaveBattle &&
         SpecialAttackDataManager::instance().CanUseThisSpecialAttack(WaveBattle->HeroBattleUnitList,
                                                                      SpecialAttackData->SpecialAttackID);
}

void BattleManager::SpecialAttack() { BattleFSM->SwitchState(Flow::SPECIAL_ATTACK); }

void BattleManager::OnBattleUnitDie(Ref<BattleUnit> unit) { WaveBattle->OnBattleUnitDie(unit); }

int BattleManager::GetTotalEnemyAliveNum() const {
  int total = WaveBattle ? WaveBattle->EnemyAliveNum : 0;
  for (int later = CurrentWaveIndex + 1; later < std::ssize(WaveDataList); ++later)
    total += int(WaveDataList[std::size_t(later)].BattleUnitDataList.size());
  return total;
}

void BattleManager::OnBattleFinish(bool isWin, Flow toState) {
  if (isGameFin) return;
  Win = isWin;
  isGameFin = true;
  WaveBattle->StopFinishing();  // first: a slow motion that is cut short gives the player's speed back

  battleSettingSaveData = {speed, isSkillAuto};
  CommonUtility::SaveData(BATTLE_SETTING_SAVE_DATA, battleSettingSaveData);
  BattleFSM->SwitchState(toState);
  if (isWin) saveLinkBonusData();
  // A victory counts once the server has heard of it. Until then whoever goes on finds all enemies fallen.
  if (!isWin)
    CommonUtility::Delete(BattleUtility::BATTLE_SAVE_FILE_NAME);
  else if (ReadFile(BattleUtility::GetBattleSaveFilePath()))
    SaveBattleData();
}

void BattleManager::RestartBattle() {
  isGameFin = false;
  WaveBattle->RestartBattle();
  BattleCamera->MoveCameraToFocusMiddleTwoCamp();
  ChallengeSys->OnUseContinuous();
  BattleElapsedTime = 0;
  InitializeLinkBonusEffect(false);
  StartTask(delayRestartBattle(), "delayRestartBattle");
  SendBattleCallback(BattleOperation::BATTLE_TIME_CHANGED);
}

Task BattleManager::delayRestartBattle() {
  co_await Seconds(restartDelay);
  if (!isGameFin) BattleFSM->SwitchState(Flow::BATTLE);
}

// ---- Blows ----

void BattleManager::ShakeBgCamera(float x, float y, float time) {
  if (BackGroundGo && BackGroundGo->Active()) BattleBg->ShakeCamera(x, y, time);
}

void BattleManager::TargetPushMove(Ref<Object> go, float x, float y, float time) {
  if (go && pushedObjects.insert(go->Id()).second) StartTask(push(go, {x, y}, time));
}

Task BattleManager::push(Ref<Object> go, Vec2 by, float time) {
  const std::uint32_t id = go->Id();
  co_await PushAndBack(go, by, time);
  pushedObjects.erase(id);
}
