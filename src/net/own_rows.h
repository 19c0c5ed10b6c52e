#pragma once
#include "net/api_manager.h"
#include "net/find_rows.h"
#include "net/records/names.h"

// Rows of friends and of ranked players lie in the same tables as the player's own. These give the player's alone.
//   for (DB::UserCard* card : OwnRows<DB::UserCard>()) …
//   DB::UserItem* held = OwnRow<DB::UserItem>([id](auto& row) { return row.item_id == id; });

// Those that pass the test, in the order of the table.
template <class Row, class Test>
std::vector<Row*> OwnRows(Test passes) {
  return FindRows<Row>([&, player = APIManager::UserId()](Row& row) { return row.user_id == player && passes(row); });
}

template <class Row>
std::vector<Row*> OwnRows() {
  return OwnRows<Row>([](const Row&) { return true; });
}

// The first that passes the test; null for none.
template <class Row, class Test>
Row* OwnRow(Test passes) {
  return FindRow<Row>([&, player = APIManager::UserId()](Row& row) { return row.user_id == player && passes(row); });
}

// Both are null until the server has sent them.
DB::Model::User* OwnUser();
DB::UserProfile* OwnProfile();
