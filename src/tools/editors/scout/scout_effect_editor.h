#pragma once
#include "tools/editors/scout/scout_effect_data.h"

// What the editor does to the store of the draws' timelines, and to one of them.
namespace ScoutEffectEditor {
// Null for none.
ScoutEffectData* GetScoutEffectData(const std::string& name);

inline void CloneEffectData(const ScoutEffectData& from, ScoutEffectData& to) { to = from; }

// These two do nothing when the name is taken.
void CreateNewEffect(const std::string& effectName);
void EffectReName(const std::string& oldName, const std::string& newName);

inline void ModifyLength(ScoutEffectData& scoutEffectData, float length) { scoutEffectData.Length = length; }

// Changes of keys reach the stored timeline of the same name at once; the length waits for Save.
// Returns the place of the key's frame.
int AddKey(ScoutEffectData& scoutEffectData, float time, TimelineUtility::KeyData key);

void ModifyKey(ScoutEffectData& scoutEffectData, float time, int index, TimelineUtility::KeyData key);

// Returns the place of its frame, or of the one before when that has gone with it; -1 when there was none.
int RemoveKey(ScoutEffectData& scoutEffectData, float time, int index);

void RemoveKeyFrame(ScoutEffectData& scoutEffectData, float time);

// Into the stored timeline of its name, and the store into its file. False: there is none, or the file is as it was.
bool Save(const ScoutEffectData& scoutEffectData);
}  // namespace ScoutEffectEditor
