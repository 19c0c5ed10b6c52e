#include "app/panel_base.h"
#include <algorithm>
#include "app/task_manager.h"
#include "ui/ui_motion.h"

REGISTER(AppFw::PanelBase, AppFw::ViewBase)
REGISTER(AppFw::ButtonListener, Component)

// All steps run on the task manager: a panel that hides itself goes on, and a scene change stops whatever is
// unfinished.
namespace AppFw {
namespace {
// The way in takes some frames, and a quick player asks for a sibling meanwhile: the one asked for last is to stay.
struct Call {
  Ref<PanelBase> panel;
  std::uint64_t frame;
};

Lasting<std::vector<Call>> calls;  // the last one of each panel

void NoteCall(Ref<PanelBase> panel) {
  std::erase_if(*calls, [panel](const Call& call) { return !call.panel || call.panel == panel; });
  calls->push_back({panel, Clock::frame});
}

bool IsOvertaken(Ref<PanelBase> panel) {
  const auto own = std::ranges::find(*calls, panel, &Call::panel);
  return std::any_of(own, calls->end(), [&](const Call& later) {
    return later.frame > own->frame && later.panel && later.panel->GetObject().Active() &&
           std::ranges::count(panel->siblingPanelList, later.panel) > 0;
  });
}

// Whether its way in shall not go on: a sibling was asked for, or a popup has been closed before it was seen.
bool IsCalledOff(Ref<PanelBase> panel) { return !panel->isPlaying || IsOvertaken(panel); }

// A task of its own, so that an error in it ends only the step; but it is stopped with the one that waits for it.
Task Step(Task step) {
  TaskHandle running = TaskManager::StartCoroutine(std::move(step));
  const Finally stop([&running] { running.Stop(); });
  co_await running;
}
}  // namespace

void PanelBase::OnCreate() {
  canvasGroup = GetObject().GetOrAdd<Group>();
  canvasGroup->opacity = 0;
  Scenes::loaded.Add({this, [this](const std::string&, LoadMode) { GoOn(); }});
  awake_ = TaskManager::StartCoroutine(PreAwake());
}

void PanelBase::OnEnable() {
  if (waitsForScene) NoteCall(this);  // the levels of popups leave their siblings alone
  if (isPlaying && start_.Running()) return;
  hide_.Stop();
  start_.Stop();  // the last frame of the showing before would settle what this one owes
  isPlaying = true;
  owesStart_ = true;
  isHiding_ = false;
  canvasGroup->opacity = 0;
  if (!inInitialize && !awake_.Running()) awake_ = TaskManager::StartCoroutine(PreAwake());
  start_ = TaskManager::StartCoroutine(PreStart());
}

void PanelBase::OnUpdate() {
  if (canStart) DoUpdate();
}

void PanelBase::OnFixedUpdate() {
  if (canStart) DoFixedUpdate();
}

// Header and footer survive scene changes, but not their tasks.
void PanelBase::GoOn() {
  if (!GetObject().ActiveInTree()) return;  // it starts anew when it is shown
  if (!inInitialize && !awake_.Running()) awake_ = TaskManager::StartCoroutine(PreAwake());
  if (owesStart_ && !start_.Running()) start_ = TaskManager::StartCoroutine(isPlaying ? PreStart() : StartAfterShow());
  if (isHiding_ && !hide_.Running()) hide_ = TaskManager::StartCoroutine(HideTask());
}

void PanelBase::GoOnAll() {
  for (auto& panel : FindAll<PanelBase>()) panel->GoOn();
}

Ref<SceneBase> PanelBase::Scene() {
  if (scene_) return scene_;
  if (auto* own = GetObject().GetScene())
    for (auto& root : own->Roots())
      if ((scene_ = root->GetBelow<SceneBase>())) return scene_;
  return scene_ = Find<SceneBase>();
}

std::string PanelBase::BaseprimariKey() { return Scene() ? Scene()->primariKey : ""; }

bool PanelBase::SceneIsLoading() {
  Ref<SceneBase> scene = Scene();
  return waitsForScene && scene && scene->inLoading;
}

Task PanelBase::PreAwake() {
  isLoading = true;
  co_await Until([this] { return !SceneIsLoading(); });
  co_await TaskManager::StartCoroutine(Init());
  co_await TaskManager::StartCoroutine(DoAwake());  // a task of its own: after an error in it the panel still shows
  isLoading = false;
  inInitialize = true;
}

Task PanelBase::Init() {
  co_await Until([this] { return !SceneIsLoading(); });
  if (inInitialize) co_return;
  childPanelList = GetObject().AllBelow<PanelBase>(WithHidden);
  std::erase(childPanelList, Ref<PanelBase>(this));
  siblingPanelList.clear();
  Ref<Object> parent = GetObject().Parent();
  if (!parent) co_return;
  for (auto& panel : parent->AllBelow<PanelBase>(WithHidden))
    if (panel != this && panel->GetObject().Parent() == parent) siblingPanelList.push_back(panel);
}

Task PanelBase::PreStart() {
  co_await Until([this] { return inInitialize && !isLoading; });
  if (!IsCalledOff(this)) co_await TaskManager::StartCoroutine(OnBusiness());
  const bool shows = !IsCalledOff(this);
  if (shows) co_await Step(OnShow());
  const bool overtaken = isPlaying && IsOvertaken(this);
  if (overtaken) Hide();
  if (overtaken || !shows) {
    isPlaying = owesStart_ = false;
    co_return;
  }
  co_await StartAfterShow();
}

Task PanelBase::StartAfterShow() {
  owesStart_ = false;
  DoStart();
  canStart = true;
  co_return;
}

Task PanelBase::OnShow() {
  co_await Until([this] { return !isLoading; });
  HideChildren();
  if (isFadeEnabled) {
    FadeIn();
  } else {
    canvasGroup->opacity = 1;
    co_await TaskManager::StartCoroutine(HookOnShow());
    if (IsCalledOff(this)) co_return;
    GetObject().SetActive(true);
  }
  HideOtherPanel(siblingPanelList);
  isPlaying = false;
  co_await NextFrame();
}

Task PanelBase::HideTask() {
  co_await Until([this] { return !isLoading; });
  if (isFadeEnabled) {
    isHiding_ = false;  // the fade goes on by itself, also through a scene change
    FadeOut({this, [this] { HideChildren(); }});
    co_return;
  }
  co_await Step(HookOnHide());
  isHiding_ = false;
  GetObject().SetActive(false);
  HideChildren();
}

Task PanelBase::HookOnShow() { co_await NextFrame(); }

Task PanelBase::HookOnHide() { co_await NextFrame(); }

void PanelBase::HideChildren() {
  for (auto& panel : childPanelList)
    if (panel && !panel->dontInvisible) panel->GetObject().SetActive(false);
}

void PanelBase::Show() {
  const bool turnsBack = std::exchange(isHiding_, false);
  if (turnsBack) hide_.Stop();
  if (!GetObject().ActiveInTree()) return GetObject().SetActive(true);
  if (turnsBack) return OnEnable();
  if (waitsForScene) NoteCall(this);
}

void PanelBase::Hide() {
  if (!canvasGroup || !GetObject().Active()) return;
  if (std::exchange(isHiding_, true) && hide_.Running()) return;
  hide_ = TaskManager::StartCoroutine(HideTask());
}

void PanelBase::FadeIn(Callback<void()> done) { UIMotion::FadeIn(GetObject().GetOrAdd<Group>(), std::move(done)); }

void PanelBase::FadeOut(Callback<void()> done) { UIMotion::FadeOut(GetObject().GetOrAdd<Group>(), std::move(done)); }

void PanelBase::HideOtherPanel(std::vector<Ref<PanelBase>> panels) {
  for (auto& panel : panels)
    if (panel) panel->Hide();
}
}  // namespace AppFw
