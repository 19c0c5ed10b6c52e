#pragma once
// What is remembered between starts, and what a start is told.
#include "engine/core.h"

namespace engine {
// Preferences.json in the data folder.
class Preferences {
 public:
  std::string Text(std::string_view key, std::string_view otherwise = "") const;
  std::int32_t Integer(std::string_view key, std::int32_t otherwise = 0) const;

  // "" when absent, altered or from another installation.
  std::string Secret(std::string_view key) const;

  bool Has(std::string_view key) const;
  void Set(std::string_view key, std::string_view text);
  void Set(std::string_view key, std::int32_t number);

  void Set(std::string_view key, const char* text) { Set(key, std::string_view(text)); }

  void SetSecret(std::string_view key, std::string_view text);
  void Remove(std::string_view key);

  // False: the old file is still there.
  bool Save();

 private:
  friend Preferences& Prefs();

  struct Entry {
    std::string key, value;
    bool isText;
  };

  void Load(const std::string& folder);
  const Entry* Find(std::string_view key) const;
  void Put(Entry);
  std::string folder_, key_;
  std::vector<Entry> all_;
  bool changed_ = false;
};

// The one of this run; read again after Loop::Reset.
Preferences& Prefs();

// --key value, then FUNFAIR_KEY, then funfair.conf in the data folder.
namespace Config {
std::string Text(std::string_view key, std::string_view otherwise = "");

// Wins over all; tests, and the address of the local server.
void Set(std::string_view key, std::string_view value);
}  // namespace Config
}  // namespace engine
