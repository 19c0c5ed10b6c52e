#include "tools/scenario_editor/script_entries.h"

#include "app/engine.h"
#include "app/texts.h"

std::vector<MessageInfo> ReadEntries(std::string_view script) {
  std::vector<std::string> lines = SplitText(script, '\n');
  for (std::string& line : lines) std::erase(line, '\r');

  std::vector<MessageInfo> entries;
  bool afterCommand = false;
  for (std::size_t at = 0; at < lines.size(); ++at) {
    const std::string& line = lines[at];
    auto holds = [&](std::string_view part) { return Contains(line, part); };
    if (line.empty() || holds("//")) continue;

    if (holds("<")) {
      if (!std::exchange(afterCommand, true)) entries.emplace_back();
      entries.back().CmdList.push_back(line);
    } else if (holds("【")) {
      if (!afterCommand) entries.emplace_back();
      entries.back().Actor = line;
    } else {
      if (entries.empty() || !entries.back().Message.empty()) entries.emplace_back();
      std::string& message = entries.back().Message;
      message = line;
      while (!lines[at].empty() && at + 1 < lines.size()) message += "\n" + lines[++at];
      afterCommand = false;
    }
  }
  return entries;
}

std::string WriteEntries(const std::vector<MessageInfo>& entries) {
  std::string script;
  for (const MessageInfo& entry : entries) {
    for (const std::string& command : entry.CmdList) script += command + "\n";
    script += entry.Actor + "\n" + entry.Message + "\n";
  }
  return script + "\n";
}
