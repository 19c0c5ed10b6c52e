#pragma once
#include "net/table_manager.h"

// Searches in a table of the data store, for what is not asked for by its key.
//   DB::Area* area = FindRow<DB::Area>([team](auto& row) { return row.team_id == team; });

// The first that passes the test; null for none.
template <class Row, class Test>
Row* FindRow(Test passes) {
  for (Row& row : TableManager<Row>::GetData())
    if (passes(row)) return &row;
  return nullptr;
}

// All that pass it, in the order of the table.
template <class Row, class Test>
std::vector<Row*> FindRows(Test passes) {
  std::vector<Row*> rows;
  for (Row& row : TableManager<Row>::GetData())
    if (passes(row)) rows.push_back(&row);
  return rows;
}
