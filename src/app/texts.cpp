#include "app/texts.h"

#include "app/engine.h"

std::string LowerCase(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
  return lower;
}

std::string UpperCase(std::string_view text) {
  std::string upper(text);
  for (char& letter : upper)
    if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
  return upper;
}

std::string ReplaceAll(std::string_view text, std::string_view part, std::string_view with) {
  if (part.empty()) return std::string(text);
  std::string result;
  for (std::size_t at = text.find(part); at != text.npos; at = text.find(part)) {
    result.append(text.substr(0, at)).append(with);
    text.remove_prefix(at + part.size());
  }
  return result.append(text);
}

std::string Trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const std::size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return {};
  return std::string(text.substr(first, text.find_last_not_of(kBlanks) - first + 1));
}

std::string Joined(const std::vector<std::string>& pieces, std::string_view between) {
  std::string text;
  for (const std::string& piece : pieces) {
    if (&piece != &pieces.front()) text += between;
    text += piece;
  }
  return text;
}

std::int64_t FirstNumberIn(std::string_view text) {
  const std::vector<std::int64_t> numbers = NumbersIn(text);
  return numbers.empty() ? 0 : numbers.front();
}
