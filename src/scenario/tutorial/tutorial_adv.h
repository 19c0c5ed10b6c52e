#pragma once
#include "app/hold.h"
#include "scenario/player/adv_panel_base.h"

class TutorialAdvEvent;
class TutorialManager;

// The guide: a scenario panel that lies over whatever scene is showing, and survives it. It stops the game's time while
// it talks, cuts a hole into a dark cover, points at it, and waits for the press. A script is one lesson.
// Template: "Prefabs/Tutorial/TutorialAdv". The bodies stand in tutorial_adv.cpp and tutorial_adv_scenes.cpp.
class TutorialAdv : public AdvEngine::AdvPanelBase {
 public:
  FIELDS(modal, unMask, UIMaterial, tutorialSkipBtn, tutorialArrow, FixedValue)

  // The values of tutorialAdvWave.
  enum Lesson : int {
    kNone,
    kGuest,  // the map, then the first area
    kStall,  // the area
    kBoost,
    kShorten,
    kAlarm,
    kStage,    // the list of shows
    kSkill,    // the first battle
    kVictory,  // its result
    kSpecial,  // the second battle
    kPartner,  // the map, then the heroes
    kPastLast,
  };

  int tutorialAdvWave = kNone;
  bool unInit = false;  // a lesson has been started
  Ref<Button> modal;    // takes every tap while the guide talks
  Ref<Rect> unMask;     // the hole; a child of the background image

  // Starts the lesson of that step, whatever was going on.
  void TutorialAdvInit(int seq_no);

  // Explains the ferris wheel, and goes.
  void FerrisWheelTutorialAdvInit();

  // What it waited for has happened: the script goes on.
  void NextEvent(bool skipBtn);

  // Moves the lesson to its scene, or starts its script when it is there.
  void ChangeScene();

  // Background, skip button and fingers together.
  void SetBgObj(bool shown);

  // The timer over the area's main attraction, standing at one minute.
  static void SetBoostIcon(bool shown);

  // Asks whether to skip. Until the popup has gone, the guide belongs to the screen, which lies blurred below it.
  void PopUpTutorialSkip();
  void DeleteCanvasCamera(Ref<Object> popupObject);

  bool OtherCommand(bool isLoop, const AdvEngine::ScenarioCommand& command) override;
  void DeleteObj() override;

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  static constexpr const char* kWaits = "Wait";  // the name of all tasks that end with their lesson

  // ---- tutorial_adv.cpp ----
  void ChangeSeqNo(int seq_no);
  void TakeTheScreen();
  void ShowLesson();
  void OnTitle(const std::string& scene, LoadMode);

  void SetUnMask(const AdvEngine::ScenarioCommand& command, Vec3 position);
  void ShowHole(bool shown);
  void SetArrow(const AdvEngine::ScenarioCommand& command);
  void PlaceArrow();
  void HideArrows();

  Ref<Object> Arrows() const { return tutorialArrow.front()->Parent(); }

  void AwaitPress(const AdvEngine::ScenarioCommand& command);
  void AwaitTime(const AdvEngine::ScenarioCommand& command);
  void Relay(PointerKind);
  void StopReading();

  void ShowSkip(bool shown) { tutorialSkipBtn->GetObject().SetActive(shown); }

  Task ReStart(float seconds, Callback<void()> onDone);
  Task WaitActiveObj(Ref<Object> object, Callback<void()> onDone);

  // ---- tutorial_adv_scenes.cpp ----
  void GoToArea();
  void GoToBattle();
  void GoToHeroes();
  void ListenToScenes(bool listens);
  void GetChangeScene(const std::string& scene, LoadMode);
  Task GoOnInScene();
  Task GoOnInArea();
  Task OfferHeroes();
  Task BeginAtWheel();

  // Stops the game, shows the panel and starts the script.
  void Talk(bool skipBtn = true);

  // Brings the guide back, whose pictures have gone with the scene.
  Task LoadResource();

  static Task CheckLoading();
  static Task CheckInstantiate(Ref<Object> content);

  void LockBattleControls(bool specialAttackToo);
  Task waitForLastWave();
  Task waitForWinPose();
  Task waitForLoadBattleResource();

  Ref<Button> eventButton;  // the control that the player is to press
  Shared<Material> UIMaterial;
  Ref<Object> TouchEffect;
  Ref<TutorialAdvEvent> advEvent;
  Ref<::TutorialManager> TutorialManager;  // none at the ferris wheel
  Ref<Button> tutorialSkipBtn;             // its two children are its face
  std::vector<Ref<Object>> tutorialArrow;  // down, up, left, right
  std::string direction;                   // of the one that is shown
  float FixedValue = 30, correction = 30;  // bring it nearer to the hole: at scale 1, and now

  bool spaceAreaFlg = false;   // the first lesson has left the map
  bool isHeroProfile = false;  // the last one has
  bool isFerrisWheel = false;
  std::vector<Hold> wayOutRests_;  // at the wheel
};
