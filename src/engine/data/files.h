#pragma once
// Files and the folders that they lie in.
#include <optional>

#include "engine/core.h"

namespace engine {
// Private: mode 0600.
enum class FileAccess { Shared, Private };

// None: missing or unreadable.
std::optional<std::string> ReadFile(const std::string& path);

// False: the old file is still there.
bool WriteFile(const std::string& path, std::string_view, FileAccess = FileAccess::Shared, bool flush = true);

bool AppendFile(const std::string& path, std::string_view);

// A file or a whole folder; false: was not there.
bool RemoveFile(const std::string& path);

// Names of files and folders, sorted; no dot files.
std::vector<std::string> ListFiles(const std::string& folder);

// Not empty, no "/" or "\", no dot in front.
bool PlainName(std::string_view);

// Folders, without "/" at the end.
namespace Paths {
// What ships with the program.
const std::string& Resources();

// Preferences, saves, lists.
const std::string& Data();

// Tables, bundles, sheets, movies.
const std::string& Cache();

// Data and cache below this one: tests, a second player; Loop::Reset keeps it.
void Use(const std::string& folder);
}  // namespace Paths
}  // namespace engine
