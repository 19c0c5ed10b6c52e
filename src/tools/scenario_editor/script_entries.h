#pragma once
// A script as the editor sees it: entries of commands, a speaker and a message.
#include <string>
#include <string_view>
#include <vector>

struct MessageInfo {
  std::string Actor;    // the line as written, with its brackets; may be empty
  std::string Message;  // with a line break at its end when an empty line has closed it; may be empty
  std::vector<std::string> CmdList;
};

// Comments, and empty lines outside messages, are dropped.
std::vector<MessageInfo> ReadEntries(std::string_view script);

std::string WriteEntries(const std::vector<MessageInfo>& entries);
