/*
 * Loads a folder of CSV files into tables and answers lookups by key or by column value.
 * Table::read() parses and checks one file, and Master keeps the results by name, with one more
 * table built from JSON files. Rows are only pointers into a table's cells, so a put() that adds a
 * row may leave earlier ones dangling. put() also moves the table's hash on, and wire() writes the
 * present cells as text.
 */
#include "server/master.h"
#include <csv.h>
#include <openssl/evp.h>
#include <zlib.h>
#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include "server/json.h"

namespace demo {
namespace fs = std::filesystem;

namespace {
std::string contents(const fs::path& file) {
  std::stringstream all;
  all << std::ifstream(file, std::ios::binary).rdbuf();
  return all.str();
}

// Empty text, or text that does not begin with a number, gives 0; "12x" gives 12.
std::int64_t number(std::string_view text) {
  std::int64_t v = 0;
  std::from_chars(text.data(), text.data() + text.size(), v);
  return v;
}

std::string sum(std::string_view text, unsigned long before = 0) {
  char hex[9];
  std::snprintf(hex, sizeof hex, "%08lx",
                crc32(before, reinterpret_cast<const Bytef*>(text.data()), uInt(text.size())));
  return hex;
}

std::string base64(const std::string& text) {
  // Four characters for every three bytes or part of them, and the final zero that EVP_EncodeBlock
  // writes: 4 bytes need 8 + 1, and 4 / 3 * 4 + 5 is 9. The resize then drops that zero.
  std::string out(text.size() / 3 * 4 + 5, '\0');
  out.resize(std::size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(out.data()),
                                         reinterpret_cast<const unsigned char*>(text.data()), int(text.size()))));
  return out;
}
}  // namespace

std::vector<std::int64_t> numbers(std::string_view list) {
  std::vector<std::int64_t> out;
  // Steps over one character wherever no number begins: in "[1,2]" the bracket is skipped, 1 read,
  // the comma skipped, 2 read.
  for (const char *p = list.data(), *end = p + list.size(); p < end;) {
    std::int64_t v;
    auto [after, error] = std::from_chars(p, end, v);
    if (error == std::errc{}) {
      out.push_back(v);
      p = after;
    } else
      ++p;
  }
  return out;
}

int Table::column(std::string_view name) const {
  auto at = std::ranges::find(columns_, name);
  return at == columns_.end() ? -1 : int(at - columns_.begin());
}

std::string_view Table::Row::text(std::string_view column) const {
  int i = table_ ? table_->column(column) : -1;
  return i < 0 ? std::string_view() : (*cells_)[std::size_t(i)];
}

std::int64_t Table::Row::num(std::string_view column) const { return number(text(column)); }

std::int64_t Table::Row::id() const { return cells_ ? number(cells_->front()) : 0; }

Table Table::read(const std::string& file) {
  std::string text = contents(file);
  std::vector<std::vector<std::string>> lines(1);
  csv_parser parser;
  // Strict, so that misplaced quotes, or a quote still open at the end of the file, are errors
  // instead of being guessed at.
  csv_init(&parser, CSV_STRICT | CSV_STRICT_FINI | CSV_APPEND_NULL);
  // The C library takes plain function pointers, so these lambdas capture nothing and get the
  // lines through the last argument.
  auto cell = [](void* bytes, std::size_t size, void* to) {
    static_cast<decltype(lines)*>(to)->back().emplace_back(static_cast<char*>(bytes), size);
  };
  // Each finished line opens the next one, so an empty one is left over at the end and is removed
  // below.
  auto line = [](int, void* to) { static_cast<decltype(lines)*>(to)->emplace_back(); };
  bool good = csv_parse(&parser, text.data(), text.size(), cell, line, &lines) == text.size() &&
              csv_fini(&parser, cell, line, &lines) == 0;
  std::string wrong = good ? "" : csv_strerror(csv_error(&parser));
  csv_free(&parser);
  if (lines.back().empty()) lines.pop_back();
  if (!good || lines.empty())
    throw std::runtime_error(file + ", row " + std::to_string(lines.size()) + ": " +
                             (good ? "no column names" : wrong));
  Table t;
  t.name = fs::path(file).stem();
  t.columns_ = std::move(lines.front());
  for (std::size_t i = 1; i < lines.size(); ++i) {
    if (lines[i].size() != t.columns_.size())
      throw std::runtime_error(file + ", row " + std::to_string(i) + ": " + std::to_string(lines[i].size()) +
                               " cells for " + std::to_string(t.columns_.size()) + " columns");
    // The key must be read before the cells are moved away. Of rows with the same key, the first
    // is the one find() returns; all() and where() give each of them.
    t.byId_.emplace(number(lines[i][0]), i - 1);
    t.cells_.push_back(std::move(lines[i]));
  }
  t.hash_ = sum(text);
  return t;
}

Table::Row Table::find(std::int64_t id) const {
  auto at = byId_.find(id);
  return at == byId_.end() ? Row() : Row(this, &cells_[at->second]);
}

Table::Row Table::at(std::int64_t id) const {
  if (auto row = find(id)) return row;
  throw Refuse{404, name + " has no " + std::to_string(id)};
}

// Goes through the whole table. Cells are compared as numbers, so a search for 0 also finds empty
// cells; an unknown column finds nothing.
std::vector<Table::Row> Table::where(std::string_view name, std::int64_t value) const {
  std::vector<Row> out;
  if (int i = column(name); i >= 0)
    for (auto& cells : cells_)
      if (number(cells[std::size_t(i)]) == value) out.emplace_back(this, &cells);
  return out;
}

std::vector<Table::Row> Table::all() const& {
  std::vector<Row> out;
  for (auto& cells : cells_) out.emplace_back(this, &cells);
  return out;
}

void Table::put(std::vector<std::string> cells) {
  // Each step hashes the old hash together with a cell, so the result depends on the order of the
  // changes and is no longer the checksum of the file.
  for (const std::string& cell : cells) hash_ = sum(hash_ + cell);  // clients keep a table until this changes
  // The index is right only for a new key, whose row goes to the end. For a known key emplace
  // changes nothing and yields the old index, so the row keeps its place.
  auto [at, added] = byId_.emplace(number(cells[0]), cells_.size());
  if (added)
    cells_.push_back(std::move(cells));
  else
    cells_[at->second] = std::move(cells);
}

// Encodes twice: each row becomes the text of an object, which is then quoted as a string itself.
// Columns id and name with the cells 1 and A give ["{\"id\":\"1\",\"name\":\"A\"}"]. Numbers
// travel as strings as well, and empty cells as null.
std::string Table::wire() const {
  std::string out = "[", row, value;
  for (auto& cells : cells_) {
    row = "{";
    for (std::size_t i = 0; i < cells.size(); ++i) {
      row += (i ? ",\"" : "\"") + columns_[i] + "\":";
      if (cells[i].empty()) {
        row += "null";
        continue;
      }
      // The first character alone decides whether a cell counts as JSON. The backslashes added
      // here come on top of those from jsonText(), so a reader who has undone both encodings still
      // finds {\"a\":1} for {"a":1}.
      bool json = cells[i][0] == '{' || cells[i][0] == '[';
      value.clear();
      for (char c : cells[i]) {
        if (c == '\n')
          value += "\\\\n";  // a line break travels as backslash, backslash, "n"
        else if (c == '"' && json)
          value += "\\\"";  // quotes of JSON inside a text travel with a backslash
        else
          value += c;
      }
      row += jsonText(value);
    }
    out += (out.size() > 1 ? "," : "") + jsonText(row + "}");
  }
  return out + "]";
}

Master::Master(const std::string& folder) {
  for (auto& file : fs::directory_iterator(folder))
    if (file.path().extension() == ".csv") {
      auto t = Table::read(file.path());
      tables_.emplace(t.name, std::move(t));
    }
  // Always there, also without a file: the editors add to it.
  Table motions;
  motions.name = "serial_data";
  motions.columns_ = {"id", "data"};
  // A directory is listed in no particular order. Sorting by id gives the same rows and, since
  // put() chains the hash, the same hash at each start.
  std::map<std::int64_t, std::string> sorted;
  std::error_code none;
  // With the error code a missing folder yields no files instead of an exception, and the table
  // stays empty but keeps its columns.
  for (auto& file : fs::directory_iterator(fs::path(folder) / "serial_data", none))
    if (file.path().extension() == ".json")
      sorted[number(file.path().stem().string())] = base64(Json::parse(contents(file.path())).dump());
  for (auto& [id, data] : sorted) motions.put({std::to_string(id), data});
  // Takes the place of a table read from a CSV file of the same name.
  tables_.insert_or_assign(motions.name, std::move(motions));
}

const Table& Master::operator[](std::string_view name) const {
  static const Table none;
  auto at = tables_.find(name);
  return at == tables_.end() ? none : at->second;
}
}  // namespace demo
