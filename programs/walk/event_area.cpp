// An area event: its front page, its grounds, a charge, a fever, the levels, and its end.
#include "app/app_scene_manager.h"
#include "events/event_utility.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "tools/area_visit.h"
#include "tools/event_area_visit.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
using namespace EventAreaVisit;

// Covers an area event in five chapters that each begin afresh: the first visit with its story,
// the grounds and levels, ordinary charges, a fever, and the end of the event. The helpers of
// EventAreaVisit do the entering, charging and leaving. Requests and skipped time bring about what
// would take a player days, such as enough items for a level or a panel left open past the end.
void Give(Walk& walk, const char* type, const char* id, const char* amount) {
  walk.Ask("debug/recieve", {{"type", type}, {"id", id}, {"amount", amount}});
}

void FirstVisit(Walk& walk) {
  Prefs().Set("MiniTutorialAreaEventScene", -1);
  // The scene is opened from code and not by a button, so the event has to be named beforehand.
  EventUtility::EntryEventId(kEvent);
  AppSceneManager::ChangeScene("EventAreaTopScene");
  walk.Arrive("AdvScene");
  // The change to the top scene first lands in the story; reading it to the end leads on to the
  // scene named here.
  Reader(walk).ReadToEnd("EventAreaTopScene");
  walk.Arrive("EventAreaTopScene");
  walk.Back();
  walk.Wait(1);
  walk.Save("top");
  walk.Look("MissionBtn", "beginner");
  walk.Tap("EnterBtn");
  walk.Arrive("EventAreaScene");
}

void Grounds(Walk& walk) {
  AreaVisit::SkipToHour(walk, 12);
  walk.Restart();  // it may be another day now
  walk.EnterRoom();
  Enter(walk);
  walk.Save("area");
  TapAttraction(walk, 1);
  walk.Save("menu");
  walk.Look("EventAttraction/InfoBtn", "info");
  walk.Open("LevelBtn", "levels");
  // Looked at first with too few items. After the gift the same button brings up the question
  // instead.
  walk.Look("Content/Level2", "level-short");
  Give(walk, "3", "5101", "200");
  walk.Open("Content/Level2", "level-question");
  walk.Tap("OkBtn");
  walk.Wait(1);
  // Level 1 is chosen again after level 2 was bought, to show a change between levels that are
  // already open.
  walk.Open("Content/Level1", "level-chosen");
  walk.Open("ChangeBtn", "level-set");
}

void Charge(Walk& walk) {
  Enter(walk);
  OpenCharge(walk, 0);
  walk.Save("panel");
  walk.Look("Slots/Slot2", "cards");
  walk.Tap("GoBtn");
  walk.Wait(.2);
  walk.Strip("show", 9, .2);
  walk.Save("shown");
  WatchCharge(walk);
  walk.Wait(5);  // until the gauges rest
  walk.Save("result");
  LeaveResult(walk, "DoneBtn");
  walk.Open("Rate3", "rate");
  walk.Tap("GoBtn");
  walk.Wait(2);
  walk.Save("success");
  WatchCharge(walk);
  walk.Wait(4);
  walk.Save("news");
  LeaveResult(walk, "DoneBtn");
  walk.Save("back");
}

void Fever(Walk& walk) {
  Enter(walk);
  OpenCharge(walk, 2);
  Give(walk, "9", "0", "200");
  walk.Tap("GoBtn");
  WatchCharge(walk);
  // Charges again until the server's row for this attraction has an end time for its fever. The
  // key is the event's id times 100 plus 3, so event 12 would give 1203; index 2 in OpenCharge is
  // that third attraction.
  while (!TableManager<DB::UserEventAttraction>::Get(kEvent * 100 + 3)->fever_end_time) {
    LeaveResult(walk, "AgainBtn");
    WatchCharge(walk);
  }
  // Taps near the left edge, clear of the buttons, move the result on until the banner shows.
  // After 20 tries the walk goes on regardless.
  for (int tap = 0; tap < 20 && !walk.Sees("FeverBanner"); ++tap) {
    walk.Wait(1);
    walk.Tap(Vec2{.02f, .5f});
  }
  walk.Wait(1);
  walk.Save("banner");
  // This charge falls within the fever, so its result shows the bonus.
  LeaveResult(walk, "AgainBtn");
  WatchCharge(walk);
  walk.Save("bonus");
  LeaveResult(walk, "DoneBtn");
  Enter(walk);
  TapAttraction(walk, 2);
  walk.Save("area");
  EnterTop(walk);
  walk.Save("top");
}

void End(Walk& walk) {
  Enter(walk);
  OpenCharge(walk, 0);
  // The panel is opened while the event still runs, and the time then jumps 60 past its end. GoBtn
  // is thus pressed on a panel that has outlived the event.
  SkipPastEnd(walk, 60);
  walk.Open("GoBtn", "ended");
  walk.Restart();
  walk.EnterRoom();
  EnterTop(walk);
  walk.Save("top");
  Enter(walk);
  walk.Save("area");
}

const Chapter first("event-first", Begin::New, FirstVisit);
const Chapter grounds("event-area", Begin::New, Grounds);
const Chapter charge("event-charge", Begin::New, Charge);
const Chapter fever("event-fever", Begin::Advanced, Fever);
const Chapter end("event-end", Begin::New, End);
}  // namespace
