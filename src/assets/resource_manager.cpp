#include "assets/resource_manager.h"

#include <map>

namespace {
Lasting<std::map<std::string, Shared<Picture>>> held;
}

Shared<Picture> ResourceManager::Hold(const std::string& path) {
  auto known = held->find(path);
  if (known == held->end()) known = held->emplace(path, Picture::Find(path)).first;
  return known->second;
}
void ResourceManager::Unload(const std::string&) { held->clear(); }
