#pragma once
#include <array>

#include "battle/sim/special/timeline_data.h"
#include "battle/sim/units/battle_anim_data.h"

// How the editors show the types of keys.
namespace TimelineEditorUtility {
Colour GetKeySignColor(BattleAnimKeyType type);
Colour GetKeySignColor(SpecialAttackKeyType type);
Colour GetKeySignColor(ScoutEffectKeyType type);

struct KeyKind {
  std::string name;
  std::array<std::string, 2> labels;  // of the two values
  Colour colour;
};

// All types of one enumeration, by their numbers.
using Vocabulary = std::vector<KeyKind>;

template <class TEnum>
Vocabulary VocabularyOf() {
  Vocabulary kinds;
  for (TEnum type : AllOf<TEnum>()) {
    std::vector<std::string> labels = TimelineUtility::KeyData::GetDestriptionString(type);
    labels.resize(2);
    kinds.push_back({ToText(type), {labels[0], labels[1]}, GetKeySignColor(type)});
  }
  return kinds;
}

template <>
Vocabulary VocabularyOf<BattleAnimKeyType>();
}  // namespace TimelineEditorUtility
