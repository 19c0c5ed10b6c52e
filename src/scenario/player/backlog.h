#pragma once
// What has been said so far, to read and to hear again.
#include "app/engine.h"

namespace AdvEngine {
class AdvPanelBase;

// One message of the backlog.
class LogNode : public Component {
 public:
  FIELDS(voiceButton, actor, message, AdvPanel, cueSheetName, cueName, keys)

  // Also takes the height that the text needs.
  void Set(const std::string& act, const std::string& text, const std::string& colorCode);

  // Keeps the message's voice, and shows the button for it.
  void VoiceOn(std::string sheetName, std::string name, std::vector<std::string> actorKeys);

  Task ReplayVoice();

 private:
  Ref<Object> voiceButton;
  Ref<Text> actor, message;
  Ref<AdvPanelBase> AdvPanel;
  std::string cueSheetName, cueName;
  std::vector<std::string> keys;
};

// Keeps the entries, out of sight, as long as the scene lives.
class LogPopUp : public Component {
 public:
  FIELDS(logNode, content)
  void AddLogNode(const std::string& act, const std::string& text, const std::string& colorCode);

  // A voice begins before its message is read: a tick later it goes to the newest entry.
  void OnVoice(std::string sheetName, std::string name, std::vector<std::string> actorkeys);

 private:
  void SetOnVoice();

  Ref<Object> logNode;  // an entry, to be copied
  Ref<Object> content;
  std::vector<Ref<LogNode>> logList;
  std::string cueSheetName, cueName;
  std::vector<std::string> keys;
};

// Popup AdvLog: shows copies of the entries, scrolled to the newest.
class AdvLog : public Component {
 public:
  FIELDS(content, scrollbar)

  // Right after it was opened.
  void Initialize();

  void OnClickLogHide();

 private:
  Task ScrollToEnd();

  Ref<Object> content;
  Ref<ScrollBar> scrollbar;
};
}  // namespace AdvEngine
