#include "assets/resource_manager.h"

#include <map>

namespace {
Lasting<std::map<std::string, std::map<std::string, Shared<Picture>>>> buckets;
}

Shared<Picture> ResourceManager::Hold(const std::string& bucket, const std::string& path) {
  auto& held = (*buckets)[bucket];
  auto known = held.find(path);
  if (known == held.end()) known = held.emplace(path, Picture::Find(path)).first;
  return known->second;
}

void ResourceManager::Unload(const std::string& sceneName) {
  std::erase_if(*buckets, [&](const auto& bucket) { return bucket.first != "common" && bucket.first != sceneName; });
}
