#pragma once
#include "app/scene_base.h"
#include "events/event_utility.h"

namespace EventArea {
class EventAreaTopButtonController;
class EventAreaTopItemController;
class EventAreaTopPeriodView;
class EventAreaTopPoster;

// The front page of an area event. It plays the opening and the closing story when they are due, and reports them.
class EventAreaTop : public Component {
 public:
  FIELDS(_periodView, _eventAreaTopItemController, _buttonController, _poster, _bgImage, _bonusSignObject,
         _bonusSignTimeText, _feverTimeText)

  // Before the page is seen, or it would begin without its background.
  Task LoadScenery(std::int64_t eventId);

  // Builds the page, unless a story comes first.
  void Initialize(std::int64_t eventId, EventOpenState eventOpenState);

  // True: the story has begun, and the scene is being left. Each begins once on a device, and only while it is unread.
  bool CheckPrologueStory(std::int64_t eventId);
  bool CheckEpilogueStory(std::int64_t eventId);

  // Reports the event story from which the player comes, if any; then runs the action.
  void GetReadReword(Callback<void()> action);

  // The countdown of the fever; it hides itself afterwards.
  void FeverUpDate(DateTime endTime);

  // The sign of the bonus hours.
  void BonusUpdate(DateTime endTime, DateTime nowTime);
  void SetBonusTimeObject(bool isActive);

 protected:
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  void Greet(std::int64_t eventId);
  void StartClocks(std::int64_t eventId);
  Task ReportStory(Callback<void()> action);

  // Opens the reward of the story once it is known and the help pages have gone.
  void ShowReadReward();

  Ref<EventAreaTopPeriodView> _periodView;
  Ref<EventAreaTopItemController> _eventAreaTopItemController;
  Ref<EventAreaTopButtonController> _buttonController;
  Ref<EventAreaTopPoster> _poster;
  Ref<Image> _bgImage;
  Ref<Object> _bonusSignObject;
  Ref<Text> _bonusSignTimeText;
  Ref<Text> _feverTimeText;  // its parent is the frame

  Callback<void()> _popAct;  // opens that reward
  bool _isHelpOpen = false;
  Ref<EventBonusCharaController> _eventBonusCharaController;
  DateTime FeverEndTime;  // the latest of the three
};
}  // namespace EventArea

// The scene of that page, for the event that EventUtility names.
class EventAreaTopScene : public AppFw::SceneBase {
 public:
  FIELDS(eventAreaTop)
  Task DoAwake() override;

 private:
  Ref<EventArea::EventAreaTop> eventAreaTop;
  std::int64_t eventId = -1;
  EventOpenState eventOpenState = EventOpenState::None;
};
