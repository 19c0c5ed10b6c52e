// Small scenes and components that each try one thing out.
#include <fmt/format.h>
#include <unistd.h>
#include <fstream>

#include "app/scene_base.h"
#include "assetfw/brisklet.h"
#include "assets/asset_bundle_manager.h"
#include "net/api_manager.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "park/room/deco_decoration.h"
#include "tools/menu/developer_scene.h"
#include "tools/trials/memory_label.h"
#include "ui/blur_post_effect.h"

std::string MemoryLabel() {
  double all = 0, resident = 0;  // pages
  std::ifstream("/proc/self/statm") >> all >> resident;
  return fmt::format("\n memory : {:.1f} MB byte used", resident * double(getpagesize()) / 1024 / 1024);
}

namespace {
std::string TestFile() { return Paths::Cache() + "/test.txt"; }

// In rows of ten, each in the costume of the room.
void ShowHeroes(Ref<Object> stage) {
  constexpr int kInRow = 10;
  auto place = [](Ref<Object> figure, int index) {
    figure->SetLocalPosition({1.15f * (float(index % kInRow) - 4.5f), .9f - 1.9f * float(index / kInRow), 0});
    figure->SetLocalScale({.8f, .8f, 1});
    figure->SetActive(true);
  };
  int index = 0;
  for (const DB::UserUnit* hero : OwnRows<DB::UserUnit>())
    if (const DB::Dress* dress = TableManager<DB::Dress>::Get(hero->dress_myroom_id))
      AssetBundleManager::GetMyRoomSpine(index++, dress->spine_id, stage, {stage, place});
}
}  // namespace

// The player's heroes as the data store has them.
class TestScene1 : public DefaultScene {
 public:
  FIELDS()

  Task DoAwake() override {
    Log::Debug(std::to_string(OwnRows<DB::UserUnit>().size()));
    ShowHeroes(GetObject());
    co_await NextFrame();
  }
};

// The same after asking the server.
class TestScene2 : public DefaultScene {
 public:
  FIELDS()

  Task DoAwake() override {
    co_await APIManager::Get("my_room/get", {this, [this] { ShowHeroes(GetObject()); }});
    co_await NextFrame();
  }
};

// Loads all actors, lets them go, and fetches the master data three times, with the memory in view.
class PerformanceTestScene : public Component {
 public:
  FIELDS(label)
  Ref<Text> label;
  bool finish = false;

 protected:
  void OnStart() override { StartTask(Run()); }

  void OnUpdate() override { label->text = MemoryLabel() + (finish ? "\nTrue" : "\nFalse"); }

 private:
  Task Run() {
    constexpr std::pair<int, int> kActors[] = {{101, 112}, {201, 205}, {301, 304}, {401, 404},
                                               {501, 503}, {601, 603}, {701, 702}, {801, 804}};
    const Callback<void()> arrived{this, [this] { --remaining_; }};
    for (auto [first, last] : kActors) {
      for (int actor = first; actor <= last; ++actor) {
        ++remaining_;
        const auto path =
            fmt::format("Assets/AssetBundle/Images/Adv/ActorDatas/Adv_Chara{0}/Adv_Chara{0}.prefab", actor);
        AssetBundleManager::GetAny(path, {this, [arrived](Ref<Asset>) { arrived(); }}, arrived);
        co_await NextFrame();
      }
    }
    while (remaining_ > 0) {
      Log::Debug(std::to_string(remaining_));
      co_await NextFrame();
    }
    Brisklet::AssetBundle_UnloadOnMemoryAssetBundles();
    for (int times = 0; times < 3; ++times) co_await APIManager::Get("db/master_data");
    finish = true;
    Log::Debug("finish");
  }

  int remaining_ = 0;
};

// Shows an effect out of a bundle.
class AssetTest : public Component {
 public:
  FIELDS()

 protected:
  void OnEnable() override { StartTask(Load()); }

 private:
  Task Load() {
    co_await AssetBundleManager::LoadObject(
        "Assets/AssetBundle/Effects/Battle/Prefabs/Enemies/Ef_Enemy_Fire_Red.prefab", GetObject());
  }
};

// Writes a file into the cache folder…
class AudioTestScene : public DefaultScene {
 public:
  FIELDS()

  void DoStart() override { WriteFile(TestFile(), "test text"); }
};

// …which this reads into the log.
class AudioTestPanel : public DefaultPanel {
 public:
  FIELDS()

  void LoadFile() {
    const auto text = ReadFile(TestFile());
    if (!text) return Log::Error("there is no " + TestFile());
    Log::Debug(*text);
  }
};

// A page whose links send messages to the program.
class WebViewPanel : public Component {
 public:
  FIELDS()

 protected:
  void OnStart() override { StartTask(ShowPage()); }

 private:
  Task ShowPage() {
    co_await Until([] { return *AppFw::SceneBase::isInitializeScene; });  // it would hide the popup of a failed login
    const std::string file = Paths::Data() + "/sample.html";
    WriteFile(file, "<p>Hello!</p><p><a href=\"app:hoge\">hoge</a></p><p><a href=\"app:fuga\">fuga</a></p>");
    const Ref<WebView> view = Object::Create("WebView")->Add<WebView>();
    view->message.Add({this, [](const std::string& text) { Log::Debug("Call from Web view : " + text); }});
    view->Load("file://" + file);
    view->SetVisible(true);
    view->SetMargins(10, 100, 10, 10);
  }
};

// Switches a camera's blur on and off.
class TestBlurUI : public Component {
 public:
  FIELDS(setting)
  Ref<BlurPostEffectSetting> setting;

  void OnOnOffBtnClicked() { setting->SetEnabled(!setting->Enabled()); }
};

namespace Test {
// Notes which piece of furniture its box touches.
class TriggerEventTest : public Component {
 public:
  FIELDS()
  Ref<Deco::Decoration> touchingOther;

 protected:
  void OnStart() override {
    const Ref<FloorBox> box = Get<FloorBox>();
    box->trigger = true;
    box->entered.Add({this, &TriggerEventTest::OnTouch});
    box->stayed.Add({this, &TriggerEventTest::OnTouch});
    box->exited.Add({this, &TriggerEventTest::OnLeave});
  }

 private:
  void OnTouch(Ref<FloorBox> other) {
    Log::Debug("touches " + other->GetObject().name);
    touchingOther = other->GetObject().GetAbove<Deco::Decoration>();
  }

  void OnLeave(Ref<FloorBox> other) {
    Log::Debug("leaves " + (other ? other->GetObject().name : "what has gone"));
    touchingOther = {};
  }
};
}  // namespace Test

// Sends its walker to a fixed point.
class TestNavMesh : public Component {
 public:
  FIELDS()

 protected:
  void OnStart() override {
    const Ref<Walker> walker = Get<Walker>();
    const Vec3 from = GetObject().Position();
    Path path;
    if (Floor::FindPath({from.x, from.z}, {5, 1}, walker->radius, path) != PathStatus::invalid) walker->SetPath(path);
  }
};

REGISTER(TestScene1, DefaultScene)
REGISTER(TestScene2, DefaultScene)
REGISTER(PerformanceTestScene, Component)
REGISTER(AssetTest, Component)
REGISTER(AudioTestScene, DefaultScene)
REGISTER(AudioTestPanel, DefaultPanel, LoadFile)
REGISTER(WebViewPanel, Component)
REGISTER(TestBlurUI, Component, OnOnOffBtnClicked)
REGISTER(Test::TriggerEventTest, Component)
REGISTER(TestNavMesh, Component)
