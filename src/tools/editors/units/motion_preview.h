#pragma once
#include "battle/sim/units/battle_unit_animation.h"

// A figure in an editor with the player of its motions, which can hold any pose. Both end with it.
class MotionPreview : public Component {
 public:
  FIELDS()
  Ref<Animator> animator;
  Ref<BattleUnitAnimation> player;
  bool idles = false;  // whenever nothing else plays

  // The record must outlive the figure.
  static Ref<MotionPreview> Attach(Ref<Object> figure, const BattleUnitAnimationData* record,
                                   const std::string& animDataFileName);

  // From a fraction of its length.
  void Play(BattleAnimType motion, float from);

  // Stands at that fraction. firePassedKeys: those between the last time and this one.
  void Hold(BattleAnimType motion, float at, bool firePassedKeys);

  bool IsRunning() const { return animator->speed > 0; }

 protected:
  void OnLateUpdate() override;

  void OnDestroy() override { Destroy(player); }

 private:
  bool hasNewPose_ = false;
};
