/*
 * Carries one player's request from form fields to the JSON reply. Input readers convert fields or
 * throw Refuse. Rows are loaded when their table is first asked for and then kept in tables_, so
 * handlers change them in memory. Row::put clears stored_ on a real change, and that empty text is
 * the mark by which commit tells new and changed rows from untouched ones. commit therefore runs
 * last: it walks tables_, writes, deletes and builds the reply from the same rows. Date
 * conversions use Japan's nine hours as a fixed shift.
 */
#include "server/call.h"
#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>
#include <filesystem>

namespace demo {
std::int64_t seconds(std::string_view date) {
  std::tm tm{};
  int n = std::sscanf(std::string(date).c_str(), "%d-%d-%d %d:%d:%d", &tm.tm_year, &tm.tm_mon, &tm.tm_mday, &tm.tm_hour,
                      &tm.tm_min, &tm.tm_sec);
  // A date without a time is enough: the hours, minutes and seconds stay 0, which means midnight
  // in Japan.
  if (n < 3) return 0;
  tm.tm_year -= 1900;
  --tm.tm_mon;
  // timegm takes the fields as UTC, whatever the host's time zone, so Japan's nine hours come off:
  // "2020-01-01 09:00:00" gives 1577836800, midnight UTC.
  return timegm(&tm) - 9 * 3600;
}

std::string dateText(std::int64_t seconds) {
  // The reverse of seconds(): shift first, then let gmtime_r split the time without the host's
  // time zone.
  std::time_t t = seconds + 9 * 3600;
  std::tm tm;
  gmtime_r(&t, &tm);
  char text[32];
  std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &tm);
  return text;
}

// Japan is nine hours ahead.
constexpr std::int64_t DayShift = 6 * 3600;

// Six hours are Japan's nine less the three by which the day starts late. 64800 is 03:00 in Japan:
// plus 21600 it makes 86400, the first second of day 1, while 64799 is still day 0.
std::int64_t gameDay(std::int64_t seconds) { return (seconds + DayShift) / DaySeconds; }

std::int64_t dayBegin(std::int64_t gameDay) { return gameDay * DaySeconds - DayShift; }

// ---- rows -----------------------------------------------------------------------------------------------------------
std::int64_t Row::num(std::string_view field) const {
  for (auto& [name, cell] : fields_)
    if (name == field) {
      // A field that holds text reads 0 here, just like a missing one.
      auto n = std::get_if<std::int64_t>(&cell);
      return n ? *n : 0;
    }
  return 0;
}

std::string Row::text(std::string_view field) const {
  for (auto& [name, cell] : fields_)
    if (name == field) {
      auto t = std::get_if<std::string>(&cell);
      return t ? *t : "";
    }
  return "";
}

void Row::put(std::string_view field, Cell v) {
  for (auto& [name, cell] : fields_)
    if (name == field) {
      // Setting the value that is there already keeps stored_, so commit neither writes the row
      // nor sends it as changed.
      if (cell == v) return;
      cell = std::move(v);
      stored_.clear();
      return;
    }
  fields_.emplace_back(field, std::move(v));
  stored_.clear();
}

std::string Row::dump() const {
  // An untouched row goes out as the very text that was loaded.
  if (!stored_.empty()) return stored_;
  std::string out = "{";
  for (auto& [name, cell] : fields_) {
    out += (out.size() > 1 ? ",\"" : "\"") + name + "\":";
    if (auto n = std::get_if<std::int64_t>(&cell))
      out += std::to_string(*n);
    else
      out += jsonText(std::get<std::string>(cell));
  }
  return out + "}";
}

// The pointer stays good while other rows come and go, because rows_ is a list; erasing this row
// ends it. Looking for 0 also finds rows that lack the field.
Row* Rows::find(std::string_view field, std::int64_t value) {
  for (auto& row : rows_)
    if (row.num(field) == value) return &row;
  return nullptr;
}

Row& Rows::need(std::string_view field, std::int64_t value) {
  if (auto row = find(field, value)) return *row;
  throw Refuse{404, "no own row with " + std::string(field) + " " + std::to_string(value)};
}

Row& Rows::get(std::string_view field, std::int64_t value) {
  auto row = find(field, value);
  return row ? *row : add({{std::string(field), value}});
}

// The new row's stored_ is empty, so commit stores and sends it without further marking.
Row& Rows::add(Row::Fields fields) {
  auto& row = rows_.emplace_back();
  // One counter serves all tables and players of the store; commit relies on that when it deletes
  // by id alone.
  row.id_ = ++store_->lastId;
  row.fields_ = std::move(fields);
  // Set after the fields are in place, so an "id" or "user_id" among them is overwritten.
  row.set("id", row.id_);
  row.set("user_id", player_);
  return row;
}

// Finds the row by its address, so it must be an element of this very list. The caller's reference
// is dead afterwards.
void Rows::erase(Row& row) {
  auto at = std::ranges::find_if(rows_, [&](auto& r) { return &r == &row; });
  // Kept because commit still needs its id for the delete and its key fields for the client.
  gone_.push_back(std::move(*at));
  rows_.erase(at);
}

// ---- the world ------------------------------------------------------------------------------------------------------
World::World(const std::string& folder) : folder(folder), master(folder + "/master"), random(std::random_device{}()) {
  for (auto& file : std::filesystem::directory_iterator(folder + "/start"))
    if (file.path().extension() == ".csv") start.push_back(Table::read(file.path()));
  // The order in which a directory lists its files is unspecified; sorting makes it the same
  // everywhere.
  std::ranges::sort(start, {}, &Table::name);
}

std::int64_t World::now() const {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count() +
         clockShift;
}

std::map<std::string, Handler, std::less<>>& requests() {
  // A static inside the function exists by the first call, so On objects in any source file can
  // register during static initialization, in whatever order.
  static std::map<std::string, Handler, std::less<>> all;
  return all;
}

// ---- input ----------------------------------------------------------------------------------------------------------
Call::Call(World& world, Store& store, const Form& form, std::int64_t player)
    : me(player), world(world), master(world.master), store(store), form_(form) {}

// The number must fill the text: "", "+5", " 5" and "12a" fail, and so does a value too large for
// 64 bits.
static bool whole(std::string_view text, std::int64_t& v) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), v);
  return error == std::errc{} && end == text.data() + text.size();
}

std::string Call::text(const char* name, std::size_t maxBytes) const {
  auto field = form_.find(name);
  if (field == form_.end() || field->second.size() > maxBytes || !isUtf8(field->second) ||
      field->second.find('\0') != std::string::npos)
    throw Refuse{400, std::string("field ") + name};
  return field->second;
}

std::int64_t Call::num(const char* name, std::int64_t min, std::int64_t max) const {
  std::int64_t v;
  // Twenty characters hold the longest 64-bit number, -9223372036854775808.
  if (!whole(text(name, 20), v) || v < min || v > max) throw Refuse{400, std::string("field ") + name};
  return v;
}

// An empty text gives an empty list, and a comma at the very end is accepted, but "1,,2" is
// refused for its empty piece. Duplicates stay in.
std::vector<std::int64_t> Call::ids(const char* name, std::size_t max) const {
  std::vector<std::int64_t> out;
  std::string all = text(name, 100'000);
  for (std::size_t from = 0; from < all.size();) {
    auto to = std::min(all.find(',', from), all.size());
    std::string_view piece(all.data() + from, to - from);
    while (piece.starts_with(' ')) piece.remove_prefix(1);
    std::int64_t v;
    if (!whole(piece, v) || out.size() == max) throw Refuse{400, std::string("field ") + name};
    out.push_back(v);
    from = to + 1;
  }
  return out;
}

// ---- state ----------------------------------------------------------------------------------------------------------
void Call::load(std::int64_t player, const std::string& table, std::list<Row>& to) {
  // Ids only rise, so this order is the "oldest first" that Rows promises.
  Query q(store, "SELECT id, json FROM row WHERE player=? AND tab=? ORDER BY id");
  q.bind(1, player).bind(2, table);
  while (q.step()) {
    auto& row = to.emplace_back();
    row.id_ = q.num(0);
    auto text = q.text(1);
    auto fields = Json::parse(text);
    for (auto& [name, value] : fields.members())
      row.fields_.emplace_back(name, value.isText() ? Row::Cell(value.text()) : Row::Cell(value.num()));
    // Fields went in directly, not through put, and the text is set last: a filled stored_ marks
    // the row as unchanged.
    row.stored_ = std::move(text);
  }
}

Rows& Call::of(std::int64_t player, const std::string& table) {
  auto [at, fresh] = tables_.try_emplace({player, table});
  // Later calls get the same Rows with all changes of this request. References to it stay valid,
  // since a map does not move its elements.
  if (fresh) {
    at->second.store_ = &store;
    at->second.player_ = player;
    load(player, table, at->second.rows_);
  }
  return at->second;
}

Row& Call::row(const std::string& table) {
  auto& all = rows(table);
  return all.empty() ? all.add() : *all.begin();
}

// Asks the store, not tables_, so changes that this request has not committed yet are not seen. A
// player appears once for each matching row.
std::vector<std::int64_t> Call::whose(const char* table, const char* field, Row::Cell value) {
  Query q(store, "SELECT player FROM row WHERE tab=? AND json_extract(json, '$.' || ?)=? ORDER BY id");
  q.bind(1, std::string(table)).bind(2, std::string(field));
  // Binds a number as a number and text as text; SQLite does not hold 1 and '1' equal here.
  std::visit([&](auto& v) { q.bind(3, v); }, value);
  std::vector<std::int64_t> out;
  while (q.step()) out.push_back(q.num(0));
  return out;
}

void Call::send(std::initializer_list<const char*> tables) {
  for (auto table : tables) {
    // Loads the table, since commit only walks tables_ and would otherwise miss it.
    rows(table);
    whole_.emplace_back(table);
  }
}

void Call::sendAll() {
  Query q(store, "SELECT DISTINCT tab FROM row WHERE player=?");
  q.bind(1, me);
  while (q.step()) {
    auto table = q.text(0);
    rows(table);
    whole_.push_back(table);
  }
  // Adds tables that so far exist only in memory. Names may come twice; commit just looks whether
  // a name is there.
  for (auto& [key, table] : tables_)
    if (key.first == me) whole_.push_back(key.second);
}

void Call::show(std::int64_t player, std::initializer_list<const char*> tables) {
  // The texts are taken now, so later changes in this request do not show in them.
  for (auto table : tables)
    for (auto& row : of(player, table)) shown_[table].push_back(row.dump());
}

// ---- the reply ------------------------------------------------------------------------------------------------------
// The text by which the client knows a row: the key fields of its record.
static std::string clientKey(const std::string& table, const Row& row) {
  static const std::map<std::string, std::string, std::less<>> keys{
      {"user_area", "user_id, area_id"},
      {"user_attraction", "user_id, attraction_id"},
      {"user_time_attraction", "user_id, time_attraction_id"},
      {"user_event_attraction", "attraction_id"}};
  auto known = keys.find(table);
  std::string names = known == keys.end() ? "id" : known->second, out;
  // For user 7 and area 3, "user_id, area_id" gives "7_3". After the last name find_first_not_of
  // returns npos, which ends the loop.
  for (std::size_t from = 0; from < names.size();) {
    auto to = std::min(names.find(',', from), names.size());
    out += (out.empty() ? "" : "_") + std::to_string(row.num(names.substr(from, to - from)));
    from = names.find_first_not_of(", ", to);
  }
  return out;
}

// {"table":["row", …], …}.
static std::string texts(const std::map<std::string, std::vector<std::string>>& tables) {
  std::string out = "{", last;
  auto write = [&](const std::string& name, const std::vector<std::string>& rows) {
    out += (out.size() > 1 ? "," : "") + jsonText(name) + ":[";
    // Each row is a JSON text packed into a JSON string; commit wraps the whole table object once
    // more.
    for (auto& row : rows) out += (&row == rows.data() ? "" : ",") + jsonText(row);
    out += "]";
  };
  for (auto& [name, rows] : tables)
    if (name != "user") write(name, rows);
  // last: the client redraws its counters on it.
  if (auto user = tables.find("user"); user != tables.end()) write("user", user->second);
  return out + "}";
}

// Meant to run once: it resets neither the marks of changed rows nor the texts already collected
// in shown_.
std::string Call::commit() {
  auto& sent = shown_;
  std::map<std::string, std::vector<std::string>> gone;
  Query put(store, "INSERT OR REPLACE INTO row(id, player, tab, json) VALUES(?,?,?,?)"),
      del(store, "DELETE FROM row WHERE id=?");
  for (auto& [key, table] : tables_) {
    auto& [player, name] = key;
    // Tables whose name begins with "_" are stored like others, but this loop keeps them out of
    // the reply. Other players' rows are likewise only stored.
    bool own = player == me, secretTable = name[0] == '_', all = own && std::ranges::find(whole_, name) != whole_.end();
    for (auto& row : table.gone_) {
      del.bind(1, row.id_).step();
      if (own && !secretTable) gone[name].push_back(clientKey(name, row));
    }
    for (auto& row : table) {
      bool changed = row.stored_.empty();
      if (!changed && !all) continue;
      auto text = row.dump();
      if (changed) put.bind(1, row.id_).bind(2, player).bind(3, name).bind(4, text).step();
      if (!own || secretTable) continue;
      if (name == "user" && !secret.empty()) {
        // Replaces the closing brace to append the password, after the row was stored, so that the
        // password reaches the reply and not the state file.
        text.pop_back();
        text += ",\"passwd\":" + jsonText(secret) + "}";
      }
      sent[name].push_back(std::move(text));
    }
  }
  std::string reply = R"({"rc":200)";
  if (!sent.empty()) reply += ",\"DB\":" + jsonText(texts(sent));
  if (!gone.empty()) reply += ",\"DL\":" + jsonText(texts(gone));
  // Mission counts go out only when this request has touched the player's missions.
  if (tables_.contains({me, "user_mission"}))
    reply += ",\"MSN\":" + jsonText(Json{{"cleared", cleared_}, {"comp_count", fulfilledMissions()}}.dump());
  if (!api.null()) reply += ",\"API\":" + jsonText(api.dump());
  return reply + "}";
}
}  // namespace demo
