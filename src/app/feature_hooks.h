#pragma once
#include "app/engine.h"

// What the frame asks of the features. Each body stands in the folder of the feature that answers.
namespace FeatureHooks {
// Makes the notice of cleared missions unless it is there, and waits for it.
Task PrepareMissionNotice();

// While it is off, cleared missions are not noted.
void EnableMissionNotice(bool enabled);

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
}  // namespace FeatureHooks
