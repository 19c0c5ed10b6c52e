#include "assetfw/persistence/url_cache.h"

#include "assetfw/settings.h"

// A name that is safe as a file name and differs between store paths.
static std::string HashedName(const std::string& storePath, const std::string& text) {
  std::string name = Base64(HmacSha256(storePath, text));
  for (char& c : name)
    if (c == '/' || c == '+' || c == '=') c = '_';
  return name;
}

URLCache::UrlAndHash URLCache::GenerateFolderAndFilePath(const std::string& url, const std::string& storePath) {
  std::string address = url.substr(0, url.find('#')), query;
  if (const auto at = address.find('?'); at != address.npos) {
    query = address.substr(at);
    address.resize(at);
  }
  if (auto parts = Http::Split(address)) {
    const bool usualPort = parts->port == 0 || parts->port == (parts->scheme == "https" ? 443 : 80);
    address = parts->host + (usualPort ? "" : ":" + std::to_string(parts->port)) + parts->path;
  }
  return {HashedName(storePath, address), HashedName(storePath, Base64(query))};
}

URLCache::Place URLCache::PlaceOf(const std::string& url, const std::string& storePath) {
  const UrlAndHash names = GenerateFolderAndFilePath(url, storePath);
  return {storePath + "/" + names.url, names.url + "_" + names.hash};
}

Task URLCache::LoadFromURLAs(std::string storePath, std::string url, Callback<std::any(std::string)> bytesToTConverter,
                             Callback<void(std::any)> onLoaded, LoadFailed onLoadFailed, Pairs requestHeader) {
  const Place place = PlaceOf(url, storePath);
  const std::string path = filePersist.Path(place.folder, place.file);
  while (!pathObjectCache.contains(path) && cachingLock.contains(place.folder)) co_await NextFrame();
  if (auto known = pathObjectCache.find(path); known != pathObjectCache.end()) {
    onLoaded(known->second);
    co_return;
  }
  cachingLock.insert(place.folder);
  Finally unlock([this, &place] { cachingLock.erase(place.folder); });
  if (!filePersist.IsExist(place.folder, place.file)) {
    filePersist.DeleteByDomain(place.folder);
    Transfer transfer = Http::Send({.url = url,
                                    .headers = std::move(requestHeader),
                                    .file = path,
                                    .timeout = Brisklet::BackyardSettings::HTTP_TIMEOUT_SEC});
    while (!transfer.Done()) co_await NextFrame();
    if (!transfer.Good()) {
      onLoadFailed(transfer.Status(),
                   transfer.Error().empty() ? "HTTP status " + std::to_string(transfer.Status()) : transfer.Error());
      co_return;
    }
  }
  auto bytes = ReadFile(path);
  if (!bytes) {
    onLoadFailed(0, "file not found:" + path);
    co_return;
  }
  std::any object = bytesToTConverter(std::move(*bytes));
  pathObjectCache[path] = object;
  onLoaded(object);
}

void URLCache::PurgeCache(const std::string& storePath, const std::string& url) {
  const Place place = PlaceOf(url, storePath);
  const auto files = filePersist.FileNamesInDomain(place.folder);
  if (files.empty()) return;
  pathObjectCache.erase(files[0]);
  filePersist.DeleteByDomain(place.folder);
}

void URLCache::ClearCaching(const std::string& storePath) {
  filePersist.DeleteByDomain(storePath);
  pathObjectCache.clear();
}
