// Stands in for the parts of the client that these tests do not look at.
#include "neighbours.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "home/header_controller.h"
#include "rewards/mission_notice.h"


void AudioManager::Reset() {}
void AudioManager::StopPlayback(const std::string&, const std::string&) {}
void AudioManager::StopAll() {}
void AudioManager::PauseAll() {}
void AudioManager::ResumeAll() {}
void AudioManager::PlayOnRom(std::string, std::string, bool) {}
bool Brisklet::AssetBundle_UnloadOnMemoryAssetBundles() { return true; }

REGISTER(HeaderController, Component)
REGISTER(MissionNotice, Component)
void HeaderController::Create() { auto o = Object::Create("Header"); o->Persist(); o->Add<HeaderController>(); }
void HeaderController::AddButtonEvent(Callback<void()>, bool) {}
Task HeaderController::SetTitleUI(std::string) { co_return; }
void MissionNotice::Create() { auto o = Object::Create("MissionNotice"); o->Persist(); o->Add<MissionNotice>(); }
void MissionNotice::SetEnableNotice(bool) {}
void MissionNotice::CheckMission(const std::vector<std::string>&) {}
