#pragma once
// For what is worked out from the data store and kept: these tell when it is out of date.
#include "app/engine.h"

// Rises with every row that a table gets, changes or loses.
std::uint64_t TableRevision(const TypeInfo& table);

// Watches the tables of these records.
//   if (watch.Changed()) Rebuild();
template <class... Records>
class TableWatch {
 public:
  // True at the first call, and once after every change.
  bool Changed() {
    const std::uint64_t now = (TableRevision(TypeOf<Records>()) + ...);
    return std::exchange(seen_, now) != now;
  }

 private:
  std::optional<std::uint64_t> seen_;
};

// Watches whose tables the store holds.
class AccountWatch {
 public:
  // True at the first call, and once after another player has logged in or the players' tables were emptied.
  bool Changed();

 private:
  std::int64_t player_ = -1;
  int clearings_ = 0;
};
