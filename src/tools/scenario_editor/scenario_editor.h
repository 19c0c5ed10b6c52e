#pragma once
#include "app/singleton.h"
#include "tools/scenario_editor/script_entries.h"

// The pattern of a command; they stand in resources/data/ScenarioEditor.
struct InputInfo {
  FIELDS(Title, InputFields)
  std::string Title;
  std::vector<std::string> InputFields;  // what each of its words means
};

// Shows the chosen script entry by entry, adds and removes commands, and saves the result as "ScenarioAfter.txt".
class ScenarioEditor : public SingletonMonoBehavior<ScenarioEditor> {
 public:
  FIELDS(content, inputContent, cmdContent, actor, message)
  std::vector<MessageInfo> scenarioList;

  // Takes the script that was chosen in the browser.
  void LoadText();

  void Analysis(const std::string& scenario);

  // Makes that entry the current one.
  void SetUI(std::size_t index);

  // Of the current entry: adds a command; takes the first equal one away.
  void SetCmdList(const std::string& command);
  void RemoveCmd(const std::string& command);

  void OnCLickSave();
  void OnClickGoEditorTop();

 protected:
  void OnStart() override;

 private:
  void ListView();
  void UpdateCmdList();

  Ref<Object> content, inputContent, cmdContent;  // hold the entries, the patterns, the current entry's commands
  Ref<Text> actor, message;
  std::size_t currentIndex = 0;
};

// The row of a pattern: a field for each word, and a button that adds the command.
class InputNode : public Component {
 public:
  FIELDS(title, button, inputContent)

  void Initialize(const InputInfo& info);

  // "<WAIT,30>".
  std::string CreateCmd() const;

 private:
  Ref<Text> title;
  Ref<Button> button;
  Ref<Object> inputContent;
  std::vector<Ref<InputField>> inputList;
};
