#pragma once
#include <optional>

#include "app/singleton.h"

// One script of the browser.
struct ScenarioInfo {
  std::string Name;
  std::string Scenario;  // its text; empty for one that only the server has
};

// Carries the chosen script from the browser to the editor.
class ScenarioDataManager : public SingletonMonoBehaviorNoDestroy<ScenarioDataManager> {
 public:
  FIELDS()
  ::ScenarioInfo ScenarioInfo;
};

// Lists scripts, plain ones of this machine or those of the server, and plays the chosen one.
class ScenarioEditorTop : public SingletonMonoBehavior<ScenarioEditorTop> {
 public:
  FIELDS(content, chosenName, toggle, InputField)
  static inline Lasting<bool> IsLocalMode;  // of the last listing

  // Where the editor saves; the browser lists it too.
  static std::string OwnFolder();

  // Lists the scripts whose names contain the word.
  void Laod(bool local, std::string word);

  void OnToggleClick();
  void WordInput();
  void SetSelectScenarioData(const ScenarioInfo& info);
  void OnClickPlayAdv();

 protected:
  void OnStart() override;

 private:
  void TakeServerList(int status, std::string text);
  void List(const std::vector<ScenarioInfo>& scripts);

  Ref<Object> content;
  Ref<Text> chosenName;
  Ref<Toggle> toggle;  // on: the plain ones
  Ref<engine::InputField> InputField;
  std::string word_;
  std::optional<ScenarioInfo> currentInfo;
  std::optional<std::vector<ScenarioInfo>> localScenarioList, serverScenarioList;
};
