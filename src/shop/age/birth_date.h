#pragma once
#include "shop/shop_data.h"

// The player's date of birth, as it is kept on the device, and what minors may spend in a month.
struct BirthDate {
  static constexpr int kFirstYear = 1920, kUsualYear = 1990;  // of the drums; the one that they open with

  int year = 0, month = 0, day = 0;

  // "1990-4-7". None for anything that is no day of the calendar.
  static std::optional<BirthDate> Parse(const std::string& text);

  // None: it has not been entered yet.
  static std::optional<BirthDate> Stored();

  void Store() const;

  // The calendar has that day.
  bool Exists() const;

  // It exists and does not lie in the future.
  bool IsPossible() const;

  // In yen; the largest int for adults.
  int MonthlyCap() const;

  // The price, on top of what the server has counted for this month, stays within the cap.
  bool Allows(const ShopData&) const;
};
