// Accounts, the profile, moving to another device.
#include <openssl/sha.h>
#include <algorithm>
#include <charconv>
#include <filesystem>
#include <fstream>
#include "server/call.h"

namespace demo {
// ---- a new player ---------------------------------------------------------------------------------------------------
void makePlayer(Call& c) {
  auto fill = [&](Row& row, const Table& table, const std::vector<std::string>& cells) {
    for (std::size_t i = 0; i < cells.size(); ++i) {
      std::int64_t v;
      auto end = cells[i].data() + cells[i].size();
      if (auto [after, error] = std::from_chars(cells[i].data(), end, v); error == std::errc{} && after == end)
        row.set(table.columns()[i], v);
      else if (!cells[i].empty())
        row.set(table.columns()[i], cells[i] == "now" ? c.date() : cells[i]);
    }
  };
  auto& user = c.row("user");  // the first row: its id is the player's
  for (auto& table : c.world.start)
    for (auto& cells : table.cells()) fill(table.name == "user" ? user : c.rows(table.name).add(), table, cells);
  auto card = c.rows("user_card").begin();  // the first deck holds the first five cards
  for (auto& slot : c.rows("user_deck_detail"))
    if (slot.num("no") == 1 && card != c.rows("user_card").end()) slot.set("user_card_id", (card++)->id());
  if (!c.world.tutorial) user.set("seq_no", TutorialDone);
}

// The server has made or checked the account already.
static On login("user/login", [](Call& c) {
  auto& user = c.row("user");
  bool isNew = user.num("max_BP") == 0;
  if (isNew) {
    makePlayer(c);
    giveHeadStart(c);
    greetPlayer(c);
    fillStock(c);
    c.refreshMissions();
    c.openStories();
  }
  c.followClock();
  user.set("updated_at", c.date());  // others see it as the last visit
  c.newDay();
  if (isNew || c.has("passwd"))
    c.sendAll();
  else
    c.send({"user"});
  c.api = {{"is_new", isNew},
           {"user_id", c.me},
           {"server_time", c.world.now()},
           {"version_code", 1},
           {"master_version", "1.0"}};
});
static On rules("user/entry_rule_version", [](Call& c) {
  c.row("user").set("perceive_rule_ver", c.num("version", 0, 1000));
  c.send({"user"});
});

// ---- the profile ----------------------------------------------------------------------------------------------------
// As the client counts them: UTF-16 units.
static int characters(std::string_view text) {
  int n = 0;
  for (unsigned char c : text) n += (c & 0xC0) != 0x80 ? 1 + (c >= 0xF0) : 0;
  return n;
}

bool Call::forbidden(const std::string& text) {
  std::ifstream words(world.folder + "/ng_words.txt");
  for (std::string word; std::getline(words, word);)
    if (!word.empty() && text.find(word) != text.npos) return true;
  return false;
}

static On profile("my_profile/get", [](Call& c) { c.send({"user_profile"}); });
static On edit("my_profile/edit", [](Call& c) {
  auto& own = c.row("user_profile");
  struct Field {
    const char* name;
    int least, most;
  };
  int wrong = 0;
  for (auto [name, least, most] : std::initializer_list<Field>{
           {"user_name", 1, 10}, {"last_name", 1, 5}, {"first_name", 1, 5}, {"comment", 0, 60}}) {
    if (!c.has(name)) continue;
    auto text = c.text(name);
    if (int n = characters(text); n < least || n > most) throw Refuse{400, std::string("length of ") + name};
    wrong |= c.forbidden(text);
  }
  c.send({"user_profile"});
  c.api = {{"ng_word", wrong}};
  if (wrong) return;
  for (auto name : {"user_name", "last_name", "first_name", "comment"})
    if (c.has(name)) own.set(name, c.text(name));
  if (c.has("birthday")) {
    auto date = c.text("birthday", 10);
    if (date.size() != 10 || dateText(seconds(date)).substr(0, 10) != date) throw Refuse{400, "no such day"};
    own.set("birthday", date);
  }
  if (c.has("favorite_card_id")) {
    auto id = c.num("favorite_card_id");
    auto& card = c.rows("user_card").need("card_id", id);
    own.set("favorite_card_id", id);
    own.set("bloom", c.num("favorite_card_is_bloom", 0, 1, 0) && bloomed(c, card) ? 1 : 0);
  }
});

// ---- another device -------------------------------------------------------------------------------------------------
static std::string plainText(int length) {
  // Without those that are read for one another: I, l and 1; O, o and 0.
  static constexpr std::string_view letters = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnpqrstuvwxyz23456789";
  std::string out;
  std::random_device random;  // not the world's: a seed must not tell the codes
  while (length--) out += letters[random() % letters.size()];
  return out;
}

static std::string sum(const std::string& text) {
  unsigned char bytes[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), bytes);
  return hexText(bytes);
}

// 0: by code and password; 2: by the platform's account.
static Row& migration(Call& c, int kind) {
  auto& all = c.rows("user_migration");
  auto own = all.find("sns_type", kind);
  if (kind == 0 && !(own && !own->text("code").empty())) {
    own = &all.get("sns_type", 0);
    own->set("sns_type", 0);
    own->set("code", plainText(10));
  }
  if (!own) own = &all.add({{"sns_type", kind}, {"code", "-1"}});
  return *own;
}

static On code("migration/get", [](Call& c) {
  migration(c, 0);
  c.send({"user_migration"});
});
static On password("migration/update", [](Call& c) {
  auto password = c.text("passwd", 20);
  if (password.size() < 4 || !std::ranges::all_of(password, [](unsigned char x) { return x < 128 && std::isalnum(x); }))
    throw Refuse{400, "password"};
  auto& own = migration(c, 0);
  if (auto last = seconds(own.text("updated_at")); last && gameDay(last) == gameDay(c.world.now()))
    throw Refuse{409, "changed today already"};
  own.set("password", password);  // readable: the client shows it again
  own.set("updated_at", c.date());
  c.send({"user_migration"});
});
static On linked("migration/get_google", [](Call& c) {
  migration(c, 2);
  c.send({"user_migration"});
});
static On link("migration/update_google", [](Call& c) {
  auto code = c.text("code"), proof = c.text("proof");
  if (code.empty() || code == "-1" || proof.empty()) throw Refuse{400, "code"};
  for (auto other : c.whose("user_migration", "code", code))
    if (other != c.me) throw Refuse{60100, "linked to another player"};
  migration(c, 2).set("code", code);
  c.row("_proof").set("sum", sum(proof));
  c.send({"user_migration"});
});
static On unlink("migration/reset_google", [](Call& c) {
  migration(c, 2).set("code", "-1");
  c.row("_proof").set("sum", "");
  c.send({"user_migration"});
});

static void takeOver(Call& c, std::int64_t player) {
  c.api = {{"user_id", player}, {"passwd", c.store.newPassword(player)}};
}

static On move("migration/execute", [](Call& c) {
  auto code = c.text("code"), password = c.text("passwd");
  for (auto player : c.whose("user_migration", "code", code))
    for (auto& own : c.of(player, "user_migration"))
      if (own.num("sns_type") == 0 && own.text("code") == code && !password.empty() && own.text("password") == password)
        return takeOver(c, player);
});
static On moveLinked("migration/execute_google", [](Call& c) {
  auto code = c.text("code"), proof = sum(c.text("proof"));  // the code is public, the proof is not
  for (auto player : c.whose("user_migration", "code", code))
    if (code != "-1")
      for (auto& own : c.of(player, "_proof"))
        if (own.text("sum") == proof) return takeOver(c, player);
});
}  // namespace demo
