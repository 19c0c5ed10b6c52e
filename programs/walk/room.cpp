// The room: heroes that live in it, the player's hand, the way into the editor, its heroes, and a visit.
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "tools/finger.h"
#include "walk.h"

namespace {
using Common::SpineManager;

// Takes a point .6 along z from the hero's position and projects it to the screen, because the
// finger works in screen coordinates.
Vec2 BodyOf(Ref<MyRoomUnit> hero) {
  return Vec2(SpineManager::instance()->Camera->ToScreen(hero->GetObject().Position() + Vec3{0, 0, .6f}));
}

void Live(Walk& walk) {
  walk.Save("Home");
  walk.WaitToSee("Balloon(Clone)", 900);  // a matter of luck
  walk.Wait(1.5);
  walk.Save("Talk");
  walk.Strip("Life", 9, 2.5);

  // Press, move and release form one gesture. The frames in between give the game time to notice
  // each step, and the picture Held is taken while the finger is still down.
  finger::Press(BodyOf(SpineManager::UnitList()[0]));
  finger::Frame(10);
  // The goal is a point of the stage, projected, so the hero is dropped at the same spot whatever
  // the screen's size.
  const Vec2 goal = Vec2(SpineManager::instance()->Camera->ToScreen({1, 0, -1.2f}));
  finger::Move(goal);
  finger::Frame(15);
  walk.Save("Held");
  finger::Release(goal);
  walk.Strip("Dropped", 9, .35);

  walk.Open("DisplayOffBtn", "Bare");
  // Back on before ChooseHeroes, which starts from a button of the room.
  walk.Tap("DisplayOnBtn");
}

// As far out as a hero walks.
void TalkAtTheEdges(Walk& walk) {
  Ref<SpineManager> stage = SpineManager::instance();
  Ref<MyRoomUnit> hero = SpineManager::UnitList()[0];
  MiniAdvInfo line;
  line.ServeAnimation = Common::ActionState::Talk;
  line.ServeText = "すみっこからでも、ちゃんと聞こえてるかな？　おーい！";
  line.VoiceEnabled = true;
  // Only the first pair spells out its type; the second pair of braces takes it over.
  for (const auto& [x, name] : {std::pair{-4.8f, "TalkLeft"}, {4.8f, "TalkRight"}}) {
    // Hiding clears the stage of the others. The one hero is then restarted, stopped and set down
    // at x = -4.8, later at 4.8, before the line starts, so that each balloon is seen at an edge.
    stage->HideSpineUnitList();
    hero->Restart();
    hero->Stop();
    hero->GetObject().SetPosition({x, 0, 0});
    hero->StartTask(hero->ShowText(line));
    walk.Wait(2.5);
    walk.Save(name);
  }
  // Hides once more, so that the hero left at 4.8 comes back in the same way as the rest.
  stage->HideSpineUnitList();
  stage->ShowSpineUnitList();
}

void ChooseHeroes(Walk& walk) {
  walk.Open("EditBtn", "Editor");
  walk.Open("MyHeroBtn", "Heroes");
  walk.Open("Slot1", "HeroList");
  walk.Tap("List/View/Content/Hero(Clone)");
  walk.Wait(.6);
  walk.Save("HeroesSwapped");
  walk.Look("Slot1/DressBtn", "Costume");
  walk.Wait(.6);
  walk.Tap("ChangeBtn");
  walk.Open("EditBackBtn", "HomeAgain");
}

// Buttons tell the two rooms apart: LikeSendBtn can be tapped in the friend's, EditBtn in the
// player's own. The waits go by these, as both are rooms.
void VisitFriend(Walk& walk) {
  walk.Tap("LikeBtn");
  walk.Tap("Row(Clone)");
  walk.Tap("Visit/Btn");
  walk.Tap("OkBtn");
  walk.WaitFor("the friend's room", {anyone, [&walk] { return walk.CanTap("LikeSendBtn"); }});
  walk.Wait(1);
  walk.Save("Visit");
  walk.Look("UserDetailBtn", "VisitProfile");
  walk.Look("LikeSendBtn", "Liked");
  walk.Wait(.6);
  walk.Save("VisitLiked");
  walk.Tap("VisitBackBtn");
  walk.WaitFor("the own room", {anyone, [&walk] { return walk.CanTap("EditBtn"); }});
  walk.Wait(1);
  walk.Save("Back");
}

// What areas and events put on the stage, with the room behind it.
void Guests(Walk& walk) {
  // Nothing takes these guests off the stage again, so this part comes last in the chapter.
  Ref<SpineManager> stage = SpineManager::instance();
  stage->LoadWorkSpineData("001/001/001", SpineManager::kWorkGuest);
  stage->LoadWorkSpineData("002/001/001", SpineManager::kImportantGuest);
  stage->LoadWorkEventSpineData("100001", "099/001/001", SpineManager::kWanderingGuest);
  stage->SetShortCutTime(0, {});
  walk.Open("DisplayOffBtn", "Guests");
}

void Play(Walk& walk) {
  Live(walk);
  TalkAtTheEdges(walk);
  ChooseHeroes(walk);
  VisitFriend(walk);
  Guests(walk);
}

const Chapter room("room", Begin::New, Play);
}  // namespace
