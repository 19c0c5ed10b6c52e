#pragma once
#include "battle/sim/effects/effect_data.h"
#include "battle/sim/special/timeline_data.h"

using SpecialAttackEffectData = TimelineUtility::TimelineData;
using SpecialAttackKeyFrameData = TimelineUtility::TimelineKeyFrameData;

// A data asset: the timelines of all special attacks, or of all cut-ins.
struct SpecialAttackEffectScriptObject {
  using SpecialAttackEffectDataDictonary = std::vector<SpecialAttackEffectData>;  // by Name
  FIELDS(DataList)
  SpecialAttackEffectDataDictonary DataList;

  // Null for none.
  SpecialAttackEffectData* Find(std::string_view name);

  void ClearDataList() { DataList.clear(); }
};

// One timeline as a data asset of its own, for editors.
struct SpecialAttackEffectSingleObject {
  FIELDS(DataName, EffectData)
  std::string DataName;
  SpecialAttackEffectData EffectData;
};

// What the two texts of a key say. None: they cannot be read.
namespace SpecialAttackKeyData {
using TimelineUtility::KeyData;

// "path" and "seconds;animation".
struct TemplateInfo {
  std::string path;
  float seconds = 0;
  std::string animName;
};

struct EffectInfo {
  std::string name;
  EffectAttribute::CharacterAround around = EffectAttribute::CharacterAround::FRONT;
};

struct CharacterAnimInfo {
  std::string name, childPath, animName;
};

struct ActiveInfo {
  std::string name;
  bool active = false;
};

struct SoundInfo {
  std::string sheet, cue;
};

struct AisacInfo {
  std::string control;
  float gain = 0;
};

struct ShakeInfo {
  Vec2 amount;
  float seconds = 0;
};

// seconds: until it is destroyed.
std::optional<TemplateInfo> GetPrefabInfo(const KeyData& key);

// seconds: of the camera's move.
std::optional<TemplateInfo> GetCameraAnimInfo(const KeyData& key);

std::optional<EffectInfo> GetEffectInfo(const KeyData& key);
CharacterAnimInfo GetCharacterAnimInfo(const KeyData& key);
std::optional<ActiveInfo> GetGameObjectActive(const KeyData& key);
std::optional<SoundInfo> GetSoundInfo(const KeyData& key);
std::optional<AisacInfo> GetSoundAisac(const KeyData& key);
std::optional<ShakeInfo> GetCameraShakeValue(const KeyData& key);
}  // namespace SpecialAttackKeyData
