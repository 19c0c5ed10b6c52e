#include "ui/auto_label.h"

REGISTER(AutoLabel, Component)

std::string AutoLabel::GetText(int pattern) {
  return pattern >= 0 && pattern <= 3 ? "オート再生中" + std::string(std::size_t(pattern), '.') : "";
}

void AutoLabel::OnUpdate() {
  time_ += Clock::delta;
  if (time_ <= changeTime) return;
  time_ = 0;
  dots_ = (dots_ + 1) % 4;
  autoLabel->text = GetText(dots_);
}
