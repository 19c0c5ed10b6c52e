#include "assets/loading_manager.h"
void LoadingManager::Show(LoadingType, Callback<void()>) {}
void LoadingManager::Hide(Callback<void()>) {}
void LoadingManager::HideLightWeight() {}
void LoadingManager::AddProgressMaxCount() {}
void LoadingManager::AddProgressCurrentCount() {}
void LoadingManager::UpdatePreloadProgress(float) {}
void LoadingManager::HideProgressOnly() {}
Task LoadingManager::WaitForLoading(bool) { co_return; }
#include <cstdio>
void Log::Error(std::string_view text) { std::printf("LOG %.*s\n", int(text.size()), text.data()); }
void Log::Debug(std::string_view) {}
