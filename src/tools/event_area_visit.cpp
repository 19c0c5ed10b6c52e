#include "tools/event_area_visit.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/time_info.h"
#include "events/event_utility.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "tools/area_visit.h"

namespace EventAreaVisit {
namespace {
constexpr Vec2 kNowhere{.02f, .5f};

void GoTo(Visit& visit, const std::string& scene) {
  EventUtility::EntryEventId(kEvent);
  Prefs().Set("EventAreaInitialTransition", int(kEvent));
  if (Scenes::Active() == scene)
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene(scene);
  visit.Wait(1);
  visit.WaitForScene(scene);
  visit.Wait(.5);
}

void TapAt(Visit& visit, Vec3 pixel) {
  visit.TapPixel(pixel);
  visit.Wait(.5);
}

bool IsInFront(Ref<Object> object, Vec3 pixel) {
  const auto hits = Pointer::Hits({pixel.x, pixel.y});
  return !hits.empty() && hits.front().object == object;
}

Ref<MyRoomUnit> EventCharacter(MyRoomUnit::SD_TYPE type) {
  for (const auto& unit : FindAll<MyRoomUnit>())
    if (unit->GetObject().layer == Layer::Spine && unit->type == type) return unit;
  return {};
}

// Waits until nobody stands in front of it.
void TapCharacter(Visit& visit, MyRoomUnit::SD_TYPE type) {
  Vec3 pixel;
  auto isFree = [&] {
    const Ref<MyRoomUnit> unit = EventCharacter(type);
    if (!unit) return false;
    const Vec3 feet = unit->GetObject().Position();
    pixel = Common::SpineManager::instance()->Camera->ToScreen({feet.x, 0, feet.z + .9f});
    return IsInFront(unit->GetObject(), pixel);
  };
  visit.WaitFor("an event character", {anyone, isFree}, 90);
  TapAt(visit, pixel);
}
}  // namespace

void EnterTop(Visit& visit) { GoTo(visit, "EventAreaTopScene"); }

void Enter(Visit& visit) { GoTo(visit, "EventAreaScene"); }

void TapAttraction(Visit& visit, int index) {
  const Ref<Object> picture = visit.See(fmt::format("Attraction{}/Picture", index + 1));
  const Vec3 pixel = picture->Get<Rect>()->ToScreen({0, 70});
  visit.WaitFor("a way to the attraction", {anyone, [&] { return IsInFront(picture, pixel); }});
  TapAt(visit, pixel);
}

void TapTrader(Visit& visit) { TapCharacter(visit, MyRoomUnit::SD_TYPE::WORK); }

void TapBonusGuest(Visit& visit) { TapCharacter(visit, MyRoomUnit::SD_TYPE::GUEST); }

void OpenCharge(Visit& visit, int index) {
  TapAttraction(visit, index);
  visit.Tap("EventAttraction/ChargeBtn");
  visit.WaitToSee("ChargeSelect");
  visit.Wait(.5);
}

void WatchCharge(Visit& visit) {
  visit.WaitFor("the show",
                {anyone, [&visit] { return visit.Sees("Show/Host") && visit.See("Show/Host")->ChildCount(); }});
  visit.Wait(1.5);
  visit.Tap(kNowhere);
  visit.WaitToSee("DoneBtn");
  visit.Wait(.5);
}

void LeaveResult(Visit& visit, const char* button) {
  for (int second = 0; second < 30 && (second < 4 || !visit.CanTap(button)); ++second) {
    visit.Wait(1);
    visit.Tap(kNowhere);
  }
  visit.Tap(button);
  visit.Wait(.5);
}

void SkipPastEnd(Visit& visit, std::int64_t seconds) {
  const TimeSpan left = TableManager<DB::Event>::Get(kEvent)->open_end_date - TimeInfo::NowData();
  AreaVisit::Skip(visit, std::int64_t(left.TotalSeconds()) + seconds);
}
}  // namespace EventAreaVisit
