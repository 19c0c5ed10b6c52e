// A new player's way from the first start to the room, with a look at the tabs; and the same way with all skipped.
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/newcomer.h"
#include "walk.h"

namespace {
constexpr std::pair<const char*, const char*> kTour[] = {
    {"Group/Hero", "HeroScene"},    {"Group/Story", "StoryScene"},  {"Group/Battle", "PrepareBattleScene"},
    {"Group/Park", "AreaMapScene"}, {"Group/Menu", "MenuTopScene"}, {"Group/Scout", "ScoutTopScene"}};

// A picture of every place that the finger points at, and of what the guide says first in a lesson and after a press.
void Photograph(Walk& walk, Newcomer& newcomer) {
  newcomer.beforeTap = [&, spokenAt = 0, pages = 0](const std::string& name) mutable {
    if (name == "Display") {
      if (++pages % 120 == 40) walk.Save("Opening");
    } else if (name != "Modal") {
      spokenAt = 0;
      walk.Wait(.5);
      walk.Save(name.substr(name.rfind('/') + 1));
    } else if (!newcomer.GuideSays().empty() && spokenAt != TutorialManager::StoredSeqNo()) {
      spokenAt = TutorialManager::StoredSeqNo();
      walk.Save("Guide");
    }
  };
}

void EmptyForm(Walk& walk) {
  walk.WaitForScene("TutorialScene");
  walk.Wait(1);
  walk.Save("Form");
  walk.Look("Form/BirthBtn", "Birthday", "AgeVerification(Clone)/OkBtn");
}

void Play(Walk& walk) {
  Newcomer newcomer(walk);
  walk.Arrive("TitleScene");
  newcomer.LogIn();
  EmptyForm(walk);
  newcomer.readsOpenings = true;
  Photograph(walk, newcomer);
  newcomer.PlayUntil("the first hero", {anyone, [&] { return walk.Sees("TutorialScoutActUI(Clone)"); }});
  walk.Strip("FirstHero", 9, .42);
  newcomer.PlayToRoom();
  walk.Save("Greeting");
  walk.ClearRoom();
  walk.Save("MyRoomScene");

  for (auto [tab, scene] : kTour) {
    walk.Tap(tab);
    walk.Arrive(scene);
    walk.ClearRoom();  // the help of a first visit goes the same way
  }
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
