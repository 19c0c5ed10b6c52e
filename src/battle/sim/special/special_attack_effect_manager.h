#pragma once
#include "battle/sim/special/special_attack_effect_data.h"
#include "battle/sim/special/timeline_executor.h"

// The living figures of both sides: the context of a special attack's timelines.
class SpecialAttackExtraData : public Entity {
 public:
  std::vector<Ref<Object>> SelfGoList, EnemyGoList;
};

// Plays the timelines of special attacks. It deals no damage: whoever plays one hears of its HIT keys.
class SpecialAttackEffectManager : public TimelineExecutor<SpecialAttackEffectManager> {
 public:
  FIELDS()
  using PrefabHandler = Callback<void(Ref<Object>)>;

  // True: it has played another sound in place of this one.
  using SoundHandler = Callback<bool(const std::string& sheet, const std::string& cue)>;

  // type 0: a motion, else a cut-in. Null for none.
  const Timeline* GetSpecialAttackEffectData(const std::string& name, int type) const;

  // Templates, effects and sounds.
  Task PreLoad(Timeline timeline) override;

  // Handlers see every object that a key makes, before later keys do.
  void RegisterPrefabLoadChangeCallback(PrefabHandler handler) { onPrefabLoadedCallback.Add(handler); }

  void UnRegisterPrefabLoadChangeCallback(PrefabHandler handler) { onPrefabLoadedCallback.Remove(handler); }

  void SendPrefabLoadChangeCallback(Ref<Object> object) { onPrefabLoadedCallback(object); }

  // Handlers are asked before every sound; the last one decides.
  void RegisterSoundPlayCallback(SoundHandler handler) { onPlaySoundCallback.Add(handler); }

  void UnRegisterSoundPlayCallback(SoundHandler handler) { onPlaySoundCallback.Remove(handler); }

  bool SendSoundPlayCallback(const std::string& sheet, const std::string& cue) {
    return onPlaySoundCallback(sheet, cue);
  }

 protected:
  void Init() override;
  Task spawnEvent(TimelineUtility::KeyData key, Ref<Entity> context, KeyCall callback, Callback<void()> isFin,
                  float elapsedTime, int version) override;

 private:
  // Each is false for a key whose texts cannot be read.
  TaskOf<bool> makePrefab(TimelineUtility::KeyData key, float elapsedTime, int version);
  TaskOf<bool> moveCamera(TimelineUtility::KeyData key, float elapsedTime, int version);
  TaskOf<bool> playEffect(TimelineUtility::KeyData key, Ref<SpecialAttackExtraData> sides);
  bool switchObject(const TimelineUtility::KeyData& key);
  bool playSound(const TimelineUtility::KeyData& key);
  bool shakeCamera(const TimelineUtility::KeyData& key, float elapsedTime);

  Task preLoadKey(TimelineUtility::KeyData key);

  Event<void(Ref<Object>)> onPrefabLoadedCallback;
  Event<bool(const std::string&, const std::string&)> onPlaySoundCallback;
};
