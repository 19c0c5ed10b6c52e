// Packing, digests, ciphers and Base64.
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <zlib.h>
#include <algorithm>
#include <cstring>
#include <memory>
#include "engine/data.h"

namespace engine {
static const unsigned char* Bytes(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }

static unsigned char* Bytes(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

std::optional<std::string> Gunzip(std::string_view body) {
  static constexpr std::string_view head("\x1f\x8b\x08\0\0\0\0\0", 8);
  static constexpr std::size_t most = 64 << 20;  // a few packed bytes may hold anything
  if (body.size() < 2) return {};
  z_stream z{};
  if (inflateInit2(&z, 15 + 16) != Z_OK) return {};
  std::uint32_t told = 0;  // the size stands at the end; a damaged one must not reserve the world
  if (body.size() > 4) std::memcpy(&told, body.data() + body.size() - 4, 4);
  const std::size_t room = std::clamp<std::size_t>(told, 4096, std::min(body.size() * 1032 + 4096, most));
  std::string out;
  out.reserve(room + 64);
  out.resize(room);
  auto feed = [&](std::string_view part) {
    int result = Z_OK;
    z.next_in = const_cast<Bytef*>(Bytes(part));
    z.avail_in = uInt(part.size());
    while (result == Z_OK) {
      if (z.total_out == out.size()) {
        if (out.size() >= most) return Z_MEM_ERROR;
        out.resize(out.size() * 2);
      }
      z.next_out = Bytes(out) + z.total_out;
      z.avail_out = uInt(std::min<std::size_t>(out.size() - z.total_out, 1u << 30));
      result = inflate(&z, Z_NO_FLUSH);
      if (result == Z_BUF_ERROR && z.avail_in) result = Z_OK;  // only the output was full
    }
    return result;
  };
  int result = Z_BUF_ERROR;
  // The game server may leave out the first 8 bytes.
  if (static_cast<unsigned char>(body[0]) != 0x1f && static_cast<unsigned char>(body[1]) != 0x8b) result = feed(head);
  if (result == Z_BUF_ERROR && body.size() <= UINT32_MAX) result = feed(body);
  out.resize(z.total_out);
  inflateEnd(&z);
  if (result != Z_STREAM_END) return {};
  return out;
}

std::string Gzip(std::string_view text) {
  z_stream z{};
  if (deflateInit2(&z, 6, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY) != Z_OK) return {};
  std::string out(deflateBound(&z, text.size()), 0);
  z.next_in = const_cast<Bytef*>(Bytes(text));
  z.avail_in = uInt(text.size());
  z.next_out = Bytes(out);
  z.avail_out = uInt(out.size());
  deflate(&z, Z_FINISH);
  out.resize(z.total_out);
  deflateEnd(&z);
  return out;
}

std::uint32_t Crc32(std::string_view bytes, std::uint32_t before) {
  return std::uint32_t(crc32_z(before, Bytes(bytes), bytes.size()));
}

static std::string Digest(const EVP_MD* kind, std::string_view bytes) {
  std::string out(EVP_MAX_MD_SIZE, 0);
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), Bytes(out), &size, kind, nullptr);
  out.resize(size);
  return out;
}

std::string Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

std::string Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }

std::string HmacSha256(std::string_view key, std::string_view bytes) {
  std::string out(EVP_MAX_MD_SIZE, 0);
  unsigned size = 0;
  HMAC(EVP_sha256(), key.data(), int(key.size()), Bytes(bytes), bytes.size(), Bytes(out), &size);
  out.resize(size);
  return out;
}

std::string Hex(std::string_view bytes) {
  std::string out;
  out.reserve(bytes.size() * 2);
  for (unsigned char c : bytes) {
    out += "0123456789abcdef"[c >> 4];
    out += "0123456789abcdef"[c & 15];
  }
  return out;
}

std::string Base64(std::string_view bytes) {
  std::string out((bytes.size() + 2) / 3 * 4 + 1, 0);
  out.resize(std::size_t(EVP_EncodeBlock(Bytes(out), Bytes(bytes), int(bytes.size()))));
  return out;
}

std::optional<std::string> Unbase64(std::string_view text) {
  const std::size_t digits = text.find_last_not_of('=') + 1, padding = text.size() - digits;  // npos + 1 is 0
  if (text.size() % 4 || padding > 2 ||
      text.substr(0, digits).find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/") !=
          text.npos)
    return {};
  std::string out(text.size() / 4 * 3, 0);
  if (EVP_DecodeBlock(Bytes(out), Bytes(text), int(text.size())) < 0) return {};
  out.resize(out.size() - padding);  // the library counts the padding as data
  return out;
}

static std::optional<std::string> Aes(bool encrypt, std::string_view key, std::string_view in) {
  if (key.size() != 16 || in.size() > INT32_MAX - 32) return {};
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> c(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string out(in.size() + 32, 0);
  int n = 0, rest = 0;
  if (!EVP_CipherInit_ex(c.get(), EVP_aes_128_ecb(), nullptr, Bytes(key), nullptr, encrypt) ||
      !EVP_CipherUpdate(c.get(), Bytes(out), &n, Bytes(in), int(in.size())) ||
      !EVP_CipherFinal_ex(c.get(), Bytes(out) + n, &rest))
    return {};
  out.resize(std::size_t(n + rest));
  return out;
}

std::optional<std::string> AesEncrypt(std::string_view key, std::string_view text) { return Aes(true, key, text); }

std::optional<std::string> AesDecrypt(std::string_view key, std::string_view bytes) { return Aes(false, key, bytes); }

std::string NewId() {
  unsigned char b[16];
  RAND_bytes(b, sizeof b);
  return Hex({reinterpret_cast<char*>(b), sizeof b});
}

std::uint8_t ByteReader::Byte() {
  if (rest_.empty()) {
    good_ = false;
    return 0;
  }
  const auto b = static_cast<std::uint8_t>(rest_[0]);
  rest_.remove_prefix(1);
  return b;
}

template <class T>
static T Take(std::string_view& rest, bool& good) {
  T v{};
  if (rest.size() < sizeof v) {
    good = false;
    rest = {};
    return v;
  }
  std::memcpy(&v, rest.data(), sizeof v);
  rest.remove_prefix(sizeof v);
  return v;
}

std::int32_t ByteReader::Int() { return Take<std::int32_t>(rest_, good_); }

std::int64_t ByteReader::Long() { return Take<std::int64_t>(rest_, good_); }

float ByteReader::Float() { return Take<float>(rest_, good_); }

double ByteReader::Double() { return Take<double>(rest_, good_); }

std::string ByteReader::Text() {
  std::uint64_t size = 0;
  std::uint8_t b = 0x80;
  for (int shift = 0; b & 0x80 && shift < 35; shift += 7) {
    b = Byte();
    size |= std::uint64_t(b & 0x7f) << shift;
  }
  if (b & 0x80 || size > rest_.size()) {
    good_ = false;
    rest_ = {};
    return {};
  }
  std::string text(rest_.substr(0, size));
  rest_.remove_prefix(size);
  return text;
}
}  // namespace engine
