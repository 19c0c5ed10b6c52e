// The ferris wheel: turned, and a gondola filled with kiseki.
#include "tools/finger.h"
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Tap("Group/Park");
  walk.Tap("Island/FerrisWheel");
  walk.WaitForScene("FerrisWheelScene");
  walk.WaitFor("the wheel", {anyone, [&walk] { return walk.Sees("Gondolas/Cell(Clone)"); }});
  walk.Wait(.5);
  walk.Save("Wheel");
  walk.Tap(walk.Sees("NoonArrows") ? "NoonArrows/LeftBtn" : "NightArrows/LeftBtn");
  walk.Strip("Turn", 6, .08);
  walk.Drag({.9f, .6f}, {.5f, .6f});
  walk.Wait(1);

  const Vec2 button = finger::Middle(walk.See("Pour/On"));
  finger::Press(button);
  walk.Strip("Pour", 9, .35);
  finger::Release(button);
  walk.WaitFor("the result", {anyone, [&walk] { return walk.Sees("LvUpResult(Clone)"); }});
  walk.Wait(.6);
  walk.Save("LevelUp");
  walk.Back();

  walk.Hold("Pour/On", 90);
  walk.Tap("LvUpResult(Clone)/CloseBtn");
  walk.Wait(.5);
  walk.Save("Max");
}

const Chapter wheel("wheel", Begin::Advanced, Play);
}  // namespace
