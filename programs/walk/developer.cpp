// The developers' menu, the scenario editor and the trials.
#include "walk.h"

namespace {
// Opens the developers' pages from their system menu, one after another. Enter taps a page's
// button and waits for its scene, and Leave saves a picture and returns to the menu, so the two
// form a pair around each visit. Play switches the developer setting on before all this and off at
// the end.
void Enter(Walk& walk, const std::string& scene, double seconds = 1) {
  // The group is part of the button's path: ScenarioEditorTopScene becomes
  // Body/Editors/ScenarioEditorTopScene, and PuzzleScene becomes Body/Trials/PuzzleScene.
  // DebugAddItem is an editor by exception, as its name lacks the ending.
  walk.Tap("Body/" + std::string(scene.ends_with("TopScene") || scene == "DebugAddItem" ? "Editors/" : "Trials/") +
           scene);
  walk.WaitForScene(scene);
  walk.Wait(seconds);
}

void Leave(Walk& walk, const std::string& name) {
  walk.Save(name);
  walk.Tap("Bar/MenuBtn");
  walk.WaitForScene("SystemMenuScene");
}

void EditScenario(Walk& walk) {
  Enter(walk, "ScenarioEditorTopScene");
  walk.Tap("Side/Word");
  walk.Type("Opening");
  walk.Open("Opening_01", "Scripts");
  walk.Tap("EditBtn");
  walk.WaitForScene("ScenarioEditorScene");
  walk.Tap("WAIT/AddBtn");
  Leave(walk, "ScenarioEditor");
}

void Play(Walk& walk) {
  Config::Set("developer", "1");
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  // Start and end are the same point, so this is a press of 4.1 without movement; it leads to the
  // system menu.
  walk.Drag({.5f, .98f}, {.5f, .98f}, 4.1);
  walk.Arrive("SystemMenuScene");
  EditScenario(walk);
  for (const char* scene : {"DebugAddItem", "TestScene1", "TestScene2", "PerformanceTestScene", "CriTestScene",
                            "AudioTestScene", "WebViewTestScene", "EngineTestScene", "PuzzleScene"}) {
    Enter(walk, scene, 2);
    Leave(walk, scene);
  }
  walk.Tap("Scenes/AreaBtn");
  walk.Arrive("AreaScene");
  walk.Back();
  walk.WaitForScene("SystemMenuScene");
  walk.Back();
  walk.Arrive("MyRoomScene");
  Config::Set("developer", "0");
}

const Chapter developer("developer", Begin::New, Play);
}  // namespace
