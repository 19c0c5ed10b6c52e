#include "tools/scenario_editor/scenario_editor_top.h"

#include <algorithm>

#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/texts.h"
#include "net/www_manager.h"
#include "scenario/adv_info.h"
#include "tools/menu/developer_scene.h"

class ScenarioEditorTopScene : public DefaultScene {
 public:
  FIELDS()
};

REGISTER(ScenarioEditorTopScene, DefaultScene)
REGISTER(ScenarioDataManager, Component)
REGISTER(ScenarioEditorTop, Component, OnToggleClick, WordInput, OnClickPlayAdv)

namespace {
constexpr std::string_view kEnding = ".txt";

std::string WithoutEnding(std::string name) {
  if (name.ends_with(kEnding)) name.resize(name.size() - kEnding.size());
  return name;
}

// What the editor has saved, and the scripts of the demo world where the project's folder is at hand.
std::vector<ScenarioInfo> PlainScripts() {
  std::vector<ScenarioInfo> scripts;
  for (const std::string& folder : {ScenarioEditorTop::OwnFolder(), Paths::Resources() + "/../demo/assets/adv_script"})
    for (const std::string& file : ListFiles(folder))
      if (file.ends_with(kEnding)) scripts.push_back({WithoutEnding(file), ReadFile(folder + "/" + file).value_or("")});
  return scripts;
}
}  // namespace

std::string ScenarioEditorTop::OwnFolder() { return Paths::Data() + "/Resources/Adv/Scenario"; }

void ScenarioEditorTop::OnStart() { Laod(true, ""); }

void ScenarioEditorTop::OnToggleClick() { Laod(toggle->on, ""); }

void ScenarioEditorTop::WordInput() { Laod(toggle->on, InputField->text); }

void ScenarioEditorTop::Laod(bool local, std::string word) {
  *IsLocalMode = local;
  word_ = std::move(word);
  if (local && !localScenarioList) localScenarioList = PlainScripts();
  const auto& scripts = local ? localScenarioList : serverScenarioList;
  List(scripts.value_or(std::vector<ScenarioInfo>()));
  if (!scripts) WWWManager::Request("adv_script/", {}, {this, &ScenarioEditorTop::TakeServerList}, {});
}

void ScenarioEditorTop::TakeServerList(int, std::string text) {
  auto& scripts = serverScenarioList.emplace();
  for (const std::string& line : SplitText(text, '\n')) {
    const std::string name = WithoutEnding(line);
    if (!name.empty() && std::ranges::count(scripts, name, &ScenarioInfo::Name) == 0) scripts.push_back({name, ""});
  }
  if (!*IsLocalMode) List(scripts);
}

void ScenarioEditorTop::List(const std::vector<ScenarioInfo>& scripts) {
  CommonUtility::DestroyAllChilds(content);
  for (const ScenarioInfo& script : scripts) {
    if (!Contains(script.Name, word_)) continue;
    DeveloperScene::AddRow(content, script.Name, {this, [this, script] { SetSelectScenarioData(script); }})->name =
        script.Name;
  }
}

void ScenarioEditorTop::SetSelectScenarioData(const ScenarioInfo& info) {
  currentInfo = info;
  ScenarioDataManager::instance()->ScenarioInfo = info;
  chosenName->text = info.Name;
}

void ScenarioEditorTop::OnClickPlayAdv() {
  if (!currentInfo) return;
  AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.ScenariFileName = currentInfo->Name;
  info.VoiceFlg = true;
  // What the game has left there would report its own story as read, and lead back to it.
  info.Type = AdvInfo::ScenarioType::None;
  info.BackScene = Scenes::Active();
  AppSceneManager::ChangeScene<AdvScene>();
}
