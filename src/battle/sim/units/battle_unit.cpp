#include "battle/sim/units/battle_unit.h"

#include <algorithm>

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/start/battle_setup.h"
#include "battle/sim/units/battle_unit_states.h"

namespace {
using Flow = BattleFSM::BattleState;

constexpr float minAttackInterval = 2, maxAttackInterval = 2.5f;
constexpr int rankOfTheFallen = 1000000;
constexpr float figureScale = .8f;  // of all but bosses: at full size a head hides the face in the row behind
constexpr const char* tint = "_SpineColor";

BattleManager& Battle() { return *BattleManager::instance(); }
}  // namespace

// ---- Life ----

BattleUnit::BattleUnit(const ::BattleUnitData& battleUnitData, bool heroOrEnemy, int posIndex)
    : BattleUnitData(battleUnitData),
      HeroOrEnemy(heroOrEnemy),
      IsBoss(battleUnitData.IsBoss),
      PositionIndex(posIndex),
      FSM(new BattleUnitFSM),
      IsShowDamageText(false) {
  InitializeBattleUnitData();
  SetCurrentSkillValue(0);
  IsShowDamageText = true;

  // Each begins somewhere in its first interval, so that a wave does not strike in step.
  UpdateAttackInterval();
  ElapsedAttackTime = Random::Float(0, CurrentAttackInterval);
}

void BattleUnit::InitializeBattleUnitData() {
  CurrentMaxHP = BattleUnitData.HP;
  CurrentAttack = BattleUnitData.Attack;
  CurrentDefense = BattleUnitData.Defense;
  CurrentAGL = BattleUnitData.AGL;
  CurrentCritical = BattleUnitData.CriticalHit;
  clearBuffs();
  SetCurrentHP(BattleUnitData.HP);
  if (IsBoss && Battle().SpecialBossHpAtStart >= 0) SetCurrentHP(Battle().SpecialBossHpAtStart);
}

Task BattleUnit::Initialize(int convoyIndex, int convoyTotalNum, Callback<bool()> isSetSortingOrder) {
  ConvoyIndex = convoyIndex;
  ConvoyTotalNum = convoyTotalNum;

  const BattleUnitPathType kind = BattleSetup::PathTypeOf(BattleUnitData, HeroOrEnemy);
  const std::string enemyName = BattleSetup::EnemyNameOf(BattleUnitData);
  BattleUtility::FigureOptions options;
  options.waitForSetBoneFollow = isSetSortingOrder;
  UnitGo = co_await (HeroOrEnemy ? BattleUtility::GetBattleUnitGo(BattleUnitData.ClothID, options)
                                 : BattleUtility::GetBattleUnitGo(enemyName, kind, options));
  if (!UnitGo) UnitGo = Object::Create("BattleUnit");  // the fight goes on, unseen
  UnitGo->SetParent(HeroOrEnemy ? Battle().HeroGo : Battle().EnemyGo);
  if (kind != BattleUnitPathType::BOSS) UnitGo->SetLocalScale({figureScale, figureScale, 1});
  SetPosition(BattleUtility::GetBattleUnitPosition(BattleUnitData.Convoy, convoyIndex, convoyTotalNum, HeroOrEnemy));
  UnitGo->motion.push = BattleUtility::GetStepAside(BattleUnitData.Convoy, convoyIndex, convoyTotalNum, HeroOrEnemy);

  const auto& resource = HeroOrEnemy ? BattleUtility::GetBattleUnitPrefabPath(BattleUnitData.ClothID)
                                     : BattleUtility::GetBattleUnitPrefabPath(enemyName, kind);
  battleUnitAnim =
      new BattleUnitAnimation(UnitGo->GetBelow<Animator>(),
                              &BattleUtility::GetBattleUnitAnimData(resource.UnitID, kind), resource.AnimDataFileName);
  createMaterials();
  FSM->Initialize(this, Object::Create("BattleUnitMachine", UnitGo));
  Battle().SendBattleCallback(BattleOperation::HPBAR_CREATED, this);
}

void BattleUnit::createMaterials() {
  figure = UnitGo->GetBelow<Figure>();
  const Material plain = figure && figure->material ? *figure->material : Material();
  unitBeAttackedMaterial = new Material(plain);
  unitBeAttackedMaterial->Set(tint, Colour{1, 0, 0, 1});
  unitDeadMaterial = new Material(plain);
}

void BattleUnit::RemoveData() {
  FSM->RemvoeData();
  clearBuffs();
  Destroy(UnitGo);
  Destroy(battleUnitAnim);
  Destroy(FSM);
  Destroy(this);
}

void BattleUnit::Update() {
  battleUnitAnim->Update();
  updateFlash();
  updateBuffs();
}

// ---- Values ----

void BattleUnit::SetCurrentHP(int value) {
  const int before = std::exchange(currentHP, value);
  Battle().SendBattleCallback(BattleOperation::HERO_HP_CHANGED, this,
                              {.showDamageText = IsShowDamageText, .hpBefore = before});
}

void BattleUnit::SetCurrentSkillValue(int value) {
  currentSkillValue = value;
  Battle().SendBattleCallback(BattleOperation::HERO_SKILL_VALUE_CHANGED, this);
}

void BattleUnit::HPChange(int deltaHP, DamageType damageType, bool isCritial) {
  // A wave that has been cleared is won: a last shot or trap harms nobody.
  if (HeroOrEnemy && deltaHP < 0 && Battle().WaveBattle->EnemyAliveNum < 1) return;
  DamageValue = deltaHP;
  DamageTypeValue = damageType;
  IsCritial = isCritial;

  const int left = std::max(0, std::min(currentHP + deltaHP, CurrentMaxHP));
  // In the tutorial a hero is never felled: what the blow took is what it has left.
  SetCurrentHP(Battle().IsTutorial && HeroOrEnemy && left == 0 ? -deltaHP : left);
  if (currentHP < 1 && !Battle().IsIn(Flow::SPECIAL_ATTACK)) ToDeadState();
}

void BattleUnit::UpdateAttackInterval() { CurrentAttackInterval = Random::Float(minAttackInterval, maxAttackInterval); }

void BattleUnit::AddAttackElapsedTime() { AddAttackElapsedTime(Clock::delta); }

void BattleUnit::AddAttackElapsedTime(float value) {
  if (Battle().IsIn(Flow::BATTLE)) ElapsedAttackTime += value;
}

bool BattleUnit::IsAlive() const { return currentHP >= 1 && GetCurrentUnitState() != UnitState::DEAD; }

bool BattleUnit::CanAttack() const {
  return GetCurrentUnitState() == UnitState::IDLE && ElapsedAttackTime >= CurrentAttackInterval;
}

bool BattleUnit::CanUseSkill() const {
  return currentSkillValue >= BattleUnitData.SkillGate && BattleUnitData.SkillID != 0 && IsAlive() &&
         GetCurrentUnitState() != UnitState::MOVE && Battle().IsIn(Flow::BATTLE);
}

bool BattleUnit::IsLastSkillHit() const { return FSM->GetState<BattleUnitSkillState>(UnitState::SKILL)->IsLastHit(); }

// ---- Place ----

// The roots of both sides lie at the world's origin. A push is no part of an object's local position.
Vec3 BattleUnit::Position() const { return UnitGo->LocalPosition(); }

void BattleUnit::SetPosition(Vec3 position) { UnitGo->SetLocalPosition(position); }

Vec3 BattleUnit::BattlePosition() const {
  Vec3 place =
      BattleUtility::GetBattleUnitBattlePosition(BattleUnitData.Convoy, ConvoyIndex, ConvoyTotalNum, HeroOrEnemy);
  place.z = Position().z;
  return place;
}

void BattleUnit::SetDepth(int sortingOrder, float z) {
  if (figure) figure->order = sortingOrder;
  SetPosition({Position().x, Position().y, z});
}

int BattleUnit::CompareTo() const { return IsAlive() ? ConvoyIndex + 100 * BattleUnitData.Convoy : rankOfTheFallen; }

bool BattleUnit::Compare(Ref<BattleUnit> x, Ref<BattleUnit> y) {
  const Vec3 a = x->Position(), b = y->Position();
  return std::pair(a.y, a.x) < std::pair(b.y, b.x);
}

// ---- Orders ----

void BattleUnit::SwitchState(UnitState state) { FSM->SwitchState(state); }

void BattleUnit::Attack(Ref<BattleUnit> target) {
  FSM->GetState<BattleUnitAttackState>(UnitState::ATTACK)->AttackTargetUnit = target;
  Attack(AnimType::NONE, 0);
}

void BattleUnit::Attack(AnimType animType, float attackTime) {
  const auto attack = FSM->GetState<BattleUnitAttackState>(UnitState::ATTACK);
  if (!attack->AttackTargetUnit) return;  // it has gone with its wave
  attack->AnimType = animType;
  attack->StartAttackTime = attackTime;
  SwitchState(UnitState::ATTACK);
  ElapsedAttackTime = 0;
  UpdateAttackInterval();
}

void BattleUnit::Skill(const std::vector<Ref<BattleUnit>>& skillTargetList) {
  FSM->GetState<BattleUnitSkillState>(UnitState::SKILL)->AttackTargetUnitList = skillTargetList;
  Skill(0.f);
}

void BattleUnit::Skill(float startAttackTime) {
  FSM->GetState<BattleUnitSkillState>(UnitState::SKILL)->StartAttackTime = startAttackTime;
  SwitchState(UnitState::SKILL);
  ElapsedAttackTime = 0;
}

void BattleUnit::Move(MoveType moveType, float value, Vec3 position) {
  const auto move = FSM->GetState<BattleUnitMoveState>(UnitState::MOVE);
  move->Type = moveType;
  move->Value = value;
  move->Goal = position;
  SwitchState(UnitState::MOVE);
}

void BattleUnit::BeAttacked(Ref<BattleUnit> attacker, BattleUtility::AttackType attackType) {
  using BattleUtility::AttackType;
  const UnitState state = GetCurrentUnitState();
  if (attackType == AttackType::DISTRESS_TRAP) {
    if (state == UnitState::DEAD) return;
  } else if (state == UnitState::MOVE || state == UnitState::ATTACK || state == UnitState::SKILL ||
             state == UnitState::DEAD || (attackType == AttackType::ATTACK && IsMissAttack(attacker))) {
    BattleUtility::OnReceiveDamage(attacker, this, attackType);
    return;
  }
  const auto flinch = FSM->GetState<BattleUnitBeAttackedState>(UnitState::BE_ATTACKED);
  flinch->AttackerUnit = attacker;
  flinch->AttackType = attackType;
  SwitchState(UnitState::BE_ATTACKED);
}

void BattleUnit::ToDeadState() {
  if (GetCurrentUnitState() == UnitState::DEAD) return;
  SwitchState(UnitState::DEAD);
  RecordNextCommand(UnitState::IDLE);
  clearBuffs();
}

void BattleUnit::RecordNextCommand(UnitState state, float value) { NextUnitState = {state, value}; }

// ---- Hits on their way ----

void BattleUnit::EnqueuePrepareToDamageValue(Ref<BattleUnit> attacker, DamageInfo part) {
  PrepareToDamageValue += part.Hp;
  prepareToDamageInfo[attacker->Id()].push_back(part);
}

std::optional<BattleUnit::DamageInfo> BattleUnit::DequeuePrepareToDamageValue(Ref<BattleUnit> attacker) {
  const auto queue = attacker ? prepareToDamageInfo.find(attacker->Id()) : prepareToDamageInfo.end();
  if (queue == prepareToDamageInfo.end()) return std::nullopt;
  const DamageInfo part = queue->second.front();
  queue->second.pop_front();
  if (queue->second.empty()) prepareToDamageInfo.erase(queue);
  PrepareToDamageValue -= part.Hp;
  return part;
}

void BattleUnit::RemoveAllPrepareToDamageValue() {
  prepareToDamageInfo.clear();
  PrepareToDamageValue = 0;
}

bool BattleUnit::IsMissAttack(Ref<BattleUnit> attacker) const {
  const auto queue = attacker ? prepareToDamageInfo.find(attacker->Id()) : prepareToDamageInfo.end();
  return queue == prepareToDamageInfo.end() || queue->second.front().Hp == 0;
}

// ---- Buffs ----

void BattleUnit::AddBuff(Ref<BattleUnitBuffBase> buff) {
  if (!buff) return;
  buffList.push_back(buff);
  Battle().SendBattleCallback(BattleOperation::HERO_BUFF_STATUS_CHANGED, this);
}

bool BattleUnit::ContainBuff(BuffType buffType, bool isUp) const {
  return std::ranges::any_of(buffList, [&](Ref<BattleUnitBuffBase> buff) {
    return buff->GetBuffType() == buffType && buff->IsUp() == isUp && !buff->IsPreparationBuff();
  });
}

std::vector<BattleUnitBuffData> BattleUnit::CloneBuffList() const {
  std::vector<BattleUnitBuffData> copies;
  for (Ref<BattleUnitBuffBase> buff : buffList) copies.push_back(buff->Data());
  return copies;
}

void BattleUnit::updateBuffs() {
  // A buff takes its change back in its last step, so none is taken off while their time stands still.
  if (!Battle().IsIn(Flow::BATTLE)) return;
  bool anyEnded = false;
  // From the back, and the size anew each time: a healing may be news on which somebody empties the list.
  for (std::size_t i = buffList.size(); i-- > 0 && i < buffList.size();) {
    const Ref<BattleUnitBuffBase> buff = buffList[i];
    buff->Update();
    if (!buff->IsFinish() || !std::erase(buffList, buff)) continue;
    BattleUnitBuffFactory::EnqueueBattleUnitBuffBase(buff->GetBuffType(), buff);
    anyEnded = true;
  }
  if (anyEnded) Battle().SendBattleCallback(BattleOperation::HERO_BUFF_STATUS_CHANGED, this);
}

void BattleUnit::clearBuffs() {
  for (Ref<BattleUnitBuffBase> buff : std::exchange(buffList, {}))
    if (buff) BattleUnitBuffFactory::EnqueueBattleUnitBuffBase(buff->GetBuffType(), buff);
}

// ---- Look ----

void BattleUnit::ShowHideUnitGo(bool active) { UnitGo->SetActive(active); }

void BattleUnit::showMaterial(Shared<Material> material) {
  if (figure) figure->replacement = std::move(material);
}

void BattleUnit::OnReceiveDamage() {
  if (!UnitGo || HeroOrEnemy || GetCurrentUnitState() == UnitState::DEAD) return;
  showMaterial(unitBeAttackedMaterial);
  beAttackedMaterialElapsedTime = 0;
  isBeAttacked = true;
}

void BattleUnit::updateFlash() {
  if (!isBeAttacked) return;
  beAttackedMaterialElapsedTime += Clock::delta;
  if (beAttackedMaterialElapsedTime < BE_ATTAKCED_MATERIAL_TIME) return;
  RevertToOriginalMaterial();
  isBeAttacked = false;
}

void BattleUnit::SetDeadMaterial() { showMaterial(unitDeadMaterial); }

void BattleUnit::SetDeadMaterialColor(Colour colour) { unitDeadMaterial->Set(tint, colour); }

void BattleUnit::RevertToOriginalMaterial() { showMaterial(nullptr); }

// ---- Motions ----

void BattleUnit::PlayAnim(AnimType animType, float normalizeTime) { battleUnitAnim->Play(animType, normalizeTime); }

void BattleUnit::StopAnim() { battleUnitAnim->StopAnim(); }

void BattleUnit::ChangeAnimatorSpeed(float speed) { battleUnitAnim->ChangeAnimatorSpeed(speed); }

bool BattleUnit::IsCurrentAnimFinPlay() const { return battleUnitAnim->IsCurrentAnimFinPlay(); }

bool BattleUnit::ContainAnim(AnimType animType) const { return battleUnitAnim->Cantain(animType); }

BattleAnimType BattleUnit::GetAnimType(AnimType animType) const { return battleUnitAnim->GetAnimType(animType); }

BattleAnimType BattleUnit::GetPlayingAnimType() const { return battleUnitAnim->GetPlayingAnimType(); }

float BattleUnit::GetAnimLength(AnimType animType) const { return battleUnitAnim->GetAnimLength(animType); }

float BattleUnit::GetCurrentAnimTime() const { return battleUnitAnim->GetCurrentAnimTime(); }

float BattleUnit::GetAnimNextHitTime(BattleAnimKeyData* key) const { return battleUnitAnim->GetNextHitTime(key); }

const BattleAnimKeyData& BattleUnit::GetCurrentTimeAnimKeyData() const {
  return battleUnitAnim->GetCurrentTimeAnimKeyData();
}

int BattleUnit::GetTotalKeyNum(float startTime, AnimType animType, const std::vector<BattleAnimKeyType>& kinds,
                               BattleUnitAnimation::KeyFilter filter) const {
  return battleUnitAnim->GetTotalKeyNum(startTime, animType, kinds, filter);
}

void BattleUnit::RegisterAnimKeyEventCallback(BattleUnitAnimation::KeyListener listener) {
  battleUnitAnim->RegisterAnimKeyEventCallback(std::move(listener));
}

void BattleUnit::UnRegisterAnimKeyEventCallback(const BattleUnitAnimation::KeyListener& listener) {
  battleUnitAnim->UnRegisterAnimKeyEventCallback(listener);
}
