#include "assets/popup_cache.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/game_const.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "ui/pop_up_manager.h"

REGISTER(PopupCacheClearConfirmation, Component)
REGISTER(PopupCacheExecution, Component)
REGISTER(PopupCacheClearCompletion, Component)
REGISTER(PopupDownloadConfirmation, Component)

namespace {
void BackToTitle() {
  UnityAndroid::ReleaseEscapeCallback();
  if (Scenes::Active() == "TitleScene") AppSceneManager::ReloadScene();
  else AppSceneManager::ChangeScene<TitleScene>(true);
}

void ClearCaches() {
  Log::Debug(Brisklet::AssetBundle_DeleteAllStorageCache() ? "キャッシュクリア成功" : "キャッシュクリア失敗");
  AudioManager::DestroyAll();                          // no sound file may be in use below
  for (auto& file : ListFiles(Paths::Cache()))
    if (ReadFile(Paths::Cache() + "/" + file)) RemoveFile(Paths::Cache() + "/" + file);        // files only: the master tables lie in a folder and stay
  for (const char* key : {GameConst::Game::ASSETBUNDLE_HASH_KEY, GameConst::Game::PRELOADED_FLAG}) Prefs().Remove(key);
  Prefs().Save();
}

Task ShowCompletion() {
  co_await NextFrame();
  PopUpManager::OpenPopUp<PopupCacheClearCompletion>(PopUpManager::PopUpType::CacheClear, {}, {anyone, [] { BackToTitle(); }});
  PopUpManager::RemoveOutSideButton();
  UnityAndroid::StackEscapeCallback({anyone, [] { BackToTitle(); }});
}

Task Clear() {
  co_await Seconds(2);
  ClearCaches();
  PopUpManager::ClosePopUp(0, {anyone, [] { TaskManager::StartCoroutine(ShowCompletion()); }});
}
}  // namespace

void PopupCacheClearConfirmation::Initialize() {}

void PopupCacheExecution::Initialize() {
  TaskManager::StartCoroutine(Clear());
  PopUpManager::RemoveOutSideButton();
}

void PopupDownloadConfirmation::Initialize(std::int64_t bytes, Callback<void()> ok, Callback<void()> cancel) {
  okButton->clicked.Set(ok);
  cancelButton->clicked.Set(cancel);
  text->text = fmt::format("必要なデータのダウンロードを開始しますか？\n[ダウンロードサイズ：{:.2f}MB]", float(bytes) * (1 / 1024.f) * (1 / 1024.f));
  PopUpManager::RemoveOutSideButton();
}
