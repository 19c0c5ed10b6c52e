#include "scenario/script/script_words.h"

#include <algorithm>
#include <cmath>

#include "app/texts.h"

namespace AdvEngine {
std::optional<float> ReadSeconds(std::string_view word) {
  const auto number = ToNumber<float>(word);
  if (!number) return std::nullopt;
  return std::clamp(*number, 0.f, kLongestHold);
}

float SpeedSeconds(std::string_view word) {
  if (word == "Low") return 1;
  if (word == "Normal") return .5f;
  if (word == "High") return .25f;
  return 0;
}

bool IsPlainName(std::string_view name) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-";
  return !name.empty() && name.find_first_not_of(plain) == name.npos;
}
}  // namespace AdvEngine
