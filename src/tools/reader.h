#pragma once
#include "scenario/player/adv_scene.h"
#include "tools/player.h"

// A player who reads scenarios: for tests, tours and measurements.
class Reader {
 public:
  explicit Reader(Player& player) : player_(player) {}

  // Changes to the scenario scene, and waits until it shows. The scenario's end leads to the menu.
  void Open(const std::string& script, AdvInfo::ScenarioType type = AdvInfo::ScenarioType::Main);

  // The same for the text of a script that the server does not have, with all that it loads.
  void OpenText(const std::string& text);

  // On the stage.
  void Tap();

  // Taps on until these words have been typed and the text waits for the player.
  void ReadUntil(const std::string& words);

  // Taps on until something of that name is shown.
  void ReadUntilSeen(const std::string& name);

  // Taps on until the scenario is left, and waits for the menu.
  void ReadToEnd();

  // The same for one that leads back to another scene.
  void ReadToEnd(const std::string& backScene);

  // What the message window or the full-screen page shows now, without tags; a line break is "\n".
  std::string Shown();

  Ref<AdvPanel> Panel();

 private:
  void TapUntil(const std::string& what, Callback<bool()> reached);
  bool TextWaits();

  Player& player_;
};
