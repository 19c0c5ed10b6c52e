#pragma once
#include "app/engine.h"

// After a defeat: fight on for diamonds, or give up. A hidden part of the battle's display.
class BattleContinueUI : public Component {
 public:
  FIELDS()

  // Shows the offer. The first comes when the server has taken the diamonds, the second after a refusal.
  void Initialize(Callback<void()> onOkBtnClickCallback, Callback<void()> onCancelBtnClickedCallback);
};
