#pragma once
#include "app/engine.h"

// The framework's own files: a domain is a folder below the base path. Texts are UTF-8.
class FilePersistence {
 public:
  using Failed = Callback<void(std::string message)>;

  explicit FilePersistence(std::string basePath) : basePath_(std::move(basePath)) {}

  bool IsExist(const std::string& domain, const std::string& fileName) const;
  bool CreateDirectory(const std::string& path) const;
  bool Append(const std::string& domain, const std::string& fileName, std::string_view text) const;

  // False: the old file is still there.
  bool Update(const std::string& domain, const std::string& fileName, std::string_view text) const;

  // Full paths; no dot files.
  std::vector<std::string> FileNamesInDomain(const std::string& domain) const;

  // "" when it is missing.
  std::string Load(const std::string& domain, const std::string& fileName) const;

  bool Delete(const std::string& domain, const std::string& fileName) const;
  bool DeleteByDomain(const std::string& domain) const;

  // The same with an answer in one of the next frames.
  void Append(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
              Failed onFailed) const;

  // Only a new file.
  void Update(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
              Failed onFailed) const;

  void Load(std::string domain, std::string fileName, Callback<void(std::string bytes)> onSucceeded,
            Failed onFailed) const;
  void Delete(std::string domain, std::string fileName, Callback<void()> onSucceeded, Failed onFailed) const;
  void DeleteByDomain(std::string domain, Callback<void()> onSucceeded, Failed onFailed) const;

  std::string Folder(const std::string& domain) const { return basePath_ + "/" + domain; }

  std::string Path(const std::string& domain, const std::string& fileName) const {
    return Folder(domain) + "/" + fileName;
  }

 private:
  std::string basePath_;
};
