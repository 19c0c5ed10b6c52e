#pragma once
#include "app/engine.h"

namespace AdvEngine {
class AdvPanelBase;
class Menu;

// Types a text into a label, at the speed that the player has chosen. It halts at the message's stops, waits for a tap
// at its end, and in auto mode taps by itself. Its own object must stay active while the label is hidden.
class AdvText : public Component {
 public:
  MEMBER_ENUM(state, INIT, IDLE, PLAY_MESSAGE, PAUSE, STOP, END)
  FIELDS(tra, menu, advPanel, tutorialAdvPanel, tutorialMode, textNum)

  // pauses: counts of visible characters. The text does not halt at the last one.
  void SetText(std::string text, std::vector<int> pauses = {});

  // Begins to type. type "Sender": tags count as characters.
  void Play(std::string_view type = "");

  // The player's tap: shows the text up to its next stop or its end. True: it has finished a message that waited.
  bool Skip();

  // Shows nothing of its text.
  void InitText();

  // Empties the label.
  void ClearText();

  bool IsPause() const { return m_state == state::PAUSE; }

  bool IsPlay() const { return m_state == state::PLAY_MESSAGE; }

  // Whether a message waits for a tap at its end.
  void SetPause(bool pause) { m_pause = pause; }

  // Seconds a character, until the next tick takes the player's setting again.
  void SetspeedWait(float seconds) { m_textSpeed = seconds; }

  // Changes with every second character.
  bool IsMouthOpen() const { return tra && m_textCnt / 2 % 2 == 0; }

  state m_state = state::INIT;
  bool IsStop = false;  // it stands at a stop until the panel clears this

 protected:
  void OnUpdate() override;

 private:
  void RunAutoMode();
  void Tick();
  void Reveal();
  void PassStop();

  bool HasStopAhead() const { return pauseCnt < pauseCntList.size(); }

  void ShowCharacters(int count);
  Ref<AdvPanelBase> Panel();

  Ref<Text> tra;                                 // the label
  Ref<Menu> menu;                                // none: no auto mode
  Ref<AdvPanelBase> advPanel, tutorialAdvPanel;  // none: the panel above it
  bool tutorialMode = false;                     // it reports to the second of them
  int textNum = 0;                               // 1: it shows messages, and so waits for taps

  std::string m_text;
  int m_textLength = 0, m_textCnt = 0;  // visible characters: all, and those shown
  float m_textSpeed = .4f;              // seconds a character; 0: all at once
  float m_speedCnt = 0;                 // seconds since the last character
  float m_timeElapsed = 0;              // seconds since the last tick
  bool m_pause = true;
  std::vector<int> pauseCntList;
  std::size_t pauseCnt = 0;  // stops passed
  int rowCnt = -1;           // the character with which the second row begins

  bool complete = false;      // all is shown, up to the end or to a stop
  bool nobelAutoFlg = false;  // auto mode may go on from a stop
  bool autoWaitFlg = false;   // auto mode lets the player read
  double oldTime = 0;         // since then
};
}  // namespace AdvEngine
