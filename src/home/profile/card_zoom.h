#pragma once
#include "app/engine.h"

// A large card that a tap brings to the middle of the screen. All else darkens and rests until the next tap, or the
// back key, has put it back. The animator has the states "Rest", "In" and "Out".
class CardZoom : public Component {
 public:
  FIELDS()

  // Forward, or back.
  void Turn();

  // Back, at once.
  void Reset();

  bool IsForward() const { return forward_; }

 protected:
  void OnDisable() override;

 private:
  void Set(bool forward);

  bool forward_ = false;
};
