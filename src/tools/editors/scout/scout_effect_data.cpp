#include "tools/editors/scout/scout_effect_data.h"

#include "app/texts.h"
#include "engine/data/record_markup.h"
#include "tools/editors/controls.h"

REGISTER(ScoutEffectScriptObject, void)

namespace {
Lasting<std::optional<ScoutEffectScriptObject>> store;

ScoutEffectScriptObject ReadStore() {
  ScoutEffectScriptObject saved;
  const std::string file = ScoutEffectScriptObject::FilePath();
  const auto text = ReadFile(file);
  if (text && ReadRecordMarkup(TypeOf<ScoutEffectScriptObject>(), &saved, file, *text)) return saved;
  const auto* shipped = Templates::Data<ScoutEffectScriptObject>("ScriptableObject/ScoutEffectData");
  return shipped ? *shipped : ScoutEffectScriptObject();
}
}  // namespace

std::string ScoutEffectScriptObject::FilePath() { return Paths::Data() + "/ScoutEffectData.xml"; }

ScoutEffectScriptObject& BattleUtility::ScoutEffectScriptObject() {
  if (!*store) *store = ReadStore();
  return **store;
}

std::optional<ScoutEffectKeyData::PrefabInfo> ScoutEffectKeyData::GetPrefabInfo(const TimelineUtility::KeyData& key) {
  std::vector<std::string> parts = SplitText(key.Value1, ';');
  parts.resize(2);
  const std::optional<int> order = parts[1].empty() ? 0 : ToNumber<int>(parts[1]);
  const auto life = SpecialAttackKeyData::GetPrefabInfo(key);
  if (!order || !life) return {};
  return PrefabInfo{parts[0], *order, life->seconds, life->animName};
}
