#include "scenario/script/adv_message.h"

#include "app/texts.h"
#include "scenario/script/script_words.h"

namespace AdvEngine {
namespace {
// The commands on the lines from `first` on.
std::vector<ScenarioCommand> ReadGroup(const std::vector<std::string>& lines, std::size_t first,
                                       AdvScenarioAnalyzer& reader) {
  std::vector<ScenarioCommand> group;
  for (std::size_t i = first; i < lines.size() && Contains(lines[i], "[") && !Contains(lines[i], "[PAUSE]"); ++i)
    group.push_back(reader.ReadScenarioCommand(ReplaceAll(ReplaceAll(lines[i], "[", "<"), "]", ">")));
  return group;
}
}  // namespace

AdvMessage AdvMessage::Compose(const std::vector<std::string>& lines, AdvScenarioAnalyzer& reader) {
  AdvMessage message;
  if (lines.empty()) return message;
  // The names come first: they are not as long as their placeholders.
  message.text = reader.ReplacePlaceholders(lines[0]);
  int length = VisibleLength(message.text);
  bool joined = false;
  for (std::size_t i = 1; i < lines.size(); ++i) {
    if (Contains(lines[i], "[PAUSE]")) {
      // After one line the text stops on the line break, after more on their last character.
      message.stops.push_back(joined ? length - 1 : length);
      if (i + 1 < lines.size()) message.groups.push_back(ReadGroup(lines, i + 1, reader));
    } else if (!Contains(lines[i], "[")) {
      const std::string row = "<br>" + reader.ReplacePlaceholders(lines[i]);
      message.text += row;
      length += VisibleLength(row);
      joined = true;
    }
  }
  message.text = reader.CheckHeroineName(message.text);
  return message;
}

int VisibleLength(std::string_view text) {
  int length = 0;
  for (bool isTag = false;; isTag = !isTag) {
    const std::size_t end = text.find_first_of("<>");
    const std::string_view piece = text.substr(0, end);
    length += isTag ? int(piece == "br" || piece == "BR") : Utf16Length(piece);
    if (end == text.npos) return length;
    text.remove_prefix(end + 1);
  }
}
}  // namespace AdvEngine
