#pragma once
#include "app/hold.h"

// What the frame asks of the features. Each body stands in the folder of the feature that answers.
namespace FeatureHooks {
// Makes the notice of cleared missions unless it is there, and waits for it.
Task PrepareMissionNotice();

// Missions that are cleared meanwhile are not announced.
[[nodiscard]] Hold IgnoreClearedMissions();

// A reply has named these missions as cleared.
void ReportClearedMissions(const std::vector<std::string>& ids);

// Whether the tutorial is leading the player now.
bool IsTutorialRunning();

// The deck editor lies over that scene now.
bool IsBelowDeckEdit(const std::string& scene);

// Takes the deck editor away and wakes the scene below it.
void CloseDeckEdit();

// Lets a freshly loaded character of a scenario act.
void MakeActor(Ref<Object> character);

// ---- what the buttons of header and footer lead to ----
// The shop's page "Diamond", "Bp" or "Special"; in the menu itself without a change of scene.
void OpenShop(const std::string& page);

// The question whether to fill up the battle points.
void OpenBpRecovery();

// The help pages of a screen, by MiniTutorial::MiniTutorialType.
void OpenHelp(int screen, Callback<void()> closed);

// The tab with which the mission screen opens, which is on its way in.
void OpenMissionsAt(int tab);

// The room scene shows the player's own room again.
void EndVisit();

// The scout screen begins with its first banner again.
void ForgetScout();

// Whether the battle screens show an event.
bool IsBattleEventChosen();
}  // namespace FeatureHooks
