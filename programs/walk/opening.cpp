// The first start: splash, title, terms, the first download, the room.
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Wait(1.3);
  walk.Save("SplashScene");
  walk.Arrive("TitleScene");
  walk.Tap(Vec2{.5f, .4f});
  // The tap on the title only sets things going, so the walk waits until AgreeBtn can be tapped.
  walk.WaitFor("the terms", {anyone, [&walk] { return walk.CanTap("AgreeBtn"); }});
  walk.Wait(.5);
  walk.Save("Policy");
  // The terms are read before AgreeBtn is tapped, since that tap leads on to the download and the
  // room.
  walk.Look("ReadBtn", "Terms", "Information(Clone)/CloseBtn");
  walk.Tap("AgreeBtn");
  walk.Strip("FirstDownload", 18, .12);
  walk.WaitForScene("MyRoomScene", 600);
  walk.Wait(1);
  walk.Save("Greeting");
  walk.ClearRoom();
  walk.Save("MyRoomScene");
  walk.Look("NoticeBtn", "Notices");
}

const Chapter opening("opening", Begin::Splash, Play);
}  // namespace
