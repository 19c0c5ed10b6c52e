#include "assetfw/persistence/file_persistence.h"

#include <sys/stat.h>

#include <cerrno>
#include <cstring>
#include <filesystem>

#include "assetfw/facade.h"

namespace {
bool IsFolder(const std::string& path) {
  struct stat about;
  return !stat(path.c_str(), &about) && S_ISDIR(about.st_mode);
}

bool IsFile(const std::string& path) {
  struct stat about;
  return !stat(path.c_str(), &about) && S_ISREG(about.st_mode);
}

Task Tell(Callback<void()> report) {
  report();
  co_return;
}

void Later(Callback<void()> report) { Brisklet::Commit(Tell(std::move(report))); }

void Report(bool good, Callback<void()> onSucceeded, FilePersistence::Failed onFailed, std::string message) {
  if (good) return Later(std::move(onSucceeded));
  Later({anyone, [onFailed, message] { onFailed(message); }});
}

std::string LastError() { return std::strerror(errno); }
}  // namespace

bool FilePersistence::IsExist(const std::string& domain, const std::string& fileName) const {
  return IsFile(Path(domain, fileName));
}

bool FilePersistence::CreateDirectory(const std::string& path) const {
  std::error_code e;
  std::filesystem::create_directories(path, e);
  return IsFolder(path);
}

bool FilePersistence::Append(const std::string& domain, const std::string& fileName, std::string_view text) const {
  return CreateDirectory(Folder(domain)) && AppendFile(Path(domain, fileName), text);
}

bool FilePersistence::Update(const std::string& domain, const std::string& fileName, std::string_view text) const {
  return CreateDirectory(Folder(domain)) && WriteFile(Path(domain, fileName), text, FileAccess::Private);
}

std::vector<std::string> FilePersistence::FileNamesInDomain(const std::string& domain) const {
  std::vector<std::string> paths;
  for (const std::string& name : ListFiles(Folder(domain)))
    if (IsFile(Path(domain, name))) paths.push_back(Path(domain, name));
  return paths;
}

std::string FilePersistence::Load(const std::string& domain, const std::string& fileName) const {
  return ReadFile(Path(domain, fileName)).value_or("");
}

bool FilePersistence::Delete(const std::string& domain, const std::string& fileName) const {
  return IsExist(domain, fileName) && RemoveFile(Path(domain, fileName));
}

bool FilePersistence::DeleteByDomain(const std::string& domain) const {
  return IsFolder(Folder(domain)) && RemoveFile(Folder(domain));
}

void FilePersistence::Append(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                             Failed onFailed) const {
  const bool good = CreateDirectory(Folder(domain)) && AppendFile(Path(domain, fileName), bytes);
  Report(good, std::move(onSucceeded), std::move(onFailed), LastError());
}

void FilePersistence::Update(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                             Failed onFailed) const {
  if (IsExist(domain, fileName)) return Report(false, {}, std::move(onFailed), std::strerror(EEXIST));
  const bool good = Update(domain, fileName, bytes);
  Report(good, std::move(onSucceeded), std::move(onFailed), LastError());
}

void FilePersistence::Load(std::string domain, std::string fileName, Callback<void(std::string)> onSucceeded,
                           Failed onFailed) const {
  if (!IsExist(domain, fileName)) return Report(false, {}, std::move(onFailed), "file not found:" + basePath_);
  auto bytes = ReadFile(Path(domain, fileName));
  if (!bytes) return Report(false, {}, std::move(onFailed), LastError());
  Later({anyone, [onSucceeded, bytes] { onSucceeded(*bytes); }});
}

void FilePersistence::Delete(std::string domain, std::string fileName, Callback<void()> onSucceeded,
                             Failed onFailed) const {
  if (!IsFolder(Folder(domain))) return Report(false, {}, std::move(onFailed), "domain not found:" + basePath_);
  const bool good = !IsExist(domain, fileName) || RemoveFile(Path(domain, fileName));
  Report(good, std::move(onSucceeded), std::move(onFailed), LastError());
}

void FilePersistence::DeleteByDomain(std::string domain, Callback<void()> onSucceeded, Failed onFailed) const {
  if (!IsFolder(Folder(domain))) return Report(false, {}, std::move(onFailed), "domain not found:" + basePath_);
  const bool good = RemoveFile(Folder(domain));
  Report(good, std::move(onSucceeded), std::move(onFailed), LastError());
}
