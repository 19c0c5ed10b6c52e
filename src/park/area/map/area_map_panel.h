#pragma once
#include "app/panel_base.h"
class AreaMapActManager;
class EventAreaMapButton;

// The map of the park: the six areas with their levels and requests, the ferris wheel, the event, the park's rank.
class AreaMapPanel : public AppFw::PanelBase {
 public:
  FIELDS(areaGroup, notificationList, areaLevelTextList, buttonList, timeStatusObjList, remainingTimeObjList,
         remainingTime, areaMapActManager, eventAreaMapButton, rankImage, rankTexture, ferrisAnimator, screenBg,
         infoBtn, isTutorial, tutorialWave)

  // What the first area reads at that step of a tutorial.
  static constexpr const char* TUTORIAL_PELMORA_AREA = "Lv2";
  static constexpr int TUTORIAL_WAVE_CHARACTER_SELECT = 10;

  Task DoAwake() override;
  Task OnBusiness() override;
  void DoUpdate() override;

  // Asks for the guests' requests, draws the map and celebrates a new park rank.
  Task Initialize();

  Task GetWork();

  // Marks the areas in which a request runs.
  void SetNotification();

  void ChangeAreaLevel();
  void ChangeParkRank();

  // Shows how long a ticket still holds the time of day; false when none does.
  bool CheckRemainingTime();

  // Keeps the look at noon or night, for as long as the panel is on.
  Task CheckTimeStasus();

  // Takes the cover away and gives the buttons their actions.
  void Initialized();

  static int GetIndexForAreaID(std::int64_t areaID);

  // The list of tickets.
  void OnClickItem();

  void OnClickEventArea();

  bool isTutorial = false;  // always noon
  int tutorialWave = 0;

 private:
  void ShowEventButton();
  void ShowRankAndWheel();
  void OpenFerrisWheel();
  Task PlayFerrisWheelOpening();
  void OnClickArea(const std::string& buttonName);
  void OnClickFerrisWheel();
  void OnClickInfo();

  Ref<Object> areaGroup;
  std::vector<Ref<Object>> notificationList;  // by AreaButtons::SlotOf, like the next one
  std::vector<Ref<Text>> areaLevelTextList;
  std::vector<Ref<Button>> buttonList;         // known by their names
  std::vector<Ref<Object>> timeStatusObjList;  // noon and night, like the next one
  std::vector<Ref<Object>> remainingTimeObjList;
  Ref<Text> remainingTime;  // comes and goes with its parent
  Ref<AreaMapActManager> areaMapActManager;
  Ref<EventAreaMapButton> eventAreaMapButton;
  Ref<Image> rankImage;
  std::vector<Shared<Picture>> rankTexture;  // from rank 1
  Ref<Animator> ferrisAnimator;              // "Close", "In", "Open"; below the wheel's button
  Ref<Object> screenBg;
  Ref<Button> infoBtn;

  std::int64_t eventId = 0;
  bool wheelHasJustOpened_ = false;
};
