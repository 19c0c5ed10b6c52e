#pragma once
#include <string>
#include <string_view>

// With a to z for A to Z; all other characters stay.
inline std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
  return lower;
}
