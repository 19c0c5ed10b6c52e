#include "ui/ui_motion.h"

#include <algorithm>
#include <map>

#include "ui/tween_gen.h"

namespace {
constexpr float kDuration = .5f;

enum class MotionType { FADEIN, FADEOUT };

// The motion that an object is in.
struct MParam {
  TaskHandle coroutine;
  MotionType type;
};

Lasting<std::map<std::uint32_t, MParam>> currentMotion;  // by the id of the object that fades

// One fixed step a frame. A device that is slower than that takes longer steps, but no single hitch swallows a fade.
float Step() {
  constexpr float kLongest = .1f;
  return std::max(Clock::fixedDelta, std::min(Clock::unscaledDelta, kLongest));
}

Task FadeInExecution(Ref<Group> group) {
  for (float time = 0; group && time < kDuration; co_await NextFrame()) {
    time += Step();
    group->opacity = TweenGen::easeOutCirc(0, 1, std::min(1.f, time / kDuration));
  }
  if (group) group->opacity = 1;
}

Task FadeOutExecution(Ref<Group> group) {
  for (float time = kDuration; group && time > 0; co_await NextFrame()) {
    time -= Step();
    group->opacity = TweenGen::easeInCirc(0, 1, std::max(0.f, time / kDuration));
  }
  if (!group) co_return;
  group->opacity = 0;
  group->GetObject().SetActive(false);
}

Task Excute(Ref<Group> group, MotionType type, Callback<void()> done) {
  const std::uint32_t id = group->GetObject().Id();
  group->GetObject().SetActive(true);
  if (type == MotionType::FADEIN)
    co_await FadeInExecution(group);
  else
    co_await FadeOutExecution(group);
  currentMotion->erase(id);
  done();
}

void Start(ManagerInstance& host, Ref<Group> group, MotionType type, Callback<void()> done) {
  const std::uint32_t id = group->GetObject().Id();
  if (auto running = currentMotion->find(id); running != currentMotion->end()) {
    if (type == MotionType::FADEOUT && running->second.type == type) return;
    running->second.coroutine.Stop();  // its callback never runs
  }
  (*currentMotion)[id] = {{}, type};
  TaskHandle task = host.StartTask(Excute(group, type, done));
  if (auto entry = currentMotion->find(id); entry != currentMotion->end()) entry->second.coroutine = task;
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

void UIMotion::FadeIn(Ref<Group> group, Callback<void()> done) { Start(Instance(), group, MotionType::FADEIN, done); }

void UIMotion::FadeOut(Ref<Group> group, Callback<void()> done) { Start(Instance(), group, MotionType::FADEOUT, done); }

void SceneFader::FadeIn(Callback<void()> done) { UIMotion::FadeIn(Curtain(), done); }

void SceneFader::FadeOut(Callback<void()> done) { UIMotion::FadeOut(Curtain(), done); }
