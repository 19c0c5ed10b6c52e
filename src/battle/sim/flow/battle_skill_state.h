#pragma once
#include "battle/sim/flow/battle_fsm.h"
#include "battle/sim/units/battle_unit.h"

// One fighter's skill takes the stage: all but the user and its targets vanish, the background becomes the skill's
// own and the camera closes in. Afterwards everything is put back, and attacks that were broken off go on.
class BattleSkillState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  Ref<BattleUnit> UseSkillBattleUnit;  // set before the switch

  void Enter() override;
  void Exit() override;

  // The template that stands behind a skill of this fighter.
  static std::string BackgroundPath(const BattleUnitData& user, bool heroOrEnemy);

 protected:
  void OnUpdate() override;

 private:
  static constexpr float CAMERA_MOVE_TIME = .25f;
  enum class skillState { WAIT, SKILL, FIN };

  // What a fighter was doing when the skill began.
  struct battleUnitStateRestoreData {
    Ref<BattleUnit> Unit;
    UnitState State;
    BattleUnit::AnimType AnimType;
    float AnimTime;  // as a part of the motion
  };

  bool takesPart(Ref<BattleUnit> unit) const;
  void storeBattleUnitAnimation(Ref<BattleUnit> unit);
  void hideField();
  void showField();
  void closeIn();
  Task loadBackground();
  void removeBackground();
  void onFinPlaySkill();
  void onUseSkillUnitAnimationKeyOccured(const BattleAnimKeyData::AnimKeyValueData& key);
  void releaseCamera();
  static Task resume(battleUnitStateRestoreData record);

  std::vector<Ref<BattleUnit>> skillTargetList;
  std::vector<battleUnitStateRestoreData> battleUnitStateRestoreDataList;
  skillState state = skillState::WAIT;
  float elapsedTime = 0;  // in this step
  Ref<Object> bgGo;
  Vec3 cameraOriPos;
  float cameraOriFov = 0;
  bool useSkillCamera = false;            // the motion moves the camera by itself
  Ref<Object> firstShakeGo, lastShakeGo;  // innermost and outermost of what holds the camera
};
