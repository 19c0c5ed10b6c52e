#include "tools/editors/scout/scout_effect_manager.h"

#include <memory>

#include "assets/audio_manager.h"
#include "battle/sim/battle_resources.h"

using namespace ScoutEffectKeyData;
using TimelineUtility::KeyData;
using KeyType = ScoutEffectKeyType;

REGISTER(ScoutEffectManager, TimelineExecutorBase)

namespace {
// A key names its template in full, or as "Prefabs/Scout/Rays". One figure stands in for whoever is drawn.
std::string AssetPath(std::string name) {
  if (name == "Prefabs/Scout/ENEMY" || name == "Prefabs/Scout/Character") name = "Prefabs/Scout/001_B001";
  return name.starts_with("Assets/") ? name : "Assets/AssetBundle/" + name + ".prefab";
}
}  // namespace

void ScoutEffectManager::Init() { rootGo = Object::Create("ScoutParentGo"); }

Task ScoutEffectManager::PreLoad(Timeline timeline) {
  for (const ScoutEffectKeyFrameData& frame : timeline.GetKeyFrameList()) {
    for (const KeyData& key : frame.GetKeyDataList()) {
      const auto info = KeyType(key.Type) == KeyType::PREFAB_LOAD ? GetPrefabInfo(key) : std::nullopt;
      if (!info || !Templates::Exists(info->prefabName)) continue;
      const Ref<Object> hidden = Object::Create("PreLoad", rootGo);
      hidden->SetActive(false);
      Copy(Templates::Get(info->prefabName), hidden);
      Destroy(hidden);
      co_await NextFrame();
    }
  }
}

Task ScoutEffectManager::spawnEvent(KeyData key, Ref<Entity>, KeyCall callback, Callback<void()>, float elapsedTime,
                                    int keyVersion) {
  bool readable = false;
  if (KeyType(key.Type) != KeyType::PREFAB_LOAD) {
    readable = perform(key);
  } else if (const auto info = GetPrefabInfo(key)) {
    readable = true;
    co_await makePrefab(*info, elapsedTime, keyVersion);
  }
  if (readable)
    callback(key.Type);
  else
    Log::Error("unreadable key of a draw: " + key.Value1 + ", " + key.Value2);
}

Task ScoutEffectManager::makePrefab(PrefabInfo info, float elapsedTime, int keyVersion) {
  // Counted until the object is there, or until the task ends without one.
  ++loading_;
  const auto arrived = [this, counted = std::make_shared<bool>(true)] {
    if (std::exchange(*counted, false)) --loading_;
  };
  Finally ended(arrived);
  const auto made = [arrived, order = info.sortingOrder](Ref<Object> go) {
    onLoadPrefabFin(go, order);
    arrived();
  };
  co_await loadPrefab(AssetPath(info.prefabName), info.destoryTime, info.animName, elapsedTime, keyVersion,
                      {this, made});
}

void ScoutEffectManager::onLoadPrefabFin(Ref<Object> go, int sortingOrder) {
  for (Ref<Renderer> renderer : go->AllBelow<Renderer>(WithHidden)) renderer->order = sortingOrder;
}

bool ScoutEffectManager::perform(const KeyData& key) {
  switch (KeyType(key.Type)) {
    case KeyType::GAMEOBJECT_ACTIVE: {
      const auto info = GetGameObjectActive(key);
      if (info) setGameObjectActive(info->name, info->active);
      return bool(info);
    }
    case KeyType::SOUND: {
      const auto info = GetSoundInfo(key);
      if (info) BattleUtility::PlaySound(info->sheet, info->cue);
      return bool(info);
    }
    case KeyType::SOUND_AISAC: {
      const auto info = GetSoundAisac(key);
      if (info) AudioManager::SetAisac(info->control, info->gain);
      return bool(info);
    }
    default: return true;  // a shake only concerns the listener
  }
}
