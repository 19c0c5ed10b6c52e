#include "tools/onlooker.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "engine/core/log_watch.h"
#include "net/api_watch.h"
#include "net/error_pop_up_manager.h"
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
  if (!PopUpManager::instance()) return "";
  for (const Ref<PopUpBase>& level : PopUpManager::instance()->popUpBase) {
    if (!IsShown(level->GetObject())) continue;
    if (level->canvasGroup->opacity == 0) return "an invisible popup takes the touches";
    if (!level->canvasGroup->interactive) return "a popup takes no touches";
  }
  for (const Ref<Object>& contents : PopUpManager::instance()->popUpParents) {
    const auto shown = std::ranges::count_if(contents->Children(), IsShown);
    if (IsShown(contents) && shown != 1) return fmt::format("{} popups are shown on one level", shown);
  }
  const auto levels = std::ranges::count_if(open, [](auto& popup) { return dynamic_cast<PopUpBase*>(popup.Get()); });
  const int counted = PopUpManager::GetOpenPopUpCount();
  if (std::min<int>(levels, 2) != counted) return fmt::format("{} popups are shown, {} counted", levels, counted);
  return "";
}
}  // namespace

Onlooker::Onlooker() : listener_(new Listener) {
  Scenes::loaded.Add({listener_, [this](const std::string& name, LoadMode) { Note("    scene " + name); }});
  PopUpWatch::opened.Add({listener_, [this](const std::string& path) { Note("    popup " + path); }});
  ApiWatch::sent.Add({listener_, [this](const std::string& path) {
    request_ = path;
    Note("    request " + path);
  }});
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
  Note("!!! " + trouble);
  if (trouble_.empty()) trouble_ = trouble;
}

void Onlooker::OnRefused(int code) {
  if (request_.starts_with("migration/")) return;  // only the server knows the codes
  Found(fmt::format("{} was refused with {}", request_, code));
}

void Onlooker::OnFrame() {
  if (*LoadingManager::inLoading || !trouble_.empty()) return;
  if (*AppSceneManager::state != AppSceneManager::UPDATE_STATE::IDLE) return Found("a change of scene is not covered");
  for (const Ref<AppFw::SceneBase>& scene : FindAll<AppFw::SceneBase>())
    if (scene->inLoading) return Found(scene->GetType().name + " takes touches while it loads");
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
  const std::string disorder = DisorderOfPopups();
  return disorder.empty() ? "" : disorder + " in " + Scenes::Active();
}

std::string Onlooker::PathOf(Ref<Object> object) {
  if (!object) return "nothing";
  return object->Parent() ? PathOf(object->Parent()) + "/" + object->name : object->name;
}
