#include "tools/scenario_editor/scenario_editor.h"

#include <algorithm>
#include <filesystem>

#include "app/common_utility.h"
#include "tools/menu/developer_scene.h"
#include "tools/scenario_editor/scenario_editor_top.h"

class ScenarioEditorScene : public DefaultScene {
 public:
  FIELDS()
};

REGISTER(ScenarioEditorScene, DefaultScene)
REGISTER(InputInfo, void)
REGISTER(ScenarioEditor, Component, OnCLickSave, OnClickGoEditorTop)
REGISTER(InputNode, Component)

namespace {
// What the list shows of an entry.
std::string Summary(const MessageInfo& entry) {
  if (entry.Message.empty() && !entry.CmdList.empty()) return entry.CmdList.front();
  return entry.Actor + entry.Message.substr(0, entry.Message.find('\n'));
}
}  // namespace

void ScenarioEditor::OnStart() {
  for (const std::string& file : ListFiles(Paths::Resources() + "/data/ScenarioEditor")) {
    const auto* pattern = Templates::Data<InputInfo>("ScenarioEditor/" + std::filesystem::path(file).stem().string());
    if (pattern) Copy(Templates::Get("Tools/InputNode"), inputContent)->Get<InputNode>()->Initialize(*pattern);
  }
  LoadText();
}

void ScenarioEditor::LoadText() {
  const auto chosen = ScenarioDataManager::instance();
  Analysis(chosen ? chosen->ScenarioInfo.Scenario : "");
}

void ScenarioEditor::Analysis(const std::string& scenario) {
  scenarioList = ReadEntries(scenario);
  ListView();
}

void ScenarioEditor::ListView() {
  for (auto& row : content->Children()) DestroyNow(row);
  for (std::size_t index = 0; index < scenarioList.size(); ++index)
    DeveloperScene::AddRow(content, Summary(scenarioList[index]), {this, [this, index] { SetUI(index); }});
  SetUI(0);
}

void ScenarioEditor::SetUI(std::size_t index) {
  currentIndex = index;
  const MessageInfo entry = index < scenarioList.size() ? scenarioList[index] : MessageInfo();
  actor->text = entry.Actor;
  message->text = entry.Message;
  for (int row = 0; row < content->ChildCount(); ++row)
    content->Child(row)->Child("Chosen")->SetActive(std::size_t(row) == index);
  UpdateCmdList();
}

void ScenarioEditor::UpdateCmdList() {
  CommonUtility::DestroyAllChilds(cmdContent);
  if (currentIndex >= scenarioList.size()) return;
  for (const std::string& command : scenarioList[currentIndex].CmdList)
    DeveloperScene::AddRow(cmdContent, command, {this, [this, command] { RemoveCmd(command); }});
}

void ScenarioEditor::SetCmdList(const std::string& command) {
  if (currentIndex >= scenarioList.size()) return;
  scenarioList[currentIndex].CmdList.push_back(command);
  UpdateCmdList();
}

void ScenarioEditor::RemoveCmd(const std::string& command) {
  if (currentIndex >= scenarioList.size()) return;
  auto& commands = scenarioList[currentIndex].CmdList;
  if (const auto first = std::ranges::find(commands, command); first != commands.end()) commands.erase(first);
  UpdateCmdList();
}

void ScenarioEditor::OnCLickSave() {
  const std::string file = ScenarioEditorTop::OwnFolder() + "/ScenarioAfter.txt";
  const bool saved = WriteFile(file, WriteEntries(scenarioList));
  if (!saved) Log::Error("cannot write " + file);
  Phone::Toast(saved ? "ScenarioAfter.txt に保存しました" : "保存できませんでした");
}

void ScenarioEditor::OnClickGoEditorTop() { AppSceneManager::ChangeScene("ScenarioEditorTopScene"); }

void InputNode::Initialize(const InputInfo& info) {
  GetObject().name = info.Title;
  title->text = info.Title;
  for (const std::string& meaning : info.InputFields) {
    const Ref<InputField> field = Copy(Templates::Get("Tools/Field"), inputContent)->Get<InputField>();
    field->hint = meaning;
    field->Refresh();
    inputList.push_back(field);
  }
  button->clicked.Set({this, [this] { ScenarioEditor::instance()->SetCmdList(CreateCmd()); }});
}

std::string InputNode::CreateCmd() const {
  std::string command = "<" + title->text;
  for (const Ref<InputField>& field : inputList) command += "," + field->text;
  return command + ">";
}
