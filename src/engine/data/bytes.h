#pragma once
// Packing, digests, ciphers and texts.
#include <optional>

#include "engine/core.h"

namespace engine {
// None: damaged or cut.
std::optional<std::string> Gunzip(std::string_view body);

std::string Gzip(std::string_view);
std::uint32_t Crc32(std::string_view, std::uint32_t before = 0);

// Raw bytes.
std::string Sha256(std::string_view), Md5(std::string_view), HmacSha256(std::string_view key, std::string_view);

// Lower case.
std::string Hex(std::string_view);

// Standard alphabet, padded, no line breaks.
std::string Base64(std::string_view);

std::optional<std::string> Unbase64(std::string_view);

// AES-128-ECB with PKCS7.
std::optional<std::string> AesEncrypt(std::string_view key, std::string_view text);

// None: key not 16 bytes, length or padding wrong.
std::optional<std::string> AesDecrypt(std::string_view key, std::string_view bytes);

// Damaged sequences become U+FFFD.
std::string CleanUtf8(std::string_view);

// 128 random bits as hex.
std::string NewId();

// What the game calls characters.
int Utf16Length(std::string_view);

// Never half a character.
std::string PartUtf16(std::string_view, int from, int count = INT32_MAX);

// -1: not there.
int FindUtf16(std::string_view text, std::string_view part, int from = 0);

// "a;;b" has three parts, an empty text none.
std::vector<std::string> SplitText(std::string_view text, char separator);

// Every whole number, in order: of "12,15,", "[1, 2]", "{1201:3,1202:1}".
std::vector<std::int64_t> NumbersIn(std::string_view);

// <0, 0, >0.
int CompareJapanese(std::string_view, std::string_view);

// little-endian; past the end all reads give 0 and Good is false.
class ByteReader {
 public:
  explicit ByteReader(std::string_view b) : rest_(b) {}

  std::uint8_t Byte();
  std::int32_t Int();
  std::int64_t Long();
  float Float();
  double Double();

  bool Bool() { return Byte(); }

  // Its length in 7-bit groups before it.
  std::string Text();

  bool Good() const { return good_; }

 private:
  std::string_view rest_;
  bool good_ = true;
};
}  // namespace engine
