#include "battle/sim/special/special_attack_effect_manager.h"

#include "assets/audio_manager.h"
#include "battle/sim/battle_resources.h"

using namespace SpecialAttackKeyData;
using KeyType = SpecialAttackKeyType;

REGISTER(SpecialAttackEffectManager, TimelineExecutorBase)

namespace {
void ShowEnemies(Ref<SpecialAttackExtraData> sides, bool shown) {
  if (!sides) return;
  for (Ref<Object> enemy : sides->EnemyGoList) {
    if (enemy) enemy->SetActive(shown);
  }
}

bool SetAisac(const KeyData& key) {
  const auto info = GetSoundAisac(key);
  if (info) AudioManager::SetAisac(info->control, info->gain);
  return bool(info);
}
}  // namespace

void SpecialAttackEffectManager::Init() { rootGo = Object::Create("SpecialAttackParentGo"); }

const SpecialAttackEffectData* SpecialAttackEffectManager::GetSpecialAttackEffectData(const std::string& name,
                                                                                      int type) const {
  return (type == 0 ? BattleUtility::SpecialAttackEffectData() : BattleUtility::CutInEffectData()).Find(name);
}

Task SpecialAttackEffectManager::PreLoad(Timeline timeline) {
  for (const SpecialAttackKeyFrameData& frame : timeline.GetKeyFrameList()) {
    for (const KeyData& key : frame.GetKeyDataList()) co_await preLoadKey(key);
  }
}

Task SpecialAttackEffectManager::preLoadKey(KeyData key) {
  const KeyType kind = KeyType(key.Type);
  if (kind == KeyType::PREFAB_LOAD || kind == KeyType::CAMERA_ANIMATION) {
    const Ref<Object> original = co_await preloadTemplate(key.Value1);
    if (!original || kind == KeyType::CAMERA_ANIMATION) co_return;
    SendPrefabLoadChangeCallback(original);
    original->SetActive(false);
    BattleUtility::PreparePictures(original);
    for (Ref<Figure> figure : original->AllBelow<Figure>(WithHidden)) co_await figure->Prepare();
  } else if (kind == KeyType::EFFECT) {
    const Ref<EffectManager> effects = EffectManager::instance();
    EffectData2* effect = co_await effects->GetEffectData(key.Value1, EffectManager::EffectFolderType::OTHER);
    StartTask(effects->PreLoadEffectPrefab(effect));
  } else if (kind == KeyType::SOUND) {
    if (const auto sound = GetSoundInfo(key)) AudioManager::PreLoadAdb(sound->sheet);
  }
}

Task SpecialAttackEffectManager::spawnEvent(KeyData key, Ref<Entity> context, KeyCall callback, Callback<void()> isFin,
                                            float elapsedTime, int keyVersion) {
  const Ref<SpecialAttackExtraData> sides = dynamic_cast<SpecialAttackExtraData*>(context.Get());
  bool readable = true;
  switch (KeyType(key.Type)) {
    case KeyType::PREFAB_LOAD: readable = co_await makePrefab(key, elapsedTime, keyVersion); break;
    case KeyType::ENMEY_APPEAR: ShowEnemies(sides, true); break;
    case KeyType::ENEMY_DISAPPEAR: ShowEnemies(sides, false); break;
    case KeyType::EFFECT: readable = co_await playEffect(key, sides); break;
    case KeyType::CAMERA_ANIMATION: readable = co_await moveCamera(key, elapsedTime, keyVersion); break;
    case KeyType::CHARACTER_ANIMATION: {
      const CharacterAnimInfo info = GetCharacterAnimInfo(key);
      playCharacterAnimation(info.name, info.childPath, info.animName, elapsedTime);
      break;
    }
    case KeyType::GAMEOBJECT_ACTIVE: readable = switchObject(key); break;
    case KeyType::CAMERA_RESET: cameraReset(); break;
    case KeyType::SOUND: readable = playSound(key); break;
    case KeyType::SOUND_AISAC: readable = SetAisac(key); break;
    case KeyType::FINISH: isFin(); break;
    case KeyType::CAMERA_SHAKE: readable = shakeCamera(key, elapsedTime); break;
    default: break;  // the others only concern the caller
  }
  if (readable)
    callback(key.Type);
  else
    Log::Error("unreadable key of a special attack: " + key.Value1 + ", " + key.Value2);
}

TaskOf<bool> SpecialAttackEffectManager::makePrefab(KeyData key, float elapsedTime, int keyVersion) {
  const auto info = GetPrefabInfo(key);
  if (!info) co_return false;
  co_await loadPrefab(info->path, info->seconds, info->animName, elapsedTime, keyVersion,
                      {this, &SpecialAttackEffectManager::SendPrefabLoadChangeCallback});
  co_return true;
}

TaskOf<bool> SpecialAttackEffectManager::moveCamera(KeyData key, float elapsedTime, int keyVersion) {
  const auto info = GetCameraAnimInfo(key);
  if (!info) co_return false;
  co_await playCameraAnimation(info->path, info->seconds, info->animName, elapsedTime, keyVersion);
  co_return true;
}

TaskOf<bool> SpecialAttackEffectManager::playEffect(KeyData key, Ref<SpecialAttackExtraData> sides) {
  const auto info = GetEffectInfo(key);
  if (!info) co_return false;
  const Ref<EffectManager> effects = EffectManager::instance();
  const EffectData2* effect = co_await effects->GetEffectData(info->name, EffectManager::EffectFolderType::OTHER);
  if (sides) {
    const Ref<Object> user = sides->SelfGoList.empty() ? Ref<Object>() : sides->SelfGoList.front();
    effects->Spawn(effect, user, sides->SelfGoList, sides->EnemyGoList, 0, info->around, false);
  }
  co_return true;
}

bool SpecialAttackEffectManager::switchObject(const KeyData& key) {
  const auto info = GetGameObjectActive(key);
  if (info) setGameObjectActive(info->name, info->active);
  return bool(info);
}

bool SpecialAttackEffectManager::playSound(const KeyData& key) {
  const auto info = GetSoundInfo(key);
  if (info && !SendSoundPlayCallback(info->sheet, info->cue)) BattleUtility::PlaySound(info->sheet, info->cue);
  return bool(info);
}

bool SpecialAttackEffectManager::shakeCamera(const KeyData& key, float elapsedTime) {
  const auto info = GetCameraShakeValue(key);
  if (!info) return false;
  const Ref<Object> rig = cameraRig();
  if (!rig) return true;
  const Ref<Object> holder = Object::Create("CameraShake");
  onCreateNewGo(holder);
  rig->SetParent(holder);
  if (info->seconds > elapsedTime) StartTask(ShakeObject(holder, info->amount, info->seconds - elapsedTime));
  return true;
}
