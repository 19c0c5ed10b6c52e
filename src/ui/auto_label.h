#pragma once
#include "app/engine.h"

// "オート再生中...".
class AutoLabel : public Component {
 public:
  FIELDS(autoLabel, changeTime)
  Ref<Text> autoLabel;
  float changeTime = 1;

  // With so many dots, 0 to 3; else "".
  static std::string GetText(int pattern);

 protected:
  void OnUpdate() override;

 private:
  float time_ = 0;
  int dots_ = 0;
};
