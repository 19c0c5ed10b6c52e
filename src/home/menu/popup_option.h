#pragma once
#include "app/game_setting.h"
#include "ui/image_slider.h"

// Popup Option: volumes, speed of texts, notifications. It changes a copy of the settings; OK keeps it. What one hears
// follows the sliders at once.
class PopupOption : public Component {
 public:
  MEMBER_ENUM(OptionType, SOUND, PREFERENCE, OTHERS)
  FIELDS(SoundGo, OthersGo, SoundBtnGo, OthersBtnGo, BGMText, SEText, VoiceText, TextSpeedText, BGMSlider, SESlider,
         VoiceSlider, TextSpeedSlider, PushNotificationOnGo, PushNotificationOffGo, cancelBtn, SampleText, minTextSpeed,
         DefaultTextSpeed, MaxTextSpeed, PerformanceLowGo, PerformanceMediumGo, PerformanceHighGo)

  // Right after it was opened.
  void Initialize(Callback<void()> ok = {}, Callback<void()> cancel = {});

  void SetType(OptionType);

  void OnSoundBtnClicked() { SetType(OptionType::SOUND); }

  void OnPreferenceBtnClicked() { SetType(OptionType::PREFERENCE); }

  void OnOthersBtnClicked() { SetType(OptionType::OTHERS); }

  void OnBGMVolumeChanged();
  void OnSEVolumeChanged();
  void OnVoiceVolumeChanged();
  void OnTextSpeedValueChanged();
  void OnPushNotificationOnBtnClicked();
  void OnPushNotificationOffBtnClicked();

  // The page PREFERENCE has no tab: nothing in the game reads its setting.
  void OnPerformanceLowBtnClicked();
  void OnPerformanceMediumBtnClicked();
  void OnPerformanceHighBtnClicked();

  // Of this page.
  void OnBackToDefaultBtnClicked();

  void OnOkBtnClicked();
  void OnCancelBtnClicked();
  void PlaySoundTestSE();
  void StopSoundTestSE();
  void PlaySoundTestVoice();

 protected:
  void OnUpdate() override;

 private:
  void Refresh();
  void SetPerformance(GameSetting::PerformanceSetting level);
  void SetPushNotification(GameSetting::PushNotificationFlag flag);
  void SetTextSpeed();
  void RestartSample();

  Ref<Object> SoundGo, OthersGo, SoundBtnGo, OthersBtnGo;  // the pages and their tabs
  Ref<Text> BGMText, SEText, VoiceText, TextSpeedText;
  Ref<ImageSlider> BGMSlider, SESlider, VoiceSlider, TextSpeedSlider;
  Ref<Object> PushNotificationOnGo, PushNotificationOffGo;
  Ref<Object> PerformanceLowGo, PerformanceMediumGo, PerformanceHighGo;  // may be absent
  Ref<Button> cancelBtn;
  Ref<Text> SampleText;
  float minTextSpeed = .2f, DefaultTextSpeed = .086f, MaxTextSpeed = .02f;  // seconds a character at 1 %, 50 % and 99 %

  OptionType optionType = OptionType::SOUND;
  GameSetting::SettingValues SettingValues;
  Callback<void()> onOkBtnClickCallback, onCancelBtnCickCallback;
  bool isClick = false;       // OK or cancel has been pressed
  bool isSampleText = false;  // the sample is being written
  float m_textSpeed = 0, m_speedCnt = 0, m_timeElapsed = 0;
};
