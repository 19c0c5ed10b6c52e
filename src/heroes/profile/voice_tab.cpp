#include "heroes/profile/voice_tab.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/common_utility.h"
#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "heroes/popups/unlock_conditions.h"
#include "heroes/profile/unlocks.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroProfileVoiceUI, Component, OnViewBtnClicked)
REGISTER(HeroProfileVoiceInfoUI, Component)

// ---- the tab --------------------------------------------------------------------------------------------------------
void HeroProfileVoiceUI::Initialize(std::uint32_t hero) {
  type = voiceType::ALL;
  heroID = hero;
  initializeVoice();
  initializePossessionBtnGo();
}

void HeroProfileVoiceUI::OnViewBtnClicked() {
  type = type == voiceType::ALL ? voiceType::GET_ONLY : voiceType::ALL;
  initializeVoice();
  initializePossessionBtnGo();
}

// What the player has stays in that list after its time is over.
void HeroProfileVoiceUI::initializeVoice() {
  std::vector<const DB::Voice*> voices;
  for (const DB::Voice& voice : TableManager<DB::Voice>::GetData())
    if (voice.unit_id == heroID && (type == voiceType::ALL ? Unlocks::IsOnOffer(voice) : bool(Unlocks::Of(voice))))
      voices.push_back(&voice);
  std::ranges::stable_sort(voices, {}, &DB::Voice::oreder_num);

  Ref<Object> content = VoiceScrollRect->content->GetObject();
  CommonUtility::DestroyAllChilds(content);
  for (const DB::Voice* voice : voices) Copy(VoiceTemplate, content)->Get<HeroProfileVoiceInfoUI>()->Initialize(*voice);
  empty->SetActive(voices.empty());
  TaskManager::StartCoroutine(ScrollToTop());
}

Task HeroProfileVoiceUI::ScrollToTop() {
  co_await NextFrame();  // the rows get their places with the next layout
  VoiceScrollRect->SetPosition({0, 1});
}

void HeroProfileVoiceUI::initializePossessionBtnGo() {
  UICommonUtility::ShowHideButton(PossessionOnlyBtnGo, type == voiceType::GET_ONLY);
}

// ---- a row ----------------------------------------------------------------------------------------------------------
void HeroProfileVoiceInfoUI::Initialize(const DB::Voice& voice) {
  voiceDB = &voice;
  userVoice = Unlocks::Of(voice);
  TitleText->text = voice.voice_name;
  LockGo->SetActive(!IsOpen());
  NewIconGo->SetActive(Unlocks::IsNew(userVoice));
  Get<Button>()->clicked.Set({this, &HeroProfileVoiceInfoUI::OnTapped});
}

void HeroProfileVoiceInfoUI::OnTapped() {
  if (!IsOpen())
    return PopUpManager::OpenPopUp<PopUpVoiceBloom>(PopUpManager::PopUpType::VoiceBloom)->Initialize(*voiceDB);
  Play();
  if (!Unlocks::IsNew(userVoice)) return;
  TaskManager::StartCoroutine(APIManager::Get("voice/played", {}, {}, {{"voice_id", voiceDB->id}}));
  NewIconGo->SetActive(false);
}

void HeroProfileVoiceInfoUI::Play() const {
  if (!oldCueName->empty()) AudioManager::Stop(*oldCueName);
  *oldCueName = voiceDB->cue_name;
  if (voiceDB->cue_name == "Sound_OnROM")
    AudioManager::PlayOnRom(voiceDB->cue_name, fmt::format("VO_CMN_{}", voiceDB->cue_id));
  else
    AudioManager::Play(voiceDB->cue_name, voiceDB->cue_id);
  if (Ref<Animator> speaker = Get<Animator>("Cell")) speaker->Play("In", 0, 0);
}
