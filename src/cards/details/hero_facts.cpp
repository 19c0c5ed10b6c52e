#include "cards/details/hero_facts.h"

#include <fmt/format.h>

#include <cstdio>

std::string HeroFacts::Birthday(const std::string& monthAndDay) {
  int month = 0;
  int day = 0;
  const bool isDate = std::sscanf(monthAndDay.c_str(), "%d-%d", &month, &day) == 2;
  return isDate ? fmt::format("{}/{}", month, day) : monthAndDay;
}

std::string HeroFacts::WithUnit(const std::string& value, const char* unit) {
  const bool isNumber = !value.empty() && value.find_first_not_of("0123456789.") == std::string::npos;
  return isNumber ? value + unit : value;
}
