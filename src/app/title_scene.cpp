#include "app/app_scene_manager.h"
#include "app/device.h"
#include "app/scene_base.h"
#include "app/scene_info_manager.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "home/header_controller.h"
#include "park/room/myroom_info.h"
#include "scenario/tutorial_manager.h"

// The screen to which every way back leads. It leaves nothing of the last game behind.
class TitleScene : public AppFw::SceneBase {
 public:
  FIELDS()
  Task DoAwake() override {
    if (auto header = HeaderController::instance()) StartTask(header->SetTitleUI("TitleScene"));
    if (auto tutorial = TutorialManager::instance()) tutorial->ErrorEvent();
    co_await NextFrame();
    AudioManager::StopAll();
    AudioManager::InitAudioVolume();
    AppSceneManager::SetCurrentSceneName();
    *UnityAndroid::CacheClearCompletion = false;
    UnityAndroid::ResetCallbackAll();
    UnityAndroid::TitleStackCallback();
    SceneInfoManager::GetSceneInfo<MyroomInfo>().Init();
  }
};

// More room at the sides on long screens.
class TitleCanvas : public Component {
 public:
  FIELDS()
 protected:
  void OnStart() override {
    if (!Utility::Device::CheckiPhoneX() && !Utility::Device::CheckDeviceAspect()) return;
    if (auto scaler = Get<CanvasScaler>()) scaler->reference = {2000, 720};
  }
};
REGISTER(TitleScene, AppFw::SceneBase)
REGISTER(TitleCanvas, Component)
