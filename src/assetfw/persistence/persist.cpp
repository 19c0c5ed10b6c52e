// The facade's operations on its own files.
#include "assetfw/state.h"

namespace Brisklet {
static FilePersistence& Files() { return Started().filePersistence; }

bool Persist_IsExist(const std::string& domain, const std::string& fileName) {
  return Files().IsExist(domain, fileName);
}

bool Persist_Update(const std::string& domain, const std::string& fileName, std::string_view text) {
  return Files().Update(domain, fileName, text);
}

bool Persist_Append(const std::string& domain, const std::string& fileName, std::string_view text) {
  return Files().Append(domain, fileName, text);
}

std::string Persist_Load(const std::string& domain, const std::string& fileName) {
  return Files().Load(domain, fileName);
}

bool Persist_Delete(const std::string& domain, const std::string& fileName) { return Files().Delete(domain, fileName); }

std::vector<std::string> Persist_FileNamesInDomain(const std::string& domain) {
  return Files().FileNamesInDomain(domain);
}

bool Persist_DeleteByDomain(const std::string& domain) { return Files().DeleteByDomain(domain); }

void Persist_Update(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed) {
  Files().Update(domain, fileName, std::move(bytes), onSucceeded, onFailed);
}

void Persist_Append(std::string domain, std::string fileName, std::string bytes, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed) {
  Files().Append(domain, fileName, std::move(bytes), onSucceeded, onFailed);
}

void Persist_Load(std::string domain, std::string fileName, Callback<void(std::string)> onSucceeded,
                  FilePersistence::Failed onFailed) {
  Files().Load(domain, fileName, onSucceeded, onFailed);
}

void Persist_Delete(std::string domain, std::string fileName, Callback<void()> onSucceeded,
                    FilePersistence::Failed onFailed) {
  Files().Delete(domain, fileName, onSucceeded, onFailed);
}

void Persist_DeleteByDomain(std::string domain, Callback<void()> onSucceeded, FilePersistence::Failed onFailed) {
  Files().DeleteByDomain(domain, onSucceeded, onFailed);
}

void Persist_URLCaching_Load(std::string domain, std::string url, Callback<std::any(std::string)> converter,
                             Callback<void(std::any)> onLoaded, URLCache::LoadFailed onLoadFailed,
                             Pairs requestHeader) {
  Commit(Started().urlCache.LoadFromURLAs(domain, url, converter, onLoaded, onLoadFailed, std::move(requestHeader)));
}

void Persist_URLCaching_Purge(std::string domain, std::string url) { Started().urlCache.PurgeCache(domain, url); }

void Persist_URLCaching_PurgeByDomain(std::string domain) { Started().urlCache.ClearCaching(domain); }
}  // namespace Brisklet
