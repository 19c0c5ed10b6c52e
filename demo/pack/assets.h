#pragma once
#include "server/master.h"
#include <map>
#include <string>

namespace pack {
struct Source {                                              // where an asset comes from
  std::string file;                                          // below demo/assets, or anywhere
  demo::Table::Row row = {};                                 // fills in the file's {columns}
  std::string sum = {};
};
using Assets = std::map<std::string, Source>;                // by path below Assets/AssetBundle
inline bool Drawn(const Source& s) { return s.file.ends_with(".svg"); }
Assets Gather(const std::string& demo, const demo::Master& master);          // everything below demo/assets, and what pictures.csv makes of tables
}  // namespace pack
