#include "scenario/player/adv_scene.h"

#include <fmt/format.h>

#include "app/game_const.h"
#include "app/unity_android.h"
#include "ui/touch_effect.h"

REGISTER(AdvPanel, AdvEngine::AdvPanelBase)
REGISTER(AdvScene, AppFw::SceneBase)
REGISTER(AdvRootPanel, AppFw::PanelBase)

Task AdvScene::DoAwake() {
  AudioManager::StopAll();
  UnityAndroid::ResetCallbackAll();
  if (Ref<TouchEffect> sparks = Find<TouchEffect>(WithHidden)) sparks->PlayTouchEffect = false;
  Reload();
  AudioManager::InitAudioVolume();
  co_await Until([this] { return advPanel->IsAnalys(); });
  co_await NextFrame();
}

void AdvScene::Reload() {
  const AdvInfo& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  advPanel->m_scenario = info.ScenariFileName;
  advPanel->voiceFlg = info.VoiceFlg;
  advPanel->type = info.Type;
  advPanel->Initialize();
}

Task AdvRootPanel::DoAwake() { co_await NextFrame(); }

Task AdvRootPanel::OnBusiness() { co_await NextFrame(); }

void AdvRootPanel::DoStart() {
  for (Ref<Object> child : GetObject().Children())
    if (Ref<AdvPanel> panel = child->Get<AdvPanel>()) m_advPanel = panel;
  m_menuWindow = Child("MenuWindow");
  m_menuWindow->SetActive(false);
  knobs.clear();
  using namespace Common::Global;
  for (auto [name, volume] : {std::pair{"BGM", &*m_BGMVolume}, {"SE", &*m_SEVolume}, {"Voice", &*m_VoiceVolume}}) {
    Ref<Object> slider = m_menuWindow->Child(fmt::format("Slider{}", name));
    knobs.push_back({slider->Get<Slider>(), slider->Get<Text>(fmt::format("{}Vol", name)), volume});
    knobs.back().slider->value = *volume;
  }
}

void AdvRootPanel::DoUpdate() {
  m_menuWindow->SetActive(m_menu);
  for (const Knob& knob : knobs) {
    *knob.volume = knob.slider->value;
    knob.label->text = fmt::format("{:.2f}", *knob.volume);
  }
}
