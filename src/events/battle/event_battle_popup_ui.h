#pragma once
#include "app/engine.h"

// Tickets have called an event's boss: fight now, or later?
class EventBattlePopupUI : public Component {
 public:
  FIELDS(detailText, posterImage, outSideButton)

  // Shows it. `repel` leads to the fight.
  void Initialize(std::int64_t event, std::int64_t quest, Callback<void()> repel);

  void OnRepelBtnClicked();

  // Also a tap outside, and the back key.
  void OnCloseBtnClicked();

 protected:
  void OnEnable() override;

 private:
  Task waitForClose();

  Ref<Text> detailText;
  Ref<Image> posterImage;
  Ref<Button> outSideButton;
  std::int64_t eventID = 0, questID = 0;
  Callback<void()> repelBtnCallback;
  bool isOpen = false;  // it waits for an answer, and holds the back key
};
