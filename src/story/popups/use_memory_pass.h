#pragma once
#include "story/data/story_data.h"

class SoundPlayer;

// Popup UseMemoryPass: one pass opens an episode of an event that is over.
class UseMemoryPass : public Component {
 public:
  FIELDS(holdNumText, itemImage, warningObj, OkBtn, DisableBtn, soundPlayer)

  // The passes that the player has.
  static int Held();

  void Initialize(const EventStorySectionData& data);
  void OnOkBtn();
  void OnCancelBtn();

 private:
  // Goes on without the popup.
  static Task Use(Ref<UseMemoryPass> popup, std::int64_t story);

  Ref<Text> holdNumText;
  Ref<Image> itemImage;
  Ref<Object> warningObj, OkBtn, DisableBtn;
  Ref<SoundPlayer> soundPlayer;
  EventStorySectionData sectionData;
  bool clickBtn = false;  // it has been answered
};
