#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// What an event adds to the cards and heroes that it favours.
class EventSpecialEffectEntity {
 public:
  // DB::EventSpecialEffect::special_effect_type.
  enum class EffectType { None, Normal, Weak };

  // Favours nobody.
  EventSpecialEffectEntity() = default;

  explicit EventSpecialEffectEntity(std::int64_t eventId);

  // Only what holds at that attraction.
  EventSpecialEffectEntity(std::int64_t eventId, std::int64_t attractionId);

  // For a card or a hero, as a fraction: .15 for 15 %. 0 when it is not favoured; of several rows the first counts.
  float GetSpecialEffectValue(EffectType effectType, std::int64_t effectid, int overLimitCount) const;

  // Normal: {"0":20,"1":25}, per cent by limit breaks. Weak: [15]. Whatever is no whole number reads as 0.
  static float ParseEffectValue(EffectType effectType, std::string effectValueJson, int overLimitCount);

 private:
  std::vector<const DB::EventSpecialEffect*> _eventSpecialEffects;
};
