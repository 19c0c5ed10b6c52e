#include "events/area/event_area_map_button.h"

#include "assets/asset_bundle_manager.h"
#include "events/area/event_bonus_chara_controller.h"
#include "events/event_utility.h"

REGISTER(EventAreaMapButton, Component)

static bool GiftWaits(std::int64_t eventId) {
  Ref<EventBonusCharaController> hours(new EventBonusCharaController);
  hours->Initialize();
  const bool waits = hours->IsBonusTime() && !EventUtility::IsReceivedBonus(eventId, hours.Get());
  Destroy(hours);
  return waits;
}

Task EventAreaMapButton::SetTextureAndShow(std::int64_t eventId, bool isOpenEvent) {
  openPeriodObject->SetActive(isOpenEvent);
  closePeriodObject->SetActive(!isOpenEvent);
  periodText->text = EventUtility::GetEndDateString(eventId, EventKind::Area);
  Answer<Shared<Picture>> icon, luster;
  const Callback<void(Shared<Picture>)> giveIcon = icon, giveLuster = luster;
  AssetBundleManager::GetEventAreaIcon(eventId, giveIcon, {anyone, [giveIcon] { giveIcon({}); }});
  AssetBundleManager::GetEventAreaLusterIcon(eventId, giveLuster, {anyone, [giveLuster] { giveLuster({}); }});
  co_await NextFrame();
  bonusIconObject->SetActive(GiftWaits(eventId));
  SsetButtonImage(co_await icon);
  SsetButtonLusterImage(co_await luster);
  Show();
}

void EventAreaMapButton::Show() { GetObject().SetActive(true); }

void EventAreaMapButton::Hide() { GetObject().SetActive(false); }

void EventAreaMapButton::SsetButtonImage(Shared<Picture> texture) {
  if (buttonImage && texture) buttonImage->picture = texture;
}

void EventAreaMapButton::SsetButtonLusterImage(Shared<Picture> texture) {
  if (buttonLusterImage && texture) buttonLusterImage->picture = texture;
}
