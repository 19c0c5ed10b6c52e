#include "app/scene_cover.h"

#include <algorithm>

#include "app/panel_base.h"
#include "app/scene_base.h"
#include "assets/loads_watch.h"
#include "engine/draw/screen_hold.h"
#include "net/api_manager.h"

namespace SceneCover {
namespace {
constexpr double kLongestHold = .6;  // seconds
constexpr int kCalmFrames = 2;       // one step of a start often leaves the next to the following frame

Lasting<int> changes;

bool IsBeingBuilt() {
  if (IsNeeded() || APIManager::IsRequesting() || LoadsWatch::IsBusy()) return true;
  return std::ranges::any_of(FindAll<AppFw::PanelBase>(), [](auto& panel) { return panel->isPlaying; });
}
}  // namespace

void BeginChange(LoadingManager::LoadingType look) {
  ++*changes;
  LoadingManager::Show(look);
}

Task KeepOldPicture() {
  if (Screen::IsHeld()) co_return;  // a scene that sends the player on is a part of the same wait
  Screen::Hold(true);
  Finally release([] { Screen::Hold(false); });
  const double end = Clock::realTime + kLongestHold;
  for (int calm = 0; calm < kCalmFrames && Clock::realTime < end; calm = IsBeingBuilt() ? 0 : calm + 1)
    co_await NextFrame();
}

void EndChange() { --*changes; }

bool IsChanging() { return *changes > 0; }

bool IsNeeded() {
  return IsChanging() || std::ranges::any_of(FindAll<AppFw::SceneBase>(), [](auto& scene) { return scene->inLoading; });
}

void Lift() {
  if (IsNeeded()) return;
  LoadingManager::Hide();
  if (APIManager::IsRequesting()) LoadingManager::Show(LoadingManager::LoadingType::LIGHTWEIGHT_LOADING);
}
}  // namespace SceneCover
