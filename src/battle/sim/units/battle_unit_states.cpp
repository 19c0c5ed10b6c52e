#include "battle/sim/units/battle_unit_states.h"

#include <algorithm>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/quest/drop_item_manager.h"
#include "battle/sim/skills/skill_manager.h"

REGISTER(BattleUnitIdleState, BattleUnitStateBase)
REGISTER(BattleUnitMoveState, BattleUnitStateBase)
REGISTER(BattleUnitAttackState, BattleUnitStateBase)
REGISTER(BattleUnitSkillState, BattleUnitStateBase)
REGISTER(BattleUnitBeAttackedState, BattleUnitStateBase)
REGISTER(BattleUnitStandState, BattleUnitStateBase)
REGISTER(BattleUnitDeadState, BattleUnitStateBase)
REGISTER(BattleUnitWinState, BattleUnitStateBase)

namespace {
using Flow = BattleFSM::BattleState;

constexpr float advanceSpeed = 5;  // units a second
constexpr float hitShakeFactor = .3f, hitShakeTime = .1f;

BattleManager& Battle() { return *BattleManager::instance(); }

SkillManager& Skills() { return SkillManager::instance(); }
}  // namespace

// ---- IDLE ----

void BattleUnitIdleState::Enter() {
  BattleUnitStateBase::Enter();
  unit->PlayAnim(BattleAnimType::IDLE, Random::Float(0, 1));
}

void BattleUnitIdleState::OnUpdate() {
  if (!Battle().IsIn(Flow::BATTLE)) return;
  unit->AddAttackElapsedTime();
  if (takePendingStep() || offerSkillToBattle()) return;
  if (!unit->CanAttack() || useSkillInPlace()) return;
  if (const auto target = BattleUtility::GetAttackTargetUnit(unit, *Battle().WaveBattle)) unit->Attack(target);
}

bool BattleUnitIdleState::takePendingStep() {
  const auto [command, distance] = unit->NextUnitState;
  if (command != UnitState::MOVE || Battle().WaveBattle->AliveNumOf(!unit->HeroOrEnemy) < 1) return false;
  unit->Move(MoveType::SPEED, advanceSpeed, unit->Position() + Vec3{distance, 0, 0});
  unit->RecordNextCommand(UnitState::IDLE);
  return true;
}

bool BattleUnitIdleState::offerSkillToBattle() {
  const bool byItself = unit->HeroOrEnemy ? Battle().SkillAuto() : unit->IsBoss;
  if (!byItself || !unit->CanUseSkill() || Skills().GetTargetBattleUnit(unit).empty()) return false;
  Battle().UseSkill(unit);
  return true;
}

bool BattleUnitIdleState::useSkillInPlace() {
  if (unit->HeroOrEnemy || unit->IsBoss || !unit->CanUseSkill()) return false;
  const auto targets = Skills().GetTargetBattleUnit(unit);
  if (targets.empty()) return false;
  unit->SetCurrentSkillValue(0);
  unit->Skill(targets);
  return true;
}

// ---- MOVE ----

void BattleUnitMoveState::Enter() {
  BattleUnitStateBase::Enter();
  elapsedTime = 0;
  startPos = unit->Position();
  unit->PlayAnim(BattleAnimType::MOVE, Random::Float(0, .5f));
  totalTime = Type == MoveType::TIME ? Value : Distance(startPos, Goal) / Value;
}

void BattleUnitMoveState::OnUpdate() {
  elapsedTime += Clock::delta;
  if (elapsedTime >= totalTime)
    machine->SwitchState(UnitState::IDLE);
  else
    unit->SetPosition(Lerp(startPos, Goal, elapsedTime / totalTime));
}

void BattleUnitMoveState::Exit() {
  BattleUnitStateBase::Exit();
  if (elapsedTime >= totalTime) {
    unit->SetPosition(Goal);
    unit->RecordNextCommand(UnitState::IDLE);
  } else {
    unit->RecordNextCommand(UnitState::MOVE, Goal.x - unit->Position().x);
  }
}

// ---- ATTACK ----

void BattleUnitAttackState::Enter() {
  BattleUnitStateBase::Enter();
  dropping.Stop();
  queuedOn = AttackTargetUnit;
  enemyGoList = {AttackTargetUnit->UnitGo};
  if (AnimType == BattleAnimType::NONE)
    AnimType = Random::Float(0, 1) < .5f ? BattleAnimType::ATTACK : BattleAnimType::Attack2;
  hitNum = countHits(AnimType, StartAttackTime);
  prepareDamage();
  unit->PlayAnim(AnimType, StartAttackTime);
}

void BattleUnitAttackState::prepareDamage() {
  BattleUnit::DamageType type{};
  bool critical = false;
  const int totalDamage = BattleUtility::GetDamageValueByAttack(unit, AttackTargetUnit, type, critical);
  if (hitNum < 1) return;

  const DB::Skill* skill = Skills().GetSkillData(unit->BattleUnitData.SkillID);
  hit1GageGain = skill ? skill->gage_gain_g / hitNum : 0;
  if (totalDamage == 0) return;
  for (int part : BattleUtility::SplitDamage(totalDamage, hitNum))
    if (part != 0) AttackTargetUnit->EnqueuePrepareToDamageValue(unit, {part, type, critical});
}

void BattleUnitAttackState::OnUpdate() {
  if (unit->IsCurrentAnimFinPlay()) machine->SwitchState(UnitState::IDLE);
}

void BattleUnitAttackState::onAnimKeyHitOccured() {
  if (--hitNum < 0 || !AttackTargetUnit) return;
  AttackTargetUnit->BeAttacked(unit, BattleUtility::AttackType::ATTACK);
  unit->SetCurrentSkillValue(unit->CurrentSkillValue() + hit1GageGain);
  const float shake = Random::Float(.05f, .2f) * hitShakeFactor;
  Battle().ShakeBgCamera(shake, shake, hitShakeTime);
}

void BattleUnitAttackState::Exit() {
  BattleUnitStateBase::Exit();
  if (hitNum > 0) dropping = Battle().StartTask(dropAfterFlights(), "dropAfterFlights");
}

// Takes back what will never land, or the target would seem doomed to all others. At the latest when the next attack
// begins.
Task BattleUnitAttackState::dropAfterFlights() {
  Finally drop([this] { dropRemainingHits(); });
  co_await Until([this] { return attackFlyNum == 0; });
}

void BattleUnitAttackState::dropRemainingHits() {
  for (; hitNum > 0 && queuedOn; --hitNum) queuedOn->DequeuePrepareToDamageValue(unit);
}

// ---- SKILL ----

void BattleUnitSkillState::Enter() {
  BattleUnitStateBase::Enter();
  std::erase(AttackTargetUnitList, nullptr);  // a skill that is taken up again may have outlasted its targets
  const DB::Skill* skill = Skills().GetSkillData(unit->BattleUnitData.SkillID);
  const bool reachesHeroes = skill && SkillManager::GetTargetType(unit, skill->skill_motion_id);
  selfGoList = {unit->UnitGo};
  enemyGoList.clear();
  for (Ref<BattleUnit> target : AttackTargetUnitList) {
    if (reachesHeroes && target != unit) selfGoList.push_back(target->UnitGo);
    enemyGoList.push_back(target->UnitGo);
  }

  const BattleAnimType motion = Skills().GetAnimType(unit);
  hitNum = countHits(motion, StartAttackTime);
  animLength = unit->GetAnimLength(motion);
  prepareDamage();
  Skills().OnPlaySkill(unit, StartAttackTime);
}

void BattleUnitSkillState::prepareDamage() {
  DamageDict.clear();
  DamageTypeDic.clear();
  if (hitNum < 1 || !Skills().GetSkillEffectData<AttackEffect>("Attack", unit)) return;
  for (Ref<BattleUnit> target : Skills().GetTargetBattleUnit(unit)) {
    const int damage = BattleUtility::GetDamageValueBySkill(unit, target, DamageTypeDic[target->Id()]);
    DamageDict[target->Id()] = BattleUtility::SplitDamage(damage, hitNum);
  }
}

void BattleUnitSkillState::OnUpdate() {
  animLength -= Clock::delta;
  if (animLength < 0) machine->SwitchState(UnitState::IDLE);
}

void BattleUnitSkillState::onAnimKeyHitOccured() {
  --hitNum;
  Skills().DoSkillEffect(unit, AttackTargetUnitList);
}

int BattleUnitSkillState::GetDamageValue(Ref<BattleUnit> target) const {
  const auto parts = DamageDict.find(target->Id());
  if (parts == DamageDict.end() || hitNum < 0 || hitNum >= std::ssize(parts->second)) return 0;
  return parts->second[std::size_t(hitNum)];
}

BattleUnit::DamageType BattleUnitSkillState::GetDamageType(Ref<BattleUnit> target) const {
  const auto type = DamageTypeDic.find(target->Id());
  return type == DamageTypeDic.end() ? BattleUnit::DamageType::NORMAL_DAMAGE : type->second;
}

// ---- BE_ATTACKED, STAND ----

void BattleUnitBeAttackedState::Enter() {
  BattleUnitStateBase::Enter();
  if (AttackType == BattleUtility::AttackType::DISTRESS_TRAP) {  // the trap has done its damage
    unit->PlayAnim(BattleAnimType::DAMAGE);
    return;
  }

  const bool bySpecialAttack = Battle().IsIn(Flow::SPECIAL_ATTACK);
  const bool bySkill = Battle().IsIn(Flow::SKILL);
  const bool isThrown = bySpecialAttack || (bySkill && AttackerUnit->GetAnimNextHitTime() <= 0);
  isSkill = bySpecialAttack || bySkill;
  unit->PlayAnim(isThrown ? BattleAnimType::HEAVY_DAMAGE : BattleAnimType::DAMAGE);
  BattleUtility::OnReceiveDamage(AttackerUnit, unit, AttackType);
}

void BattleUnitBeAttackedState::OnUpdate() {
  unit->AddAttackElapsedTime();
  if (Battle().IsIn(Flow::SPECIAL_ATTACK) || !unit->IsCurrentAnimFinPlay()) return;
  const bool isDown = isSkill && unit->ContainAnim(BattleAnimType::HEAVY_DAMAGE);
  machine->SwitchState(isDown ? UnitState::STAND : UnitState::IDLE);
}

void BattleUnitStandState::Enter() {
  BattleUnitStateBase::Enter();
  unit->PlayAnim(BattleAnimType::STAND_UP);
}

void BattleUnitStandState::OnUpdate() {
  unit->AddAttackElapsedTime();
  if (unit->IsCurrentAnimFinPlay()) machine->SwitchState(UnitState::IDLE);
}

// ---- DEAD ----

void BattleUnitDeadState::Enter() {
  BattleUnitStateBase::Enter();
  BattleManager& battle = Battle();
  battle.OnBattleUnitDie(unit);
  animLength = unit->GetAnimLength(BattleAnimType::DIE);
  isPlayAnimFin = false;
  disapearTime = DISAPEAR_TIME;
  if (unit->UnitGo->Active()) unit->PlayAnim(BattleAnimType::DIE);

  if (unit->HeroOrEnemy) {
    // Neither value has changed, but what can be done with them has.
    battle.SendBattleCallback(BattleOperation::SPECIAL_ATTACK_VALUE_CHANGED, unit);
    battle.SendBattleCallback(BattleOperation::HERO_SKILL_VALUE_CHANGED, unit);
    return;
  }
  for (const auto& item : unit->BattleUnitData.DropItemInfo) battle.DropItemMgr->AddItem(unit, item);
  battle.SetSpecialAttackValue(battle.SpecialAttackValue() + BattleUtility::SpecialAttackGain(unit->IsBoss));
}

void BattleUnitDeadState::OnUpdate() {
  if (Battle().IsIn(Flow::SKILL)) return;
  if (isPlayAnimFin) {
    fade();
    return;
  }
  animLength -= Clock::delta;
  if (animLength >= 0) return;
  isPlayAnimFin = true;
  unit->SetDeadMaterialColor({1, 1, 1, 1});
  unit->SetDeadMaterial();
  showBoneEffects(false);
}

void BattleUnitDeadState::fade() {
  disapearTime -= Clock::delta;
  unit->SetDeadMaterialColor({1, 1, 1, std::clamp(disapearTime / DISAPEAR_TIME, 0.f, 1.f)});
  if (disapearTime > 0) return;

  unit->ShowHideUnitGo(false);
  const WaveBattle& wave = *Battle().WaveBattle;
  if (wave.HeroAliveNum > 0 && wave.EnemyAliveNum > 0) Battle().AddMoveRequestWhenDead(!unit->HeroOrEnemy);
}

void BattleUnitDeadState::Exit() {
  BattleUnitStateBase::Exit();
  showBoneEffects(true);
}

void BattleUnitDeadState::showBoneEffects(bool shown) {
  if (const Ref<Object> effects = unit->UnitGo->Child("BoneFollow")) effects->SetActive(shown);
}

// ---- WIN ----

void BattleUnitWinState::Enter() {
  BattleUnitStateBase::Enter();
  unit->PlayAnim(BattleAnimType::WIN);
}
