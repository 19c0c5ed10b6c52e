#pragma once
// The pieces of an area event's front page.
#include "events/area/event_area_buttons.h"
#include "events/event_utility.h"
class SimpleItemView;

namespace EventArea {
// The event's name, with its attractions and their hosts.
class EventAreaTopPoster : public Component {
 public:
  FIELDS(titleText, attractionImages, hostPlaces)
  void Initialize(std::int64_t eventId);

 private:
  Ref<Text> titleText;
  std::vector<Ref<Image>> attractionImages;
  std::vector<Ref<Object>> hostPlaces;
};

// Whether the event still runs, and when the present phase ends.
class EventAreaTopPeriodView : public Component {
 public:
  FIELDS(openPeriodObject, closePeriodObject, periodText)
  void Initialize(EventOpenState eventOpenState, const std::string& period);

 private:
  Ref<Object> openPeriodObject, closePeriodObject;
  Ref<Text> periodText;
};

// One of the three notes below the items. The plain one says that only trading is left.
class EventAreaTopInformation : public Component {
 public:
  FIELDS()
  void Show();
  void Hide();
};

// The next reward, and how many items are missing for it.
class EventAreaTopNextStoryView : public EventAreaTopInformation {
 public:
  FIELDS(itemNumText, itemIconImage, nextNumText)
  void Initialize(const DB::EventAttractionItemReward& eventAttractionItemReward, int totalEventItemNum);

 private:
  Ref<Text> itemNumText, nextNumText;
  Ref<Image> itemIconImage;
};

// All rewards have been reached.
class EventAreaTopStoryCompleteView : public EventAreaTopInformation {
 public:
  FIELDS(itemNumText, itemIconImage)
  void Initialize(std::int64_t eventId, int totalEventItemNum);

 private:
  Ref<Text> itemNumText;
  Ref<Image> itemIconImage;
};

// The event's items that the player holds, and the note that fits.
class EventAreaTopItemController : public Component {
 public:
  FIELDS(itemView, nextStoryView, storyCompleteView, information)
  void Initialize(std::int64_t eventId, EventOpenState eventOpenState);

 private:
  std::vector<Ref<SimpleItemView>> itemView;
  Ref<EventAreaTopNextStoryView> nextStoryView;
  Ref<EventAreaTopStoryCompleteView> storyCompleteView;
  Ref<EventAreaTopInformation> information;
};

// The ways on from the page.
class EventAreaTopButtonController : public EventAreaButtons {
 public:
  FIELDS(howToButton, eventAreaButton)
  void Initialize(std::int64_t eventId);
  void ChangeSceneEventArea();
  void PopUpMiniTutorial();

 private:
  Ref<Button> howToButton, eventAreaButton;
};
}  // namespace EventArea
