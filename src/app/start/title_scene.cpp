#include <algorithm>
#include "app/app_scene_manager.h"
#include "app/device.h"
#include "app/scene_base.h"
#include "app/scene_info_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "park/room/myroom_info.h"
#include "scenario/adv_info.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "ui/touch_effect.h"

// The screen to which every way back leads. It leaves nothing of the last game behind.
class TitleScene : public AppFw::SceneBase {
 public:
  FIELDS()

  Task DoAwake() override {
    if (auto header = HeaderController::instance()) StartTask(header->SetTitleUI("TitleScene"));
    if (auto tutorial = TutorialManager::instance()) tutorial->ErrorEvent();
    SceneInfoManager::GetSceneInfo<AdvInfo>().Init();  // a story that a failure has cut off was not read
    if (Ref<TouchEffect> sparks = Find<TouchEffect>(WithHidden))
      sparks->PlayTouchEffect = true;  // stories switch them off
    co_await NextFrame();
    AudioManager::StopAll();
    AudioManager::InitAudioVolume();
    AppSceneManager::SetCurrentSceneName();
    UnityAndroid::ResetCallbackAll();
    UnityAndroid::TitleStackCallback();
    SceneInfoManager::GetSceneInfo<MyroomInfo>().Init();
  }
};

// Long screens see more of the park at both sides instead of less sky and path.
class TitleCanvas : public Component {
 public:
  FIELDS(park)
  Ref<Rect> park;  // the picture with everything that stands in it
 protected:
  void OnUpdate() override {  // a window may change its shape
    bool wide = Utility::Device::CheckiPhoneX() || Utility::Device::CheckDeviceAspect();
    auto scaler = Get<CanvasScaler>();
    scaler->reference = wide ? Vec2{2000, 720} : Vec2{1280, 960};
    scaler->match = wide;
    float cover = std::max(1.f, Get<Rect>()->Size().x / park->size.x);
    park->GetObject().SetLocalScale({cover, cover, 1});
  }
};

// One of the heroes at the gate: greets now and then, each in a way of its own.
class TitleHero : public Component {
 public:
  FIELDS(greeting, first)
  std::string greeting = "wave";
  float first = 1;  // seconds until the first greeting
 protected:
  void OnStart() override { StartTask(Greet()); }

 private:
  Task Greet() {
    auto animator = Get<Animator>();
    for (float pause = first;; pause = Random::LookFloat(4, 9)) {
      animator->Play("normal");
      co_await Seconds(pause);
      animator->Play(greeting, 0, 0);
      co_await Until([animator] { return animator->State().time >= 1; });
    }
  }
};
REGISTER(TitleScene, AppFw::SceneBase)
REGISTER(TitleCanvas, Component)
REGISTER(TitleHero, Component)
