// The order in which scenes and panels start, change and go.
#include <gtest/gtest.h>
#include <unistd.h>
#include <filesystem>
#include "app/app_scene_manager.h"
#include "app/panel_base.h"
#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/loading_manager.h"
#include "engine/data/slow_line.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "support/demo_server.h"
#include "tools/finger.h"

static Lasting<std::string> notes;

static void Note(std::string what) { *notes += (notes->empty() ? "" : " ") + what; }

namespace {
namespace fs = std::filesystem;
const std::string folder = testing::TempDir() + "/funfair-screens-" + std::to_string(getpid()), data = folder + "/data";
const fs::path resources = folder + "/resources";

std::string Told() { return std::exchange(*notes, ""); }

void Play(int frames = 60) {
  for (int i = 0; i < frames; ++i) Loop::Step(1 / 60.);
}

struct Noting : AppFw::SceneBase {
  FIELDS()

  std::string Name() { return GetObject().name; }

  Task DoAwake() override {
    Note(Name() + ".DoAwake");
    co_await Frames(2);
  }

  void DoStart() override { Note(Name() + ".DoStart"); }
};

struct ParkScene : Noting {
  FIELDS()
};

struct ShowScene : Noting {
  FIELDS()
};

struct OnTopScene : Noting {
  FIELDS()
};

// Sends the player on while it starts, as an event does to its opening story.
struct GateScene : Noting {
  FIELDS()

  Task DoAwake() override {
    AppSceneManager::ChangeScene<ShowScene>();
    co_await Frames(2);
  }
};

struct NotingPanel : AppFw::PanelBase {
  FIELDS(name, way)
  std::string name;
  int way = 1;  // frames of its way in
  int updates = 0;

  Task DoAwake() override {
    Note(name + ".DoAwake");
    co_await NextFrame();
  }

  Task OnBusiness() override {
    Note(name + ".OnBusiness");
    co_return;
  }

  Task HookOnShow() override {
    Note(name + ".HookOnShow");
    co_await Frames(way);
  }

  Task HookOnHide() override {
    Note(name + ".HookOnHide");
    co_return;
  }

  void DoStart() override { Note(name + ".DoStart"); }

  void DoUpdate() override { ++updates; }
};

struct Screens : testing::Test {
  static void TearDownTestSuite() {
    unsetenv("FUNFAIR_RESOURCES");
    fs::remove_all(folder);
  }

  static void SetUpTestSuite() {  // the program's own resources, and the scenes of these tests
    fs::create_directories(resources / "scenes");
    for (auto& entry : fs::directory_iterator("resources"))
      if (entry.path().filename() != "scenes")
        fs::create_symlink(fs::absolute(entry.path()), resources / entry.path().filename());
    auto scene = [](std::string name, std::string content) {
      WriteFile(resources / "scenes" / (name + ".xml"), "<scene>" + content + "</scene>");
    };
    scene("ParkScene", R"(<object name="Park"><ParkScene/></object><object name="Panels"><Rect/>
      <object name="Map"><Rect/><NotingPanel name="Map"/><object name="Detail" active="false"><Rect/><NotingPanel name="Detail"/></object></object>
      <object name="List" active="false"><Rect/><NotingPanel name="List"/></object></object>)");
    scene("ShowScene", R"(<object name="Show"><ShowScene/></object>)");
    scene("GateScene", R"(<object name="Gate"><GateScene/></object>)");
    scene("OnTopScene", R"(<object name="OnTop"><OnTopScene/></object>)");
    scene("ReloadScene", R"(<object name="Reload"><ReloadScene/></object>)");
    for (auto& entry : fs::directory_iterator("resources/scenes"))
      if (!fs::exists(resources / "scenes" / entry.path().filename()))
        fs::create_symlink(fs::absolute(entry.path()), resources / "scenes" / entry.path().filename());
    setenv("FUNFAIR_RESOURCES", resources.c_str(), 1);
  }

  Screens() {
    Paths::Use(data);
    Config::Set("server", server.url());
    Config::Set("assets", server.url());
    *AppFw::SceneBase::hasMasterData = true;
  }

  ~Screens() override {
    Loop::Reset();
    RemoveFile(data);
  }

  template <class T>
  void Enter() {
    AppSceneManager::ChangeScene<T>();
    Play();
  }

  // The scene that is there when touches first get through again.
  std::string FirstUncovered() {
    for (int frame = 0; frame < 600 && *LoadingManager::inLoading; ++frame) Play(1);
    const Ref<AppFw::SceneBase> scene = Find<AppFw::SceneBase>();
    return Scenes::Active() + (scene->inLoading ? ", still loading" : "");
  }

  Ref<NotingPanel> Panel(const char* name) { return FindObject(name, WithHidden)->Get<NotingPanel>(); }

  DemoServer server;
};
}  // namespace
REGISTER(Noting, AppFw::SceneBase)
REGISTER(ParkScene, Noting)
REGISTER(ShowScene, Noting)
REGISTER(GateScene, Noting)
REGISTER(OnTopScene, Noting)
REGISTER(NotingPanel, AppFw::PanelBase)

TEST_F(Screens, PanelsWaitForTheirScene) {
  *AppFw::SceneBase::hasMasterData = false;
  Enter<ParkScene>();
  EXPECT_TRUE(*AppFw::SceneBase::hasMasterData);
  EXPECT_EQ(APIManager::userId(), Prefs().Text("user_id"));
  EXPECT_NE(APIManager::userId(), "");
  EXPECT_TRUE(*AppFw::SceneBase::isInitializeScene);
  EXPECT_EQ(Told(), "Park.DoAwake Map.DoAwake Park.DoStart Map.OnBusiness Map.HookOnShow Map.DoStart");
  EXPECT_FLOAT_EQ(Panel("Map")->canvasGroup->opacity, 1);
}

TEST_F(Screens, AShownPanelTakesThePlaceOfItsSiblings) {
  Enter<ParkScene>();
  Panel("Detail")->Show();
  Play();
  Told();
  Panel("List")->Show();
  EXPECT_EQ(Panel("List")->canvasGroup->opacity, 0);
  Play();
  EXPECT_EQ(Told(), "List.DoAwake List.OnBusiness List.HookOnShow Map.HookOnHide List.DoStart");
  EXPECT_FALSE(Panel("Map")->GetObject().Active());
  EXPECT_FALSE(Panel("Detail")->GetObject().Active());  // goes with the panel that it belongs to
  EXPECT_GT(Panel("List")->updates, 0);
  Panel("Map")->Show();
  Panel("Map")->Show();
  Play();
  EXPECT_EQ(Told(), "Map.OnBusiness Map.HookOnShow List.HookOnHide Map.DoStart");  // data are loaded once
}

TEST_F(Screens, OfTwoSiblingsTheOneAskedForLastStaysHoweverSoon) {
  Enter<ParkScene>();
  const Ref<NotingPanel> map = Panel("Map"), list = Panel("List");
  list->way = 3;
  for (const bool byHand : {false, true}) {
    for (int frames = 1; frames < 10; ++frames) {
      if (byHand) map->GetObject().SetActive(false);
      list->Show();
      Play(frames);
      if (byHand) list->GetObject().SetActive(false);
      map->Show();
      Play(20);
      ASSERT_TRUE(map->GetObject().Active() && map->canvasGroup->opacity == 1) << frames << " " << byHand;
      ASSERT_FALSE(list->GetObject().Active()) << frames << " " << byHand;
    }
  }
}

TEST_F(Screens, APanelThatSurvivesAChangeGoesOnInTheNextScene) {
  Enter<ShowScene>();
  Ref<Object> footer = Object::Create("Footer");
  footer->Persist();
  Ref<NotingPanel> panel = footer->Add<NotingPanel>();
  panel->way = 1000;
  Play(10);
  panel->way = 1;
  Enter<ParkScene>();
  EXPECT_FALSE(panel->isPlaying);
  EXPECT_TRUE(panel->canStart);

  panel = Panel("List");
  panel->way = 1000;
  panel->Show();
  Play(10);
  panel->way = 1;
  Enter<ParkScene>();  // it is there already
  EXPECT_TRUE(panel->canStart);
}

TEST_F(Screens, TheWayBackLeavesOutWhatLiesOnTop) {
  int left = 0, arrived = 0;
  Enter<ShowScene>();
  AppSceneManager::PreSceneChangeAction = {anyone, [&] { ++left; }};
  AppSceneManager::SetOnceCallBack({anyone, [&] { ++arrived; }});
  Enter<ParkScene>();
  EXPECT_EQ(left, 1);
  EXPECT_EQ(arrived, 1);
  EXPECT_EQ(AppSceneManager::PrevSceneName(), "ShowScene");

  AppSceneManager::AddScene<OnTopScene>();
  Play();
  EXPECT_TRUE(AppFw::SceneBase::Current<OnTopScene>());
  EXPECT_EQ(AppSceneManager::CurrentSceneName() + AppSceneManager::PrevSceneName(), "ParkSceneParkScene");
  Scenes::Unload("OnTopScene");
  Play(2);
  EXPECT_TRUE(AppFw::SceneBase::Current<ParkScene>());

  Ref<NotingPanel> before = Panel("Map");
  AppSceneManager::ReloadScene();
  Play();
  EXPECT_FALSE(before);
  EXPECT_EQ(AppSceneManager::CurrentSceneName() + AppSceneManager::PrevSceneName(), "ParkSceneParkScene");
  EXPECT_EQ(arrived, 1);

  Enter<ShowScene>();
  AppSceneManager::ChangePrev();
  Play();
  EXPECT_EQ(AppSceneManager::CurrentSceneName(), "ParkScene");
}

TEST_F(Screens, ASceneThatLeadsOnLeavesTheLoadingScreenToTheNext) {
  AppSceneManager::ChangeScene<GateScene>();
  EXPECT_EQ(FirstUncovered(), "ShowScene");
}

TEST_F(Screens, AReplyDuringAChangeLeavesTheLoadingScreenAndTheBackKeyRests) {
  Enter<ParkScene>();
  Http::DelayReplies(.1);
  APIManager::Instance().StartTask(APIManager::Get("shop/get"));
  AppSceneManager::ChangeScene<ShowScene>();
  UnityAndroid::StackEscapeCallback({anyone, [] { ADD_FAILURE() << "the screen that is being left has acted"; }});
  Play(12);
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(FirstUncovered(), "ShowScene");
}

TEST_F(Screens, TheTitleCanBeginAnewBeforeItHasStarted) {
  Enter<ShowScene>();
  AppSceneManager::ChangeScene<TitleScene>(true);
  while (Scenes::Active() != "TitleScene") Play(1);
  AppSceneManager::ChangeScene<TitleScene>(true);
  Play(120);
  EXPECT_EQ(Scenes::Active() + AppSceneManager::CurrentSceneName(), "TitleSceneTitleScene");
}

TEST_F(Screens, ANewDayStopsTheSceneAndAsksForTheTitle) {
  Enter<ShowScene>();
  server.post("demo/clock", {{"add", "86400"}});
  Told();
  Enter<ParkScene>();
  EXPECT_EQ(Told().find("Park.DoAwake"), std::string::npos);
  EXPECT_TRUE(ErrorPopUpManager::IsOpenPopup());
}

TEST_F(Screens, TheBackKeyCountsAsEnabledOnlyOnceTheSceneHasStarted) {
  Enter<ShowScene>();
  EXPECT_TRUE(UnityAndroid::isEnabledEscape());
  AppSceneManager::ChangeScene<ParkScene>(true);
  while (Scenes::Active() != "ParkScene") Play(1);
  EXPECT_FALSE(UnityAndroid::isEnabledEscape());
}

TEST_F(Screens, TheBackKeyClosesWhatWasOpenedLast) {
  std::string log;
  auto say = [&log](std::string what) { return Callback<void()>{anyone, [&log, what] { log += what; }}; };
  Enter<ShowScene>();
  Ref<Object> closed = Object::Create("Closed");
  UnityAndroid::StackEscapeCallback(say("a"));
  UnityAndroid::StackEscapeCallback({closed, [&log] { log += "!"; }});
  DestroyNow(closed);
  UnityAndroid::VolatilityEscapeCallback(say("once "));
  UnityAndroid::DisableEscape();
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(log, "");
  {
    const Hold rest = UnityAndroid::HoldEscape();
    UnityAndroid::EnableEscape();  // frees nothing that somebody else still holds
    finger::Key(SDLK_ESCAPE);
    EXPECT_EQ(log, "");
  }
  for (int i = 0; i < 3; ++i) finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(log, "once aa");
  Ref<Object> popup = Object::Create("Popup");
  Callback<void()> close{popup, [&log] { log += "b"; }};
  UnityAndroid::StackEscapeCallback(close);
  UnityAndroid::ReleaseEscapeCallback(close);
  UnityAndroid::ReleaseEscapeCallback(close);  // takes nobody else's entry
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(std::exchange(log, ""), "once aaa");
  UnityAndroid::ReleaseEscapeCallback();
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(log, "");
  UnityAndroid::TitleStackCallback();
  finger::Key(SDLK_ESCAPE);
  UnityAndroid::StackEscapeCallback(say("c"));
  finger::Key(SDLK_ESCAPE);
  EXPECT_EQ(log, "");  // the question whether to quit has its own buttons
}

TEST_F(Screens, ATapOnTheTitleMakesAnAccountAndLeadsIntoThePark) {
  Enter<TitleScene>();
  Play(120);
  EXPECT_EQ(APIManager::userId(), "");
  finger::Tap({640, 200});
  Play(60);
  EXPECT_EQ(Scenes::Active(), "TitleScene");  // the terms come first
  finger::Tap(finger::Middle(FindObject("AgreeBtn")));
  Play(240);
  EXPECT_NE(APIManager::userId(), "");
  EXPECT_NE(APIManager::passwd(), "");
  EXPECT_EQ(Scenes::Active(), "MyRoomScene");
}

TEST_F(Screens, ALostConnectionAtTheTitleBeginsItAnew) {
  server.post("demo/fail", {{"path", "raw/main_assets_hash"}, {"status", "500"}});
  Enter<TitleScene>();
  Play(60);
  ASSERT_TRUE(ErrorPopUpManager::IsOpenPopup());
  finger::Tap({640, 200});  // no way past the question
  EXPECT_EQ(Prefs().Text("ABHK"), "");
  finger::Key(SDLK_ESCAPE);
  Play(240);
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_NE(Prefs().Text("ABHK"), "");
}

TEST_F(Screens, AChangedListOfBundlesMakesTheNextStartFetchTheAtlases) {
  const std::string atlas = Paths::Cache() + "/atlas/some.zip";
  for (const char* listBefore : {"", "another"}) {
    WriteFile(atlas, "atlas");
    Prefs().Set("ABHK", listBefore);
    Enter<TitleScene>();
    Play(120);
    EXPECT_GT(Prefs().Text("ABHK").size(), 10u);
    EXPECT_EQ(fs::exists(atlas), !*listBefore) << listBefore;
  }
}

TEST_F(Screens, AFailureOnTheWayIntoTheParkLeadsBackToTheTitle) {
  server.post("demo/fail", {{"path", "tutorial/update"}, {"status", "500"}});
  Enter<TitleScene>();
  finger::Tap({640, 200});
  Play();
  finger::Tap(finger::Middle(FindObject("AgreeBtn")));
  Play(240);
  ASSERT_TRUE(ErrorPopUpManager::IsOpenPopup());
  finger::Tap(finger::Middle(FindObject("ErrorPopup(Clone)")->FindBelow("OkBtn")));
  Play(240);
  EXPECT_EQ(Scenes::Active(), "TitleScene");
  finger::Tap({640, 200});  // the terms are agreed, the account is there
  Play(400);
  EXPECT_EQ(Scenes::Active(), "MyRoomScene");
  EXPECT_EQ(AppSceneManager::CurrentSceneName(), "MyRoomScene");
}
