#pragma once
#include "battle/sim/special/special_attack_effect_data.h"

// A timeline for the show of a draw. Its keys are of ScoutEffectKeyType.
using ScoutEffectData = TimelineUtility::TimelineData;
using ScoutEffectKeyFrameData = TimelineUtility::TimelineKeyFrameData;

// All of them.
struct ScoutEffectScriptObject {
  using ScoutEffectDataDictonary = std::vector<ScoutEffectData>;  // by Name
  FIELDS(DataList)
  ScoutEffectDataDictonary DataList;

  // Where the editor saves them.
  static std::string FilePath();
};

namespace BattleUtility {
// Read at the first call: what the editor has saved, else those that ship with the program.
::ScoutEffectScriptObject& ScoutEffectScriptObject();
}  // namespace BattleUtility

// What the two texts of a key say. None: they cannot be read.
namespace ScoutEffectKeyData {
// "path;order" and "seconds;animation".
struct PrefabInfo {
  std::string prefabName;
  int sortingOrder = 0;
  float destoryTime = 0;
  std::string animName;
};

std::optional<PrefabInfo> GetPrefabInfo(const TimelineUtility::KeyData& key);

// These are written as in special attacks.
using SpecialAttackKeyData::GetCameraShakeValue;
using SpecialAttackKeyData::GetGameObjectActive;
using SpecialAttackKeyData::GetSoundAisac;
using SpecialAttackKeyData::GetSoundInfo;
}  // namespace ScoutEffectKeyData
