#pragma once
#include <map>
#include "battle/sim/units/battle_anim_data.h"

// Plays the motions of a fighter and fires the keys that its data put at their moments.
class BattleUnitAnimation : public Entity {
 public:
  using AnimType = BattleAnimType;
  using KeyValue = BattleAnimKeyData::AnimKeyValueData;
  using KeyListener = Callback<void(const KeyValue&)>;
  using KeyFilter = bool (*)(const KeyValue&);

  // One animator state of a motion that is made of several.
  struct AnimData {
    std::string ClipName;
    float Time = 0;  // its length
  };

  // The segments of each motion; a motion is named like its first segment.
  using Segments = std::vector<std::vector<AnimData>>;

  // The data must outlive the player. animDataFileName: its file of segments; empty for none.
  BattleUnitAnimation(Ref<Animator> animator, const BattleUnitAnimationData* data,
                      const std::string& animDataFileName = {});

  // From a fraction of its length. Without updatePreElapsedTime the keys since the last frame's time fire too.
  void Play(AnimType animType, float normalizeTime = 0, bool updatePreElapsedTime = true);

  // Once a frame, after the animators: fires the keys that have been passed.
  void Update();

  void StopAnim();
  void ChangeAnimatorSpeed(float speed);

  // NONE when nothing plays.
  AnimType GetPlayingAnimType() const { return playingAnimType; }

  bool IsCurrentAnimFinPlay() const { return playingAnimType == AnimType::NONE; }

  // Whether the figure has a clip for it.
  bool Cantain(AnimType animType) const;

  // That one, or what is played in its place.
  AnimType GetAnimType(AnimType animType) const;

  // Seconds; 1 for a motion that the figure lacks.
  float GetAnimLength(AnimType animType) const;
  float GetAnimLength(const std::string& animName) const;

  // For the editors: by the segments that ship with the program.
  static float GetAnimLength(std::uint32_t heroID, const std::string& animName, Ref<Animator> animator);

  // Seconds into the motion.
  float GetCurrentAnimTime() const;

  // Seconds until the next key that hits or shoots; 0 for none.
  float GetNextHitTime(BattleAnimKeyData* key = nullptr) const;

  // The key that is being fired, or was last.
  const BattleAnimKeyData& GetCurrentTimeAnimKeyData() const { return currentBattleAnimKeyData; }

  // Values of these kinds from that second on; with a filter only those that pass it.
  int GetTotalKeyNum(float startTime, AnimType animType, const std::vector<BattleAnimKeyType>& kinds,
                     KeyFilter filter = nullptr) const;

  // All values of these kinds in these motions, in the order of the data.
  static std::vector<KeyValue> GetAllBattleAnimKeyData(const BattleUnitAnimationData& data,
                                                       const std::vector<BattleAnimKeyType>& kinds,
                                                       const std::vector<AnimType>& animTypeList);
  std::vector<KeyValue> GetAllBattleAnimKeyData(const std::vector<BattleAnimKeyType>& kinds,
                                                const std::vector<AnimType>& animTypeList) const;

  void RegisterAnimKeyEventCallback(KeyListener listener);
  void UnRegisterAnimKeyEventCallback(const KeyListener& listener);

  // Plays the first clip whose name contains animName for that motion.
  void UpdateAnimClipDict(AnimType animType, const std::string& animName);

  // "attack".
  static std::string GetDefaultClipName(AnimType animType);

  // As its data name it, else the default.
  std::string getClipName(AnimType animType) const;

  // A file of segments, as far as it is whole.
  static Segments ReadSegments(std::string_view bytes);

  void SetSegments(Segments segments) { animDataDict = std::move(segments); }

 private:
  struct MotionClip {
    std::string name;
    float length = 1;
    bool loop = false;
  };

  const MotionClip* clipOf(AnimType animType) const;
  const BattleAnimClipData* keysOf(AnimType animType) const;

  // The animator state at that second of a motion, and the fraction of it that has passed.
  std::pair<std::string, float> stateAt(AnimType animType, float seconds) const;

  // The figure cannot show what plays: the player keeps the time itself, so that the fight goes on.
  bool isUnseen() const;

  // Those that have been passed since the last frame. False: a listener has started another motion.
  bool fireKeys(bool isLastFrame);

  void onKeyValue(const KeyValue& value);
  void finishMotion();

  Ref<Animator> unitAnimator;
  float unitAnimatorSpeed = 1;
  std::map<AnimType, MotionClip> animClipDict;
  Segments animDataDict;
  const BattleUnitAnimationData* battleUnitAnimationData = nullptr;
  AnimType playingAnimType = AnimType::NONE;
  float plaingAnimLength = 1;
  const BattleAnimClipData* battleAnimClipData = nullptr;  // the keys of what plays
  float elapsedTime = 0, preElapsedTime = 0;               // seconds into it, now and a frame ago
  int loopNum = 0;
  bool isFirstStep = false;  // played, and not stepped yet
  Event<void(const KeyValue&)> animKeyEventCallback;
  BattleAnimKeyData currentBattleAnimKeyData;
};
