#include "scout/draw/scout_act_scene.h"

#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "home/shell/header_controller.h"
#include "scout/draw/scout_act_anime_manager.h"
#include "scout/draw/scout_act_ui.h"

REGISTER(ScoutActScene, AppFw::SceneBase)
REGISTER(ScoutActPanel, AppFw::PanelBase, SetScoutActStateWait, SetScoutActStateShow, SetScoutActStateFinal,
         OnSkipBtnClicked)

namespace {
// Makes the pictures of the whole show behind the loading screen, a few a frame.
Task PrepareScenery(Ref<Object> scene) {
  constexpr int kImagesPerFrame = 24;
  int seen = 0;
  for (Ref<Image> image : scene->Child("Canvas")->AllBelow<Image>(WithHidden)) {
    if (image->picture) image->picture->Prepare();
    if (++seen % kImagesPerFrame == 0) co_await NextFrame();
  }
}
}  // namespace

Task ScoutActScene::DoAwake() {
  StartTask(HeaderController::instance()->SetTitleUI("ScoutActScene"));
  UnityAndroid::ResetCallbackAll();
  if (!ScoutActInfo::Current().IsCoin()) AudioManager::StopAll();
  Answer<> sounds;
  AudioManager::PreLoadAdb("SE_Scout", sounds);
  co_await sounds;
  co_await PrepareScenery(GetObject());
}

void ScoutActScene::DoStart() { ScoutResultInfo = Scout::ScoutResultInfo(ScoutActInfo::Current()); }

void ScoutActScene::Initialize() {
  ScoutResultInfo = Scout::ScoutResultInfo(ScoutActInfo::Current());
  Ref<ScoutActPanel> panel = GetObject().GetBelow<ScoutActPanel>(WithHidden);
  panel->Initialize();
  panel->Show();
}

Task ScoutActPanel::DoAwake() { co_await NextFrame(); }

Task ScoutActPanel::OnBusiness() {
  if (ScoutActInfo::Current().Result.empty()) {  // opened without a draw
    ChangeScene<ScoutTopScene>();
    co_return;
  }
  Initialize();
  co_await NextFrame();
}

void ScoutActPanel::Initialize() {
  scoutActState = ScoutActState::WAIT;
  HeaderController::HideHeader();
  HeaderController::RestBackButton();  // the result before this show had given it an action
  scoutActAnimeManager->Init();
}

void ScoutActPanel::DoUpdate() {
  if (scoutActState != ScoutActState::SHOW) {
    fastFlg = true;
  } else if (fastFlg && Pointer::Released() && !Pointer::OverUi()) {
    scoutActAnimeManager->ShowScoutResult();
    fastFlg = false;
  }
}

void ScoutActPanel::setScoutActState(ScoutActState next) {
  const bool allowed = scoutActState == ScoutActState::NONE ? next == ScoutActState::WAIT
                                                            : next == ScoutActState::NONE || next >= scoutActState;
  if (!allowed) return;
  scoutActState = next;
  skipGo->SetActive(next != ScoutActState::NONE);
}

void ScoutActPanel::SetScoutActStateWait() { setScoutActState(ScoutActState::WAIT); }

void ScoutActPanel::SetScoutActStateFinal() { setScoutActState(ScoutActState::FINAL); }

void ScoutActPanel::SetScoutActStateShow() {
  setScoutActState(ScoutActState::SHOW);
  const ScoutActInfo& draw = ScoutActInfo::Current();
  if (draw.IsCoin()) return;
  AudioManager::Play("BGM_Park", "CMN_BGM_003");
  if (draw.GachaInfo->CardNum == 1)
    After(9, [] { Log::Debug("-----   単発タップ不可   -----"); });
  else
    After(11.5f, [] { Log::Debug("-----   10連タップ不可   -----"); });
}

void ScoutActPanel::OnSkipBtnClicked() {
  if (scoutActState >= ScoutActState::SHOW) {
    ResetScoutAct();
    scoutActAnimeManager->ResetScoutAct();
    scoutActAnimeManager->spineGenerateFlg = false;
    scoutActUI->OnFin();
  }
  skipGo->SetActive(false);
}

void ScoutActPanel::ResetScoutAct() {
  scoutActAnimeManager->SDSpineRemove();
  setScoutActState(ScoutActState::NONE);
}
