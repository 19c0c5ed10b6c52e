#pragma once
#include <fmt/format.h>

#include "app/const.h"

// "300 → 120", the second in blue: what is held, before and after paying or receiving.
inline std::string ChangeText(std::int64_t before, std::int64_t after) {
  return fmt::format("{} → <color={}>{}</color>", before, Utility::Const::USE_COLOR, after);
}
