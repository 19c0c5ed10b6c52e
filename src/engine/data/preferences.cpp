// Preferences: one JSON object, a member a line, so that a developer can edit it. Settings: what the program is started
// with.
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <cctype>
#include <charconv>
#include <cstdio>
#include <cstdlib>
#include "engine/core/internal.h"
#include "engine/data.h"

namespace engine {
static unsigned char* Bytes(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

static const unsigned char* Bytes(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }

static constexpr std::size_t nonceSize = 12, tagSize = 16;

// AES-256-GCM: nonce, tag, text. The value is bound to its key name, so it cannot be moved to another one.
static std::string Seal(std::string_view key, std::string_view name, std::string_view text) {
  std::string out(nonceSize + tagSize + text.size() + 16, 0);
  int n = 0, rest = 0;
  auto* c = EVP_CIPHER_CTX_new();
  RAND_bytes(Bytes(out), nonceSize);
  EVP_EncryptInit_ex(c, EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(out));
  EVP_EncryptUpdate(c, nullptr, &n, Bytes(name), int(name.size()));
  EVP_EncryptUpdate(c, Bytes(out) + nonceSize + tagSize, &n, Bytes(text), int(text.size()));
  EVP_EncryptFinal_ex(c, Bytes(out) + nonceSize + tagSize + n, &rest);
  EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_GET_TAG, tagSize, Bytes(out) + nonceSize);
  EVP_CIPHER_CTX_free(c);
  out.resize(nonceSize + tagSize + std::size_t(n + rest));
  return out;
}

static std::string Open(std::string_view key, std::string_view name, std::string_view in) {
  if (in.size() < nonceSize + tagSize) return {};
  const auto text = in.substr(nonceSize + tagSize);
  std::string tag(in.substr(nonceSize, tagSize)), out(text.size() + 16, 0);
  int n = 0, rest = 0;
  auto* c = EVP_CIPHER_CTX_new();
  EVP_DecryptInit_ex(c, EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(in));
  EVP_DecryptUpdate(c, nullptr, &n, Bytes(name), int(name.size()));
  EVP_DecryptUpdate(c, Bytes(out), &n, Bytes(text), int(text.size()));
  EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_TAG, tagSize, Bytes(tag));
  const bool good = EVP_DecryptFinal_ex(c, Bytes(out) + n, &rest) > 0;
  EVP_CIPHER_CTX_free(c);
  if (!good) return {};
  out.resize(std::size_t(n + rest));
  return out;
}

void Preferences::Load(const std::string& folder) {
  folder_ = folder;
  all_.clear();
  key_.clear();
  changed_ = false;
  const std::string path = folder_ + "/preferences.json";
  if (auto text = ReadFile(path)) {
    if (auto v = Json::Parse(*text); v && v->IsObject()) {
      for (auto& [key, value] : v->Members()) {
        if (value.Null() || value.IsObject() || value.IsList())
          Log::Error(path + ": \"" + key + "\" is neither a text nor a number, and is left out");
        else
          all_.push_back({key, value.Text(), value.IsText()});
      }
    } else {
      std::string kept = folder_ + "/preferences.damaged";
      for (int n = 2; ReadFile(kept); ++n) kept = folder_ + "/preferences.damaged" + std::to_string(n);
      Log::Error(path + " is damaged; it is kept as " + kept);
      std::rename(path.c_str(), kept.c_str());
    }
  }
  if (auto key = ReadFile(folder_ + "/preferences.key"); key && key->size() == 32) key_ = *key;
}

const Preferences::Entry* Preferences::Find(std::string_view key) const {
  for (auto& e : all_)
    if (e.key == key) return &e;
  return nullptr;
}

void Preferences::Put(Entry entry) {
  changed_ = true;
  for (auto& e : all_)
    if (e.key == entry.key) {
      e = std::move(entry);
      return;
    }
  all_.push_back(std::move(entry));
}

bool Preferences::Has(std::string_view key) const { return Find(key); }

std::string Preferences::Text(std::string_view key, std::string_view otherwise) const {
  auto* e = Find(key);
  return std::string(e ? std::string_view(e->value) : otherwise);
}

std::int32_t Preferences::Integer(std::string_view key, std::int32_t otherwise) const {
  const Entry* e = Find(key);
  std::int32_t number = otherwise;
  if (e) std::from_chars(e->value.data(), e->value.data() + e->value.size(), number);  // no number: it stays
  return number;
}

void Preferences::Set(std::string_view key, std::string_view text) { Put({std::string(key), std::string(text), true}); }

void Preferences::Set(std::string_view key, std::int32_t number) {
  Put({std::string(key), std::to_string(number), false});
}

void Preferences::Remove(std::string_view key) {
  if (std::erase_if(all_, [&](auto& e) { return e.key == key; })) changed_ = true;
}

std::string Preferences::Secret(std::string_view key) const {
  auto bytes = Unbase64(Text(key));
  return bytes && !key_.empty() ? Open(key_, key, *bytes) : std::string();
}

void Preferences::SetSecret(std::string_view key, std::string_view text) {
  if (key_.empty()) {
    key_.resize(32);
    RAND_bytes(Bytes(key_), 32);
  }
  Set(key, Base64(Seal(key_, key, text)));
}

bool Preferences::Save() {
  if (!changed_) return true;
  // Nothing sealed is saved before its key is.
  const std::string keyFile = folder_ + "/preferences.key";
  if (!key_.empty() && ReadFile(keyFile) != key_ && !WriteFile(keyFile, key_, FileAccess::Private)) return false;
  std::string out = "{\n";
  for (auto& e : all_) {
    if (out.size() > 2) out += ",\n";
    Json::Quote(out, e.key);
    out += ": ";
    if (e.isText)
      Json::Quote(out, e.value);
    else
      out += e.value;
  }
  if (!WriteFile(folder_ + "/preferences.json", CleanUtf8(out + "\n}\n"), FileAccess::Private)) return false;
  changed_ = false;
  return true;
}

Preferences& Prefs() {
  static Lasting<Preferences> prefs;
  if (prefs->folder_ == Paths::Data()) return *prefs;
  if (prefs->folder_.empty()) {  // the first use of this run
    Loop::paused.Add([](bool paused) {
      if (paused) Prefs().Save();
    });
    Loop::quitting.Add([] { Prefs().Save(); });
  }
  prefs->Load(Paths::Data());
  return *prefs;
}

// ---- settings -------------------------------------------------------------------------------------------------------
namespace Config {
static Lasting<std::vector<std::pair<std::string, std::string>>> set;

static const std::vector<std::string>& CommandLine() {
  static const std::vector<std::string> words = [] {
    std::vector<std::string> all;
    std::string text;
    if (FILE* f = std::fopen("/proc/self/cmdline", "rb")) {
      char b[4096];
      std::size_t n;
      while ((n = std::fread(b, 1, sizeof b, f)) > 0) text.append(b, n);
      std::fclose(f);
    }
    for (std::size_t i = 0; i < text.size();) {
      std::string word(text.c_str() + i);
      i += word.size() + 1;
      all.push_back(std::move(word));
    }
    return all;
  }();
  return words;
}

// --script-key is script_key.
static std::string Plain(std::string_view key) {
  std::string s(key);
  for (char& c : s)
    if (c == '-') c = '_';
  return s;
}

std::string Text(std::string_view key, std::string_view otherwise) {
  for (auto& [k, v] : *set)
    if (k == key) return v;
  auto& words = CommandLine();
  for (std::size_t i = 1; i < words.size(); ++i) {
    const std::string& w = words[i];
    if (!w.starts_with("--")) continue;
    const auto equals = w.find('=');
    if (Plain(std::string_view(w).substr(2, equals == w.npos ? w.npos : equals - 2)) != key) continue;
    if (equals != w.npos) return w.substr(equals + 1);
    // A word of its own is switched on.
    return i + 1 < words.size() && !words[i + 1].starts_with("--") ? words[i + 1] : "1";
  }
  std::string variable = "FUNFAIR_";
  for (char c : key) variable += c == '-' ? '_' : char(std::toupper(static_cast<unsigned char>(c)));
  if (const char* v = std::getenv(variable.c_str())) return v;
  // That folder is found through "data".
  if (key != "data")
    for (const std::string& line : SplitText(ReadFile(Paths::Data() + "/funfair.conf").value_or(""), '\n')) {
      const auto equals = line.find('=');
      if (equals != line.npos && line[0] != '#' && Trim(std::string_view(line).substr(0, equals)) == key)
        return std::string(Trim(std::string_view(line).substr(equals + 1)));
    }
  return std::string(otherwise);
}

void Set(std::string_view key, std::string_view value) {
  for (auto& [k, v] : *set)
    if (k == key) {
      v = value;
      return;
    }
  set->emplace_back(key, value);
}
}  // namespace Config
}  // namespace engine
