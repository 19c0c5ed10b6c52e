#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// The voice tab: what the hero can say, all of it or only what the player has.
class HeroProfileVoiceUI : public Component {
 public:
  MEMBER_ENUM(voiceType, ALL, GET_ONLY)
  FIELDS(VoiceTemplate, VoiceScrollRect, PossessionOnlyBtnGo, empty)
  void Initialize(std::uint32_t heroID);

  // Between all and only the player's.
  void OnViewBtnClicked();

 private:
  void initializeVoice();
  void initializePossessionBtnGo();
  Task ScrollToTop();

  Ref<Object> VoiceTemplate, PossessionOnlyBtnGo;
  Ref<Object> empty;  // shown in place of rows
  Ref<ScrollView> VoiceScrollRect;
  voiceType type = voiceType::ALL;
  std::uint32_t heroID = 0;
};

// The row of a voice. A tap plays it, or tells what opens it.
class HeroProfileVoiceInfoUI : public Component {
 public:
  FIELDS(TitleText, NewIconGo, LockGo)
  void Initialize(const DB::Voice&);

  bool IsOpen() const { return userVoice != nullptr; }

 private:
  void OnTapped();
  void Play() const;

  static inline Lasting<std::string> oldCueName;  // the sheet of the voice that any row has played last

  Ref<Text> TitleText;
  Ref<Object> NewIconGo, LockGo;
  const DB::Voice* voiceDB = nullptr;
  const DB::UserVoice* userVoice = nullptr;
};
