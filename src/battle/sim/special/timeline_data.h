#pragma once
#include "app/engine.h"

// What a key of a special attack's timeline does.
ENUM(SpecialAttackKeyType, PREFAB_LOAD, VERTICAL_POSITION, ENMEY_APPEAR, ENEMY_DISAPPEAR, HIT, EFFECT, CAMERA_ANIMATION,
     CHARACTER_ANIMATION, GAMEOBJECT_ACTIVE, CAMERA_RESET, SOUND, SOUND_AISAC, FINISH, CAMERA_SHAKE,
     SPECIAL_ATTACK_NAME)

// What a key of a draw's timeline does.
ENUM(ScoutEffectKeyType, PREFAB_LOAD, GAMEOBJECT_ACTIVE, SOUND, SOUND_AISAC, CAMERA_SHAKE)

// What the two values of such a key mean, with a comma between: editors show it in their empty fields.
const char* Label(SpecialAttackKeyType type);
const char* Label(ScoutEffectKeyType type);

// Key frames that make objects, play animations and switch things at set times: special attacks, draws, editors.
namespace TimelineUtility {
// One thing that happens. Several values in one text: "a;b;c".
struct KeyData {
  FIELDS(Type, Value1, Value2)
  std::int32_t Type = 0;  // a member of the player's enumeration
  std::string Value1, Value2;

  // The labels of Value1 and Value2.
  template <class TEnum>
  static std::vector<std::string> GetDestriptionString(TEnum type) {
    return SplitText(Label(type), ',');
  }

  template <class TEnum>
  std::vector<std::string> GetDestriptionString() const {
    return GetDestriptionString(TEnum(Type));
  }
};

using TimelineKeyData = KeyData;

// All that happens at one moment.
struct TimelineKeyFrameData {
  FIELDS(Time, KeyList)
  float Time = 0;  // seconds from the start
  std::vector<KeyData> KeyList;

  const std::vector<KeyData>& GetKeyDataList() const { return KeyList; }
};

struct TimelineData {
  FIELDS(Name, Length, KeyFrameList)
  std::string Name;
  float Length = 1;                                // seconds
  std::vector<TimelineKeyFrameData> KeyFrameList;  // in any order

  const std::vector<TimelineKeyFrameData>& GetKeyFrameList() const { return KeyFrameList; }
};
}  // namespace TimelineUtility
