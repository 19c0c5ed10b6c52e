#pragma once
#include "assets/loading_manager.h"

// Scene changes, starting scenes and requests share the one loading screen, and their times overlap: a scene may send
// the player on while it starts, a reply may come while the next scene loads. Only the last of them takes it away.
namespace SceneCover {
// A change has been asked for: the loading screen comes up.
void BeginChange(LoadingManager::LoadingType look);

// Behind the light loading screen a scene would be seen while it is put together. The window keeps the picture of the
// old one instead, until the new one is whole or the wait is long enough to be shown as one.
Task KeepOldPicture();

// The scene of that change is there; it holds the loading screen itself until it has started.
void EndChange();

// Whether the scene that is shown is about to be left.
bool IsChanging();

// Whether a change is under way or a scene still starts.
bool IsNeeded();

// Takes the loading screen away unless it is needed; a request that is under way keeps the light one.
void Lift();
}  // namespace SceneCover
