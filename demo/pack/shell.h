#pragma once
#include <string>

namespace pack {
// One word of a shell's command line, whatever characters it has.
inline std::string Quoted(const std::string& text) {
  std::string word = "'";
  for (char c : text) word += c == '\'' ? "'\\''" : std::string(1, c);
  return word + "'";
}
}  // namespace pack
