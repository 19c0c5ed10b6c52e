#include "home/menu/popup_option.h"

#include "app/game_const.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(PopupOption, Component, OnSoundBtnClicked, OnPreferenceBtnClicked, OnOthersBtnClicked, OnBGMVolumeChanged,
         OnSEVolumeChanged, OnVoiceVolumeChanged, OnTextSpeedValueChanged, OnPushNotificationOnBtnClicked,
         OnPushNotificationOffBtnClicked, OnBackToDefaultBtnClicked, OnOkBtnClicked, OnCancelBtnClicked,
         PlaySoundTestSE, StopSoundTestSE, PlaySoundTestVoice, OnPerformanceLowBtnClicked,
         OnPerformanceMediumBtnClicked, OnPerformanceHighBtnClicked)

using Performance = GameSetting::PerformanceSetting;
using PushFlag = GameSetting::PushNotificationFlag;

namespace {
// .29f * 100 is a little less than 29.
int Percent(float value) { return int(value * 100 + .0001f); }

void ShowPercent(Ref<Text> text, float value) { text->text = std::to_string(Percent(value)) + "%"; }
}  // namespace

void PopupOption::Initialize(Callback<void()> ok, Callback<void()> cancel) {
  isClick = false;
  cancelBtn->interactable = true;
  SettingValues = GameSetting::instance().GameSettingValues;
  onOkBtnClickCallback = ok;
  onCancelBtnCickCallback = cancel;
  PopUpManager::SetOutBtnAction({this, &PopupOption::OnCancelBtnClicked});
  UnityAndroid::ReleaseEscapeCallback();  // the back key is the cancel button: it brings the volumes back
  UnityAndroid::StackEscapeCallback({this, [this] {
    if (cancelBtn->interactable) cancelBtn->clicked();
  }});
  SetType(OptionType::SOUND);
}

void PopupOption::SetType(OptionType type) {
  optionType = type;
  Refresh();
}

void PopupOption::Refresh() {
  UICommonUtility::ShowHideButton(SoundBtnGo, optionType == OptionType::SOUND);
  UICommonUtility::ShowHideButton(OthersBtnGo, optionType == OptionType::OTHERS);
  SoundGo->SetActive(optionType == OptionType::SOUND);
  OthersGo->SetActive(optionType == OptionType::OTHERS);
  BGMSlider->SetSliderValue(SettingValues.BGMVolume());
  SESlider->SetSliderValue(SettingValues.SeVolume());
  VoiceSlider->SetSliderValue(SettingValues.VoiceVolume());
  TextSpeedSlider->SetSliderValue(SettingValues.TextSpeed());
  ShowPercent(BGMText, SettingValues.BGMVolume());
  ShowPercent(SEText, SettingValues.SeVolume());
  ShowPercent(VoiceText, SettingValues.VoiceVolume());
  ShowPercent(TextSpeedText, SettingValues.TextSpeed());
  SetPushNotification(SettingValues.PushNotification());
  SetPerformance(SettingValues.Performance());
  m_textSpeed = SettingValues.TextWaitSpeed();
  RestartSample();
}

// ---- sound ----------------------------------------------------------------------------------------------------------
void PopupOption::OnBGMVolumeChanged() {
  SettingValues.SetBGMVolume(BGMSlider->GetSliderValue());
  *Common::Global::m_BGMVolume = SettingValues.BGMVolume();
  ShowPercent(BGMText, SettingValues.BGMVolume());
  AudioManager::SetCategoryVolume(AudioManager::CategoryType::BGM_MasterV, SettingValues.BGMVolume());
}

void PopupOption::OnSEVolumeChanged() {
  SettingValues.SetSeVolume(SESlider->GetSliderValue());
  *Common::Global::m_SEVolume = SettingValues.SeVolume();
  ShowPercent(SEText, SettingValues.SeVolume());
  AudioManager::SetCategoryVolume(AudioManager::CategoryType::SE_MasterV, SettingValues.SeVolume());
}

void PopupOption::OnVoiceVolumeChanged() {
  SettingValues.SetVoiceVolume(VoiceSlider->GetSliderValue());
  *Common::Global::m_VoiceVolume = SettingValues.VoiceVolume();
  ShowPercent(VoiceText, SettingValues.VoiceVolume());
  AudioManager::SetCategoryVolume(AudioManager::CategoryType::VO_MasterV, SettingValues.VoiceVolume());
}

void PopupOption::PlaySoundTestSE() { AudioManager::Play("SE_Common", "SE_Option_SE"); }

void PopupOption::StopSoundTestSE() { AudioManager::Stop("SE_Common"); }

void PopupOption::PlaySoundTestVoice() { AudioManager::Play("VO_CMN", "VO_CMN_003"); }

void PopupOption::SetPerformance(Performance level) {
  SettingValues.performance = level;
  const Ref<Object> buttons[] = {PerformanceLowGo, PerformanceMediumGo, PerformanceHighGo};
  for (Performance each : AllOf<Performance>())
    if (buttons[int(each)]) UICommonUtility::ShowHideButton(buttons[int(each)], each == level);
}

void PopupOption::OnPerformanceLowBtnClicked() { SetPerformance(Performance::LOW); }

void PopupOption::OnPerformanceMediumBtnClicked() { SetPerformance(Performance::MEDIUM); }

void PopupOption::OnPerformanceHighBtnClicked() { SetPerformance(Performance::HIGH); }

// ---- others ---------------------------------------------------------------------------------------------------------
void PopupOption::SetPushNotification(PushFlag flag) {
  SettingValues.pushNotification = flag;
  UICommonUtility::ShowHideButton(PushNotificationOnGo, flag == PushFlag::ON);
  UICommonUtility::ShowHideButton(PushNotificationOffGo, flag == PushFlag::OFF);
}

void PopupOption::OnPushNotificationOnBtnClicked() { SetPushNotification(PushFlag::ON); }

void PopupOption::OnPushNotificationOffBtnClicked() { SetPushNotification(PushFlag::OFF); }

void PopupOption::OnTextSpeedValueChanged() {
  SettingValues.SetTextSpeed(TextSpeedSlider->GetSliderValue());
  ShowPercent(TextSpeedText, SettingValues.TextSpeed());
  SetTextSpeed();
}

void PopupOption::SetTextSpeed() {
  const int p = Percent(SettingValues.TextSpeed());
  if (p >= 100)
    m_textSpeed = 0;  // the whole text at once
  else if (p >= 99)
    m_textSpeed = MaxTextSpeed;
  else if (p >= 50)
    m_textSpeed = DefaultTextSpeed + (MaxTextSpeed - DefaultTextSpeed) * float(p - 50) / 48;
  else if (p >= 2)
    m_textSpeed = minTextSpeed + (DefaultTextSpeed - minTextSpeed) * float(p) / 48;
  else
    m_textSpeed = minTextSpeed;
  SettingValues.SetTextWaitSpeed(m_textSpeed);
  RestartSample();
}

void PopupOption::RestartSample() {
  isSampleText = true;
  SampleText->visible = 0;
  m_speedCnt = m_timeElapsed = 0;
}

void PopupOption::OnUpdate() {
  m_speedCnt += Clock::unscaledDelta;
  m_timeElapsed += Clock::unscaledDelta;
  if (m_timeElapsed < Common::Global::m_fs) return;
  m_timeElapsed = 0;
  if (optionType != OptionType::OTHERS || !isSampleText || m_speedCnt < m_textSpeed + .02f) return;
  m_speedCnt = 0;
  const int length = SampleText->Characters();
  if (SampleText->visible >= length)
    isSampleText = false;
  else
    SampleText->visible = m_textSpeed == 0 ? length : SampleText->visible + 1;
}

// ---- the end --------------------------------------------------------------------------------------------------------
void PopupOption::OnBackToDefaultBtnClicked() {
  switch (optionType) {
    case OptionType::SOUND: SettingValues.SoundBackToDefault(); break;
    case OptionType::PREFERENCE: SettingValues.PreferenceBackToDefault(); break;
    case OptionType::OTHERS: SettingValues.OthersBackToDefault(); break;
  }
  Refresh();
}

void PopupOption::OnOkBtnClicked() {
  if (std::exchange(isClick, true)) return;
  StopSoundTestSE();
  GameSetting::instance().GameSettingValues = SettingValues;
  GameSetting::instance().Save();
  AudioManager::InitAudioVolume();
  onOkBtnClickCallback();
}

void PopupOption::OnCancelBtnClicked() {
  if (std::exchange(isClick, true)) return;
  cancelBtn->interactable = false;
  StopSoundTestSE();
  AudioManager::InitAudioVolume();  // the saved ones again
  onCancelBtnCickCallback();
}
