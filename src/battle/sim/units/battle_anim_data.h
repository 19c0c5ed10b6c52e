#pragma once
// What happens at which moment of a fighter's motions: hits, effects, sounds, shakes.
#include "battle/sim/effects/effect_data.h"

// 0 to 10 are the motions of battles, the others those of room and park.
ENUM(BattleAnimType, IDLE, MOVE, ATTACK, DAMAGE, HEAVY_DAMAGE, STAND_UP, Attack2, SKILL_RECOVER, SKILL_ATTACK, DIE, WIN,
     MyRoom_Start, AMAZED, CHAIR, HIT, HOLD, JOY, JUMP, LAND, LIGHT, NOD, NORMAL, TALK, TRANSFORM, UNIQUE, UP, UPSET,
     WALK, WATERING, WAVE, WORK, NONE = 1000)

ENUM(BattleAnimKeyType, EFFECT, HIT, SOUND, START_TO_ATTACK, CAMERA_SHAKE, MAKE_TARGET_MOVE, CHARACTER_CAMERA,
     CAMERA_ANIMATION)

// All that happens at one moment of a motion.
struct BattleAnimKeyData {
  // One thing that happens. Several values in one text are joined with ";".
  struct AnimKeyValueData {
    FIELDS(Type, Value1, Value2)
    BattleAnimKeyType Type = BattleAnimKeyType::EFFECT;
    std::string Value1, Value2;

    // The editor's labels of Value1 and Value2.
    static std::pair<std::string, std::string> GetDescriptionString(BattleAnimKeyType type);

    std::pair<std::string, std::string> GetDescriptionString() const { return GetDescriptionString(Type); }
  };

  using Around = EffectAttribute::CharacterAround;

  struct Effect {
    std::string name;
    Around around = Around::FRONT;
  };

  struct SoundCue {
    std::string sheet, cue;
  };

  // Something that flies to the targets: at that speed, or, when a time is given, in that time.
  struct StartToAttack {
    std::string name;
    float speed = 20, time = 0;
    Around around = Around::FRONT;
    bool isDamage = true;
  };

  struct CameraAnim {
    std::string templateName;
    float time = 0;
    std::string animName;
  };

  FIELDS(Time, KeyValueDataList)
  float Time = 0;  // seconds from the start of the motion
  std::vector<AnimKeyValueData> KeyValueDataList;

  // What the two texts of a key say. A part that is missing or malformed has its default.
  static Effect GetEffectValue(const AnimKeyValueData& key);
  static SoundCue GetSoundValue(const AnimKeyValueData& key);
  static StartToAttack GetStartToAttackValue(const AnimKeyValueData& key);
  static CameraAnim GetCameraAnimInfo(const AnimKeyValueData& key);

  // x, y, seconds.
  static Vec3 GetCameraShakeValue(const AnimKeyValueData& key);
  static Vec3 GetTargetMoveValue(const AnimKeyValueData& key);

  // Child object, state of its animator.
  static std::pair<std::string, std::string> GetCharacterCameraValue(const AnimKeyValueData& key);
};

// The keys of one motion.
struct BattleAnimClipData {
  FIELDS(AnimType, ClipName, ClipLength, AnimKeyList, LoopNum, NextAnimType)
  BattleAnimType AnimType = BattleAnimType::IDLE;
  std::string ClipName;
  float ClipLength = 0;
  std::vector<BattleAnimKeyData> AnimKeyList;
  std::int32_t LoopNum = 0;  // times that it is played in a row
  BattleAnimType NextAnimType = BattleAnimType::NONE;
};

// The motions of one fighter: a row of DB::SerialData.
struct BattleUnitAnimationData {
  FIELDS(BattleUnitID, BattleAnimDataList)
  std::uint32_t BattleUnitID = 0;
  std::vector<BattleAnimClipData> BattleAnimDataList;
};

// Those of many fighters, as the editor keeps them.
struct BattleUnitsAnimData {
  FIELDS(BattleUnitAnimationDataList)
  std::vector<BattleUnitAnimationData> BattleUnitAnimationDataList;
};

using SerializableBattleUnitsAnimData = BattleUnitsAnimData;
