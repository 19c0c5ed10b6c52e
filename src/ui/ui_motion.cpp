#include "ui/ui_motion.h"

#include <algorithm>
#include <map>

namespace {
constexpr float kDuration = .5f;

struct Motion {
  TaskHandle task;
  bool out = false;
};

Lasting<std::map<std::uint32_t, Motion>> motions;  // by the id of the object that fades

// Counted in fixed steps, one a frame: a fade has the same number of pictures on every device.
Task Fade(Ref<Group> group, bool out, Callback<void()> done) {
  const std::uint32_t id = group->GetObject().Id();
  group->GetObject().SetActive(true);
  for (float time = out ? kDuration : 0; out ? time > 0 : time < kDuration;) {
    time += out ? -Clock::fixedDelta : Clock::fixedDelta;
    if (!group) break;
    group->opacity = out ? Eased(Ease::easeInCirc, std::max(0.f, time / kDuration))
                         : Eased(Ease::easeOutCirc, std::min(1.f, time / kDuration));
    co_await NextFrame();
  }
  if (group) {
    group->opacity = out ? 0 : 1;
    if (out) group->GetObject().SetActive(false);
  }
  motions->erase(id);
  done();
}

void Start(ManagerInstance& host, Ref<Group> group, bool out, Callback<void()> done) {
  const std::uint32_t id = group->GetObject().Id();
  if (auto running = motions->find(id); running != motions->end()) {
    if (out && running->second.out) return;
    running->second.task.Stop();  // its callback never runs
  }
  (*motions)[id] = {{}, out};
  TaskHandle task = host.StartTask(Fade(group, out, done));
  if (auto entry = motions->find(id); entry != motions->end()) entry->second.task = task;
}

Ref<Group> curtain;

Ref<Group> Curtain() {
  if (curtain) return curtain;
  Ref<Object> canvas = Object::Create("SceneFaderCanvas");
  canvas->Persist();
  canvas->SetActive(false);
  canvas->Add<Rect>();
  canvas->Add<Canvas>()->order = 30;
  curtain = canvas->Add<Group>();
  Ref<Object> cloth = Object::Create("Curtain", canvas);
  Anchors::Parse("fill", cloth->Add<Rect>()->at);
  cloth->Add<Image>()->colour = Colour{0, 0, 0};
  return curtain;
}
}  // namespace

void UIMotion::FadeIn(Ref<Group> group, Callback<void()> done) { Start(Instance(), group, false, done); }

void UIMotion::FadeOut(Ref<Group> group, Callback<void()> done) { Start(Instance(), group, true, done); }

void SceneFader::FadeIn(Callback<void()> done) { UIMotion::FadeIn(Curtain(), done); }

void SceneFader::FadeOut(Callback<void()> done) { UIMotion::FadeOut(Curtain(), done); }
