#include "battle/sim/flow/battle_skill_state.h"

#include <algorithm>

#include "app/task_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/field/battle_camera.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/skills/skill_manager.h"
#include "net/table_manager.h"

REGISTER(BattleSkillState, utility::StateBase)

using AnimType = BattleUnit::AnimType;

namespace {
constexpr float kPause = .3f;  // seconds before and after the motion

// How far the camera closes in on a group of that width, in world units.
struct CameraFovData {
  float Min, Max;
  float MinFov;  // part of the camera's size
};

constexpr CameraFovData cameraFovDataList[] = {{0, 7, .8f}, {7, 10, .85f}, {10, 100, .9f}};

float ZoomFor(float width) {
  for (const CameraFovData& row : cameraFovDataList) {
    if (row.Min <= width && width <= row.Max) return row.MinFov;
  }
  return 0;
}

void ShowBattleBackground(bool shown) {
  if (const Ref<Object> background = BattleManager::instance()->BackGroundGo) background->SetActive(shown);
}
}  // namespace

std::string BattleSkillState::BackgroundPath(const BattleUnitData& user, bool heroOrEnemy) {
  const DB::Dress* costume = heroOrEnemy ? TableManager<DB::Dress>::Get(user.ClothID) : nullptr;
  const bool hasOwn = costume && !costume->skill_bg_name.empty();
  const std::string name = hasOwn ? costume->skill_bg_name : "Ef_BG_Skillattack_Boss";
  return "Assets/AssetBundle/Effects/Battle/Prefabs/Other/" + name + ".prefab";
}

void BattleSkillState::Enter() {
  const Ref<BattleManager> director = BattleManager::instance();
  const Ref<BattleUnit> user = UseSkillBattleUnit;
  if (user->HeroOrEnemy) director->ChallengeSys->OnUseSkill();
  state = skillState::WAIT;
  elapsedTime = 0;
  battleUnitStateRestoreDataList.clear();

  const SkillManager& skills = SkillManager::instance();
  useSkillCamera = user->GetTotalKeyNum(0, skills.GetAnimType(user), {BattleAnimKeyType::CHARACTER_CAMERA}) > 0;
  user->RegisterAnimKeyEventCallback({this, &BattleSkillState::onUseSkillUnitAnimationKeyOccured});
  skillTargetList = skills.GetTargetBattleUnit(user);
  hideField();
  if (!useSkillCamera) closeIn();

  director->WaveBattle->AllBattleUnitsSwitchStateTo(UnitState::IDLE, {UnitState::DEAD});
  director->WaveBattle->ResetAllBattleUnitPrepareToDamageValue();
  ShowBattleBackground(false);
  EffectManager::instance()->ClearAllUsingSfx();
  StartTask(loadBackground());
  director->SendBattleCallback(BattleOperation::SKILL_START);
}

void BattleSkillState::OnUpdate() {
  elapsedTime += Clock::delta;
  switch (state) {
    case skillState::WAIT:
      if (elapsedTime < kPause) break;
      state = skillState::SKILL;
      UseSkillBattleUnit->Skill(skillTargetList);
      break;
    case skillState::SKILL:
      if (UseSkillBattleUnit->GetCurrentUnitState() == UnitState::SKILL) break;
      elapsedTime = 0;
      state = skillState::FIN;
      BattleManager::instance()->SendBattleCallback(BattleOperation::SKILL_END);
      onFinPlaySkill();
      break;
    case skillState::FIN:
      if (elapsedTime >= kPause) machine->SwitchState(BattleFSM::BattleState::BATTLE);
      break;
  }
}

void BattleSkillState::onFinPlaySkill() {
  const Ref<BattleManager> director = BattleManager::instance();
  showField();
  director->WaveBattle->AllBattleUnitsSwitchStateTo(UnitState::IDLE,
                                                    {UnitState::BE_ATTACKED, UnitState::STAND, UnitState::DEAD});
  removeBackground();
  for (const battleUnitStateRestoreData& record : battleUnitStateRestoreDataList) {
    if (record.State == UnitState::DEAD) record.Unit->PlayAnim(AnimType::DIE, record.AnimTime);
  }
  if (!useSkillCamera) director->BattleCamera->MoveToAndZoom(cameraOriPos, cameraOriFov, CAMERA_MOVE_TIME / 2);
}

void BattleSkillState::Exit() {
  if (const Ref<BattleUnit> user = UseSkillBattleUnit) {
    user->UnRegisterAnimKeyEventCallback({this, &BattleSkillState::onUseSkillUnitAnimationKeyOccured});
    user->SetCurrentSkillValue(0);
  }
  for (const battleUnitStateRestoreData& record : battleUnitStateRestoreDataList) {
    if (record.State != UnitState::DEAD && record.Unit && record.Unit->IsAlive())
      TaskManager::StartCoroutine(resume(record));
  }
  if (state != skillState::FIN) showField();
  skillTargetList.clear();
  state = skillState::WAIT;
  elapsedTime = 0;
  removeBackground();
  releaseCamera();
}

// ---- the field ------------------------------------------------------------------------------------------------------

bool BattleSkillState::takesPart(Ref<BattleUnit> unit) const {
  return unit == UseSkillBattleUnit || std::count(skillTargetList.begin(), skillTargetList.end(), unit) > 0;
}

void BattleSkillState::hideField() {
  for (Ref<BattleUnit> unit : BattleManager::instance()->WaveBattle->AllUnits()) {
    storeBattleUnitAnimation(unit);
    if (!takesPart(unit)) unit->ShowHideUnitGo(false);
  }
}

void BattleSkillState::showField() {
  const auto& records = battleUnitStateRestoreDataList;
  for (Ref<BattleUnit> unit : BattleManager::instance()->WaveBattle->AllUnits()) {
    const bool recorded = std::any_of(records.begin(), records.end(), [unit](auto& r) { return r.Unit == unit; });
    const bool wasGone = unit->GetCurrentUnitState() == UnitState::DEAD && !recorded;
    if (!takesPart(unit) && !wasGone) unit->ShowHideUnitGo(true);
  }
  ShowBattleBackground(true);
}

void BattleSkillState::storeBattleUnitAnimation(Ref<BattleUnit> unit) {
  const UnitState doing = unit->GetCurrentUnitState();
  const bool falling = doing == UnitState::DEAD && unit->UnitGo && unit->UnitGo->Active();
  if (doing != UnitState::ATTACK && doing != UnitState::SKILL && !falling) return;
  const AnimType motion = unit->GetPlayingAnimType();
  // One whose fall has ended lies there, fading.
  const float part = motion == AnimType::NONE ? 1 : unit->GetCurrentAnimTime() / unit->GetAnimLength(motion);
  battleUnitStateRestoreDataList.push_back({unit, doing, motion, part});
}

Task BattleSkillState::resume(battleUnitStateRestoreData record) {
  const Ref<BattleUnit> unit = record.Unit;
  co_await Until([unit] { return !unit || unit->GetCurrentUnitState() != UnitState::BE_ATTACKED; });
  // Meanwhile it may have fallen, or the wave may have ended.
  if (!unit || !unit->IsAlive() || !BattleManager::instance()->IsIn(BattleFSM::BattleState::BATTLE)) co_return;
  if (record.State == UnitState::SKILL)
    unit->Skill(record.AnimTime);
  else if (record.AnimType == AnimType::ATTACK || record.AnimType == AnimType::Attack2)
    unit->Attack(record.AnimType, record.AnimTime);
}

Task BattleSkillState::loadBackground() {
  const Ref<BattleUnit> user = UseSkillBattleUnit;
  bgGo = co_await EffectManager::instance()->Spawn(BackgroundPath(user->BattleUnitData, user->HeroOrEnemy));
  if (!bgGo) co_return;
  const Vec3 place = bgGo->Position();
  bgGo->SetPosition({place.x, place.y, 100});
}

void BattleSkillState::removeBackground() {
  StopTasks();
  if (const Ref<EffectManager> effects = EffectManager::instance()) effects->UnSpawn(std::exchange(bgGo, {}));
}

// ---- the camera -----------------------------------------------------------------------------------------------------

void BattleSkillState::closeIn() {
  const Ref<Camera> camera = Camera::Main();
  cameraOriPos = camera->GetObject().LocalPosition();
  cameraOriFov = camera->size;

  float left = UseSkillBattleUnit->UnitGo->Position().x;
  float right = left;
  for (Ref<BattleUnit> target : skillTargetList) {
    left = std::min(left, target->UnitGo->Position().x);
    right = std::max(right, target->UnitGo->Position().x);
  }
  constexpr float kMargins = 5;
  const float width = right - left + kMargins;
  const float size = std::max(cameraOriFov * ZoomFor(width), width * .5f / camera->Aspect());
  const Vec3 middle{(left + right) / 2, cameraOriPos.y, cameraOriPos.z};
  BattleManager::instance()->BattleCamera->MoveToAndZoom(middle, size, CAMERA_MOVE_TIME);
}

void BattleSkillState::onUseSkillUnitAnimationKeyOccured(const BattleAnimKeyData::AnimKeyValueData& key) {
  if (key.Type != BattleAnimKeyType::CAMERA_SHAKE) return;
  Ref<Object> top = &Camera::Main()->GetObject();
  while (top->Parent()) top = top->Parent();
  lastShakeGo = Object::Create("ShakeGo");
  if (!firstShakeGo) firstShakeGo = lastShakeGo;
  top->SetParent(lastShakeGo, Keep::Local);

  const Vec3 shake = BattleAnimKeyData::GetCameraShakeValue(key);
  BattleManager::instance()->StartTask(ShakeObject(lastShakeGo, {shake.x, shake.y}, shake.z));
}

void BattleSkillState::releaseCamera() {
  if (firstShakeGo) {
    for (Ref<Object> held : firstShakeGo->Children()) held->SetParent({}, Keep::Local);
    DestroyNow(lastShakeGo);
  }
  const Ref<Camera> camera = Camera::Main();
  if (useSkillCamera || !camera) return;
  BattleManager::instance()->BattleCamera->Stop();
  camera->GetObject().SetLocalPosition(cameraOriPos);
  camera->size = cameraOriFov;
}
