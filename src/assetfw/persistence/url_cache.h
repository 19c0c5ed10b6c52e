#pragma once
#include <any>
#include <map>
#include <set>

#include "assetfw/persistence/file_persistence.h"

// Keeps what was fetched from an address: the bytes as a file, what they were turned into in memory. An address keeps
// the file of its last query only.
class URLCache {
 public:
  using LoadFailed = Callback<void(int code, std::string reason)>;

  explicit URLCache(FilePersistence& files) : filePersist(files) {}

  Task LoadFromURLAs(std::string storePath, std::string url, Callback<std::any(std::string bytes)> bytesToTConverter,
                     Callback<void(std::any)> onLoaded, LoadFailed onLoadFailed, Pairs requestHeader);
  void PurgeCache(const std::string& storePath, const std::string& url);
  void ClearCaching(const std::string& storePath);

  // The names that stand for an address and for its query.
  struct UrlAndHash {
    std::string url, hash;
  };

  static UrlAndHash GenerateFolderAndFilePath(const std::string& url, const std::string& storePath);

 private:
  // A domain and the name in it.
  struct Place {
    std::string folder, file;
  };

  static Place PlaceOf(const std::string& url, const std::string& storePath);
  FilePersistence& filePersist;
  std::set<std::string> cachingLock;  // folders whose file is on its way
  std::map<std::string, std::any> pathObjectCache;
};
