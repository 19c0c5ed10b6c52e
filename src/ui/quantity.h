#pragma once
#include "app/engine.h"

// How many the player wants: a number between a minus and a plus button, from 1 upwards. The buttons have the children
// "On" and "Off".
class Quantity {
 public:
  // Starts over with 1. allowed: whether it may be so many. changed: after each step.
  void Begin(Callback<bool(int count)> allowed, Callback<void()> changed);

  int Count() const { return count_; }

  // One more, one fewer. False: that is not allowed, and nothing has changed.
  bool Raise();
  bool Lower();

  // Writes the number, and lights the buttons that can be used.
  void Show(Ref<Text> number, Ref<Object> minus, Ref<Object> plus) const;

 private:
  bool CanRaise() const { return allowed_(count_ + 1); }

  Callback<bool(int)> allowed_;
  Callback<void()> changed_;
  int count_ = 1;
};
