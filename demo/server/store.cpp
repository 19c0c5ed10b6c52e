/*
 * Keeps the game's state in one SQLite file that a single server process holds at a time. Opening
 * takes the file lock, then checks the database, creates its tables and reads the highest row id.
 * Query wraps one prepared statement on the Store's connection, so each Query must be gone before
 * its Store is closed. Failures of run, prepare and step all end in fail, which tells a damaged
 * file from other errors.
 */
#include "server/store.h"
#include <crypt.h>
#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <sys/random.h>
#include <unistd.h>
#include <filesystem>
#include <memory>
#include <stdexcept>

namespace demo {
// Row ids are counted in memory: a second server on the same file would write over the first one's rows.
static int lockFile(const std::string& file) {
  // O_CLOEXEC keeps child programs from inheriting the descriptor, and with it the lock, beyond
  // the end of this server.
  const int lock = open((file + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  if (lock < 0) throw std::runtime_error("cannot open " + file);
  // The server of a game that was just killed may need a moment to end.
  for (int tries = 0; flock(lock, LOCK_EX | LOCK_NB) != 0; ++tries) {
    // A hundred sleeps of 10 ms are allowed, so a start gives up after about one second.
    if (tries == 100) throw std::runtime_error(file + " is in use by another server");
    usleep(10'000);
  }
  return lock;
}

[[noreturn]] static void fail(sqlite3* db) {
  const std::string why = std::string("state file: ") + sqlite3_errmsg(db);
  const int code = sqlite3_errcode(db);
  if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw DamagedState(why);
  throw std::runtime_error(why);
}

Store::Store(const std::string& file, bool fast) {
  std::error_code ignored;  // the first start of all: there is no folder yet
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
  // Taken before the database is touched, so that the last id read below cannot be outdated by
  // another server.
  lock_ = lockFile(file);
  if (sqlite3_open(file.c_str(), &db) != SQLITE_OK) throw std::runtime_error("cannot open " + file);
  sqlite3_busy_timeout(db, 2000);
  // SQLite reads the file only now, not at open: a file that is no database fails here, as
  // DamagedState.
  run("PRAGMA journal_mode=WAL");
  // A page that is damaged would be met only in the middle of the game.
  if (Query check(*this, "PRAGMA quick_check(1)"); !fast && check.step() && check.text(0) != "ok")
    throw DamagedState("state file: " + check.text(0));
  run(fast ? "PRAGMA synchronous=OFF" : "PRAGMA synchronous=NORMAL");
  run("CREATE TABLE IF NOT EXISTS row(id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, tab TEXT, json TEXT);"
      "CREATE INDEX IF NOT EXISTS own ON row(player, tab);"
      "CREATE INDEX IF NOT EXISTS every ON row(tab);"
      "CREATE TABLE IF NOT EXISTS account(player INTEGER PRIMARY KEY, pass TEXT)");
  // AUTOINCREMENT keeps the highest id here even after its row is deleted. Before the first insert
  // there is no entry, and lastId keeps its starting value.
  Query last(*this, "SELECT seq FROM sqlite_sequence WHERE name='row'");
  if (last.step()) lastId = last.num(0);
}

Store::~Store() {
  // The lock goes last, so that the next server finds the database closed.
  sqlite3_close(db);
  close(lock_);
}

void Store::run(const char* sql) {
  if (sqlite3_exec(db, sql, nullptr, nullptr, nullptr) != SQLITE_OK) fail(db);
}

void Store::rollBack() {
  if (!sqlite3_get_autocommit(db)) run("ROLLBACK");
}

void Store::mark() {
  run("DROP TABLE IF EXISTS marked_row; CREATE TEMP TABLE marked_row AS SELECT * FROM row;"
      "DROP TABLE IF EXISTS marked_account; CREATE TEMP TABLE marked_account AS SELECT * FROM account");
}

// Rows return with their old ids. Neither sqlite_sequence nor lastId goes back, so ids given since
// the mark are not used again.
void Store::rewind() {
  run("SELECT 1 FROM marked_row LIMIT 1;"  // fails without a mark, before anything is gone
      "DELETE FROM row; INSERT INTO row SELECT * FROM marked_row;"
      "DELETE FROM account; INSERT INTO account SELECT * FROM marked_account");
}

std::string hexText(std::span<const unsigned char> bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string text;
  // High half first: 0xa7 splits into 10 and 7 and becomes "a7".
  for (auto byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
  return text;
}

std::string randomText() {
  unsigned char bytes[16];
  if (getrandom(bytes, sizeof bytes, 0) != sizeof bytes) throw std::runtime_error("no random bytes");
  return hexText(bytes);
}

std::string Store::newPassword(std::int64_t player) {
  auto password = randomText();
  char salt[CRYPT_GENSALT_OUTPUT_SIZE];
  crypt_gensalt_rn("$6$", 1000, nullptr, 0, salt, sizeof salt);
  // The result of crypt_r points into this block, which must therefore live until bind has copied
  // the text.
  auto data = std::make_unique<crypt_data>();
  Query(*this, "INSERT OR REPLACE INTO account VALUES(?,?)")
      .bind(1, player)
      .bind(2, crypt_r(password.c_str(), salt, data.get()))
      .step();
  return password;
}

bool Store::hasAccount(std::int64_t player) {
  return Query(*this, "SELECT 1 FROM account WHERE player=?").bind(1, player).step();
}

bool Store::passwordFits(std::int64_t player, const std::string& password) {
  Query account(*this, "SELECT pass FROM account WHERE player=?");
  if (!account.bind(1, player).step()) return false;
  auto kept = account.text(0);
  auto data = std::make_unique<crypt_data>();
  // The kept hash begins with its method and salt, so it serves as the setting: the right password
  // yields the same text again.
  auto text = crypt_r(password.c_str(), kept.c_str(), data.get());
  return text && kept == text;
}

Query::Query(Store& store, const char* sql) {
  if (sqlite3_prepare_v2(store.db, sql, -1, &statement_, nullptr) != SQLITE_OK) fail(store.db);
}

Query::~Query() { sqlite3_finalize(statement_); }

Query& Query::bind(int at, std::int64_t v) {
  sqlite3_bind_int64(statement_, at, v);
  return *this;
}

Query& Query::bind(int at, const std::string& v) {
  sqlite3_bind_text(statement_, at, v.data(), int(v.size()), SQLITE_TRANSIENT);
  return *this;
}

bool Query::step() {
  int result = sqlite3_step(statement_);
  if (result == SQLITE_ROW) return true;
  // Resetting ends the read but keeps the bound values. The error of the step stays on the
  // connection, where fail reads it.
  sqlite3_reset(statement_);
  if (result != SQLITE_DONE) fail(sqlite3_db_handle(statement_));
  return false;
}

std::int64_t Query::num(int column) const { return sqlite3_column_int64(statement_, column); }

std::string Query::text(int column) const {
  auto bytes = sqlite3_column_text(statement_, column);
  return bytes
             ? std::string(reinterpret_cast<const char*>(bytes), std::size_t(sqlite3_column_bytes(statement_, column)))
             : "";
}
}  // namespace demo
