// Stands in for the parts of the client that these tests do not look at.
#include "assetfw/brisklet.h"
#include "home/local_notification_manager.h"

bool Brisklet::AssetBundle_UnloadOnMemoryAssetBundles() { return true; }
bool Brisklet::AssetBundle_DeleteAllStorageCache() { return true; }
RuntimeManifestObject& Brisklet::Manifest_LoadRuntimeManifest() { static RuntimeManifestObject none; return none; }
std::vector<AssetBundleList> Brisklet::AssetBundle_AssetBundleLists() { return {}; }
void Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed(Callback<void()> done, ListFailed, double) { done(); }
bool Brisklet::AssetBundle_IsAssetBundleFeatureReady() { return true; }
void Brisklet::AssetBundle_PreloadByList(std::vector<std::string>, Callback<void(std::vector<std::string>, Callback<void()>, Callback<void()>)>, Callback<void(double)>, Callback<void()> done, Callback<void(int, std::string)>, LoadFailed, int) { done(); }

void UnityAndroidAchievement::Enable() {}
void UnityAndroidAchievement::Disable() {}
