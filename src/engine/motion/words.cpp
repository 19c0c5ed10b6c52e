#include "engine/motion/words.h"
#include <charconv>
#include <cmath>
#include "engine/data.h"

namespace engine {
static Lasting<int> wrongLines;

int WrongLines() { return *wrongLines; }

const std::string& WordLine::At(std::size_t i) const {
  static const std::string none;
  return i < words.size() ? words[i] : none;
}

float WordLine::Number(std::size_t i, float otherwise) const {
  float n;
  return ReadNumber(At(i), n) ? n : otherwise;
}

bool ReadNumber(std::string_view text, float& to) {
  float n;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), n);
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(n)) return false;
  to = n;
  return true;
}

WordFile::WordFile(std::string n, std::string_view text) : name(std::move(n)) {
  constexpr std::string_view blanks = " \t\r";
  bool joined = false;
  for (int number = 1; !text.empty(); ++number) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    std::vector<std::string> words;
    bool goesOn = false;
    while (!line.empty()) {
      std::size_t start = line.find_first_not_of(blanks);
      if (start == line.npos) break;
      line.remove_prefix(start);
      if (line[0] == '#' && (line.size() == 1 || blanks.find(line[1]) != blanks.npos)) break;
      if (line[0] == '\\' && line.find_first_not_of(blanks, 1) == line.npos) {
        goesOn = true;
        break;
      }
      bool quoted = line[0] == '"';
      if (quoted) line.remove_prefix(1);
      std::size_t end = std::min(line.size(), quoted ? line.find('"') : line.find_first_of(blanks));
      words.emplace_back(line.substr(0, end));
      line.remove_prefix(std::min(line.size(), end + quoted));
    }
    const bool any = joined || !words.empty();
    if (joined)
      lines.back().words.insert(lines.back().words.end(), words.begin(), words.end());
    else if (!words.empty())
      lines.push_back({number, std::move(words)});
    joined = goesOn && any;
  }
}

void WordFile::Wrong(const WordLine& line, const std::string& reason) const {
  ++*wrongLines;
  Log::Error(name + ":" + std::to_string(line.number) + ": " + reason);
}

std::string ReadShipped(const std::string& path) {
  if (auto text = ReadFile(Paths::Resources() + "/" + path)) return std::move(*text);
  Log::Error("missing: " + path);
  return {};
}

std::vector<std::string> ListShipped(const std::string& folder, std::string_view ending) {
  std::vector<std::string> names;
  for (auto& name : ListFiles(Paths::Resources() + "/" + folder))
    if (name.ends_with(ending)) names.push_back(name);
  return names;
}
}  // namespace engine
