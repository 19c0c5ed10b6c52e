#include "assets/popup_cache.h"

#include <filesystem>

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/device.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "assets/rebind_atlas.h"
#include "ui/pop_up_base.h"
#include "ui/pop_up_manager.h"

REGISTER(PopupCacheClearConfirmation, Component)
REGISTER(PopupCacheExecution, Component)
REGISTER(PopupCacheClearCompletion, Component)
REGISTER(PopupDownloadConfirmation, Component)

namespace {
void CallbackCashClearCompletion() {
  UnityAndroid::ReleaseEscapeCallback();
  if (Scenes::Active() == "TitleScene")
    AppSceneManager::ReloadScene();
  else
    AppSceneManager::ChangeScene<TitleScene>(true);
}

void ClearCaches() {
  // Without a list of bundles, as on a full disk, the framework refuses: the files go all the same.
  const bool bundles = Brisklet::AssetBundle_DeleteAllStorageCache() || BundleCache("bundles").Clear();
  const bool atlases = RebindAtlas::ClearCache();
  Log::Debug(bundles && atlases ? "キャッシュクリア成功" : "キャッシュクリア失敗");
  AudioManager::DestroyAll();  // no sound file may be in use below
  std::error_code error;
  for (auto& entry : std::filesystem::directory_iterator(Utility::Definitions::GetAppDataPath(), error))
    if (entry.is_regular_file(error)) RemoveFile(entry.path());  // the master tables lie in a folder and stay
  for (const char* key : {GameConst::Game::ASSETBUNDLE_HASH_KEY, GameConst::Game::PRELOADED_FLAG}) Prefs().Remove(key);
  Prefs().Save();
}

Task ShowCompletion() {
  co_await NextFrame();
  PopUpManager::OpenPopUp<PopupCacheClearCompletion>(PopUpManager::PopUpType::CacheClear, {},
                                                     {anyone, [] { CallbackCashClearCompletion(); }});
  PopUpManager::RemoveOutSideButton();
  UnityAndroid::StackEscapeCallback({anyone, [] { CallbackCashClearCompletion(); }});
}

Task Clear(Ref<PopUpBase> popup) {
  co_await Seconds(2);
  ClearCaches();
  popup->ClosePopUp({anyone, [] { TaskManager::StartCoroutine(ShowCompletion()); }});
}
}  // namespace

void PopupCacheClearConfirmation::Initialize() {}

void PopupCacheExecution::Initialize() {
  TaskManager::StartCoroutine(Clear(GetObject().GetAbove<PopUpBase>()));
  PopUpManager::RemoveOutSideButton();
  UnityAndroid::StackEscapeCallback({});  // nothing can be closed meanwhile; goes with the popup
}

void PopupDownloadConfirmation::Initialize(std::int64_t bytes, Callback<void()> ok, Callback<void()> cancel) {
  okButton->clicked.Set(ok);
  cancelButton->clicked.Set(cancel);
  text->text = fmt::format("必要なデータのダウンロードを開始しますか？\n[ダウンロードサイズ：{:.2f}MB]",
                           float(bytes) * (1 / 1024.f) * (1 / 1024.f));
  PopUpManager::RemoveOutSideButton();
}

void Utility::Cache::DeleteSoundAssets() {
  std::error_code unreadable;
  if (std::filesystem::exists(Definitions::GetAppDataPath(), unreadable)) AudioManager::DestroyAll();
}

void Utility::Cache::DeleteCacheAssets() { RemoveFile(Definitions::GetAppDataPath()); }
