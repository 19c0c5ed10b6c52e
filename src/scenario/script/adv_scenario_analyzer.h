#pragma once
// A scenario script is lines of text:
//   <NAME,argument,…>    a command
//   【speaker】           begins a message; an empty line, a command or the next speaker ends it
//   [PAUSE]              in a message: the text stops until the player taps
//   [NAME,argument,…]    after [PAUSE]: a command for that tap
//   // …                 a note
#include <optional>

#include "app/engine.h"

namespace AdvEngine {
// Fetches a script and reads it, one command or message at a time.
class AdvScenarioAnalyzer : public Entity {
 public:
  // A line is the first command whose name it contains: a name that begins another one must stand after it.
  MEMBER_ENUM(COMMAND, SCREEN_CANVAS, WINDOW_CANVAS, PAUSE, BREAK, SCENARIO_END, ACTOR_PRIORITY, CHANGE_ROW, WAIT,
              SETTING_LOAD_ACTOR, SETTING_LOAD_BG_IMAGE, SETTING_LOAD_STILL_IMAGE, SETTING_LOAD_POPUP_IMAGE,
              SETTING_LOAD_BGM, SETTING_LOAD_SE, SETTING_LOAD_VOICE, SETTING_LOAD_EFFECT, SETTING_NAMEBASE,
              SETTING_VIDEO, SETTING_END, CLEAR_TEXT, ACTOR_SHAKE, CLEAR_CANVAS, STAGE, SET_ACTOR, CLEAR_ACTOR,
              ACTOR_CHANGE_MIEN, ACTOR_CHANGE_POSE, ACTOR_CHANGE_COSTUME, ACTOR_CHANGE_EFFECT, CHANGE_BG_IMAGE,
              CHANGE_STILL_IMAGE, CHANGE_POPUP_IMAGE, ACTOR_SET, ACTOR_JUMP, ACTOR_ZOOM, FLASH, ACTOR_DROP,
              ACTOR_WAKEUP, PLAY_BGM, PLAY_SE, PLAY_VOICE, SET_FADE, SHAKE_WH, SHAKE_H, SHAKE_W, TRANSITION_FADE_INIT,
              TRANSITION_FADE_IN, TRANSITION_FADE_OUT, STORY_CLEAR, TO_BE_CONTINUED, SET_MOYA, CLEAR_MOYA, SET_SEPIA,
              CLEAR_SEPIA, PLAY_MOVIE, SET_NORMAL_TITLE, SET_SPECIAL_TITLE, EFFECT, JUMP_TAG, TUTORIAL_FOCUS,
              TUTORIAL_TAP, TUTORIAL_CHANGE_SCENE, TUTORIAL_NEXT_SCENARIO, TUTORIAL_WAIT, TUTORIAL_SKIP_ACTIVE)

  // A command with its arguments, or (PAUSE) a message with its lines.
  struct ScenarioCommand {
    COMMAND m_commond = COMMAND::SCENARIO_END;
    std::string m_senderName;
    std::vector<std::string> m_textList;  // in a record of CreateCommandList the command's name comes first

    // That entry of m_textList, or "".
    const std::string& Arg(std::size_t index) const;
  };

  // Fetches and deciphers the script. When that fails, the player may try again or go to the title.
  void Initialize(std::string scenario, Callback<void()> complete);

  // Takes the plain text of a script.
  void SetData(int rc, const std::string& text, Callback<void()> complete = {});

  void SetScenarioIndexTop() { m_scenarioIndex = 0; }

  // The next record; SCENARIO_END for ever past the last line.
  ScenarioCommand ReadScenarioCommand();

  // The record of a single line that is not part of the script; SCENARIO_END when it names no command.
  ScenarioCommand ReadScenarioCommand(const std::string& commandStr);

  // A record for every command line of the script. Lines that name no command are logged and left out.
  std::vector<ScenarioCommand> CreateCommandList() const;

  // The command that the first field of a line names exactly.
  static std::optional<COMMAND> ScenarioCommandAnalys(std::string_view str);

  // How often these texts stand in `target`, all together.
  static int CountOf(std::string_view target, const std::vector<std::string>& strArray);

  // Takes the heroine's names from the player's profile.
  void SetHeroineName();

  // With the heroine's names in place of 『霧野』 and 『紗月』.
  std::string ReplacePlaceholders(std::string_view text) const;

  // The same, and a bare 紗月 is her given name.
  std::string CheckHeroineName(std::string_view text) const;

  // Where the way leads when a scenario cannot begin.
  static void BackToTitle();

  std::string HeroineLastName = "霧野";
  std::string HeroineFirstName = "紗月";

 private:
  void OfferRetry(const std::string& scenario, Callback<void()> complete);
  ScenarioCommand AsMessage(ScenarioCommand record);
  ScenarioCommand AsCommand(ScenarioCommand record, COMMAND command, const std::string& line) const;
  void OpenMessage(std::string_view speakerLine);

  std::vector<std::string> m_scenarioList;  // the lines, without notes and tabs
  std::size_t m_scenarioIndex = 0;          // the next one to read
  std::string m_senderName;                 // stays from one message to the next
  bool m_messageFlag = false;               // a speaker's line has opened a message
};

using COMMAND = AdvScenarioAnalyzer::COMMAND;
using ScenarioCommand = AdvScenarioAnalyzer::ScenarioCommand;
}  // namespace AdvEngine
