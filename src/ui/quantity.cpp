#include "ui/quantity.h"

#include "ui/ui_common_utility.h"

void Quantity::Begin(Callback<bool(int)> allowed, Callback<void()> changed) {
  allowed_ = allowed;
  changed_ = changed;
  count_ = 1;
}

bool Quantity::Raise() {
  if (!CanRaise()) return false;
  ++count_;
  changed_();
  return true;
}

bool Quantity::Lower() {
  if (count_ <= 1) return false;
  --count_;
  changed_();
  return true;
}

void Quantity::Show(Ref<Text> number, Ref<Object> minus, Ref<Object> plus) const {
  number->text = std::to_string(count_);
  UICommonUtility::ShowHideButton(minus, count_ > 1);
  UICommonUtility::ShowHideButton(plus, CanRaise());
}
