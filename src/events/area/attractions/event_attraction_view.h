#pragma once
#include "events/event_special_effect_entity.h"
#include "events/event_utility.h"

namespace EventArea {
// One of the three attractions as it stands in the area, and what menus and popups ask about it.
class EventAttractionView : public Component {
 public:
  FIELDS(attractionRawImage, attractionRippleRawImage, attractionFeverRawImage, closeIconObject, eventTrigger, animator)
  using Selected = Callback<void(Ref<EventAttractionView>)>;

  // Only while the event runs does it take touches. One that the tables do not know stays away.
  void Initialize(std::int64_t event, int index, EventOpenState eventOpenState, Selected onSelect);

  // After a charge or a change of level.
  void UpdateUserData();

  void SelectCancel();

  // The fever shows from now on, until the server's end of it has passed.
  void FeverAnimStart() { FeverNow = true; }

  // Shows that frame during the fever, with the time left in its child "TimeText". For every frame.
  void ShowFeverOn(Ref<Object> frame) const;

  void OnClick();
  void OnDown();
  void OnUp();

  // The pointer is on a character.
  bool IsTouchUnit() const;

  std::int64_t GetEventId() const { return eventId; }

  // 0 to 2.
  int GetAttaractionIndex() const { return attractionIndex; }

  // Both rows are there for an attraction that can be selected.
  const DB::EventAttraction* GetEventAtraction() const { return eventAttraction; }

  const DB::UserEventAttraction* GetUserEventAtraction() const { return userEventAtraction; }

  // The row of the present level; null when the table lacks it.
  const DB::EventAttractionLevel* GetLevel() const;

  // Of the present level.
  const std::vector<const DB::EventAttractionLevelRewardItem*>& GetEventAttractionLevelRewardItems() const {
    return eventAttractionLevelRewardItems;
  }

  const EventSpecialEffectEntity& GetEventSpecialEffectEntity() const { return eventSpecialEffectEntity; }

  Shared<Picture> GetAttractionTexture() const { return attractionRawImage->picture; }

  bool FeverNow = false;
  DateTime FeverEndTime;

 protected:
  void OnEnable() override;
  void OnUpdate() override;

 private:
  void LoadPictures();
  bool TakesTouches() const;

  Ref<Image> attractionRawImage;
  Ref<Image> attractionRippleRawImage;  // shines over it while it is selected
  Ref<Image> attractionFeverRawImage;   // shines behind it during a fever
  Ref<Object> closeIconObject;
  Ref<PointerEvents> eventTrigger;
  Ref<Animator> animator;

  std::int64_t eventId = -1, attractionId = -1;
  int attractionIndex = -1;
  const DB::EventAttraction* eventAttraction = nullptr;
  const DB::UserEventAttraction* userEventAtraction = nullptr;
  std::vector<const DB::EventAttractionLevelRewardItem*> eventAttractionLevelRewardItems;
  EventSpecialEffectEntity eventSpecialEffectEntity;
  Selected onSelectCallback;
  bool isDown = false, isSelected = false;
};

// The three of them, of which one at most is selected.
class EventAttractionController : public Component {
 public:
  FIELDS(eventAttractionViews)
  void Initialize(std::int64_t eventId, EventAttractionView::Selected onSelectCallback);
  void OnSelectAttraction(Ref<EventAttractionView> view);
  void OnCancelSelectAttraction();

 private:
  std::vector<Ref<EventAttractionView>> eventAttractionViews;
  Ref<EventAttractionView> selectView;
};
}  // namespace EventArea
