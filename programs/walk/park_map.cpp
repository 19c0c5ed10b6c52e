// The park's map: by day and by night, the list of areas, and the rank that opens the ferris wheel.
#include "tools/newcomer.h"
#include "walk.h"

namespace {
void Enter(Walk& walk) {
  walk.Tap("Group/Park");
  walk.WaitForScene("AreaMapScene");
  walk.WaitFor("the map", {anyone, [&walk] { return !walk.Sees("Canvas/Cover"); }});
}

void Play(Walk& walk) {
  Enter(walk);
  walk.Wait(1);
  walk.Save("Map");
  walk.Look("Island/FerrisWheel", "Locked");
  walk.Look("Island/InfoBtn", "Help");
  walk.Open("Island/ItemBtn", "Tickets");

  // Whatever the hour, one of the two tickets turns the day round.
  walk.Tap("UseBtn/On");
  walk.Tap("ItemUse(Clone)/UseBtn");
  walk.Wait(2);
  walk.Back();
  walk.Wait(.5);
  walk.Back();
  walk.Wait(.5);
  walk.Save("OtherTime");

  walk.Tap("Island/Area401");
  walk.WaitForScene("CommonAreaScene");
  walk.Look("AreaListBtn", "AreaList");
}

// The device remembers a park one rank below the wheel's.
void PlayRankUp(Walk& walk) {
  for (const char* key : {"CurrentRank", "PreParkRank"}) Prefs().Set(key, 3);
  Prefs().Set("FerrisWheelStatus", 0);
  walk.Ask("debug/area_exp", {{"exp", "100"}});
  Enter(walk);
  walk.Strip("RankUp", 9, .25);
  walk.Save("RankUp");
  walk.Tap("ScreenBtn");
  walk.Wait(1.4);
  walk.Strip("WheelOpens", 9, .22);
  walk.Save("Open");

  Newcomer newcomer(walk);
  newcomer.PlayUntilGuideTalks();
  walk.Save("Guide");
  newcomer.PlayUntil("the finger", {anyone, [&] { return walk.CanTap("Hole"); }});
  walk.Wait(.5);
  walk.Save("Finger");
  walk.Tap("Hole");
  newcomer.PlayUntilGuideTalks();
  walk.Save("GuideAtWheel");
  newcomer.PlayUntil("the guide's leave", {anyone, [&] { return !walk.Sees("TAdv"); }});
}

const Chapter map("map", Begin::Rich, Play);
const Chapter rankUp("map-rank", Begin::New, PlayRankUp);
}  // namespace
