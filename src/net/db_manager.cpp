#include "net/db_manager.h"
#include "assets/loading_manager.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/record.h"
#include "net/www_manager.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_map>
#include <unordered_set>

namespace {
constexpr int RowsPerFrame = 1000;
constexpr std::size_t CacheBytesPerFrame = 1'000'000;  // a count, not a time: the same start takes the same number of frames everywhere

// "raw/table_hash.json": one sum for each master table, and one over all of them.
struct HashData { FIELDS(name, hash) std::string name, hash; };
struct DatabaseHashList { FIELDS(list, whole) std::vector<HashData> list; std::string whole; };

// First line of a table's cache file; the rows follow, one a line.
struct CacheHead { FIELDS(type, shape, crc) std::string type; std::uint32_t shape = 0, crc = 0; };

struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

struct Table {
  const TypeInfo* type = nullptr;
  std::vector<const Field*> key;
  bool player = false;                                 // comes from replies only, never from a cache file
  bool exists = false;                                 // from the first row on
  bool changed = false;                                // its cache file is out of date
  std::vector<DB::Record*> rows;                       // in the order in which they first came
  std::unordered_map<std::string, DB::Record*, TextHash, std::equal_to<>> byKey;
  std::vector<DB::Record*> removed;                    // screens may still hold them
  EventBase stored;
  void (*announce)(const EventBase&, DB::Record&) = nullptr;

  Table() = default;
  Table(const Table&) = delete;
  ~Table() { for (auto* list : {&rows, &removed}) for (auto* row : *list) type->destroy(row); }

  DB::Record* Find(std::string_view text) const { auto found = byKey.find(text); return found == byKey.end() ? nullptr : found->second; }
  void Remove(std::string_view text) {
    auto found = byKey.find(text);
    if (found == byKey.end()) return;
    std::erase(rows, found->second);
    removed.push_back(found->second);
    byKey.erase(found);
    changed = true;
  }
  void Clear() {
    removed.insert(removed.end(), rows.begin(), rows.end());
    rows.clear(); byKey.clear();
    exists = changed = false;
  }
  void KeepOnly(const std::unordered_set<DB::Record*>& kept) {
    std::erase_if(byKey, [&](auto& entry) { return !kept.contains(entry.second); });
    std::erase_if(rows, [&](auto* row) { if (kept.contains(row)) return false; removed.push_back(row); return true; });
  }
};
Lasting<std::unordered_map<const TypeInfo*, Table>> tables;
Lasting<TaskHandle> refresh;

Table& TableOf(const TypeInfo& type) {
  Table& table = (*tables)[&type];
  if (table.type) return table;
  table.type = &type;
  table.player = type.name.find("DB.User") != std::string::npos || type.name.find("DB.Model.User") != std::string::npos;
  for (std::string_view names = type.keys; !names.empty();) {
    auto end = std::min(names.find(','), names.size());
    auto name = names.substr(0, end);
    names.remove_prefix(std::min(end + 1, names.size()));
    name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
    table.key.push_back(type.FindField(name));
  }
  return table;
}

// "user_card" is DB.UserCard. A class with rules of its own, DB.Model.…, takes the rows where there is one.
const TypeInfo* RecordType(std::string_view tableName) {
  std::string camel;
  bool start = true;
  for (char c : tableName) {
    if (c == '_') { start = true; continue; }
    camel += start && c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
    start = false;
  }
  for (const char* space : {"DB.Model.", "DB."})
    if (auto* type = TypeInfo::Find(space + camel); type && type->base && type->Is(TypeOf<DB::Record>())) return type;
  Log::Error("DB." + camel + " class is not found.");
  return nullptr;
}

// Texts travel with their line breaks as backslash, backslash, "n".
std::string WithLineBreaks(std::string text) {
  for (std::size_t at = 0; (at = text.find("\\\\n", at)) != std::string::npos; ++at) text.replace(at, 3, "\n");
  return text;
}

std::int64_t WholeNumber(const std::string& text) {    // numbers may come as texts
  char* end;
  std::int64_t number = std::strtoll(text.c_str(), &end, 10);
  return *end ? std::llrint(std::strtod(text.c_str(), nullptr)) : number;
}

void FillField(const Field& field, DB::Record* row, const Json::Value& value) {
  void* at = reinterpret_cast<char*>(row) + field.offset;
  std::string text = value.Text();
  switch (field.value->kind) {
    case Kind::Text: *static_cast<std::string*>(at) = WithLineBreaks(std::move(text)); break;
    case Kind::Int: { std::int64_t number = WholeNumber(text); std::memcpy(at, &number, field.value->size); break; }
    case Kind::Float: *static_cast<float*>(at) = std::strtof(text.c_str(), nullptr); break;
    case Kind::List: field.value->list->resize(at, 0); Json::ReadAny(*field.value, at, text); break;     // the text of an array
    default: if (!ReadValue(*field.value, at, text)) *static_cast<DateTime*>(at) = {};
  }
}

// Stores one row: the fields that it names change, the others stay. None: it is no object, or lacks a field of the key.
DB::Record* Store(Table& table, const Json::Value& row) {
  if (!row.IsObject()) return nullptr;
  std::string key;
  for (auto* field : table.key) {
    const Json::Value& part = row.At(field->name);
    if (part.Null()) return nullptr;
    if (field != table.key.front()) key += '_';
    key += field->value->kind == Kind::Int ? std::to_string(WholeNumber(part.Text())) : part.Text();
  }
  DB::Record*& record = table.byKey[key];
  if (!record) {
    record = static_cast<DB::Record*>(table.type->create());
    table.rows.push_back(record);
  }
  auto& fields = table.type->Fields();
  std::size_t next = 0;                                // rows name their fields in the declared order, mostly
  for (auto& [name, value] : row.Members()) {
    for (std::size_t tries = 0; tries < fields.size(); ++tries, next = (next + 1) % fields.size())
      if (fields[next].name == name) { FillField(fields[next], record, value); break; }
  }
  table.exists = table.changed = true;
  return record;
}

// ---- cache files ----------------------------------------------------------------------------------------------------
std::string CacheFolder() { return Paths::Cache() + "/dataList"; }
std::string HashFile() { return Paths::Cache() + "/db_hash_json"; }

std::uint32_t Shape(const TypeInfo& type) {            // a class that gained a field no longer fits its file
  std::string text;
  for (auto& field : type.Fields()) text += std::string(field.name) + char('a' + int(field.value->kind)) + std::to_string(field.value->size);
  return Crc32(text);
}

std::string WriteRows(const Table& table) {
  std::string out = "[\n";
  for (auto* row : table.rows) {
    char mark = '{';
    for (auto& field : table.type->Fields()) {
      std::string value = Json::WriteAny(*field.value, reinterpret_cast<const char*>(row) + field.offset);
      if (field.value->kind == Kind::List) value = Json::Write(value);         // as in a reply: the text of an array
      out += mark; out += '"'; out += field.name; out += "\":"; out += value;
      mark = ',';
    }
    out += row == table.rows.back() ? "}\n" : "},\n";
  }
  return out + "]\n";
}

Task WriteCache() {
  std::size_t bytes = 0;
  std::vector<Table*> changed;
  for (auto& [type, table] : *tables) if (table.changed && !table.player) changed.push_back(&table);
  for (auto* table : changed) {
    std::string rows = WriteRows(*table), path = CacheFolder() + "/" + table->type->name;
    table->changed = false;
    if (!WriteFile(path, Json::Write(CacheHead{table->type->name, Shape(*table->type), Crc32(rows)}) + "\n" + rows, FileAccess::Shared, false))
      RemoveFile(path);                                // better none than an old one: it is asked for again
    if ((bytes += rows.size()) < CacheBytesPerFrame) continue;
    bytes = 0;
    co_await NextFrame();
  }
}

// False: no file, or a damaged one. Rows in memory are changed in place; those that the file does not have leave the table.
bool LoadCache(const TypeInfo& type) {
  std::string path = CacheFolder() + "/" + type.name;
  auto text = ReadFile(path);
  if (!text) return false;
  auto line = text->find('\n');
  std::string_view rows = line == std::string::npos ? std::string_view() : std::string_view(*text).substr(line + 1);
  auto head = Json::Read<CacheHead>(std::string_view(*text).substr(0, line));
  auto list = head && head->type == type.name && head->shape == Shape(type) && head->crc == Crc32(rows) ? Json::Parse(rows) : std::nullopt;
  if (!list || !list->IsList()) { RemoveFile(path); return false; }
  Table& table = TableOf(type);
  std::unordered_set<DB::Record*> kept;
  for (auto& row : list->Items()) kept.insert(Store(table, row));
  if (kept.size() < table.rows.size()) table.KeepOnly(kept);
  table.exists = true;
  table.changed = false;
  return true;
}

// ---- merging --------------------------------------------------------------------------------------------------------
Task Merge(std::string text, bool remove, bool showProgress) {
  auto all = Json::Parse(text);
  text = {};
  int batch = 0;
  float done = 0;
  if (showProgress) LoadingManager::UpdatePreloadProgress(0.f);
  if (all) for (auto& [name, value] : all->Members()) {
    auto* type = RecordType(name);
    if (!type) continue;
    Table& table = TableOf(*type);
    std::size_t count = value.IsList() ? value.Items().size() : 1;         // one row may stand without its array
    for (std::size_t i = 0; i < count; ++i) {
      const Json::Value& entry = value.IsList() ? value[i] : value;
      if (remove) {
        table.Remove(entry.Text());
      } else {
        auto row = Json::Parse(entry.Text());
        if (auto* record = row ? Store(table, *row) : nullptr) { if (table.announce) table.announce(table.stored, *record); }
        else Log::Error("a row of " + name + " is damaged or lacks its key");
      }
      if (++batch == RowsPerFrame) { batch = 0; co_await NextFrame(); }
    }
    ++done;
    if (showProgress) LoadingManager::UpdatePreloadProgress(done / float(all->Members().size()));
  }
  co_await WriteCache();
  if (showProgress) LoadingManager::HideProgressOnly();
  co_await NextFrame();
}
}  // namespace
REGISTER(HashData, void)
REGISTER(DatabaseHashList, void)
REGISTER(CacheHead, void)

Task DBManager::SetList(std::string text, bool showProgress) { return Merge(std::move(text), false, showProgress); }
Task DBManager::DelList(std::string text, bool showProgress) { return Merge(std::move(text), true, showProgress); }

void DBManager::Deserialize() {
  *InProgress = true;
  if (!refresh->Running()) *refresh = Instance().StartTask(Refresh());
}

Task DBManager::Refresh() {
  Answer<std::optional<std::string>> reply;
  Callback<void(std::optional<std::string>)> give = reply;
  WWWManager::Request("raw/table_hash.json", {}, {anyone, [give](int, std::string text) { give(std::move(text)); }}, {anyone, [give] { give(std::nullopt); }});
  auto text = co_await reply;
  auto now = text ? Json::Read<DatabaseHashList>(*text) : std::nullopt;
  if (!now) {                                          // without the server: what the last run left
    bool any = false;
    for (auto& name : ListFiles(CacheFolder())) if (auto* type = TypeInfo::Find(name)) any |= LoadCache(*type);
    if (any) *InProgress = false;
    else Logic::Network::NetowrkErrorOccurred(0);      // its button leads to the title; nobody goes on without tables
    co_return;
  }

  auto before = LoadRecord<DatabaseHashList>(HashFile());
  std::vector<std::string> wanted;
  if (before) {
    std::unordered_map<std::string, std::string> hashes;
    for (auto& entry : before->list) hashes[entry.name] = entry.hash;
    for (auto& entry : now->list) {
      auto* type = RecordType(entry.name);
      if (type && !(hashes.contains(entry.name) && hashes[entry.name] == entry.hash && LoadCache(*type))) wanted.push_back(entry.name);
    }
    if (before->whole == now->whole)                   // also tables that the list does not name
      for (auto& name : ListFiles(CacheFolder())) if (auto* type = TypeInfo::Find(name); type && !TableOf(*type).exists) LoadCache(*type);
  }
  if (!before || !wanted.empty()) {
    Answer<> merged;
    co_await APIManager::Get("db/master_data", merged, {}, before ? APIManager::Params{{"table_list_csv", wanted}} : APIManager::Params{});
    if (!merged.Given()) co_return;                    // a popup leads to the title; the next scene start begins anew
  }
  // Only now: a run that ends earlier must not take its old files for the new ones.
  SaveRecord(HashFile(), *now);
  *InProgress = false;
}

void DBManager::Clear() { for (auto& [type, table] : *tables) if (table.player) table.Clear(); }
void DBManager::Clear(const TypeInfo& type) { TableOf(type).Clear(); }
DB::Record* DBManager::Row(const TypeInfo& type, std::string_view key) { auto found = tables->find(&type); return found == tables->end() ? nullptr : found->second.Find(key); }
const std::vector<DB::Record*>& DBManager::Rows(const TypeInfo& type) { return TableOf(type).rows; }
bool DBManager::HasTable(const TypeInfo& type) { return TableOf(type).exists; }
EventBase& DBManager::StoredAny(const TypeInfo& type, Announce announce) {
  Table& table = TableOf(type);
  table.announce = announce;
  return table.stored;
}
