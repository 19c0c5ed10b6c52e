#pragma once
// The one reader for clips, controllers, rigs, casts and effects. A line is words; "quoted words" hold blanks;
// "# " starts a comment (a colour has no blank after its #); "\" at the end joins lines.
#include "engine/core.h"

namespace engine {
struct WordLine {
  int number = 0;                  // in its file
  std::vector<std::string> words;  // never empty

  // "" past the end.
  const std::string& At(std::size_t i) const;

  float Number(std::size_t i, float otherwise = 0) const;
};

// A text as lines of words; it reports what does not fit with file and line.
class WordFile {
 public:
  WordFile(std::string name, std::string_view text);
  std::string name;
  std::vector<WordLine> lines;

  // A line in the log; the reader goes on with the next one.
  void Wrong(const WordLine&, const std::string& reason) const;
};

// Found so far.
int WrongLines();

// A finite number and nothing else.
bool ReadNumber(std::string_view, float&);

// A file below resources/; "" and a line in the log when it is missing.
std::string ReadShipped(const std::string& path);

// Names, sorted.
std::vector<std::string> ListShipped(const std::string& folder, std::string_view ending);
}  // namespace engine
