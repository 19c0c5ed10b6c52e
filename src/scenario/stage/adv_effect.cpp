#include "scenario/stage/adv_effect.h"

#include "app/texts.h"
#include "scenario/player/adv_panel_base.h"
#include "scenario/script/script_words.h"

REGISTER(AdvEngine::AdvEffect, Component)

namespace AdvEngine {
namespace {
constexpr float kSide = 8;
constexpr float kLifeSeconds = .9f;

// A unit of the effect layer is 40 of the canvas; particles count in the canvas's units and show twice their size.
constexpr float kScale = 2 / 40.f;
}  // namespace

void AdvEffect::OnCreate() {
  GetObject().SetLocalScale({kScale, kScale, 1});
  partcleSystem = GetObject().AllBelow<ParticleSystem>();
  for (Ref<ParticleSystem> particles : partcleSystem) particles->Stop();
  startTime = Clock::time;
}

void AdvEffect::SetPosition() { GetObject().SetLocalPosition({}); }

void AdvEffect::SetPosition(const std::string& pos) {
  if (pos == "Center") return SetPosition();
  if (pos == "Left" || pos == "Right") return GetObject().SetLocalPosition({pos == "Left" ? -kSide : kSide, 0, 0});
  const auto numbers = SplitText(pos, '_');
  const auto x = numbers.size() == 2 ? ToNumber<float>(numbers[0]) : std::nullopt;
  const auto y = numbers.size() == 2 ? ToNumber<float>(numbers[1]) : std::nullopt;
  if (x && y) return GetObject().SetLocalPosition({*x, *y, 0});
  Log::Error("no place for an effect: " + pos);
  SetPosition();
}

void AdvEffect::OnUpdate() {
  if (!playFlg && seName != "0" && Clock::time - startTime > startNum) Play();
}

void AdvEffect::Play() {
  playFlg = true;
  for (Ref<ParticleSystem> particles : partcleSystem) particles->Play();
  Ref<AdvPanelBase> panel = GetObject().GetAbove<AdvPanelBase>();
  if (panel && seName != "None") panel->SEPlay("SE_ADV", seName, true, false);
  After(kLifeSeconds, {this, [this] { Destroy(GetObject()); }});
}
}  // namespace AdvEngine
