// The ferris wheel: turned, and a gondola filled with kiseki.
#include "app/app_scene_manager.h"
#include "net/client_api.h"
#include "tools/finger.h"
#include "walk.h"

namespace {
// Turns the ferris wheel and pours kiseki into a gondola, once with plenty and once until the
// supply runs out. Both chapters come through Arrive, which waits for the gondolas as well as the
// scene, since they appear later.
void Arrive(Walk& walk) {
  walk.WaitForScene("FerrisWheelScene");
  walk.WaitToSee("Gondolas/Cell(Clone)");
  walk.Wait(.5);
}

void Play(Walk& walk) {
  walk.Tap("Group/Park");
  walk.Tap("Island/FerrisWheel");
  Arrive(walk);
  walk.Save("Wheel");
  // The arrows have different names by day and by night, so the ones on the screen are taken.
  walk.Tap(walk.Sees("NoonArrows") ? "NoonArrows/LeftBtn" : "NightArrows/LeftBtn");
  walk.Strip("Turn", 6, .08);
  walk.Drag({.9f, .6f}, {.5f, .6f});
  walk.Wait(1);

  // The point is taken once and used for both press and release. The finger stays down while the
  // strip is saved, because pouring lasts as long as the press.
  const Vec2 button = finger::Middle(walk.See("Pour/On"));
  finger::Press(button);
  walk.Strip("Pour", 9, .35);
  finger::Release(button);
  walk.WaitToSee("LvUpResult(Clone)");
  walk.Wait(.6);
  walk.Save("LevelUp");
  walk.Back();

  // Long enough to fill the gondola to its last level.
  walk.Hold("Pour/On", 90);
  walk.Tap("LvUpResult(Clone)/CloseBtn");
  walk.Wait(.5);
  walk.Save("Max");
}

// By day, whatever the hour, until the last kiseki is gone.
void PlayPoor(Walk& walk) {
  walk.Ask("debug/recieve", {{"type", "3"}, {"id", "1401"}, {"amount", "1"}});
  // The item is asked for in either case but used when it is not noon already.
  if (Utility::ClientAPI::GetTimeStatus() != Utility::Const::TimeStatus::NOON)
    walk.Ask("item/use", {{"item_id", "1401"}, {"amount", "1"}});
  AppSceneManager::ChangeScene("FerrisWheelScene");
  Arrive(walk);
  walk.Hold("Pour/On", 40);
  walk.Tap("LvUpResult(Clone)/CloseBtn");
  walk.Wait(.5);
  walk.Save("NoKiseki");
}

const Chapter poor("wheel-poor", Begin::New, PlayPoor);
const Chapter wheel("wheel", Begin::Advanced, Play);
}  // namespace
