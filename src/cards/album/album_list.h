#pragma once
// What the three lists of the album share.
#include <algorithm>
#include <optional>

#include "app/engine.h"

namespace AlbumList {
// The place of a hero in the album; none for a hero that does not exist.
std::optional<int> HeroOrder(std::int64_t hero);

// Sorts rows by their hero, then by `key`. Rows without a hero come last in both directions.
template <class Row, class Hero, class Key>
void Sort(std::vector<Row*>& rows, bool ascending, Hero hero, Key key) {
  std::vector<std::pair<std::optional<int>, Row*>> placed;
  for (Row* row : rows) placed.emplace_back(HeroOrder(row->*hero), row);
  std::ranges::stable_sort(placed, [&](auto& a, auto& b) {
    if (a.first.has_value() != b.first.has_value()) return a.first.has_value();
    const auto first = std::pair(a.first, key(*a.second));
    const auto second = std::pair(b.first, key(*b.second));
    return ascending ? first < second : second < first;
  });
  std::ranges::transform(placed, rows.begin(), [](auto& entry) { return entry.second; });
}

// Shows the other look of a button. Returns whether that is now the first.
bool Flip(Ref<Object> first, Ref<Object> second);

void ScrollToTop(Ref<Object> page);

// Gives the page's grid so many entries, from its top. `fill` gets the entry's number and its cell.
void Bind(Ref<Object> page, std::size_t count, Callback<void(std::size_t, Ref<Object>)> fill);
}  // namespace AlbumList
