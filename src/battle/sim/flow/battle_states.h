#pragma once
// The course of a battle around the fight itself: IDLE → MOVE → DIALOGUE → START → BATTLE → FINISH → RESULT.
#include "battle/sim/battle_operation.h"
#include "battle/sim/flow/battle_fsm.h"
class BattleUnit;

// Between waves: has the next one built and waits until the HUD has announced it.
class BattleIdleState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;
  void Exit() override;

  // The HUD calls it after its warning; without it no wave starts.
  void OnAnimStateFin();

 protected:
  void OnUpdate() override;

 private:
  enum class State { WAIT, ANIM_STATE };
  Task startWhenBuilt();

  State state = State::WAIT;
  float elapsedTime = 0, waitTime = 0;
  bool isStartWave = false;
};

// Both sides walk to their places.
class BattleMoveState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;

 protected:
  void OnUpdate() override;

 private:
  static constexpr float MOVE_TIME = 1;  // rest after the walk
  enum class moveState { MOVE, Wait };

  moveState state = moveState::MOVE;
  float elapsedTime = 0;
};

// Before the first fight the heroes may have something to say.
class BattleDialogueState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;

 private:
  enum class dialogueState { DIALOGUE, FIN };
  void onBattleInfo(BattleOperation operation, Ref<BattleUnit> unit, const BattlePayload& payload);

  dialogueState state = dialogueState::FIN;
  float oriSpeed = 1;
};

// The curtain rises on the first wave; when it ends, the heroes get their bonuses.
class BattleStartState : public utility::State<BattleFSM> {
 public:
  FIELDS()

  // The HUD hands them over on BATTLE_START, be it an empty list; the fight begins when they have ended.
  std::optional<std::vector<Ref<Animator>>> UIEffectAnimator;

  void Enter() override;
  void Exit() override;

 protected:
  void OnUpdate() override;

 private:
  static constexpr float WAIT_FOR_START = .1f;
  enum class State { WAIT, ANIM_STATE, AFTER_WAIT, NON };

  State state = State::WAIT;
  float elapsedTime = 0;
};

// The fight. The units act by themselves, and the director runs clock and traps.
class BattleState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;
};

// The last blow in slow motion, or a defeat and the offer to continue.
class BattleFinishState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  static constexpr float SLOW_MOTION_TIME = 3.5f;

  void Enter() override;
  void Exit() override;

  // Slows the game to a tenth for 176 frames, however long they take, then sets that speed.
  static Task SlowMotion(float speedAfter);

 private:
  Task celebrate();
  Task fail();
};

// The battle is over: the HUD shows the result, and a defeat is told to the server.
class BattleResultState : public utility::State<BattleFSM> {
 public:
  FIELDS()
  void Enter() override;
};
