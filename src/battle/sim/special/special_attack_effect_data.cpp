#include "battle/sim/special/special_attack_effect_data.h"

#include "app/texts.h"
#include "assets/audio_manager.h"

REGISTER(SpecialAttackEffectScriptObject, void)
REGISTER(SpecialAttackEffectSingleObject, void)

SpecialAttackEffectData* SpecialAttackEffectScriptObject::Find(std::string_view name) {
  for (SpecialAttackEffectData& timeline : DataList) {
    if (timeline.Name == name) return &timeline;
  }
  return nullptr;
}

namespace SpecialAttackKeyData {
namespace {
// Of "a;b;c"; "" when it has fewer.
std::string PartOf(const std::string& text, std::size_t index) {
  const std::vector<std::string> parts = SplitText(text, ';');
  return index < parts.size() ? parts[index] : "";
}

// An empty text is 0.
std::optional<float> Number(const std::string& text) {
  float value = 0;
  if (!text.empty() && !ParseNumbers(text, &value, 1)) return {};
  return value;
}
}  // namespace

std::optional<TemplateInfo> GetPrefabInfo(const KeyData& key) {
  const std::optional<float> seconds = Number(PartOf(key.Value2, 0));
  if (!seconds) return {};
  return TemplateInfo{key.Value1, *seconds, PartOf(key.Value2, 1)};
}

std::optional<TemplateInfo> GetCameraAnimInfo(const KeyData& key) { return GetPrefabInfo(key); }

std::optional<EffectInfo> GetEffectInfo(const KeyData& key) {
  EffectInfo info{key.Value1};
  if (!key.Value2.empty() && !FromText(UpperCase(key.Value2), info.around)) return {};
  return info;
}

CharacterAnimInfo GetCharacterAnimInfo(const KeyData& key) {
  return {PartOf(key.Value1, 0), PartOf(key.Value1, 1), key.Value2};
}

std::optional<ActiveInfo> GetGameObjectActive(const KeyData& key) {
  const std::string word = UpperCase(key.Value2);
  if (!word.empty() && word != "TRUE" && word != "FALSE") return {};
  return ActiveInfo{key.Value1, word == "TRUE"};
}

std::optional<SoundInfo> GetSoundInfo(const KeyData& key) {
  if (CueSheets::SheetNumber(key.Value1) < 0) return {};
  return SoundInfo{key.Value1, key.Value2};
}

std::optional<AisacInfo> GetSoundAisac(const KeyData& key) {
  const std::optional<float> gain = Number(key.Value2);
  if (!gain) return {};
  return AisacInfo{key.Value1, *gain};
}

std::optional<ShakeInfo> GetCameraShakeValue(const KeyData& key) {
  const std::optional<float> x = Number(PartOf(key.Value1, 0));
  const std::optional<float> y = Number(PartOf(key.Value1, 1));
  const std::optional<float> seconds = Number(PartOf(key.Value1, 2));
  if (!x || !y || !seconds) return {};
  return ShakeInfo{{*x, *y}, *seconds};
}
}  // namespace SpecialAttackKeyData
