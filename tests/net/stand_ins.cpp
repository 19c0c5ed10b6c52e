// The loading screen, until it is there.
#include "assets/loading_manager.h"
// Empty bodies let the tests link without a loading screen or real unloading; callbacks given to
// Show and Hide are dropped.
void LoadingManager::Show(LoadingType, Callback<void()>) {}
void LoadingManager::Hide(Callback<void()>) {}
void LoadingManager::HideLightWeight() {}
void LoadingManager::AddProgressMaxCount() {}
void LoadingManager::AddProgressCurrentCount() {}
void LoadingManager::UpdatePreloadProgress(float) {}
void LoadingManager::HideProgressOnly() {}
// The co_return makes this a coroutine, which ends without waiting.
Task LoadingManager::WaitForLoading(bool) { co_return; }
#include "assets/resource_manager.h"
void ResourceManager::Unload(const std::string&) {}
