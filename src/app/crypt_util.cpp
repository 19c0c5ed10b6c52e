#include "app/crypt_util.h"

namespace CryptUtil {
namespace {
std::string OwnKey() { return Config::Text("script_key"); }

std::nullopt_t Refuse(std::string_view why) {
  Log::Error(why);
  return std::nullopt;
}
}  // namespace

std::optional<std::string> Encrypt(const std::string& text) {
  auto bytes = AesEncrypt(OwnKey(), text);
  if (!bytes) return Refuse("cannot encipher: the setting script_key is not 16 bytes long");
  return Base64(*bytes);
}

std::optional<std::string> Decrypt(const std::string& base64, const std::string& key) {
  auto bytes = Unbase64(base64);
  if (!bytes) return Refuse("cannot decipher: the text is no Base64");
  auto text = AesDecrypt(key.empty() ? OwnKey() : key, *bytes);
  if (!text) return Refuse("cannot decipher: a wrong key, or a damaged text");
  return CleanUtf8(*text);
}
}  // namespace CryptUtil
