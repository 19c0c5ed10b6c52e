#pragma once
// The one reader for clips, controllers, rigs, casts and effects. A line is words; "quoted words" hold blanks;
// "# " starts a comment (a colour has no blank after its #); "\" at the end joins lines.
#include "engine/core.h"

namespace engine {
struct WordLine {
  int number = 0;                                            // in its file
  std::vector<std::string> words;                            // never empty
  const std::string& At(std::size_t i) const;                // "" past the end
  float Number(std::size_t i, float otherwise = 0) const;
};
class WordFile {
 public:
  WordFile(std::string name, std::string_view text);
  std::string name;
  std::vector<WordLine> lines;
  void Wrong(const WordLine&, const std::string& reason) const;      // a line in the log; the reader goes on with the next one
};
int WrongLines();                                            // found so far
bool ReadNumber(std::string_view, float&);                   // a finite number and nothing else
std::string ReadShipped(const std::string& path);            // a file below resources/; "" and a line in the log when it is missing
std::vector<std::string> ListShipped(const std::string& folder, std::string_view ending);      // names, sorted
}  // namespace engine
