// Files and the folders of the program.
#include <dirent.h>
#include <fcntl.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include "engine/data.h"

namespace engine {
namespace fs = std::filesystem;

static bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t n = write(file, bytes.data(), bytes.size());
    if (n < 0 && errno == EINTR) continue;
    if (n <= 0) return false;
    bytes.remove_prefix(std::size_t(n));
  }
  return true;
}

std::optional<std::string> ReadFile(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return {};
  struct stat about;
  std::string bytes;
  bool good = !fstat(file, &about) && S_ISREG(about.st_mode);
  if (good) {
    bytes.resize(std::size_t(about.st_size));
    std::size_t n = 0;
    while (n < bytes.size()) {
      const ssize_t got = read(file, bytes.data() + n, bytes.size() - n);
      if (got < 0 && errno == EINTR) continue;
      if (got < 0) good = false;
      if (got <= 0) break;
      n += std::size_t(got);
    }
    bytes.resize(n);
  }
  close(file);
  if (!good) return {};
  return bytes;
}

bool WriteFile(const std::string& path, std::string_view bytes, FileAccess access, bool flush) {
  const auto cut = path.rfind('/');
  const std::string folder = cut == path.npos ? "." : path.substr(0, cut + 1);
  const std::string beside = folder + (cut == path.npos ? "/." : ".") + path.substr(cut + 1) + ".new";
  std::error_code e;
  fs::create_directories(folder, e);
  unlink(beside.c_str());  // a leftover may have other rights
  const int file =
      open(beside.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, access == FileAccess::Private ? 0600 : 0644);
  bool good = file >= 0 && WriteAll(file, bytes) && (!flush || !fsync(file));
  if (file >= 0) good = !close(file) && good;
  good = good && !rename(beside.c_str(), path.c_str());
  if (!good) {
    Log::Error("cannot write " + path + ": " + std::error_code(errno, std::generic_category()).message());
    if (file >= 0) unlink(beside.c_str());
    return false;
  }
  // The new name too.
  if (flush)
    if (const int f = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); f >= 0) {
      fsync(f);
      close(f);
    }
  return true;
}

bool AppendFile(const std::string& path, std::string_view bytes) {
  std::error_code e;
  fs::create_directories(fs::path(path).parent_path(), e);
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
  if (file < 0) return false;
  const bool good = WriteAll(file, bytes);
  return !close(file) && good;
}

bool RemoveFile(const std::string& path) {
  std::error_code e;
  const auto n = fs::remove_all(path, e);
  return !e && n > 0;
}

std::vector<std::string> ListFiles(const std::string& folder) {
  std::vector<std::string> names;
  if (DIR* all = opendir(folder.c_str())) {
    while (auto* one = readdir(all))
      if (one->d_name[0] != '.') names.emplace_back(one->d_name);
    closedir(all);
  }
  std::sort(names.begin(), names.end());
  return names;
}

bool PlainName(std::string_view name) {
  return !name.empty() && name[0] != '.' && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

namespace Paths {
static std::string data, cache;  // not forgotten by Loop::Reset: a test must never fall back to the player's own folder

void Use(const std::string& folder) {
  data = folder + "/data";
  cache = folder + "/cache";
}

static std::string Own(const char* variable, const char* below) {
  if (const char* named = std::getenv(variable); named && *named == '/') return std::string(named) + "/funfair";
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : ".";
  }
  return std::string(home) + below + "/funfair";
}

static void Find() {
  if (!data.empty()) return;
  if (auto named = Config::Text("data"); !named.empty()) return Use(named);
  data = Own("XDG_DATA_HOME", "/.local/share");
  cache = Own("XDG_CACHE_HOME", "/.cache");
}

// Asked each time: tests name folders of their own.
const std::string& Resources() {
  static std::string folder;
  const char* named = std::getenv("FUNFAIR_RESOURCES");
  folder = named && *named ? named : FUNFAIR_SOURCE "/resources";
  return folder;
}

const std::string& Data() {
  Find();
  return data;
}

const std::string& Cache() {
  Find();
  return cache;
}
}  // namespace Paths
}  // namespace engine
