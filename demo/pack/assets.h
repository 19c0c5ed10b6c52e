#pragma once
#include <map>
#include <string>
#include "server/master.h"

namespace pack {
// Where an asset comes from.
struct Source {
  std::string file;           // below demo/assets, or anywhere
  demo::Table::Row row = {};  // fills in the file's {columns}
  std::string sum = {};
};

// By path below Assets/AssetBundle.
using Assets = std::map<std::string, Source>;

inline bool Drawn(const Source& s) { return s.file.ends_with(".svg"); }

// Everything below demo/assets, and what pictures.csv makes of tables.
Assets Gather(const std::string& demo, const demo::Master& master);
}  // namespace pack
