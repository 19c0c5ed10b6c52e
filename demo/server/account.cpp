// Accounts, the profile, moving to another device.
#include "server/call.h"
#include <charconv>
#include <filesystem>

namespace demo {
void makePlayer(Call& c) {
  auto fill = [&](Row& row, const Table& table, const std::vector<std::string>& cells) {
    for (std::size_t i = 0; i < cells.size(); ++i) {
      std::int64_t v;
      auto end = cells[i].data() + cells[i].size();
      if (auto [after, error] = std::from_chars(cells[i].data(), end, v); error == std::errc{} && after == end) row.set(table.columns()[i], v);
      else if (!cells[i].empty()) row.set(table.columns()[i], cells[i] == "now" ? c.date() : cells[i]);
    }
  };
  static const std::vector<Table> start = [&] {
    std::vector<Table> out;
    for (auto& file : std::filesystem::directory_iterator(c.world.folder + "/start")) out.push_back(Table::read(file.path()));
    return out;
  }();
  for (auto& table : start) for (auto& cells : table.cells()) fill(table.name == "user" ? c.row("user") : c.rows(table.name).add(), table, cells);
  auto card = c.rows("user_card").begin();                   // the first deck holds the first five cards
  for (auto& slot : c.rows("user_deck_detail")) if (slot.num("no") == 1 && card != c.rows("user_card").end()) slot.set("user_card_id", (card++)->id());
  c.row("user").set("seq_no", 9999);                         // past the tutorial, as long as the game has none
}

static On login("user/login", [](Call& c) {                  // the server has made or checked the account already
  auto& user = c.row("user");
  bool isNew = user.num("max_BP") == 0;
  if (isNew) makePlayer(c);
  user.set("updated_at", c.date());
  if (isNew || c.has("passwd")) c.sendAll(); else c.send({"user"});
  c.api = {{"is_new", isNew}, {"user_id", c.me}, {"server_time", c.world.now()}, {"version_code", 1}, {"master_version", "1.0"}};
});
static On rules("user/entry_rule_version", [](Call& c) { c.row("user").set("perceive_rule_ver", c.num("version", 0, 1000)); c.send({"user"}); });
static On profile("my_profile/get", [](Call& c) { c.send({"user_profile"}); });
}  // namespace demo
