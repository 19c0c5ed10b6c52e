#include "app/game_setting.h"

REGISTER(GameSetting::SettingValues, void)

namespace {
constexpr const char* preference = "GameSetting";
constexpr float slowestText = .01f;
}  // namespace

void GameSetting::SettingValues::SetBGMVolume(float v) { bgmVolume = GetRange(v, 0.f, 1.f); }

void GameSetting::SettingValues::SetSeVolume(float v) { seVolume = GetRange(v, 0.f, 1.f); }

void GameSetting::SettingValues::SetVoiceVolume(float v) { voiceVolume = GetRange(v, 0.f, 1.f); }

void GameSetting::SettingValues::SetTextSpeed(float v) { textSpeed = GetRange(v, slowestText, 1.f); }

void GameSetting::SettingValues::SetTextWaitSpeed(float v) { textWaitSpeed = GetRange(v, 0.f, 1.f); }

void GameSetting::SettingValues::SoundBackToDefault() {
  SettingValues d;
  bgmVolume = d.bgmVolume;
  seVolume = d.seVolume;
  voiceVolume = d.voiceVolume;
}

void GameSetting::SettingValues::PreferenceBackToDefault() { performance = SettingValues().performance; }

// textWaitSpeed follows textSpeed in the options.
void GameSetting::SettingValues::OthersBackToDefault() {
  textSpeed = SettingValues().textSpeed;
  pushNotification = SettingValues().pushNotification;
}

void GameSetting::SettingValues::AllBackToDefault() {
  SoundBackToDefault();
  PreferenceBackToDefault();
  OthersBackToDefault();
}

void GameSetting::Load() {
  if (Prefs().Has(preference)) Json::Into(GameSettingValues, Prefs().Text(preference));
}

void GameSetting::Save() {
  Prefs().Set(preference, Json::Write(GameSettingValues));
  Prefs().Save();
}
