// Stands in for the parts of the client that these tests do not look at.
#include "neighbours.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "assets/resource_manager.h"
#include "home/header_controller.h"
#include "rewards/mission_notice.h"

void LoadingManager::Show(LoadingType type, Callback<void()> shown) { *inLoading = true; *inLoadingType = type; Note(std::string(ToText(type))); shown(); }
void LoadingManager::Hide(Callback<void()> hidden) { *inLoading = false; Note("hide"); hidden(); }
void LoadingManager::HideLightWeight() {}
Task LoadingManager::WaitForLoading(bool) { co_return; }
void LoadingManager::AddProgressMaxCount() {}
void LoadingManager::AddProgressCurrentCount() {}
void LoadingManager::UpdatePreloadProgress(std::int64_t, std::int64_t, std::optional<std::string>) {}
void LoadingManager::UpdatePreloadProgress(float) {}
void LoadingManager::HideProgressOnly() {}

void AudioManager::Reset() {}
void AudioManager::StopPlayback(const std::string&, const std::string&) {}
void AudioManager::StopAll() {}
void AudioManager::PauseAll() {}
void AudioManager::ResumeAll() {}
void AudioManager::PlayOnRom(std::string, std::string, bool) {}
bool Brisklet::AssetBundle_UnloadOnMemoryAssetBundles() { return true; }
void ResourceManager::Unload(const std::string&) {}

REGISTER(HeaderController, Component)
REGISTER(MissionNotice, Component)
void HeaderController::Create() { auto o = Object::Create("Header"); o->Persist(); o->Add<HeaderController>(); }
void HeaderController::AddButtonEvent(Callback<void()>, bool) {}
Task HeaderController::SetTitleUI(std::string) { co_return; }
void MissionNotice::Create() { auto o = Object::Create("MissionNotice"); o->Persist(); o->Add<MissionNotice>(); }
void MissionNotice::SetEnableNotice(bool) {}
void MissionNotice::CheckMission(const std::vector<std::string>&) {}
