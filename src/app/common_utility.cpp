#include "app/common_utility.h"
#include <algorithm>
#include <cmath>
#include "app/texts.h"
#include "app/time_info.h"

namespace CommonUtility {
std::string SavePath(const std::string& name) { return Paths::Data() + "/Save/" + name + ".data"; }

void Delete(const std::string& pathOrName) { RemoveFile(PlainName(pathOrName) ? SavePath(pathOrName) : pathOrName); }

void DestroyAllChilds(Ref<Object> object) {
  for (auto& child : object->Children()) Destroy(child);
}

void SetLayerRecursively(Ref<Object> object, Layer layer) { object->SetLayer(layer); }

std::string GetFileCheckSum(const std::string& path) {
  auto bytes = ReadFile(path);
  return bytes ? UpperCase(Hex(Sha256(*bytes))) : "";
}

std::string GetMD5Hash(const std::string& path) {
  auto bytes = ReadFile(path);
  return bytes ? Hex(Md5(*bytes)) : "";
}

DateTime UintToDateTime(std::uint32_t seconds) { return DateTime::OfUnix(seconds); }

std::uint32_t DateTimeToUint(DateTime date) {
  return std::uint32_t(std::clamp(date.UnixSeconds(), 0., double(UINT32_MAX)));
}

double DateTimeFlys(DateTime since) { return TimeInfo::GetSubTime(since).TotalSeconds(); }

std::uint64_t CombineTwoUint(std::uint32_t high, std::uint32_t low) { return std::uint64_t(high) << 32 | low; }

int Mod(int x, int m) {
  if (m == 0) return x;
  std::int64_t wide = m;  // the sum of two remainders may not fit
  return int((x % wide + wide) % wide);
}

float ClampWithin2PI(float radians) {
  constexpr float turn = 6.2831855f;
  float turns = std::ceil(std::abs(radians) / turn) - 1;
  return turns > 0 ? radians - std::copysign(turns * turn, radians) : radians;
}

bool IsInPercentage(int probability) { return Random::Int(0, 100) < probability; }

std::string RemoveString(const std::string& text, const std::string& part) {
  int at = FindUtf16(text, part);
  return at > 0 ? PartUtf16(text, 0, at - 1) : text;
}

std::uint32_t GenerateUniqueId() { return Crc32(NewId()); }
}  // namespace CommonUtility
