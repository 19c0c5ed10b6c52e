#include "battle/sim/effects/effect_data.h"

REGISTER(EffectAttribute::EffectStartRotation, void)
REGISTER(EffectAttribute, void)
REGISTER(EffectData2, void)
REGISTER(EffectData, void)
REGISTER(EffectsData, void)

const char* EffectAttribute::Tooltip(std::string_view field) {
  constexpr std::pair<std::string_view, const char*> kTooltips[] = {
      {"PrefabScale", "エフェクトのサイズ"},
      {"Location", "キャラクターの上、下、真ん中に発生"},
      {"Target", "目標"},
      {"Scope", "一人かあるいは全員か"},
      {"Track", "軌跡"},
      {"TargetLocation", "キャラクターの上、下、真ん中に発生"},
      {"StartTime", "すぐにあるいはStartTimeを経って発生"},
      {"DestroyTime", "エフェクトが発生してからDestroyDelayTime秒を経って削除される"},
      {"HitEffectName", "攻撃を受けたところのエフェクト"}};
  for (const auto& [name, text] : kTooltips) {
    if (name == field) return text;
  }
  return "";
}
