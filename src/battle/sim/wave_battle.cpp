#include "battle/sim/wave_battle.h"

#include <fmt/format.h>
#include <algorithm>

#include "assets/audio_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/flow/battle_states.h"

namespace {
using Flow = BattleFSM::BattleState;
using Units = std::vector<Ref<BattleUnit>>;

constexpr int heroSortingOffset = 10;  // heroes are drawn over enemies
constexpr float walkOffDistance = 20, walkOffTime = .5f;

BattleManager& Battle() { return *BattleManager::instance(); }

// The place of a unit in its line, and how many stand in that line.
struct Place {
  int index = 0, total = 0;
};

// Lines are ordered by BattleOrder; equals stand in the order of the list.
Place PlaceOf(const std::vector<BattleUnitData>& side, std::size_t unit) {
  Place place;
  for (std::size_t other = 0; other < side.size(); ++other) {
    if (side[other].Convoy != side[unit].Convoy) continue;
    ++place.total;
    if (std::pair(side[other].BattleOrder, other) < std::pair(side[unit].BattleOrder, unit)) ++place.index;
  }
  return place;
}

// Who stands lower on the screen is drawn in front.
void SortByDepth(Units units, bool heroOrEnemy) {
  std::ranges::stable_sort(units, [](auto a, auto b) { return BattleUnit::Compare(b, a); });
  for (int rank = 0; Ref<BattleUnit> unit : units) {
    unit->SetDepth(rank + (heroOrEnemy ? heroSortingOffset : 0), -float(rank));
    ++rank;
  }
}

Ref<BattleUnit> HeadOf(const Units& units) {
  const auto head = std::ranges::min_element(units, {}, [](Ref<BattleUnit> unit) { return unit->CompareTo(); });
  return head == units.end() ? Ref<BattleUnit>() : *head;
}

std::vector<BattleUnitData> DataOf(const std::vector<BattleUnitSaveData>& saved) {
  std::vector<BattleUnitData> data;
  for (const BattleUnitSaveData& unit : saved) data.push_back(unit.UnitData);
  return data;
}

void Restore(Ref<BattleUnit> unit, const BattleUnitSaveData& saved) {
  if (saved.IsFresh) return;
  unit->IsShowDamageText = false;
  unit->SetCurrentHP(saved.Hp);
  unit->IsShowDamageText = true;
  unit->SetCurrentSkillValue(saved.SkillValue);
  unit->ElapsedAttackTime = saved.AttackElapsedTime;
  for (const BattleUnitBuffData& buff : saved.buffList)
    if (!buff.isPreparationBuff)  // those are given anew
      unit->AddBuff(BattleUnitBuffFactory::Restore(buff, unit));

  if (saved.Hp <= 0) {
    unit->ShowHideUnitGo(false);
    unit->SwitchState(UnitState::DEAD);
  } else if (unit->HeroOrEnemy) {
    Battle().SendBattleCallback(BattleOperation::HERO_BUFF_STATUS_CHANGED, unit);
  }
}

void Revive(Ref<BattleUnit> hero, float advance) {
  const bool hadFallen = hero->GetCurrentUnitState() == UnitState::DEAD;
  hero->IsShowDamageText = false;
  hero->InitializeBattleUnitData();
  hero->ShowHideUnitGo(true);
  hero->RevertToOriginalMaterial();
  hero->SetPosition(hero->BattlePosition() + Vec3{advance, 0, 0});
  Battle().SendBattleCallback(BattleOperation::HERO_HP_CHANGED, hero, {.showDamageText = false});
  hero->SwitchState(UnitState::IDLE);
  hero->RecordNextCommand(UnitState::IDLE);
  if (hadFallen) hero->SetCurrentSkillValue(0);
  hero->SetCurrentSkillValue(hero->BattleUnitData.SkillGate);
  hero->IsShowDamageText = true;
}

// To its place in the formation. A step that it still owes would carry it into the heroes who have stood up.
void SendBack(Ref<BattleUnit> enemy) {
  if (enemy->GetCurrentUnitState() == UnitState::MOVE) enemy->SwitchState(UnitState::IDLE);
  enemy->RecordNextCommand(UnitState::IDLE);
  enemy->SetPosition(enemy->BattlePosition());
}

void RemoveUnits(Units& units) {
  for (Ref<BattleUnit> unit : std::exchange(units, {})) unit->RemoveData();
}
}  // namespace

Units WaveBattle::AllUnits() const {
  Units all = HeroBattleUnitList;
  all.insert(all.end(), EnemyBattleUnitList.begin(), EnemyBattleUnitList.end());
  return all;
}

Ref<BattleUnit> WaveBattle::GetHeroHeadBattleUnit() const { return HeadOf(HeroBattleUnitList); }

Ref<BattleUnit> WaveBattle::GetEnemyHeadBattleUnit() const { return HeadOf(EnemyBattleUnitList); }

// ---- Building ----

Task WaveBattle::InitialzeWave(std::vector<BattleUnitData> heroes, std::vector<BattleUnitData> enemies) {
  IsInit = false;
  co_await initializeBattleUnit(heroes, true);
  co_await initializeBattleUnit(enemies, false);
  OnChangeBattleUnitAnimSpeed(Battle().UnitAnimaSpeed());
  IsInit = true;
}

Task WaveBattle::InitializeWave(std::vector<BattleUnitSaveData> heroes, std::vector<BattleUnitSaveData> enemies) {
  IsInit = false;
  co_await initializeBattleUnit(DataOf(heroes), true);
  co_await initializeBattleUnit(DataOf(enemies), false);
  if (Battle().CurrentWaveIndex > 0) Battle().InitializeLinkBonusEffect(false);  // the first wave's START does it
  for (std::size_t i = 0; i < heroes.size(); ++i) Restore(HeroBattleUnitList[i], heroes[i]);
  for (std::size_t i = 0; i < enemies.size(); ++i) Restore(EnemyBattleUnitList[i], enemies[i]);
  IsInit = true;
}

Task WaveBattle::initializeBattleUnit(std::vector<BattleUnitData> battleUnitDataList, bool heroOrEnemy) {
  Units& units = heroOrEnemy ? HeroBattleUnitList : EnemyBattleUnitList;
  isSorted[heroOrEnemy] = false;
  if (heroOrEnemy && battleUnitDataList.empty()) {
    SetBattleUnitListPosition(units, heroOrEnemy);
  } else {
    RemoveUnits(units);
    (heroOrEnemy ? HeroAliveNum : EnemyAliveNum) = int(battleUnitDataList.size());
    for (std::size_t i = 0; i < battleUnitDataList.size(); ++i) {
      const Place place = PlaceOf(battleUnitDataList, i);
      unitInMaking = new BattleUnit(battleUnitDataList[i], heroOrEnemy, int(i));
      co_await unitInMaking->Initialize(place.index, place.total,
                                        {this, [this, heroOrEnemy] { return isSorted[heroOrEnemy]; }});
      units.push_back(std::exchange(unitInMaking, {}));
    }
  }
  SortByDepth(units, heroOrEnemy);
  isSorted[heroOrEnemy] = true;
}

void WaveBattle::SetBattleUnitListPosition(const Units& battleUnitList, bool heroOrEnemy) {
  for (Ref<BattleUnit> unit : battleUnitList) {
    if (!unit->IsAlive()) continue;
    Vec3 start = BattleUtility::GetBattleUnitPosition(unit->BattleUnitData.Convoy, unit->ConvoyIndex,
                                                      unit->ConvoyTotalNum, heroOrEnemy);
    start.z = unit->Position().z;
    unit->SetPosition(start);
  }
}

void WaveBattle::RemoveData() {
  if (unitInMaking) unitInMaking->RemoveData();
  RemoveUnits(HeroBattleUnitList);
  RemoveUnits(EnemyBattleUnitList);
}

// ---- Fighting ----

void WaveBattle::Update() {
  // By index: a listener may take the battle down in the middle of it.
  for (const Units* side : {&HeroBattleUnitList, &EnemyBattleUnitList})
    for (std::size_t i = 0; i < side->size(); ++i)
      if (const Ref<BattleUnit> unit = (*side)[i]; unit->UnitGo->Active()) unit->Update();
}

void WaveBattle::AllBattleUnitsSwitchStateTo(UnitState unitState, const std::vector<UnitState>& igoreUnitStates) {
  for (Ref<BattleUnit> unit : AllUnits())
    if (unit->IsAlive() && !std::ranges::count(igoreUnitStates, unit->GetCurrentUnitState()))
      unit->SwitchState(unitState);
}

void WaveBattle::ResetAllBattleUnitPrepareToDamageValue() {
  for (Ref<BattleUnit> unit : AllUnits())
    if (unit->IsAlive()) unit->RemoveAllPrepareToDamageValue();
}

void WaveBattle::OnChangeBattleUnitAnimSpeed(float speed) {
  for (Ref<BattleUnit> unit : AllUnits()) unit->ChangeAnimatorSpeed(speed);
}

// ---- Ending ----

void WaveBattle::OnBattleUnitDie(Ref<BattleUnit> unit) {
  int& living = unit->HeroOrEnemy ? HeroAliveNum : EnemyAliveNum;
  if (--living == 0) finishWave(!unit->HeroOrEnemy);
}

void WaveBattle::FinishIfSideIsEmpty() {
  if (IsInit && (HeroAliveNum < 1 || EnemyAliveNum < 1)) finishWave(HeroAliveNum > 0);
}

void WaveBattle::finishWave(bool isWin) {
  IsInit = false;
  if (Battle().IsGameFin()) return;
  StopFinishing();
  if (isWin)
    Battle().StartTask(Battle().HaveNextWave() ? leaveForNextWave() : winBattle(), finishTask);
  else
    Battle().OnBattleFinish(false, Flow::FINISH);
}

void WaveBattle::StopFinishing() { Battle().StopTasks(finishTask); }

Task WaveBattle::leaveForNextWave() {
  co_await Until([this] {
    const auto usesSkill = [](auto hero) { return hero->IsAlive() && hero->GetCurrentUnitState() == UnitState::SKILL; };
    const auto isSeen = [](auto enemy) { return enemy->UnitGo->Active(); };
    return std::ranges::none_of(HeroBattleUnitList, usesSkill) && std::ranges::none_of(EnemyBattleUnitList, isSeen);
  });
  const Ref<BattleUnit> speaker = HeroBattleUnitList[std::size_t(Random::Int(0, int(HeroBattleUnitList.size())))];
  AudioManager::Play(fmt::format("VO_Battle_{}", speaker->BattleUnitData.HeroID), "VO_BATTLE_108");
  co_await Until([] { return Battle().IsIn(Flow::BATTLE); });

  if (const auto effects = EffectManager::instance()) effects->ResetAllEffectActive();
  for (Ref<BattleUnit> hero : BattleUtility::GetAllAliveBattleUnits(true, *this))
    hero->Move(MoveType::TIME, walkOffTime, hero->Position() + Vec3{walkOffDistance, 0, 0});
  Battle().SendBattleCallback(BattleOperation::WAVE_CHANGE_END);
  AudioManager::Play("SE_Common", "SE_Battle_Move");
  co_await Seconds(walkOffTime);
  Battle().BattleFSM->SwitchState(Flow::IDLE);
}

Task WaveBattle::winBattle() {
  // The special attack fells its targets as it is left: by then only the state itself still tells that it played.
  const Ref<BattleFSM> flow = Battle().BattleFSM;
  const bool bySpecialAttack = flow->CurrentState() == flow->GetState(Flow::SPECIAL_ATTACK);
  if (bySpecialAttack) {
    AudioManager::Play("SE_Common", "SE_Battle_Finish");
    co_await BattleFinishState::SlowMotion(Battle().Speed());
  }
  co_await Until([] { return Battle().IsIn(Flow::BATTLE); });
  Battle().OnBattleFinish(true, bySpecialAttack ? Flow::RESULT : Flow::FINISH);
}

void WaveBattle::RestartBattle() {
  HeroAliveNum = int(HeroBattleUnitList.size());
  IsInit = true;

  // The heroes take the ground that they had won.
  const int enemyFront = BattleUtility::GetFrontConvoy(EnemyBattleUnitList);
  const int linesWon = enemyFront == BattleUtility::NO_CONVOY ? 0 : enemyFront - 1;
  for (Ref<BattleUnit> hero : HeroBattleUnitList) Revive(hero, float(linesWon) * BattleUtility::GetConvoyDeltaX());
  for (Ref<BattleUnit> enemy : BattleUtility::GetAllAliveBattleUnits(false, *this)) SendBack(enemy);
}
