#include "tools/editors/scout/scout_effect_editor.h"

#include "engine/data/record_markup.h"
#include "tools/editors/timeline/key_frames.h"

namespace ScoutEffectEditor {
namespace {
void ShareFrames(const ScoutEffectData& edited) {
  if (ScoutEffectData* stored = GetScoutEffectData(edited.Name)) stored->KeyFrameList = edited.KeyFrameList;
}
}  // namespace

ScoutEffectData* GetScoutEffectData(const std::string& name) {
  auto& all = BattleUtility::ScoutEffectScriptObject().DataList;
  const auto found = std::ranges::find(all, name, &ScoutEffectData::Name);
  return found == all.end() ? nullptr : &*found;
}

void CreateNewEffect(const std::string& effectName) {
  if (!GetScoutEffectData(effectName))
    BattleUtility::ScoutEffectScriptObject().DataList.emplace_back().Name = effectName;
}

void EffectReName(const std::string& oldName, const std::string& newName) {
  ScoutEffectData* stored = GetScoutEffectData(oldName);
  if (stored && !GetScoutEffectData(newName)) stored->Name = newName;
}

int AddKey(ScoutEffectData& scoutEffectData, float time, TimelineUtility::KeyData key) {
  const int frame = KeyFrames::AddKey(scoutEffectData.KeyFrameList, time, std::move(key));
  ShareFrames(scoutEffectData);
  return frame;
}

void ModifyKey(ScoutEffectData& scoutEffectData, float time, int index, TimelineUtility::KeyData key) {
  KeyFrames::ReplaceKey(scoutEffectData.KeyFrameList, time, index, std::move(key));
  ShareFrames(scoutEffectData);
}

int RemoveKey(ScoutEffectData& scoutEffectData, float time, int index) {
  auto& frames = scoutEffectData.KeyFrameList;
  const int frame = KeyFrames::IndexAt(frames, time);
  if (frame < 0) return -1;
  KeyFrames::RemoveKey(frames, time, index);
  ShareFrames(scoutEffectData);
  return KeyFrames::At(frames, time) ? frame : std::max(0, frame - 1);
}

void RemoveKeyFrame(ScoutEffectData& scoutEffectData, float time) {
  KeyFrames::RemoveFrame(scoutEffectData.KeyFrameList, time);
  ShareFrames(scoutEffectData);
}

bool Save(const ScoutEffectData& scoutEffectData) {
  ScoutEffectData* stored = GetScoutEffectData(scoutEffectData.Name);
  if (!stored) return false;
  CloneEffectData(scoutEffectData, *stored);
  const std::string file = ScoutEffectScriptObject::FilePath();
  const bool written =
      WriteFile(file, WriteRecordMarkup(TypeOf<ScoutEffectScriptObject>(), &BattleUtility::ScoutEffectScriptObject()));
  if (!written) Log::Error("cannot write " + file);
  return written;
}
}  // namespace ScoutEffectEditor
