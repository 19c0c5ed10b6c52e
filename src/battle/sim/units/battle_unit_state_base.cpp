#include "battle/sim/units/battle_unit_state_base.h"

#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_utility.h"
#include "battle/sim/effects/effect_manager.h"
#include "battle/sim/start/battle_setup.h"

REGISTER(BattleUnitStateBase, utility::StateBase)

void BattleUnitStateBase::Initialize(Ref<BattleUnitFSM> fsm) {
  unit = fsm->BattleUnit;
  selfGoList = {unit->UnitGo};
}

void BattleUnitStateBase::Enter() {
  unit->RegisterAnimKeyEventCallback({this, &BattleUnitStateBase::onAnimKeyOccured});
}

void BattleUnitStateBase::Exit() {
  unit->UnRegisterAnimKeyEventCallback({this, &BattleUnitStateBase::onAnimKeyOccured});
}

bool BattleUnitStateBase::isHitKey(const KeyValue& keyValue) {
  return keyValue.Type != BattleAnimKeyType::START_TO_ATTACK ||
         BattleAnimKeyData::GetStartToAttackValue(keyValue).isDamage;
}

int BattleUnitStateBase::countHits(BattleAnimType animType, float from) const {
  return unit->GetTotalKeyNum(from * unit->GetAnimLength(animType), animType,
                              {BattleAnimKeyType::HIT, BattleAnimKeyType::START_TO_ATTACK}, isHitKey);
}

void BattleUnitStateBase::onAnimKeyOccured(const KeyValue& keyValue) {
  switch (keyValue.Type) {
    case BattleAnimKeyType::EFFECT: {
      const auto [name, around] = BattleAnimKeyData::GetEffectValue(keyValue);
      StartTask(onAnimKeyEffectOccured(name, 0, around));
      break;
    }
    case BattleAnimKeyType::HIT: onAnimKeyHitOccured(); break;
    case BattleAnimKeyType::START_TO_ATTACK:
      StartTask(shoot(BattleAnimKeyData::GetStartToAttackValue(keyValue)));
      break;
    case BattleAnimKeyType::CAMERA_SHAKE: {
      const Vec3 shake = BattleAnimKeyData::GetCameraShakeValue(keyValue);
      BattleManager::instance()->ShakeBgCamera(shake.x, shake.y, shake.z);
      break;
    }
    case BattleAnimKeyType::MAKE_TARGET_MOVE: pushTargets(BattleAnimKeyData::GetTargetMoveValue(keyValue)); break;
    case BattleAnimKeyType::CHARACTER_CAMERA: {
      const auto [rigName, animName] = BattleAnimKeyData::GetCharacterCameraValue(keyValue);
      if (const Ref<Object> rig = rigName.empty() ? nullptr : unit->UnitGo->Child(rigName))
        StartTask(playCharacterCamera(rig, animName));
      break;
    }
    case BattleAnimKeyType::SOUND:  // the player has played it
    case BattleAnimKeyType::CAMERA_ANIMATION: break;
  }
}

void BattleUnitStateBase::pushTargets(Vec3 push) {
  const Ref<BattleManager> battle = BattleManager::instance();
  const WaveBattle& wave = *battle->WaveBattle;
  std::vector<Ref<Object>> targets = enemyGoList;
  if (targets.empty() && wave.AliveNumOf(!unit->HeroOrEnemy) > 0)
    targets = {(unit->HeroOrEnemy ? wave.GetEnemyHeadBattleUnit() : wave.GetHeroHeadBattleUnit())->UnitGo};
  for (Ref<Object> target : targets) battle->TargetPushMove(target, push.x, push.y, push.z);
}

Vec3 BattleUnitStateBase::targetCentre() const {
  Vec3 sum;
  int count = 0;
  for (Ref<Object> target : enemyGoList) {
    if (!target) continue;
    sum += target->Position();
    ++count;
  }
  return count ? sum * (1 / float(count)) : unit->Position();
}

Task BattleUnitStateBase::onAnimKeyEffectOccured(std::string effectName, float flySpeed, Around around) {
  const Ref<EffectManager> effects = EffectManager::instance();
  if (!effects || effectName.empty()) co_return;
  const auto folder = BattleSetup::EffectFolderOf(unit->BattleUnitData, unit->HeroOrEnemy);
  if (auto* effect = co_await effects->GetEffectData(effectName, folder))
    effects->Spawn(effect, unit->UnitGo, selfGoList, enemyGoList, flySpeed, around, !unit->HeroOrEnemy);
}

Task BattleUnitStateBase::shoot(BattleAnimKeyData::StartToAttack shot) {
  if (shot.time > 0) shot.speed = BattleUtility::GetFlyTypeAttackSpeed(unit->Position(), targetCentre(), shot.time);
  co_await onAnimKeyEffectOccured(shot.name, shot.speed, shot.around);

  // On the director: it flies on when its fighter is hidden.
  if (shot.isDamage) BattleManager::instance()->StartTask(onAttackFlying(shot.speed), "onAttackFlying");
}

Task BattleUnitStateBase::onAttackFlying(float speed) {
  const auto isFighting = [] { return BattleManager::instance()->IsIn(BattleFSM::BattleState::BATTLE); };
  const bool leftInFight = isFighting();
  const float flight =
      speed > 0 ? BattleUtility::GetFlyTypeAttackArriveTime(unit->Position(), targetCentre(), speed) : 0;
  ++attackFlyNum;
  for (float flown = 0; flown < flight; flown += Clock::delta) co_await NextFrame();
  if (!leftInFight || isFighting()) onAnimKeyHitOccured();
  --attackFlyNum;
}

// The main camera rides on a rig of the figure for one animation.
Task BattleUnitStateBase::playCharacterCamera(Ref<Object> rig, std::string animName) {
  const Ref<Camera> mainCamera = Camera::Main();
  const Ref<Animator> animator = rig->GetBelow<Animator>(WithHidden);
  if (!mainCamera || !animator) co_return;

  const Ref<Object> camera = mainCamera->GetObject();
  const Pose place = camera->World();
  Finally giveBack([camera, rig, place, parent = camera->Parent(), name = camera->name] {
    if (camera) {
      camera->name = name;
      camera->SetParent(parent);
      camera->SetWorld({place.position, place.rotation});
    }
    if (rig) rig->SetActive(false);
  });

  rig->SetWorld({place.position, place.rotation, rig->World().scale});
  rig->SetActive(false);
  camera->name = "Camera";  // as the rig's clips name it
  camera->SetParent(rig, Keep::Nothing);
  rig->SetActive(true);
  animator->Play(animName, 0, 0);
  co_await Until([this, animator, animName, motion = unit->GetPlayingAnimType()] {
    return (animator->State().name == animName && animator->State().time >= 1) || unit->GetPlayingAnimType() != motion;
  });
}
