#pragma once
#include "net/api_manager.h"
#include "net/table_manager.h"

// Rows of friends and of ranked players lie in the same tables as the player's own. These give the player's alone.
//   for (DB::UserCard* card : OwnRows<DB::UserCard>()) …
//   DB::UserItem* held = OwnRow<DB::UserItem>([id](auto& row) { return row.item_id == id; });

// Those that pass the test, in the order of the table.
template <class Row, class Test>
std::vector<Row*> OwnRows(Test passes) {
  const std::int64_t player = APIManager::UserId();
  std::vector<Row*> rows;
  for (Row& row : TableManager<Row>::GetData())
    if (row.user_id == player && passes(row)) rows.push_back(&row);
  return rows;
}

template <class Row>
std::vector<Row*> OwnRows() {
  return OwnRows<Row>([](const Row&) { return true; });
}

// The first that passes the test; null for none.
template <class Row, class Test>
Row* OwnRow(Test passes) {
  const std::int64_t player = APIManager::UserId();
  for (Row& row : TableManager<Row>::GetData())
    if (row.user_id == player && passes(row)) return &row;
  return nullptr;
}
