#include "scenario/script/script_words.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace AdvEngine {
namespace {
template <class Number>
std::optional<Number> ReadWhole(std::string_view word) {
  Number number{};
  const char* end = word.data() + word.size();
  const auto read = std::from_chars(word.data(), end, number);
  if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
  return number;
}
}  // namespace

std::optional<float> ReadNumber(std::string_view word) {
  const auto number = ReadWhole<float>(word);
  return number && std::isfinite(*number) ? number : std::nullopt;
}

std::optional<int> ReadWholeNumber(std::string_view word) { return ReadWhole<int>(word); }

std::optional<float> ReadSeconds(std::string_view word) {
  const auto number = ReadNumber(word);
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

std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with) {
  std::string result;
  for (std::size_t at; !part.empty() && (at = text.find(part)) != text.npos; text.remove_prefix(at + part.size()))
    result.append(text.substr(0, at)).append(with);
  return result.append(text);
}
}  // namespace AdvEngine
