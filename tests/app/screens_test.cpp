// The order in which scenes and panels start, change and go.
#include <gtest/gtest.h>
#include <filesystem>
#include "app/app_scene_manager.h"
#include "app/panel_base.h"
#include "app/task_manager.h"
#include "neighbours.h"

static Lasting<std::string> notes;
static Lasting<std::vector<std::string>> replies;        // of the logins; when all are used the last one again
void Note(std::string what) { *notes += (notes->empty() ? "" : " ") + what; }
std::string NextReply() {
  std::string reply = replies->empty() ? "" : replies->front();
  if (replies->size() > 1) replies->erase(replies->begin());
  return reply;
}

namespace {
constexpr const char* login = R"({"user_id":100000003,"server_time":1588302000,"version_code":1,"master_version":"1.0"})";
constexpr const char* nextDay = R"({"user_id":100000003,"server_time":1588388400,"version_code":1,"master_version":"1.0"})";
constexpr const char* outdated = R"({"user_id":100000003,"server_time":1588302000,"version_code":3,"master_version":"1.0"})";

std::string Told() { return std::exchange(*notes, ""); }
void Play(int frames = 30) { for (int i = 0; i < frames; ++i) Loop::Step(1 / 60.); }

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
  FIELDS(name, slow)
  std::string name;
  int slow = 1;                                          // frames of its way in
  int updates = 0;
  Task DoAwake() override { Note(name + ".DoAwake"); co_await NextFrame(); }
  Task OnBusiness() override { Note(name + ".OnBusiness"); co_return; }
  Task HookOnShow() override { Note(name + ".HookOnShow"); co_await Frames(slow); }
  Task HookOnHide() override { Note(name + ".HookOnHide"); co_return; }
  void DoStart() override { Note(name + ".DoStart"); }
  void DoUpdate() override { ++updates; }
};

struct Screens : testing::Test {
  static void SetUpTestSuite() {
    namespace fs = std::filesystem;
    fs::path folder = fs::path(testing::TempDir()) / "funfair-screens";
    fs::create_directories(folder / "scenes");
    setenv("RESOURCES", folder.c_str(), 1);
    auto scene = [&](std::string name, std::string content) { WriteFile((folder / "scenes" / (name + ".xml")).string(), "<scene>" + content + "</scene>"); };
    scene("ParkScene", R"(<object name="Park"><ParkScene/></object><object name="Panels"><Rect/>
      <object name="Map"><Rect/><NotingPanel name="Map"/>
        <object name="Pin"><Rect/><NotingPanel name="Pin"/></object><object name="Frame"><Rect/><NotingPanel name="Frame" dontInvisible="true"/></object></object>
      <object name="List" active="false"><Rect/><NotingPanel name="List"/></object></object>)");
    for (std::string name : {"Show", "OnTop"}) scene(name + "Scene", "<object name=\"" + name + "\"><" + name + "Scene/></object>");
    scene("ReloadScene", "<object name=\"Reload\"><ReloadScene/></object>");
  }
  Screens() { Paths::Use(testing::TempDir() + "/funfair-app"); *replies = {login}; }
  ~Screens() override { Loop::Reset(); RemoveFile(testing::TempDir() + "/funfair-app"); }
  Ref<NotingPanel> Panel(const char* name) { return FindObject(name, WithHidden)->Get<NotingPanel>(); }
};
}  // namespace
REGISTER(Noting, AppFw::SceneBase)
REGISTER(ParkScene, Noting)
REGISTER(ShowScene, Noting)
REGISTER(OnTopScene, Noting)
REGISTER(NotingPanel, AppFw::PanelBase)

TEST_F(Screens, ASceneLoadsItsDataThenItsPanelsThenShows) {
  AppSceneManager::ChangeScene<ShowScene>();
  Play();
  EXPECT_EQ(Told(), "show LIGHTWEIGHT_LOADING master data user/login Show.DoAwake hide Show.DoStart hide");
  AppSceneManager::ChangeScene<ParkScene>();
  Play();
  EXPECT_EQ(Told(), "show LIGHTWEIGHT_LOADING user/login Park.DoAwake hide Park.DoStart Map.DoAwake Pin.DoAwake Frame.DoAwake "
                    "hide Map.OnBusiness Pin.OnBusiness Frame.OnBusiness Map.HookOnShow Pin.HookOnShow Frame.HookOnShow");
}
