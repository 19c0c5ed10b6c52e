#pragma once
#include "scenario/script/adv_scenario_analyzer.h"

namespace AdvEngine {
// The lines of a message, sorted into what is shown, where it stops, and what happens at the stops.
struct AdvMessage {
  std::string text;        // its lines joined by "<br>", with the heroine's names
  std::vector<int> stops;  // in visible characters; the text shows one more before it stands still

  // The commands that follow each stop. A stop on the last line has no entry.
  std::vector<std::vector<ScenarioCommand>> groups;

  static AdvMessage Compose(const std::vector<std::string>& lines, AdvScenarioAnalyzer& reader);
};

// The characters of a text that a player sees: a line break is one, other tags are none.
int VisibleLength(std::string_view text);
}  // namespace AdvEngine
