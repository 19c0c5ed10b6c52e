#pragma once
// The master tables: one CSV file each, whose first line names the columns and whose first column is the key.
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace demo {
// Thrown by a request that the rules refuse: nothing is changed.
struct Refuse {
  int rc;
  std::string why;
};

// Whole numbers of "[1,2]" or "1,2".
std::vector<std::int64_t> numbers(std::string_view list);

// The rows of one CSV file.
class Table {
 public:
  // One line; false when there is none.
  class Row {
   public:
    Row() = default;

    Row(const Table* table, const std::vector<std::string>* cells) : table_(table), cells_(cells) {}

    explicit operator bool() const { return cells_; }

    std::string_view text(std::string_view column) const;  // "" for an empty cell or a column that the file leaves out
    std::int64_t num(std::string_view column) const;       // 0 for these

    bool has(std::string_view column) const { return table_ && table_->column(column) >= 0; }

    std::vector<std::int64_t> list(std::string_view column) const { return numbers(text(column)); }

    std::int64_t id() const;  // the first column
   private:
    const Table* table_ = nullptr;
    const std::vector<std::string>* cells_ = nullptr;
  };

  // Throws std::runtime_error with file and line.
  static Table read(const std::string& file);

  Row find(std::int64_t id) const;

  // Refuses when it is missing.
  Row at(std::int64_t id) const;

  std::vector<Row> where(std::string_view column, std::int64_t value) const;

  // In the file's order.
  std::vector<Row> all() const&;

  std::vector<Row> all() && = delete;

  // Replaces the row of this key, or adds it.
  void put(std::vector<std::string> cells);

  const std::vector<std::string>& columns() const { return columns_; }

  const std::vector<std::vector<std::string>>& cells() const { return cells_; }

  // CRC-32 of the file.
  const std::string& hash() const { return hash_; }

  // ["{…}", …]: each row once more a text.
  std::string wire() const;

  std::string name;

 private:
  // -1: none.
  int column(std::string_view name) const;

  std::vector<std::string> columns_;
  std::vector<std::vector<std::string>> cells_;
  std::unordered_map<std::int64_t, std::size_t> byId_;
  std::string hash_;
  friend class Master;
};

// All master tables, by name.
class Master {
 public:
  // All *.csv, and serial_data/*.json as the table of that name.
  explicit Master(const std::string& folder);

  // A table without a file is empty.
  const Table& operator[](std::string_view name) const;

  // One that exists, to change.
  Table& table(std::string_view name) { return tables_.find(name)->second; }

  const std::map<std::string, Table, std::less<>>& tables() const { return tables_; }

 private:
  std::map<std::string, Table, std::less<>> tables_;
};
}  // namespace demo
