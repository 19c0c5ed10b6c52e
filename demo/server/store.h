#pragma once
// The state file: players' rows, accounts. Row ids are unique over all tables and players and are never used again.
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace demo {
// In lower-case digits.
std::string hexText(std::span<const unsigned char> bytes);

// 128 random bits.
std::string randomText();

// The state file cannot be read any more.
struct DamagedState : std::runtime_error {
  using runtime_error::runtime_error;
};

// The state file: accounts, and the rows of all players.
class Store {
 public:
  // Throws DamagedState.
  // fast: a power cut may lose something; for tests.
  Store(const std::string& file, bool fast);

  ~Store();
  Store(const Store&) = delete;
  void run(const char* sql);

  // Takes back the open transaction, unless a full disk has done so already.
  void rollBack();

  // For tests: remembers all rows and accounts; puts them back as they were then.
  void mark();

  void rewind();

  // The only one from now on; kept as a hash, told once.
  std::string newPassword(std::int64_t player);

  bool hasAccount(std::int64_t player);
  bool passwordFits(std::int64_t player, const std::string& password);
  sqlite3* db = nullptr;
  std::int64_t lastId = 100'000'000;  // the client keeps some ids in 32 bits: all stay below 2^31

 private:
  int lock_ = -1;
};

// One statement: Query q(store, "… ?"); q.bind(1, …); while (q.step()) q.num(0) …
class Query {
 public:
  Query(Store& store, const char* sql);
  ~Query();
  Query(const Query&) = delete;
  Query& bind(int at, std::int64_t v);
  Query& bind(int at, const std::string& v);

  // False: no more rows; the statement can be bound and run again.
  bool step();

  std::int64_t num(int column) const;
  std::string text(int column) const;

 private:
  sqlite3_stmt* statement_ = nullptr;
};
}  // namespace demo
