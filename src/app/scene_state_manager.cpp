#include "app/scene_state_manager.h"

namespace {
constexpr int usual = 1;
Lasting<int, usual> flags;
}  // namespace

int SceneStateManager::State() { return *flags; }

void SceneStateManager::Reset() { *flags = usual; }

void SceneStateManager::SetStateFlag(int value) { *flags = value; }

void SceneStateManager::PutUpStateFlag(int bits) { *flags |= bits; }

void SceneStateManager::PutDownStateFlag(int bits) { *flags &= ~bits; }

bool SceneStateManager::CheckFlag(int bits) { return (*flags & bits) == bits; }

bool SceneStateManager::CheckFlagOr(int bits) { return *flags & bits; }

bool SceneStateManager::CheckFlagAll(int value) { return *flags == value; }

bool SceneStateManager::InDefaultMode() { return CheckFlag(usual); }
