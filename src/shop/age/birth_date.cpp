#include "shop/age/birth_date.h"

#include <fmt/format.h>
#include <climits>
#include <cstdio>

#include "app/time_info.h"
#include "net/own_rows.h"
#include "net/records/player.h"

namespace {
constexpr const char* kPreference = "dateBirth";

int DaysOf(int year, int month) {
  const bool isLeapYear = year % 400 == 0 || (year % 4 == 0 && year % 100 != 0);
  if (month == 2) return isLeapYear ? 29 : 28;
  return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}
}  // namespace

std::optional<BirthDate> BirthDate::Parse(const std::string& text) {
  BirthDate date;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2d", &date.year, &date.month, &date.day) != 3 || !date.Exists()) return {};
  return date;
}

std::optional<BirthDate> BirthDate::Stored() { return Parse(Prefs().Text(kPreference, "None")); }

void BirthDate::Store() const {
  Prefs().Set(kPreference, fmt::format("{}-{}-{}", year, month, day));
  Prefs().Save();
}

bool BirthDate::Exists() const {
  return year >= 1 && month >= 1 && month <= 12 && day >= 1 && day <= DaysOf(year, month);
}

bool BirthDate::IsPossible() const { return Exists() && DateTime::Of(year, month, day) <= TimeInfo::NowData(); }

int BirthDate::MonthlyCap() const {
  const DateTime now = TimeInfo::NowData();
  const bool birthdayIsAhead = now.Month() < month || (now.Month() == month && now.Day() < day);
  const int age = now.Year() - year - (birthdayIsAhead ? 1 : 0);
  if (age < 16) return 5000;
  return age < 20 ? 10000 : INT_MAX;
}

bool BirthDate::Allows(const ShopData& product) const {
  const std::string thisMonth = TimeInfo::NowData().Format("yyyy-MM");
  const auto* paid = OwnRow<DB::UserTotalMonthlyPayment>([&](auto& row) { return row.month == thisMonth; });
  return std::int64_t(paid ? paid->total_payment : 0) + product.ItemCostNum <= MonthlyCap();
}
