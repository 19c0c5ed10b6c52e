#include "app/scene_cover.h"

#include <algorithm>

#include "app/scene_base.h"
#include "net/api_manager.h"

namespace SceneCover {
namespace {
Lasting<int> changes;
}

void BeginChange(LoadingManager::LoadingType look) {
  ++*changes;
  LoadingManager::Show(look);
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
