// The editors of motions, effects and the draws' timelines.
#include "tools/editor_visit.h"
#include "walk.h"

namespace {
using namespace EditorVisit;

// Visits the motion editor, the effect editor and the editor of draws in a fixed order.
// EditMotions opens the first, WatchEffects switches from it to the second and back, and EditDraw
// leaves through the menu, so no step can be run alone.
void EditMotions(Walk& walk) {
  Open(walk, "BattleUnitAnimEditor");
  Choose(walk, "Side/Motion", "SKILL_ATTACK");
  walk.Tap("Signs/Sign1");
  Choose(walk, "NewType", "SOUND");
  walk.Save("Motion");
  // The copy is declined with NoBtn, while the save below is confirmed with YesBtn.
  walk.Look("CopyBtn", "Copy", "NoBtn");
  walk.Look("SaveBtn", "Save", "YesBtn");
}

void WatchEffects(Walk& walk) {
  walk.Tap("SwitchBtn");
  walk.WaitForScene("EffectEditor");
  // The scene alone is not enough: the timeline must be there before it can be played.
  WaitForTimeline(walk);
  walk.Wait(2);
  walk.Tap("PlayBtn");
  walk.Strip("Skill", 6, .2);
  Choose(walk, "Side/UnitType", "BOSS");
  Choose(walk, "Side/Motion", "ATTACK");
  walk.Save("Boss");
  // Set before switching back, so that the motion editor then lists the motions of the room.
  Choose(walk, "Side/UnitType", "HERO");
  Choose(walk, "Side/Target", "MYROOM");
  walk.Tap("SwitchBtn");
  walk.WaitForScene("BattleUnitAnimEditor");
  WaitForTimeline(walk);
  walk.Open("Side/Motion", "RoomMotions");
  // A bare point, not a button, to put away the open list.
  walk.Tap(Vec2{.6f, .97f});
}

void EditDraw(Walk& walk) {
  walk.Tap("Bar/MenuBtn");
  walk.WaitForScene("SystemMenuScene");
  walk.Tap("Editors/ScoutEffectEditor");
  walk.WaitForScene("ScoutEffectEditor");
  walk.Tap("PlayBtn");
  walk.Tap("Signs/Sign2");
  walk.Wait(1);
  walk.Save("Draw");
  walk.Open("NewBtn", "NewDraw");
  Enter(walk, "NewName", "Mine");
  walk.Open("YesBtn", "EmptyDraw");
  walk.Back();
  walk.WaitForScene("SystemMenuScene");
}

void Play(Walk& walk) {
  EditMotions(walk);
  WatchEffects(walk);
  EditDraw(walk);
}

const Chapter editors("editors", Begin::New, Play);
}  // namespace
