#pragma once
#include <charconv>
#include <cmath>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Small work on texts. Cutting a text into pieces, and counting its characters: engine/data.h.

inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Only the letters A to Z change.
std::string LowerCase(std::string_view text);
std::string UpperCase(std::string_view text);

// What has been put in is not searched again. An empty part is found nowhere.
std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with);

// Without blanks, tabs and line breaks at its ends.
std::string Trimmed(std::string_view text);

std::string Joined(const std::vector<std::string>& pieces, std::string_view between);

// The first whole number anywhere in the text; 0 when it has none.
std::int64_t FirstNumberIn(std::string_view text);

// None unless all of the text is a finite decimal number that fits the type.
template <class Number>
std::optional<Number> ToNumber(std::string_view text) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, number);
  if (read.ec != std::errc() || read.ptr != end || !std::isfinite(number)) return std::nullopt;
  return number;
}
