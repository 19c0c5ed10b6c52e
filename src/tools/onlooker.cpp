#include "tools/onlooker.h"

#include <fmt/format.h>

#include "app/scene_cover.h"
#include "assets/loading_manager.h"
#include "engine/core/log_watch.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/api_watch.h"
#include "net/error_pop_up_manager.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "tools/player.h"
#include "ui/pop_up_manager.h"
#include "ui/pop_up_watch.h"

namespace {
struct Listener : Entity {};

bool IsShown(const Ref<Object>& object) { return object->ActiveInTree(); }

bool IsBlurred() {
  return std::ranges::any_of(FindAll<Camera>(), [](auto& camera) { return camera->blur > 0; });
}

std::string DisorderOfPopups() {
  const auto open = FindAll<PopupUIBase>();
  if (open.empty() && IsBlurred()) return "the screen stays blurred without a popup";
  if (open.empty() && Find<WebView>() && Scenes::Active() != "WebViewTestScene")
    return "a web page stays without its popup";
  if (!PopUpManager::instance()) return "";
  for (const Ref<PopUpBase>& level : PopUpManager::instance()->popUpBase) {
    if (!IsShown(level->GetObject())) continue;
    if (level->canvasGroup->opacity == 0) return "an invisible popup takes the touches";
    if (!level->canvasGroup->interactive) return "a popup takes no touches";
  }
  std::string below;
  for (const Ref<Object>& level : PopUpManager::instance()->popUpParents) {
    if (!IsShown(level)) continue;
    auto shown = level->Children();
    std::erase_if(shown, std::not_fn(IsShown));
    if (shown.size() != 1) return fmt::format("{} popups are shown on one level", shown.size());
    if (std::exchange(below, shown[0]->name) == shown[0]->name) return below + " lies over itself";
  }
  const auto levels = std::ranges::count_if(open, [](auto& popup) { return dynamic_cast<PopUpBase*>(popup.Get()); });
  const int counted = PopUpManager::GetOpenPopUpCount();
  if (std::min<int>(levels, 2) != counted) return fmt::format("{} popups are shown, {} counted", levels, counted);
  return "";
}

std::string DisorderOfPanels() {
  for (const Ref<AppFw::PanelBase>& panel : FindAll<AppFw::PanelBase>())
    if (panel->isPlaying) return Onlooker::PathOf(panel->GetObject()) + " never ends its way in";
  for (const Ref<AppFw::PanelBase>& panel : FindAll<AppFw::PanelBase>())
    for (const Ref<AppFw::PanelBase>& sibling : panel->siblingPanelList)
      if (sibling && IsShown(sibling->GetObject()) && !dynamic_cast<PopupUIBase*>(panel.Get()) &&
          !dynamic_cast<PopupUIBase*>(sibling.Get()))
        return Onlooker::PathOf(panel->GetObject()) + " is shown together with " + sibling->GetObject().name;
  const Ref<HeaderController> header = HeaderController::instance();
  if (header && !header->backButton->interactable && Scenes::Active() == "MyRoomScene")
    return "the header's back button stays off";
  const bool mayHoldTime =
      Scenes::Active() == "BattleScene" || Scenes::Active().ends_with("Editor") || Find<TutorialAdv>();
  if (Clock::scale != 1 && !mayHoldTime) return fmt::format("time runs at {}", Clock::scale);
  return "";
}
}  // namespace

Onlooker::Onlooker() : listener_(new Listener) {
  Scenes::loaded.Add({listener_, [this](const std::string& name, LoadMode) { OnScene(name); }});
  PopUpWatch::opened.Add({listener_, [this](const std::string& path) { Note("    popup " + path); }});
  ApiWatch::sent.Add({listener_, [this](const std::string& path) { OnRequest(path); }});
  ApiWatch::refused.Add({listener_, [this](int code) { OnRefused(code); }});
  Log::written.Add({listener_, [this](const std::string& line, bool isError) {
    if (isError) Found(line);
  }});
  Loop::At(Phase::Draw, {listener_, [this] { OnFrame(); }});
}

Onlooker::~Onlooker() {
  if (listener_) DestroyNow(listener_);
}

void Onlooker::Note(const std::string& what) { story_.push_back(fmt::format("{:8.3f} {}", Clock::realTime, what)); }

void Onlooker::Found(const std::string& trouble) {
  if (!expected.empty() && trouble.find(expected) != trouble.npos) return Note(trouble);
  Note("!!! " + trouble);
  if (trouble_.empty()) trouble_ = trouble;
}

void Onlooker::OnRefused(int code) {
  if (request_.starts_with("migration/")) return;  // only the server knows the codes
  if (request_ == "debug/recieve") return;         // a developer may ask for anything, also for none
  Found(fmt::format("the server has refused {} with {}", request_, code));
}

void Onlooker::OnScene(const std::string& name) {
  Note("    scene " + name);
  hasHadSay_ = true;
}

void Onlooker::OnRequest(const std::string& path) {
  Note("    request " + path);
  const bool onlyReads = path.find("get") != path.npos || path.find("list") != path.npos;
  const bool isOneOfMany = path == "decoration/update" || path == "tutorial/update";  // a piece or a step each
  if (path == request_ && !hasHadSay_ && !onlyReads && !isOneOfMany) Found(path + " was sent twice");
  request_ = path;
  hasHadSay_ = false;
}

void Onlooker::OnFrame() {
  if (ErrorPopUpManager::IsOpenPopup() || !*LoadingManager::inLoading) hasHadSay_ = true;
  if (*LoadingManager::inLoading || ErrorPopUpManager::IsOpenPopup() || !trouble_.empty()) return;
  if (SceneCover::IsNeeded()) Found(Scenes::Active() + " takes touches on its way in or out");
  if (APIManager::IsRequesting()) Found(Scenes::Active() + " takes touches during " + request_);
}

void Onlooker::Check() {
  if (!trouble_.empty()) Complain(trouble_);
}

void Onlooker::Complain(const std::string& trouble) {
  throw Player::Stuck(fmt::format("{}\n{}\n{}", trouble, fmt::join(story_, "\n"), Loop::Report()));
}

std::string Onlooker::Disorder() {
  if (ErrorPopUpManager::IsOpenPopup()) return "";  // all else waits for its answer
  if (*LoadingManager::inLoading) return "the loading screen stays in " + Scenes::Active();
  std::string disorder = DisorderOfPopups();
  if (disorder.empty()) disorder = DisorderOfPanels();
  return disorder.empty() ? "" : disorder + " in " + Scenes::Active();
}

std::string Onlooker::PathOf(Ref<Object> object) {
  if (!object) return "nothing";
  return object->Parent() ? PathOf(object->Parent()) + "/" + object->name : object->name;
}
