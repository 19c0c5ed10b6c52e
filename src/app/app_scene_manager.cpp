#include "app/app_scene_manager.h"

#include "app/feature_hooks.h"
#include "app/panel_base.h"
#include "app/scene_cover.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "app/unity_android.h"
#include "assets/loading_manager.h"
#include "assets/resource_manager.h"
#include "home/shell/header_controller.h"

namespace {
Lasting<std::string> currentScene, previousScene;
Lasting<std::vector<Callback<void()>>> onceCallBacks;

// Screens that come with a picture of their own while they load; the others get the light overlay.
LoadingManager::LoadingType LoadingFor(const std::string& scene) {
  for (std::string_view name : {"MyRoomScene", "AdvScene", "CommonAreaScene", "BattleScene"})
    if (scene == name) return LoadingManager::LoadingType::FULL_SCREEN_LOADING;
  return Contains(scene, "EventArea") ? LoadingManager::LoadingType::FULL_SCREEN_LOADING
                                      : LoadingManager::LoadingType::LIGHTWEIGHT_LOADING;
}

// The way back never leads into a draw, a scenario or the empty scene of a reload.
bool IsPassedThrough(const std::string& scene) {
  return scene == "ScoutActScene" || scene == "AdvScene" || scene == "ReloadScene";
}

Ref<AppFw::SceneBase> ControllerOf(const std::string& scene) {
  if (auto* loaded = Scenes::Get(scene))
    for (auto& root : loaded->Roots())
      if (auto controller = root->GetBelow<AppFw::SceneBase>()) return controller;
  return {};
}
}  // namespace

void AppSceneManager::ChangeScene(std::string name, bool force, Callback<void()> loaded) {
  // Popups lead to the title as the place where all begins anew.
  if (name == ClassName<TitleScene>() && Scenes::Active() == name)
    return ChangeScene(ClassName<::ReloadScene>(), false, {anyone, [name] { ChangeScene(name, true); }});
  Instance().StartTask(Change(std::move(name), force, std::move(loaded)), "Change");
}

void AppSceneManager::ChangePrev(bool) {
  std::string name = *previousScene;
  // After a reload a scene is its own predecessor: that change would do nothing but empty the stack of the back key.
  if (name == Scenes::Active() && !FeatureHooks::IsBelowDeckEdit(name)) name = ClassName<MyRoomScene>();
  ChangeScene(name.empty() ? ClassName<TitleScene>() : name, false);
}

void AppSceneManager::AddScene(std::string name, bool force) {
  Instance().StartTask(Add(std::move(name), force), "Add");
}

void AppSceneManager::ReloadScene() {
  SetCurrentSceneName();
  ChangeScene(ClassName<::ReloadScene>(), false, {anyone, [] { ChangeScene(CurrentSceneName(), true); }});
}

void AppSceneManager::SetOnceCallBack(Callback<void()> call) { onceCallBacks->push_back(std::move(call)); }

const std::vector<Callback<void()>>& AppSceneManager::onceCallBack() { return *onceCallBacks; }

std::string AppSceneManager::PrevSceneName() { return *previousScene; }

std::string AppSceneManager::CurrentSceneName() { return *currentScene; }

void AppSceneManager::SetCurrentSceneName() {
  if (currentScene->empty()) *currentScene = Scenes::Active();
}

Task AppSceneManager::Change(std::string name, bool force, Callback<void()> loaded) {
  Log::Debug("============================= AppSceneManager.Change()");
  // The stand-in of a missing scene has a way back of its own.
  if (!currentScene->empty() && !Scenes::Exists(*currentScene)) *currentScene = Scenes::Active();
  Callback<void()> leave = std::exchange(PreSceneChangeAction, {});
  if (!force) leave();
  UnityAndroid::ResetCallbackAll();
  TaskManager::StopAllCoroutine();
  SceneCover::BeginChange(LoadingFor(name));
  if (!force) {
    co_await Until([] { return !*LoadingManager::inLoadingStart; });
    co_await Until([] { return *state == UPDATE_STATE::IDLE; });
  }
  *state = UPDATE_STATE::CHANGING;
  if (Scenes::IsLoaded(name)) {
    if (FeatureHooks::IsBelowDeckEdit(name)) FeatureHooks::CloseDeckEdit();
    AppFw::PanelBase::GoOnAll();
    SceneCover::EndChange();
    LoadedScene(name, false);
    *state = UPDATE_STATE::IDLE;
    Log::Debug(name);
    loaded();
    co_return;
  }
  auto complete = [name, loaded] {
    SceneCover::EndChange();
    LoadedScene(name, false);
    Log::Debug(name);
    loaded();
  };
  if (*LoadingManager::inLoadingType == LoadingManager::LoadingType::LIGHTWEIGHT_LOADING)
    Instance().StartTask(SceneCover::KeepOldPicture(), "KeepOldPicture");
  co_await LoadSceneAsync(name, {anyone, complete}, LoadMode::Single);
}

Task AppSceneManager::Add(std::string name, bool force) {
  SceneCover::BeginChange(LoadingManager::LoadingType::LIGHTWEIGHT_LOADING);
  if (force) co_await Until([] { return *state == UPDATE_STATE::IDLE; });
  *state = UPDATE_STATE::CHANGING;
  if (Scenes::IsLoaded(name)) {
    SceneCover::EndChange();
    LoadedScene(name, true);
    if (auto header = HeaderController::instance()) co_await Instance().StartTask(header->SetTitleUI(name));
    *state = UPDATE_STATE::IDLE;
    co_return;
  }
  auto complete = [name] {
    SceneCover::EndChange();
    LoadedScene(name, true);
  };
  co_await LoadSceneAsync(name, {anyone, complete}, LoadMode::Additive);
}

Task AppSceneManager::UnloadSceneAsync(std::string name, Callback<void()> complete) {
  if (Scenes::IsLoaded(name)) co_await Scenes::Unload(name);
  complete();
}

Task AppSceneManager::LoadSceneAsync(std::string name, Callback<void()> complete, LoadMode mode) {
  Log::Debug("============================= シーン遷移 : " + name);
  UnityAndroid::ReleaseVolatilityEscapeCallback();
  co_await Scenes::Load(name, mode);
  complete();
  *state = UPDATE_STATE::IDLE;
}

void AppSceneManager::LoadedScene(std::string name, bool isAdd) {
  Instance().StartTask(Loaded(std::move(name), isAdd), "Loaded");
}

// Waits for the new scene's own start and ends the change. A scene that goes before it has started leaves no trace.
Task AppSceneManager::Loaded(std::string name, bool isAdd) {
  bool dateUpdate = false;
  if (Ref<AppFw::SceneBase> scene = ControllerOf(name)) {
    co_await Until([scene] { return !scene || !scene->inLoading; });
    if (!scene) co_return;
    dateUpdate = scene->dateUpdate;
  } else if (!Scenes::IsLoaded(name)) {
    co_return;
  }
  if (!IsPassedThrough(*currentScene)) *previousScene = *currentScene;
  if (!isAdd) *currentScene = name;
  if (!dateUpdate) SceneCover::Lift();
  *state = UPDATE_STATE::IDLE;
  ResourceManager::Unload(name);
  for (auto& call : std::exchange(*onceCallBacks, {})) call();
}
