#include "events/event_special_effect_entity.h"

#include <fmt/format.h>

#include "app/texts.h"
#include "net/records/events.h"
#include "net/table_manager.h"

namespace {
constexpr std::int64_t kEveryAttraction = 0;

// The text without those signs.
std::string Without(std::string text, std::string_view signs) {
  std::erase_if(text, [signs](char sign) { return signs.find(sign) != signs.npos; });
  return text;
}

float FractionOf(const std::string& percent) { return float(ToNumber<int>(percent).value_or(0)) * .01f; }
}  // namespace

EventSpecialEffectEntity::EventSpecialEffectEntity(std::int64_t eventId) {
  for (const auto& row : TableManager<DB::EventSpecialEffect>::GetData())
    if (row.event_id == eventId) _eventSpecialEffects.push_back(&row);
}

EventSpecialEffectEntity::EventSpecialEffectEntity(std::int64_t eventId, std::int64_t attractionId)
    : EventSpecialEffectEntity(eventId) {
  std::erase_if(_eventSpecialEffects, [attractionId](auto* row) {
    return row->event_attraction_id != attractionId && row->event_attraction_id != kEveryAttraction;
  });
}

float EventSpecialEffectEntity::GetSpecialEffectValue(EffectType effectType, std::int64_t effectid,
                                                      int overLimitCount) const {
  for (const auto* row : _eventSpecialEffects)
    if (EffectType(row->special_effect_type) == effectType && row->special_effect_id == effectid)
      return ParseEffectValue(effectType, row->special_effect_value, overLimitCount);
  return 0;
}

float EventSpecialEffectEntity::ParseEffectValue(EffectType effectType, std::string effectValueJson,
                                                 int overLimitCount) {
  if (effectType == EffectType::Weak) return FractionOf(Without(effectValueJson, "\\[] "));
  if (effectType != EffectType::Normal) return 0;

  const Json::Value byLimitBreaks = Json::Parse(Without(effectValueJson, "\\")).value_or(Json::Value());
  for (const auto& [key, value] : byLimitBreaks.Members())
    Log::Debug(fmt::format("Key = {} : Value = {}", key, value.Text()));
  return FractionOf(byLimitBreaks.At(std::to_string(overLimitCount)).Text());
}
