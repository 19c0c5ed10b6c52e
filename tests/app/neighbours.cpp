// Stands in for the parts of the client that these tests do not look at.
#include "neighbours.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "assets/resource_manager.h"
#include "home/header_controller.h"
#include "net/api_manager.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "rewards/mission_notice.h"

void LoadingManager::Show(LoadingType type, Callback<void()> shown) { *inLoading = true; *inLoadingType = type; Note("show " + std::string(ToText(type))); shown(); }
void LoadingManager::Hide(Callback<void()> hidden) { *inLoading = false; Note("hide"); hidden(); }
Task LoadingManager::WaitForLoading(bool) { co_return; }

void AudioManager::Reset() {}
void AudioManager::StopPlayback(const std::string&, const std::string&) {}
void AudioManager::StopAll() {}
void AudioManager::PauseAll() { Note("sound off"); }
void AudioManager::ResumeAll() { Note("sound on"); }
bool Brisklet::AssetBundle_UnloadOnMemoryAssetBundles() { return true; }
void ResourceManager::Unload(const std::string&) {}

REGISTER(HeaderController, Component)
REGISTER(MissionNotice, Component)
void HeaderController::Create() { auto o = Object::Create("Header"); o->Persist(); o->Add<HeaderController>(); }
void HeaderController::AddButtonEvent(Callback<void()>, bool) {}
Task HeaderController::SetTitleUI(std::string) { co_return; }
void MissionNotice::Create() { auto o = Object::Create("MissionNotice"); o->Persist(); o->Add<MissionNotice>(); }
void MissionNotice::SetEnableNotice(bool) {}

void DBManager::Deserialize() { Note("master data"); }
bool DBManager::HasTable(const TypeInfo&) { return true; }
DB::Record* DBManager::Row(const TypeInfo&, std::string_view) { return nullptr; }
std::string APIManager::userId() { return ""; }
void APIManager::ResetUserId() {}
Task APIManager::Request(std::string path, Callback<void(const std::string*)> done, Callback<void()>, Params) {
  Note(path);
  std::string reply = NextReply();
  co_await NextFrame();
  done(reply.empty() ? nullptr : &reply);
}
bool Logic::Network::CheckVersion(int code) { return code == 1 || code == 2; }
bool Logic::Network::NetowrkErrorOccurred(int) { Note("network popup"); return true; }
void ErrorPopUpManager::ReturnTitleAndOpenPopUp(PopUpType, std::string title, std::string, std::optional<Button>, std::optional<Button>) { Note("popup " + title); }
