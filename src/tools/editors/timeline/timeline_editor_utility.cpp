#include "tools/editors/timeline/timeline_editor_utility.h"

namespace TimelineEditorUtility {
namespace {
constexpr Colour Bytes(float red, float green, float blue) { return {red / 255, green / 255, blue / 255}; }

constexpr Colour kGreen{0, 1, 0}, kRed{1, 0, 0}, kCyan{0, 1, 1}, kBlue{0, 0, 1}, kWhite{1, 1, 1}, kMagenta{1, 0, 1};
constexpr Colour kGrey{.5f, .5f, .5f}, kYellow = Bytes(255, 235, 4), kTeal = Bytes(45, 119, 132);
}  // namespace

Colour GetKeySignColor(BattleAnimKeyType type) {
  using enum BattleAnimKeyType;
  switch (type) {
    case EFFECT: return kGreen;
    case HIT: return kRed;
    case SOUND: return kCyan;
    case CAMERA_SHAKE: return kTeal;
    case MAKE_TARGET_MOVE: return Bytes(217, 48, 176);
    case CHARACTER_CAMERA: return Bytes(251, 0, 255);
    default: return kYellow;
  }
}

Colour GetKeySignColor(SpecialAttackKeyType type) {
  using enum SpecialAttackKeyType;
  switch (type) {
    case PREFAB_LOAD: return kBlue;
    case ENMEY_APPEAR:
    case GAMEOBJECT_ACTIVE: return kGrey;
    case ENEMY_DISAPPEAR:
    case CAMERA_ANIMATION:
    case CAMERA_RESET: return kWhite;
    case HIT: return kRed;
    case EFFECT: return kGreen;
    case SOUND: return kCyan;
    case SOUND_AISAC: return kMagenta;
    case FINISH: return {.3f, .5f, .5f};
    case CAMERA_SHAKE: return kTeal;
    default: return kYellow;
  }
}

Colour GetKeySignColor(ScoutEffectKeyType type) {
  using enum ScoutEffectKeyType;
  switch (type) {
    case PREFAB_LOAD: return kBlue;
    case GAMEOBJECT_ACTIVE: return kGrey;
    case SOUND: return kCyan;
    case SOUND_AISAC: return kMagenta;
    case CAMERA_SHAKE: return kTeal;
    default: return kYellow;
  }
}

template <>
Vocabulary VocabularyOf<BattleAnimKeyType>() {
  Vocabulary kinds;
  for (BattleAnimKeyType type : AllOf<BattleAnimKeyType>()) {
    const auto [first, second] = BattleAnimKeyData::AnimKeyValueData::GetDescriptionString(type);
    kinds.push_back({ToText(type), {first, second}, GetKeySignColor(type)});
  }
  return kinds;
}
}  // namespace TimelineEditorUtility
