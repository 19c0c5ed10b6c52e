#pragma once
// Files and the folders that they lie in.
#include <optional>

#include "engine/core.h"

namespace engine {
enum class FileAccess { Shared, Private };                   // Private: mode 0600
std::optional<std::string> ReadFile(const std::string& path);        // none: missing or unreadable
bool WriteFile(const std::string& path, std::string_view, FileAccess = FileAccess::Shared, bool flush = true);     // false: the old file is still there
bool AppendFile(const std::string& path, std::string_view);
bool RemoveFile(const std::string& path);                    // a file or a whole folder; false: was not there
std::vector<std::string> ListFiles(const std::string& folder);       // names of files and folders, sorted; no dot files
bool PlainName(std::string_view);                            // not empty, no "/" or "\", no dot in front
namespace Paths {                                            // folders, without "/" at the end
const std::string& Resources();                              // what ships with the program
const std::string& Data();                                   // preferences, saves, lists
const std::string& Cache();                                  // tables, bundles, sheets, movies
void Use(const std::string& folder);                         // data and cache below this one: tests, a second player; Loop::Reset keeps it
}
}  // namespace engine
