// A new player's way from the first start to the room, and the same with all skipped.
#include "tools/newcomer.h"
#include "walk.h"

namespace {
// A picture of every place that the finger points at, and of what the guide says first after it.
void Photograph(Walk& walk, Newcomer& newcomer) {
  newcomer.beforeTap = [&walk, said = false, pages = 0](const std::string& name) mutable {
    if (name == "Display") {
      if (++pages % 60 == 20) walk.Save("Opening");
      return;
    }
    const bool talks = name == "Modal";
    if (std::exchange(said, talks) && talks) return;
    walk.Wait(talks ? 1.6 : .5);
    walk.Save(talks ? "Guide" : name.substr(name.rfind('/') + 1));
  };
}

void Play(Walk& walk) {
  Newcomer newcomer(walk);
  walk.Arrive("TitleScene");
  newcomer.LogIn();
  newcomer.readsOpenings = true;
  Photograph(walk, newcomer);
  newcomer.PlayUntil("the first hero", {anyone, [&] { return walk.Sees("TutorialScoutActUI(Clone)"); }});
  walk.Strip("FirstHero", 9, .42);
  newcomer.PlayToRoom();
  walk.Save("Greeting");
  walk.ClearRoom();
  walk.Save("MyRoomScene");
}

void Skipping(Walk& walk) {
  Newcomer newcomer(walk);
  newcomer.LogIn();
  newcomer.PlayUntil("the first popup", {anyone, [&] { return walk.Sees("ReportBtn"); }});
  newcomer.PlayUntilGuideTalks();
  walk.Look("GuideSkipBtn", "OverPopup", "TutorialSkip(Clone)/CancelBtn");
  walk.Save("GoesOn");
  newcomer.Skip();
  newcomer.PlayUntilGuideTalks();
  walk.Look("GuideSkipBtn", "Battles", "TutorialSkip(Clone)/OkBtn");
  walk.WaitForScene("AreaMapScene");
  newcomer.PlayUntilGuideTalks();
  walk.Save("LastLesson");
  newcomer.PlayToRoom();
}

const Chapter tutorial("tutorial", Begin::Tutorial, Play);
const Chapter skipping("tutorial-skip", Begin::Tutorial, Skipping);
}  // namespace
