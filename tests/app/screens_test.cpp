// The order in which scenes and panels start, change and go.
#include <gtest/gtest.h>
#include <filesystem>
#include "app/app_scene_manager.h"
#include "app/panel_base.h"
#include "app/task_manager.h"
#include "neighbours.h"
#include "net/api_manager.h"
#include "net/error_pop_up_manager.h"
#include "support/demo_server.h"

static Lasting<std::string> notes;
void Note(std::string what) { *notes += (notes->empty() ? "" : " ") + what; }

namespace {
namespace fs = std::filesystem;
const std::string resources = testing::TempDir() + "/funfair-screens", data = testing::TempDir() + "/funfair-app";

std::string Told() { return std::exchange(*notes, ""); }
void Play(int frames = 60) { for (int i = 0; i < frames; ++i) Loop::Step(1 / 60.); }

struct Noting : AppFw::SceneBase {
  FIELDS()
  std::string Name() { return GetObject().name; }
  Task DoAwake() override { Note(Name() + ".DoAwake"); co_await Frames(2); }
  void DoStart() override { Note(Name() + ".DoStart"); }
};
struct ParkScene : Noting { FIELDS() };
struct ShowScene : Noting { FIELDS() };
struct OnTopScene : Noting { FIELDS() };

struct NotingPanel : AppFw::PanelBase {
  FIELDS(name, way)
  std::string name;
  int way = 1;                                           // frames of its way in
  int updates = 0;
  Task DoAwake() override { Note(name + ".DoAwake"); co_await NextFrame(); }
  Task OnBusiness() override { Note(name + ".OnBusiness"); co_return; }
  Task HookOnShow() override { Note(name + ".HookOnShow"); co_await Frames(way); }
  Task HookOnHide() override { Note(name + ".HookOnHide"); co_return; }
  void DoStart() override { Note(name + ".DoStart"); }
  void DoUpdate() override { ++updates; }
};

struct Screens : testing::Test {
  static void SetUpTestSuite() {                         // the program's own resources, and the scenes of these tests
    fs::remove_all(resources);
    fs::create_directories(resources + "/scenes");
    for (auto& entry : fs::directory_iterator("resources"))
      if (entry.path().filename() != "scenes") fs::create_symlink(fs::absolute(entry.path()), resources / entry.path().filename());
    auto scene = [](std::string name, std::string content) { WriteFile(resources + "/scenes/" + name + ".xml", "<scene>" + content + "</scene>"); };
    scene("ParkScene", R"(<object name="Park"><ParkScene/></object><object name="Panels"><Rect/>
      <object name="Map"><Rect/><NotingPanel name="Map"/><object name="Pins"><Rect/><NotingPanel name="Pins" dontInvisible="true"/></object></object>
      <object name="List" active="false"><Rect/><NotingPanel name="List"/><object name="Row"><Rect/><NotingPanel name="Row"/></object></object></object>)");
    scene("ShowScene", R"(<object name="Show"><ShowScene/></object>)");
    scene("OnTopScene", R"(<object name="OnTop"><OnTopScene/></object>)");
    scene("ReloadScene", R"(<object name="Reload"><ReloadScene/></object>)");
    setenv("RESOURCES", resources.c_str(), 1);
  }
  Screens() {
    Paths::Use(data);
    Config::Set("server", server.url());
    Config::Set("assets", server.url());
    *AppFw::SceneBase::hasMasterData = true;
  }
  ~Screens() override {
    Loop::Reset();
    fs::remove_all(data);
  }
  template <class T> void Enter() {
    AppSceneManager::ChangeScene<T>();
    Play();
  }
  Ref<NotingPanel> Panel(const char* name) { return FindObject(name, WithHidden)->Get<NotingPanel>(); }
  DemoServer server;
};
}  // namespace
REGISTER(Noting, AppFw::SceneBase)
REGISTER(ParkScene, Noting)
REGISTER(ShowScene, Noting)
REGISTER(OnTopScene, Noting)
REGISTER(NotingPanel, AppFw::PanelBase)

TEST_F(Screens, ASceneLogsInLoadsAndStarts) {
  Enter<ShowScene>();
  EXPECT_EQ(Told(), "");
}
