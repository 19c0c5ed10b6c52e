#include "app/crypt_util.h"

namespace CryptUtil {
namespace {
std::string OwnKey() { return Config::Text("script_key"); }
}  // namespace

std::string Encrypt(const std::string& text) {
  auto bytes = AesEncrypt(OwnKey(), text);
  return bytes ? Base64(*bytes) : std::string();
}

std::string Decrypt(const std::string& base64, const std::string& key) {
  auto bytes = Unbase64(base64);
  auto text = bytes ? AesDecrypt(key.empty() ? OwnKey() : key, *bytes) : std::nullopt;
  return text ? CleanUtf8(*text) : std::string();
}
}  // namespace CryptUtil
