#include "net/db_manager.h"
#include <charconv>
#include <unordered_map>
#include <unordered_set>
#include "app/game_const.h"
#include "app/texts.h"
#include "assets/loading_manager.h"
#include "engine/data/json_fill.h"  // rows are filled from the parsed text itself: a first start brings tens of thousands
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/local_rows.h"
#include "net/records/record.h"
#include "net/table_watch.h"
#include "net/www_manager.h"

namespace {
constexpr int RowsPerFrame = 1000;
// A count, not a time: the same start takes the same number of frames everywhere.
constexpr std::size_t CacheBytesPerFrame = 1'000'000;

// "raw/table_hash.json": one sum for each master table, and one over all of them.
struct HashData {
  FIELDS(name, hash)
  std::string name, hash;
};

struct DatabaseHashList {
  FIELDS(list, whole)
  std::vector<HashData> list;
  std::string whole;
};

struct TextHash {
  using is_transparent = void;

  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct Table {
  const TypeInfo* type = nullptr;
  std::vector<const Field*> key;
  bool player = false;            // comes from replies only, never from a cache file
  bool exists = false;            // from the first row on
  bool changed = false;           // its cache file is out of date
  std::uint64_t revision = 0;     // counts its changes
  std::vector<DB::Record*> rows;  // in the order in which they first came
  std::unordered_map<std::string, DB::Record*, TextHash, std::equal_to<>> byKey;
  std::vector<DB::Record*> removed;  // screens may still hold them
  // While the whole table is asked for: the rows that have come.
  std::optional<std::unordered_set<DB::Record*>> arrived;
  EventBase stored;
  void (*announce)(const EventBase&, DB::Record&) = nullptr;

  Table() = default;
  Table(const Table&) = delete;

  ~Table() {
    for (auto* list : {&rows, &removed})
      for (auto* row : *list) type->destroy(row);
  }

  DB::Record* Find(std::string_view text) const {
    auto found = byKey.find(text);
    return found == byKey.end() ? nullptr : found->second;
  }

  void Remove(std::string_view text) {
    auto found = byKey.find(text);
    if (found == byKey.end()) return;
    std::erase(rows, found->second);
    removed.push_back(found->second);
    byKey.erase(found);
    ++revision;
    changed = true;
  }

  void Clear() {
    removed.insert(removed.end(), rows.begin(), rows.end());
    rows.clear();
    byKey.clear();
    ++revision;
    exists = changed = false;
  }

  void KeepOnly(const std::unordered_set<DB::Record*>& kept) {
    ++revision;
    std::erase_if(byKey, [&](auto& entry) { return !kept.contains(entry.second); });
    std::erase_if(rows, [&](auto* row) {
      if (kept.contains(row)) return false;
      removed.push_back(row);
      return true;
    });
  }
};

Lasting<std::unordered_map<const TypeInfo*, Table>> tables;
Lasting<TaskHandle> refresh;
Lasting<bool> anyArrived;  // a reply has named one of the tables that are asked for
Lasting<int> clearings;    // how often the players' tables were emptied

Table& TableOf(const TypeInfo& type) {
  Table& table = (*tables)[&type];
  if (table.type) return table;
  table.type = &type;
  table.player = Contains(type.name, "DB.User") || Contains(type.name, "DB.Model.User");
  for (std::string_view names = type.keys; !names.empty();) {
    auto end = std::min(names.find(','), names.size());
    auto name = names.substr(0, end);
    names.remove_prefix(std::min(end + 1, names.size()));
    name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
    table.key.push_back(type.FindField(name));
  }
  return table;
}

std::string SnakeToUpperCamel(std::string_view name) {
  std::string camel;
  bool start = true;
  for (char c : name) {
    if (c == '_') {
      start = true;
      continue;
    }
    camel += start && c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
    start = false;
  }
  return camel;
}

// "user_card" is DB.UserCard. A class with rules of its own, DB.Model.…, takes the rows where there is one.
const TypeInfo* RecordType(std::string_view tableName) {
  const std::string camel = SnakeToUpperCamel(tableName);
  for (const char* space : {"DB.Model.", "DB."})
    if (auto* type = TypeInfo::Find(space + camel); type && type->base && type->Is(TypeOf<DB::Record>())) return type;
  Log::Error("DB." + camel + " class is not found.");
  return nullptr;
}

// What a row says under a field of the key, whole numbers in plain digits. False: nothing.
bool KeyPart(const simdjson::dom::object& row, const Field& field, std::string& key) {
  simdjson::dom::element value;
  std::string_view text;
  std::int64_t number;
  if (row[field.name].get(value) || value.is_null()) return false;
  bool whole = !value.get(number);
  if (!whole && value.get(text)) return false;
  if (!whole && field.value->kind == Kind::Int) {  // numbers may travel as texts
    auto read = std::from_chars(text.data(), text.data() + text.size(), number);
    if (read.ec != std::errc()) return false;
    whole = true;
  }
  key += whole ? std::to_string(number) : std::string(text);
  return true;
}

// Stores one row: the fields that it names change, the others stay. Null: it lacks a field of the key.
DB::Record* Store(Table& table, const simdjson::dom::object& row, Json::Form form) {
  static std::string key;  // kept for its memory
  key.clear();
  for (auto* field : table.key) {
    if (field != table.key.front()) key += '_';
    if (!KeyPart(row, *field, key)) return nullptr;
  }
  auto [entry, fresh] = table.byKey.try_emplace(key);
  if (fresh) table.rows.push_back(entry->second = static_cast<DB::Record*>(table.type->create()));
  Json::Fill(row, *table.type, entry->second, form);
  table.exists = table.changed = true;
  ++table.revision;
  return entry->second;
}

// ---- cache files ----------------------------------------------------------------------------------------------------
std::string CacheFolder() { return Paths::Cache() + "/dataList"; }

std::string HashFile() { return Paths::Cache() + "/db_hash_json"; }

// One a line: a comparison of two files shows what a new version changed.
std::string WriteRows(const Table& table) {
  std::string out = "[\n";
  for (auto* row : table.rows)
    out.append(Json::WriteRecord(*table.type, row)).append(row == table.rows.back() ? "\n" : ",\n");
  out += "]\n";
  return out;
}

// Writes the files of the master tables that have changed.
Task Serialize() {
  std::size_t bytes = 0;
  std::vector<Table*> changed;
  for (auto& [type, table] : *tables)
    if (table.changed && !table.player && !table.arrived) changed.push_back(&table);
  for (auto* table : changed) {
    if (!table->changed) continue;  // another merge has written it meanwhile
    std::string text = SealText(*table->type, WriteRows(*table)), path = CacheFolder() + "/" + table->type->name;
    table->changed = false;
    // Better none than an old one: it is asked for again.
    if (!WriteFile(path, text, FileAccess::Shared, false)) RemoveFile(path);
    if ((bytes += text.size()) < CacheBytesPerFrame) continue;
    bytes = 0;
    co_await NextFrame();
  }
}

// False: no file, or a damaged one. Rows in memory are changed in place; those that the file does not have leave the
// table.
bool LoadCache(const TypeInfo& type) {
  std::string path = CacheFolder() + "/" + type.name;
  auto text = ReadFile(path);
  if (!text) return false;
  auto rows = UnsealText(type, *text);
  simdjson::dom::parser parser;
  simdjson::dom::array list;
  if (!rows || parser.parse(rows->data(), rows->size()).get(list)) {
    RemoveFile(path);
    return false;
  }
  Table& table = TableOf(type);
  std::unordered_set<DB::Record*> kept;
  bool fresh = table.rows.empty();
  for (auto row : list) {
    simdjson::dom::object object;
    auto* record = row.get(object) ? nullptr : Store(table, object, Json::Form::Plain);
    if (!fresh) kept.insert(record);
  }
  if (!fresh) table.KeepOnly(kept);
  table.exists = true;
  table.changed = false;
  return true;
}

// ---- merging --------------------------------------------------------------------------------------------------------
void Apply(Table& table, simdjson::dom::parser& parser, const simdjson::dom::element& entry, bool remove) {
  std::string_view text;
  std::int64_t number;
  simdjson::dom::object row;
  if (remove) {
    if (!entry.get(text))
      table.Remove(text);
    else if (!entry.get(number))
      table.Remove(std::to_string(number));
    return;
  }
  // A parsed text has room behind it.
  bool readable = !entry.get(row) || (!entry.get(text) && !parser.parse(text.data(), text.size(), false).get(row));
  auto* record = readable ? Store(table, row, Json::Form::Row) : nullptr;
  if (record && table.arrived) table.arrived->insert(record);
  if (!record)
    Log::Error("a row of " + table.type->name + " is damaged or lacks its key");
  else if (table.announce)
    table.announce(table.stored, *record);
}

Task Merge(std::string text, bool remove, bool showProgress) {
  simdjson::dom::parser whole, one;  // the texts of the rows lie in the first one's memory
  simdjson::dom::object all;
  bool readable = !whole.parse(text).get(all);
  int batch = 0;
  float done = 0;
  if (showProgress) LoadingManager::UpdatePreloadProgress(0.f);
  if (readable)
    for (auto [name, value] : all) {
      auto* type = RecordType(name);
      if (!type) continue;
      Table& table = TableOf(*type);
      if (table.arrived) *anyArrived = true;
      simdjson::dom::array rows;
      if (value.get(rows)) {  // one row may stand without its array
        Apply(table, one, value, remove);
        ++batch;
      } else
        for (auto row : rows) {
          Apply(table, one, row, remove);
          if (++batch >= RowsPerFrame) {
            batch = 0;
            co_await NextFrame();
          }
        }
      ++done;
      if (showProgress) LoadingManager::UpdatePreloadProgress(done / float(all.size()));
    }
  co_await Serialize();
  if (showProgress) LoadingManager::HideProgressOnly();
  co_await NextFrame();
}

// Asks for these master tables, which then hold the rows of the reply and no others. False: a popup says that it
// failed.
TaskOf<bool> ReplaceTables(std::vector<std::string> names, APIManager::Params params) {
  std::vector<Table*> asked;
  for (auto& name : names)
    if (auto* type = RecordType(name)) asked.push_back(&TableOf(*type));
  for (Table* table : asked) table->arrived.emplace();
  *anyArrived = false;

  Answer<> merged;
  co_await APIManager::Get("db/master_data", merged, {}, std::move(params));
  const bool good = merged.Given() && *anyArrived;
  for (Table* table : asked) {
    const auto arrived = std::exchange(table->arrived, std::nullopt);
    if (!good || !arrived) continue;
    table->KeepOnly(*arrived);
    table->exists = true;
    table->changed = true;
  }
  if (good) co_await Serialize();
  if (merged.Given() && !good) Logic::Network::NetowrkErrorOccurred(GameConst::Game::FATAL);
  co_return good;
}
}  // namespace
REGISTER(HashData, void)
REGISTER(DatabaseHashList, void)

Task DBManager::SetList(std::string text, bool showProgress) { return Merge(std::move(text), false, showProgress); }

Task DBManager::DelList(std::string text, bool showProgress) { return Merge(std::move(text), true, showProgress); }

void DBManager::Deserialize() {
  *InProgress = true;
  if (!refresh->Running()) *refresh = Instance().StartTask(Refresh());
}

Task DBManager::Refresh() {
  Answer<std::optional<std::string>> reply;
  Callback<void(std::optional<std::string>)> give = reply;
  WWWManager::Request("raw/table_hash.json", {}, {anyone, [give](int, std::string text) { give(std::move(text)); }},
                      {anyone, [give] { give(std::nullopt); }});
  auto text = co_await reply;
  auto now = text ? Json::Read<DatabaseHashList>(*text) : std::nullopt;
  if (!now) {  // without the server: what the last run left
    bool any = false;
    for (auto& name : ListFiles(CacheFolder()))
      if (auto* type = TypeInfo::Find(name)) any |= TableOf(*type).exists || LoadCache(*type);
    // Nobody goes on without tables: the popup leads to the title.
    if (!any) Logic::Network::NetowrkErrorOccurred(GameConst::Game::NETWORK_ERROR);
    *InProgress = !any;
    co_return;
  }

  auto before = LoadRecord<DatabaseHashList>(HashFile());
  std::vector<std::string> wanted;
  if (before) {
    std::unordered_map<std::string, std::string> hashes;
    for (auto& entry : before->list) hashes[entry.name] = entry.hash;
    for (auto& entry : now->list) {
      auto* type = RecordType(entry.name);
      if (!type) continue;
      bool same = hashes.contains(entry.name) && hashes[entry.name] == entry.hash;
      if (!same || !(TableOf(*type).exists || LoadCache(*type))) wanted.push_back(entry.name);
    }
    if (before->whole == now->whole)  // also tables that the list does not name
      for (auto& name : ListFiles(CacheFolder()))
        if (auto* type = TypeInfo::Find(name); type && !TableOf(*type).exists) LoadCache(*type);
  } else {
    for (auto& entry : now->list) wanted.push_back(entry.name);
  }
  if (!before || !wanted.empty()) {
    const auto params = before ? APIManager::Params{{"table_list_csv", wanted}} : APIManager::Params{};
    if (!co_await ReplaceTables(wanted, params)) co_return;  // a popup leads to the title; the next scene begins anew
  }
  // Only now: a run that ends earlier must not take its old files for the new ones.
  SaveRecord(HashFile(), *now);
  *InProgress = false;
}

void DBManager::Clear() {
  ++*clearings;
  for (auto& [type, table] : *tables)
    if (table.player) table.Clear();
}

void DBManager::Clear(const TypeInfo& type) { TableOf(type).Clear(); }

DB::Record* DBManager::Row(const TypeInfo& type, std::string_view key) {
  auto found = tables->find(&type);
  return found == tables->end() ? nullptr : found->second.Find(key);
}

const std::vector<DB::Record*>& DBManager::Rows(const TypeInfo& type) { return TableOf(type).rows; }

bool DBManager::HasTable(const TypeInfo& type) { return TableOf(type).exists; }

EventBase& DBManager::StoredAny(const TypeInfo& type, Announce announce) {
  Table& table = TableOf(type);
  table.announce = announce;
  return table.stored;
}

DB::Record* LocalRows::AddAny(const TypeInfo& type, std::int64_t id) {
  Table& table = TableOf(type);
  auto [entry, fresh] = table.byKey.try_emplace(std::to_string(id));
  if (!fresh) return nullptr;
  entry->second = static_cast<DB::Record*>(type.create());
  table.rows.push_back(entry->second);
  ++table.revision;
  return entry->second;
}

void LocalRows::RemoveAny(const TypeInfo& type, std::int64_t id) {
  Table& table = TableOf(type);
  const bool changed = table.changed;
  table.Remove(std::to_string(id));
  table.changed = changed;
}

std::uint64_t TableRevision(const TypeInfo& table) { return TableOf(table).revision; }

bool AccountWatch::Changed() {
  const std::int64_t player = APIManager::UserId();
  const bool changed = player != player_ || *clearings != clearings_;
  player_ = player;
  clearings_ = *clearings;
  return changed;
}
