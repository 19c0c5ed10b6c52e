#include "events/area/event_area_map_button.h"

#include "assets/asset_bundle_manager.h"
#include "events/area/event_bonus_chara_controller.h"
#include "events/event_utility.h"
#include "tools/debug_park_event_data.h"

REGISTER(EventAreaMapButton, Component)

static bool GiftWaits(std::int64_t eventId) {
  Ref<EventBonusCharaController> hours(new EventBonusCharaController);
  hours->Initialize();
  const bool waits = hours->IsBonusTime() && !EventUtility::IsReceivedBonus(eventId, hours.Get());
  Destroy(hours);
  return waits;
}

Task EventAreaMapButton::SetTextureAndShow(std::int64_t eventId, bool isOpenEvent) {
  // A developer's event may have no pictures: those of the markup stay.
  if (!DebugParkEventData::IsOpenParkEvent()) {
    buttonImage->picture = {};
    buttonLusterImage->picture = {};
  }
  openPeriodObject->SetActive(isOpenEvent);
  closePeriodObject->SetActive(!isOpenEvent);
  periodText->text = EventUtility::GetEndDateString(eventId, EventKind::Area);
  AssetBundleManager::GetEventAreaIcon(eventId, {this, &EventAreaMapButton::SsetButtonImage});
  AssetBundleManager::GetEventAreaLusterIcon(eventId, {this, &EventAreaMapButton::SsetButtonLusterImage});
  co_await NextFrame();
  bonusIconObject->SetActive(GiftWaits(eventId));
  co_await Until([this] { return buttonImage->picture && buttonLusterImage->picture; });
  Show();
}

void EventAreaMapButton::Show() { GetObject().SetActive(true); }

void EventAreaMapButton::Hide() { GetObject().SetActive(false); }

void EventAreaMapButton::SsetButtonImage(Shared<Picture> texture) {
  if (buttonImage) buttonImage->picture = texture;
}

void EventAreaMapButton::SsetButtonLusterImage(Shared<Picture> texture) {
  if (buttonLusterImage) buttonLusterImage->picture = texture;
}
