#include "app/scene_base.h"
#include <algorithm>
#include "app/account.h"
#include "app/app_scene_manager.h"
#include "app/feature_hooks.h"
#include "app/game_const.h"
#include "app/panel_base.h"
#include "app/scene_cover.h"
#include "app/scenes.h"
#include "app/time_info.h"
#include "assetfw/brisklet.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "home/shell/header_controller.h"
#include "net/db_manager.h"
#include "net/error_manager.h"
#include "net/error_pop_up_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/touch_effect.h"
#include "ui/ui_motion.h"

REGISTER(AppFw::ViewBase, Component)
REGISTER(AppFw::SceneBase, AppFw::ViewBase)

namespace AppFw {
namespace {
constexpr int loginTries = 4;

// Scenes that neither log in nor look at the date: those that are entered often, and those that have to show first what
// has just been drawn or read.
constexpr std::string_view withoutLogin[] = {
    "BattleScene",        "StoryScene",      "AdvScene",       "HeroScene",     "HeroProfileScene",
    "CardLevelUpScene",   "LimitBreakScene", "HeroRoadScene",  "DeckEditScene", "CommonAreaScene",
    "PrepareBattleScene", "FriendScene",     "MyProfileScene", "ScoutActScene", "EventAreaTopScene"};

Lasting<DateTime> lastLogin;  // game time; none before the first one of this run

std::string SceneName(const SceneBase& scene) {
  const std::string& full = scene.GetType().name;
  return full.substr(full.rfind('.') + 1);
}

void PrepareHeader() {
  if (!HeaderController::instance()) HeaderController::Create();
  HeaderController::instance()->AddButtonEvent({anyone, [] { AppSceneManager::ChangePrev(false); }}, true);
}
}  // namespace

void SceneBase::OnCreate() {
  *isInitializeScene = false;
  Clock::targetFps = 60;
  Loop::paused.Add({this, &SceneBase::OnPaused});
  Loop::focused.Add({this, &SceneBase::OnFocused});
  Loop::quitting.Add({this, [] { AudioManager::StopAll(); }});

  AudioManager::Reset();
  if (Scenes::Active() != "TutorialScene") AudioManager::StopPlayback("Sound_OnROM", "BGM_Title");
  Brisklet::AssetBundle_UnloadOnMemoryAssetBundles();
  StartTask(PreLoad(), "PreLoad");
}

void SceneBase::OnStart() {
  currentScene = this;
  if (Scenes::IsLoaded(SceneName(*this))) StartTask(LoadedScene(), "LoadedScene");
  constexpr const char* tapEffect = "Common/UI/TouchEffectPanel";
  if (!Find<TouchEffect>() && Templates::Exists(tapEffect)) Copy(Templates::Get(tapEffect))->Persist();
  StartTask(WaitAndStart(), "Start");
}

void SceneBase::OnUpdate() { DoUpdate(); }

void SceneBase::OnFixedUpdate() { DoFixedUpdate(); }

void SceneBase::OnDestroy() {
  if (currentScene == this) currentScene = Find<SceneBase>();  // a scene that lay on top of another one has gone
}

Task SceneBase::PreLoad() {
  co_await LoadingManager::WaitForLoading(false);
  if (SceneName(*this) == "TitleScene") {
    StartTask(Finish(), "Finish");
    co_return;
  }
  if (SceneName(*this) == "ReloadScene") co_return;          // another one takes its place before it has started
  const auto quiet = FeatureHooks::IgnoreClearedMissions();  // those of the login

  if (!*hasMasterData || GameConst::Game::MASTER_VERSION->text != GameConst::Game::CURRENT_MASTER_VERSION->text) {
    Log::Debug("Deserialize始まったで");
    DBManager::Deserialize();
    Log::Debug("Deserialize終わったで");
    co_await Until([] { return !*DBManager::InProgress; });
    *hasMasterData = true;
  }

  co_await Login();
  co_await Until([] { return bool(HeaderController::instance()); });
  co_await HeaderController::instance()->SetTitleUI();
}

Task SceneBase::Login() {
  if (std::ranges::find(withoutLogin, SceneName(*this)) != std::end(withoutLogin)) {
    PrepareHeader();
    StartTask(Finish(), "Finish");
    co_await NextFrame();
    co_return;
  }

  std::optional<API::UserLogin> login;
  for (int tries = 0; !login; ++tries) {
    if (tries == loginTries) {
      Logic::Network::NetowrkErrorOccurred(GameConst::Game::NETWORK_ERROR);
      co_return;
    }
    Answer<std::optional<API::UserLogin>> reply;
    co_await APIManager::Get<API::UserLogin>("user/login", reply, {}, Account::LoginParams());
    if (reply.Given()) login = co_await reply;
    if (!login) co_await NextFrame();
  }

  if (!Logic::Network::CheckVersion(login->version_code)) {  // its popup waits for the title
    AppSceneManager::ChangeScene<TitleScene>(true);
    co_return;
  }
  Account::Keep(*login);
  TimeInfo::SetServerTime(login->server_time);
  if (*lastLogin && TimeInfo::GetGameDate(*lastLogin) != TimeInfo::GetGameDate(TimeInfo::NowData())) {
    dateUpdate = true;
    Ref<SceneBase> self = this;
    ErrorPopUpManager::Button toTitle{"タイトルへ", {anyone, [self] {
      if (self) self->dateUpdate = false;
      AppSceneManager::ChangeScene<TitleScene>(true);
    }}};
    ErrorPopUpManager::ReturnTitleAndOpenPopUp(ErrorPopUpManager::PopUpType::Error, "日付変更",
                                               "日付が変わりました\n一度タイトルへ戻ります", toTitle);
  }
  *lastLogin = TimeInfo::NowData();
  PrepareHeader();
  GameConst::Game::MASTER_VERSION->text = login->master_version;
  StartTask(Finish(), "Finish");
}

// The last part of the shared start, and the scene's own loading.
Task SceneBase::Finish() {
  co_await FeatureHooks::PrepareMissionNotice();
  if (!PopUpManager::instance()) PopUpManager::Create();
  co_await LoadingManager::WaitForLoading(true);
  if (dateUpdate) {
    inLoading = false;
    co_return;
  }
  co_await StartTask(DoAwake(), "DoAwake");  // goes on also after an error in it
  inLoading = false;
  SceneCover::Lift();
}

Task SceneBase::WaitAndStart() {
  co_await Until([this] { return !inLoading; });
  // The back key must work all the same.
  try {
    DoStart();
  } catch (...) {
    ReportException("DoStart of a scene");
  }
  co_await NextFrame();
  *isInitializeScene = true;
}

Task SceneBase::LoadedScene() { co_await NextFrame(); }

void SceneBase::OnPaused(bool paused) {
  if (paused)
    AudioManager::PauseAll();
  else
    AudioManager::ResumeAll();
}

void SceneBase::OnFocused(bool focused) { OnPaused(!focused); }

void SceneBase::ShowPanel(Ref<PanelBase> panel) { panel->Show(); }

void SceneBase::HidePanel(Ref<PanelBase> panel) { panel->Hide(); }

void SceneBase::FadeIn(Callback<void()> done) { SceneFader::FadeOut(std::move(done)); }

void SceneBase::FadeOut(Callback<void()> done) { SceneFader::FadeIn(std::move(done)); }

void SceneBase::ChangeScene(std::string sceneName) { AppSceneManager::ChangeScene(std::move(sceneName), true); }
}  // namespace AppFw
