#pragma once
#include <optional>

#include "battle/sim/flow/battle_fsm.h"

class TutorialAdv;

// For every press of every lesson: where the hole goes, which control the player is to press, and what then happens.
// The screens act in their tutorial forms, and nothing is sent to the server. A script must focus and wait as often as
// the table in the .cpp has rows for its lesson.
class TutorialAdvEvent : public Component {
 public:
  FIELDS()

  int eventCount = 1;  // the press of the lesson that comes next
  bool isFerrisWheel = false;
  Ref<TutorialAdv> tutorialAdv;

  // Takes aim, and returns the place on the guide's canvas; (1, 1, 1) without a target.
  Vec3 FocusObj(int step);

  // Where that target is now.
  std::optional<Vec3> FocusPosition() const;

  // A fresh button on the control, to which nothing of its screen listens; none without a target.
  Ref<Button> NextButtonObj(int step);

  // What the press does. It always ends with the script going on, also without a target.
  Callback<void()> GetEvent(int step);

  // Until the heroes have taken their bow.
  static Task waitForWinPose();

 private:
  struct Press;

  // What the hole lies over: the middle of a control, or so far from the foot of what stands in the park.
  struct Aim {
    Ref<Object> object;
    Vec2 offset{};
    bool fromFoot = false;
  };

  const Press* PressOf(int step) const;
  Task CarryOut(const Press* press);

  // Takes the screen while the game acts.
  void Cover();

  // Covers, lets the animator play if there is one, waits so many real seconds, and lets the script go on.
  Task Resume(float seconds, Ref<Animator> animator = {});

  static Task WaitAnimation(Ref<Animator> animator);

  // Until the battle has entered that state and left it, or is over.
  static Task WaitForBattleStateFin(BattleFSM::BattleState state);

  // ---- the presses ----
  Task AskGuest();
  Task ClosePopUp();
  Task CollectStock();
  Task ReturnToGuest();
  Task Report();
  Task OpenMenu();
  Task OfferBoost();
  Task Boost();
  Task OfferShortening();
  Task Shorten();
  Task CloseBoostResult();
  Task ChooseShow();
  Task StartShow();
  Task UseSkill();
  Task StartSortie();
  Task UseSpecialAttack();
  Task EnterWheel();

  Aim aim;
  bool isboostEvent = true;  // the timer has not been shown yet
};
