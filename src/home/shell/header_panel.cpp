#include "home/shell/header_panel.h"

#include <algorithm>

#include "app/scenes.h"
#include "home/shell/header_controller.h"

REGISTER(HeaderInfo, ResettableScriptableObject)
REGISTER(HeaderPanel, AppFw::PanelBase)

namespace {
constexpr std::string_view tabRoots[] = {"AreaMapScene",  "MenuTopScene", "StoryScene",
                                         "ScoutTopScene", "HeroScene",    "PrepareBattleScene"};
// From all others the way leads home.
constexpr std::string_view waysBack[] = {"AreaMapScene",    "AreaScene",      "DeckEditScene", "MyProfileScene",
                                         "MenuTopScene",    "StoryScene",     "AdvScene",      "ScoutTopScene",
                                         "CommonAreaScene", "HeroScene",      "ScoutActScene", "PrepareBattleScene",
                                         "BattleScene",     "SystemMenuScene"};

bool IsOneOf(auto& names, const std::string& name) { return std::ranges::find(names, name) != std::end(names); }

std::vector<std::string>& Visited() { return SceneInfoManager::GetSceneInfo<HeaderInfo>().SceneList; }
}  // namespace

void HeaderInfo::Init() { *this = {}; }

Task HeaderPanel::DoAwake() {
  SetBackButtonEvent();
  co_await NextFrame();
}

Task HeaderPanel::OnBusiness() {
  co_await HeaderController::instance()->SetTitleUI();
  co_await NextFrame();
}

void HeaderPanel::SetBackButtonEvent() {
  const std::string& scene = Scenes::Active();
  const bool isRoot = IsOneOf(tabRoots, scene);
  if (isRoot || scene == ClassName<MyRoomScene>()) Visited().clear();
  if (scene == ClassName<MyRoomScene>()) return;
  backButton->clicked.Set({this, [this, isRoot] { Back(isRoot); }});
  // The way back has led here, or it began anew.
  if (Visited().empty() || Visited().back() != scene) Visited().push_back(scene);
}

// An action that a part of the screen has left comes first, and is then done with.
void HeaderPanel::Back(bool home) {
  auto& waiting = HeaderController::instance()->ButtonEventList;
  if (!waiting.empty()) {
    auto action = waiting.back();
    waiting.pop_back();
    return action();
  }
  auto& visited = Visited();
  const std::string before = !home && visited.size() > 1 ? visited[visited.size() - 2] : "";
  if (!home && !visited.empty()) visited.pop_back();
  SceneChange(before);
}

void HeaderPanel::SceneChange(const std::string& name) {
  AppSceneManager::ChangeScene(IsOneOf(waysBack, name) ? name : ClassName<MyRoomScene>(), false);
}
