#include "app/time_info.h"
#include <fmt/format.h>
#include <algorithm>
#include "engine/core/rest.h"

namespace {
constexpr int japan = 9 * 3600;  // game times are Japan's clock
constexpr int dayBegins = 3 * 3600, noonBegins = 6, nightBegins = 18;
constexpr std::int64_t ticksPerSecond = 10000000;

// at: Loop::WallTime of the login.
struct Seed {
  std::int64_t serverTime = 0;
  float at = 0;
};

Lasting<Seed> seed;
}  // namespace

namespace TimeInfo {
std::int64_t ServerTime() { return seed->serverTime; }

void SetServerTime(std::int64_t seconds) {
  constexpr std::int64_t latest = 253'370'764'800;  // the year 9999
  *seed = {std::clamp<std::int64_t>(seconds, 0, latest), float(Loop::WallTime())};
}

DateTime NowData() {
  return DateTime::OfUnix(double(seed->serverTime + japan)) + TimeSpan::OfSeconds(float(Loop::WallTime()) - seed->at);
}

DateTime GetGameDate(DateTime date) {
  return DateTime{date.ticks - date.ticks % ticksPerSecond - dayBegins * ticksPerSecond}.Date();
}

TimeSpan GetSubTime(DateTime date) { return NowData() - date; }

TimeSpan GetSubTime(const std::string& date) {
  DateTime parsed;
  if (!DateTime::Parse(date, parsed)) Log::Error("no date: " + date);
  return GetSubTime(parsed);
}

TimeSpan CompDateTime(DateTime from, DateTime to) { return GetGameDate(to) - GetGameDate(from); }

bool IsChangeDate(DateTime from) { return CompDateTime(from, NowData()).Days() > 0; }

Utility::Const::TimeStatus GetTimeStatus() {
  int hour = NowData().Hour();
  return hour >= noonBegins && hour < nightBegins ? Utility::Const::TimeStatus::NOON
                                                  : Utility::Const::TimeStatus::NIGHT;
}

std::string GetDiffTimeString(DateTime from, DateTime end, bool seconds) {
  TimeSpan left = end > from ? end - from : TimeSpan{};
  std::string text = fmt::format("{:02}:{:02}", left.Hours(), left.Minutes());  // whole days are not told
  return seconds ? text + fmt::format(":{:02}", left.Seconds()) : text;
}
}  // namespace TimeInfo

namespace TimeUtil {
std::int64_t GetUnixTime(DateTime gameTime) { return std::int64_t(gameTime.UnixSeconds()) - japan; }
}  // namespace TimeUtil
