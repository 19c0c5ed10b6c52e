#pragma once
#include "app/engine.h"

// "2024/05/31 23:59まで". Where something has no end, master data name one of the last days of 2099.
inline std::string UntilText(DateTime end) {
  constexpr int kNever = 2099;
  return end.Year() < kNever ? end.Format("yyyy/MM/dd HH:mm") + "まで" : "期限なし";
}
