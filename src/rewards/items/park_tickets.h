#pragma once
#include <string_view>

#include "app/texts.h"

// The tickets that are used on the park's map. Master data tell them apart by their names alone.
namespace ParkTickets {
inline constexpr int kItemType = 5;       // DB::Item::type
inline constexpr int kImportantWork = 2;  // DB::Work::kind: the request of an important guest

inline bool BringsRequests(std::string_view name) { return Contains(name, "おねがい"); }

// Of the others, which change the time of day.
inline bool BringsDay(std::string_view name) { return Contains(name, "太陽"); }
}  // namespace ParkTickets
