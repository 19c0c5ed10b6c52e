#pragma once
// What is remembered between starts, and what a start is told.
#include "engine/core.h"

namespace engine {
class Preferences {                                          // preferences.json in the data folder
 public:
  std::string Text(std::string_view key, std::string_view otherwise = "") const;
  std::int32_t Integer(std::string_view key, std::int32_t otherwise = 0) const;
  std::string Secret(std::string_view key) const;            // "" when absent, altered or from another installation
  bool Has(std::string_view key) const;
  void Set(std::string_view key, std::string_view text); void Set(std::string_view key, std::int32_t number);
  void Set(std::string_view key, const char* text) { Set(key, std::string_view(text)); }
  void SetSecret(std::string_view key, std::string_view text);
  void Remove(std::string_view key);
  bool Save();                                               // false: the old file is still there
 private:
  friend Preferences& Prefs();
  struct Entry { std::string key, value; bool isText; };
  void Load(const std::string& folder);
  const Entry* Find(std::string_view key) const;
  void Put(Entry);
  std::string folder_, key_; std::vector<Entry> all_; bool changed_ = false;
};
Preferences& Prefs();                                        // the one of this run; read again after Loop::Reset
namespace Config {                                           // --key value, then FUNFAIR_KEY, then funfair.conf in the data folder
std::string Text(std::string_view key, std::string_view otherwise = "");
void Set(std::string_view key, std::string_view value);      // wins over all; tests, and the address of the local server
}
}  // namespace engine
