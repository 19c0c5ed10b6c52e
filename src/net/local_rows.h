#pragma once
#include "net/records/record.h"

// Rows of master tables that the client makes itself, as the tutorial does for its battles. Adding or removing one is
// no reason to write the table's cache file.
namespace LocalRows {
DB::Record* AddAny(const TypeInfo&, std::int64_t id);
void RemoveAny(const TypeInfo&, std::int64_t id);

// Nothing when the table has a row of that id.
template <class T>
void Add(const T& row) {
  if (DB::Record* fresh = AddAny(TypeOf<T>(), row.id)) *static_cast<T*>(fresh) = row;
}

template <class T>
void Remove(std::int64_t id) {
  RemoveAny(TypeOf<T>(), id);
}
}  // namespace LocalRows
