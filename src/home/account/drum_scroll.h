#pragma once
#include "app/engine.h"

// Beside a ScrollView: turns it into a drum of the numbers 1 to `max`.
class DrumScroll : public Component {
 public:
  FIELDS(max, size, num)
  int max = 0, num = 1;  // num: the number it stands on
  float size = 0;        // from one number to the next, as part of the way: 1 / (max - 1)

  // Shows `num`.
  void Default();

  // Rests on the nearest number, also while it turns.
  int SetNum();

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnEndDrag(const PointerEvent&) { isScroll = true; }

  bool isScroll = false;  // the finger has left it, and it still turns
};
