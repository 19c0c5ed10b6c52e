// Stands in for the parts of the client that these tests do not look at.
#include "assetfw/brisklet.h"
#include "home/header_controller.h"
#include "home/local_notification_manager.h"
#include "home/name_error.h"
#include "rewards/mission_notice.h"


bool Brisklet::AssetBundle_UnloadOnMemoryAssetBundles() { return true; }
bool Brisklet::AssetBundle_DeleteAllStorageCache() { return true; }
RuntimeManifestObject& Brisklet::Manifest_LoadRuntimeManifest() { static RuntimeManifestObject none; return none; }
std::vector<AssetBundleList> Brisklet::AssetBundle_AssetBundleLists() { return {}; }
void Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed(Callback<void()> done, ListFailed, double) { done(); }
bool Brisklet::AssetBundle_IsAssetBundleFeatureReady() { return true; }
void Brisklet::AssetBundle_PreloadByList(std::vector<std::string>, Callback<void(std::vector<std::string>, Callback<void()>, Callback<void()>)>, Callback<void(double)>, Callback<void()> done, Callback<void(int, std::string)>, LoadFailed, int) { done(); }

REGISTER(HeaderController, Component)
REGISTER(MissionNotice, Component)
void HeaderController::Create() { auto o = Object::Create("Header"); o->Persist(); o->Add<HeaderController>(); }
void HeaderController::AddButtonEvent(Callback<void()>, bool) {}
Task HeaderController::SetTitleUI(std::string) { co_return; }
void MissionNotice::Create() { auto o = Object::Create("MissionNotice"); o->Persist(); o->Add<MissionNotice>(); }
void MissionNotice::SetEnableNotice(bool) {}
void MissionNotice::SetAbsoluteNotice(bool) {}
void MissionNotice::CheckMission(const std::vector<std::string>&) {}

REGISTER(UserPolicy, Component)
void UserPolicy::Initialize(Callback<void()> agreed) { agreed(); }
void UnityAndroidAchievement::Enable() {}
void UnityAndroidAchievement::Disable() {}
