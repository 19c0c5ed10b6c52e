#include "events/area/attractions/event_attraction_view.h"

#include <fmt/format.h>

#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/event_area_rules.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "park/area/area_look.h"
#include "park/stage/spine_manager.h"

REGISTER(EventArea::EventAttractionView, Component)
REGISTER(EventArea::EventAttractionController, Component)

namespace EventArea {
static constexpr int kPressLayer = 1;

void EventAttractionView::Initialize(std::int64_t event, int index, EventOpenState eventOpenState, Selected onSelect) {
  eventId = event;
  attractionIndex = index;
  attractionId = AttractionId(event, index);
  eventSpecialEffectEntity = EventSpecialEffectEntity(eventId, attractionId);
  onSelectCallback = onSelect;
  isSelected = false;
  eventAttraction = TableManager<DB::EventAttraction>::Get(attractionId);
  GetObject().SetActive(eventAttraction != nullptr);
  if (!eventAttraction) return Log::Error(fmt::format("event attraction {} is not in the table", attractionId));

  UpdateUserData();
  if (userEventAtraction && userEventAtraction->fever_end_time > TimeInfo::NowData()) {
    FeverAnimStart();
    FeverEndTime = userEventAtraction->fever_end_time;
  }
  LoadPictures();

  eventTrigger->click.Clear();
  eventTrigger->down.Clear();
  eventTrigger->up.Clear();
  const bool isOpen = eventOpenState == EventOpenState::Open && userEventAtraction;
  closeIconObject->SetActive(!isOpen);
  if (!isOpen) return animator->Play("NotSelect", 0, 0);
  eventTrigger->click.Add({this, [this](const PointerEvent&) { OnClick(); }});
  eventTrigger->down.Add({this, [this](const PointerEvent&) { OnDown(); }});
  eventTrigger->up.Add({this, [this](const PointerEvent&) { OnUp(); }});
}

void EventAttractionView::LoadPictures() {
  auto plain = [this](Shared<Picture> picture) {
    attractionRawImage->picture = picture;
    attractionRippleRawImage->picture = picture;
    attractionRawImage->GetObject().SetActive(true);
  };
  auto feverish = [this](Shared<Picture> picture) {
    attractionFeverRawImage->picture = picture;
    attractionFeverRawImage->SetEnabled(true);
  };
  auto missing = [plain] { plain(Picture::Find(AreaLook::CoveredAttraction)); };
  AssetBundleManager::GetEventAttractionImage(attractionId, {this, plain}, {this, missing});
  AssetBundleManager::GetEventFeverAttractionImage(attractionId, {this, feverish});
}

void EventAttractionView::UpdateUserData() {
  userEventAtraction = TableManager<DB::UserEventAttraction>::Get(attractionId);
  eventAttractionLevelRewardItems = RewardsOfLevel(attractionId, userEventAtraction ? userEventAtraction->level : 0);
}

const DB::EventAttractionLevel* EventAttractionView::GetLevel() const {
  return TableManager<DB::EventAttractionLevel>::Get(LevelId(attractionId, userEventAtraction->level));
}

// The area is hidden during a charge, and its animators begin anew afterwards.
void EventAttractionView::OnEnable() {
  if (isSelected) animator->Play("Select", 0, 0);
}

void EventAttractionView::OnUpdate() {
  if (!userEventAtraction || !FeverNow) return;
  FeverNow = userEventAtraction->fever_end_time >= TimeInfo::NowData();
  animator->SetBool("Fever", FeverNow);
}

void EventAttractionView::ShowFeverOn(Ref<Object> frame) const {
  const bool lasts = FeverNow && FeverEndTime >= TimeInfo::NowData();
  frame->SetActive(lasts);
  if (lasts) frame->Get<Text>("TimeText")->text = FeverTimeLeft(FeverEndTime);
}

// ---- touches --------------------------------------------------------------------------------------------------------
bool EventAttractionView::TakesTouches() const {
  const Common::TouchState state = Common::SpineManager::instance()->TouchState;
  return !isSelected && state != Common::TouchState::HoldUnit && state != Common::TouchState::Land;
}

bool EventAttractionView::IsTouchUnit() const { return Common::SpineManager::instance()->IsTouchUnit(); }

void EventAttractionView::OnClick() {
  if (!TakesTouches()) return;
  onSelectCallback(this);
  animator->Play("Select", 0, 0);
  isSelected = true;
}

void EventAttractionView::OnDown() {
  if (!TakesTouches() || IsTouchUnit()) return;
  animator->Play("Down", kPressLayer, 0);
  isDown = true;
}

void EventAttractionView::OnUp() {
  if (std::exchange(isDown, false)) animator->Play("Up", kPressLayer, 0);
}

void EventAttractionView::SelectCancel() {
  isSelected = false;
  animator->Play("Default", 0, 0);
}

// ---- all three ------------------------------------------------------------------------------------------------------
void EventAttractionController::Initialize(std::int64_t eventId, EventAttractionView::Selected onSelectCallback) {
  auto selected = [this, onSelectCallback](Ref<EventAttractionView> view) {
    onSelectCallback(view);
    OnSelectAttraction(view);
  };
  const EventOpenState state = EventUtility::GetEventOpenState(eventId, EventKind::Area);
  selectView = {};
  for (int index = 0; const auto& view : eventAttractionViews)
    view->Initialize(eventId, index++, state, {this, selected});
}

void EventAttractionController::OnSelectAttraction(Ref<EventAttractionView> view) {
  OnCancelSelectAttraction();
  selectView = view;
}

void EventAttractionController::OnCancelSelectAttraction() {
  if (selectView) selectView->SelectCancel();
}
}  // namespace EventArea
