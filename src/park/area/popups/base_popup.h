#pragma once
#include "app/engine.h"

namespace Common {
// Content that is shown and hidden as a whole.
class BasePopup : public Component {
 public:
  FIELDS()

  void Show() { GetObject().SetActive(true); }

  void Hide() { GetObject().SetActive(false); }
};

// Plays "In" or "Out" on the animator beside it. On an inactive object `complete` never runs.
class PopUpAnimation : public Component {
 public:
  FIELDS()

  // Switches an inactive object on.
  void Show(Callback<void()> complete = {});

  void Hide(Callback<void()> complete = {});

 private:
  void Play(const char* state, Callback<void()> complete);
  Task Wait(Callback<void()> complete);
};
}  // namespace Common
