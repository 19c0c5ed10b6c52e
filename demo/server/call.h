#pragma once
// A request is a function: On("deck/get", [](Call& c) { … }). It checks its input, changes rows, and fills c.api when
// the request has a typed reply. What it changed is found, stored in one transaction, and sent; throw Refuse undoes
// everything.
#include <climits>
#include <functional>
#include <list>
#include <map>
#include <random>
#include "server/json.h"
#include "server/master.h"
#include "server/numbers.h"
#include "server/store.h"

namespace demo {
// Unix time of a date in Japan time; 0 for none.
std::int64_t seconds(std::string_view date);

// "YYYY-MM-DD hh:mm:ss".
std::string dateText(std::int64_t seconds);

// Days begin at three in the morning in Japan.
std::int64_t gameDay(std::int64_t seconds);

std::int64_t dayBegin(std::int64_t gameDay);

// A row of a player. A field that was never set reads 0 or "".
class Row {
 public:
  using Cell = std::variant<std::int64_t, std::string>;
  using Fields = std::vector<std::pair<std::string, Cell>>;
  std::int64_t num(std::string_view field) const;
  std::string text(std::string_view field) const;

  void set(std::string_view field, std::int64_t v) { put(field, v); }

  void set(std::string_view field, std::string v) { put(field, std::move(v)); }

  void plus(std::string_view field, std::int64_t n) { set(field, num(field) + n); }

  std::int64_t id() const { return id_; }

 private:
  friend class Rows;
  friend class Call;
  void put(std::string_view field, Cell v);
  std::string dump() const;
  std::int64_t id_ = 0;
  Fields fields_;
  std::string stored_;  // as it came from the state file; empty once changed
};

// A player's rows of one table, oldest first.
class Rows {
 public:
  // The first, or null.
  Row* find(std::string_view field, std::int64_t value);

  // Refuses without one.
  Row& need(std::string_view field, std::int64_t value);

  // Makes the row when there is none.
  Row& get(std::string_view field, std::int64_t value);

  // "id" and "user_id" are filled in.
  Row& add(Row::Fields fields = {});

  void erase(Row& row);

  bool empty() const { return rows_.empty(); }

  std::size_t size() const { return rows_.size(); }

  auto begin() { return rows_.begin(); }

  auto end() { return rows_.end(); }

 private:
  friend class Call;
  std::list<Row> rows_;
  std::vector<Row> gone_;
  Store* store_ = nullptr;
  std::int64_t player_ = 0;
};

// What new players get beyond the rows of start/, for tests and tours.
enum class HeadStart { None, Rich, Advanced };

struct World {
  explicit World(const std::string& folder);
  std::string folder;  // demo/
  Master master;
  std::vector<Table> start;     // the rows that a new player gets
  bool tutorial = false;        // new players begin with it
  std::int64_t clockShift = 0;  // tests move the game clock
  HeadStart headStart = HeadStart::None;
  std::mt19937_64 random;

  // Unix seconds of the game clock.
  std::int64_t now() const;
};

// One request of one player: its input, the rows that it may change, and the rules that all areas share.
class Call {
 public:
  using Form = std::multimap<std::string, std::string>;
  Call(World& world, Store& store, const Form& form, std::int64_t player);

  // input: refuses what is missing, malformed or out of range
  std::int64_t num(const char* name, std::int64_t min = 0, std::int64_t max = INT64_MAX) const;

  std::int64_t num(const char* name, std::int64_t min, std::int64_t max, std::int64_t otherwise) const {
    return has(name) ? num(name, min, max) : otherwise;
  }

  std::string text(const char* name, std::size_t maxBytes = 300) const;

  // "1,2", also with blanks.
  std::vector<std::int64_t> ids(const char* name, std::size_t max) const;

  bool has(const char* name) const { return form_.contains(name); }

  // state
  std::int64_t me;
  World& world;
  const Master& master;

  Rows& rows(const std::string& table) { return of(me, table); }

  // The only row of a table, made when missing.
  Row& row(const std::string& table);

  // Another player's rows, to change; they are not sent.
  Rows& of(std::int64_t player, const std::string& table);

  // Players with such a row.
  std::vector<std::int64_t> whose(const char* table, const char* field, Row::Cell value);

  bool known(std::int64_t player) { return !of(player, "user").empty(); }

  void drop(const std::string& table) {
    auto& all = rows(table);
    while (!all.empty()) all.erase(*all.begin());
  }

  // Holds a word of ng_words.txt.
  bool forbidden(const std::string& text);

  // Own rows of these tables, changed or not.
  void send(std::initializer_list<const char*> tables);

  void sendAll();

  // Another player's rows, to look at.
  void show(std::int64_t player, std::initializer_list<const char*> tables);

  // rules that all areas share
  struct Gain {
    int before = -1, after = 0;   // limit breaks of a card; before is -1 when it is new
    int converted = 0, each = 0;  // how many cards became white items, how many items a card
    std::int64_t row = 0;         // the new decoration, the card
    bool discarded = false;       // a costume owned already
    // What came with a card: its costume, the piece for its last limit break.
    std::vector<std::pair<Kind, std::int64_t>> also = {};
  };

  // Takes it whole or refuses.
  void pay(int kind, std::int64_t id, std::int64_t amount);

  // Items that pass their holding limit wait in the present box.
  Gain give(int kind, std::int64_t id, std::int64_t amount);

  // How many more the holding limits allow.
  std::int64_t room(int kind, std::int64_t id);

  bool fits(int kind, std::int64_t id, std::int64_t amount) { return amount <= room(kind, id); }

  // Into the present box.
  Row& present(std::string detail, int kind, std::int64_t id, std::int64_t amount);

  // The same, for what comes again and again: one present with these words waits for each thing, and grows.
  Row& growPresent(const std::string& detail, int kind, std::int64_t id, std::int64_t amount);

  // Missions and requests move on.
  void did(std::string_view what, std::int64_t id = 0, std::int64_t count = 1);

  // Adds the stories and voices whose condition is met now. Returns the ids of the new main stories, joined by ",".
  std::string openStories();

  void newDay();

  // Whether today comes after the day that the row remembers; then it remembers today.
  bool isNewDay(Row& row);

  // A clock that ran ahead and was put right since the last request holds nothing up.
  void followClock();

  // Less than so many seconds ago. A time that is still to come was told by a clock that ran ahead: it counts no more.
  bool lately(std::int64_t time, std::int64_t span) const {
    const auto since = world.now() - time;
    return 0 <= since && since < span;
  }

  std::int64_t battlePoints();
  void payBattlePoints(std::int64_t points);
  int areaLevel(std::int64_t area);
  int parkRank(std::int64_t player = 0);
  int cardLevel(std::int64_t exp);

  std::int64_t roll(std::int64_t below) { return std::int64_t(world.random() % std::uint64_t(below)); }

  // One of them, by its weight in "rate".
  Table::Row pick(const std::vector<Table::Row>& rows);

  // Now between open_at and close_at.
  bool running(const Table::Row& row) const;

  std::string date(std::int64_t plusSeconds = 0) const { return dateText(world.now() + plusSeconds); }

  Json api;  // the typed reply

  // What this request has given beyond a holding limit: the present that it lies in, and how much came now.
  struct Aside {
    const Row* present;
    std::int64_t amount;
  };

  std::vector<Aside> aside;
  std::int64_t showDifficulty = 0;  // of the show that was just won, for requests that ask for one
  std::string secret;               // the login password, for this reply alone
  Store& store;

  // Stores the changes; the whole reply.
  std::string commit();

  // Adds missions that have opened.
  void refreshMissions();

  // How many missions wait to be received on the mission page.
  std::int64_t fulfilledMissions();

 private:
  Gain giveCard(std::int64_t id, std::int64_t amount);
  void putAside(std::int64_t item, std::int64_t amount);
  void keepMissionPrizes(bool newWeek);
  std::string openMainStories();
  void openByTrust();
  void openEpilogues();
  void load(std::int64_t player, const std::string& table, std::list<Row>& to);
  const Form& form_;
  std::map<std::pair<std::int64_t, std::string>, Rows> tables_;
  std::vector<std::string> whole_;
  std::map<std::string, std::vector<std::string>> shown_;
  std::vector<std::string> cleared_;  // missions that this request fulfilled
};

using Handler = std::function<void(Call&)>;
std::map<std::string, Handler, std::less<>>& requests();

struct On {
  On(const char* path, Handler handler) { requests()[path] = std::move(handler); }
};

// What areas offer each other.
// The rows of start/ (account.cpp).
void makePlayer(Call& c);

// The head start of this world (head_start.cpp).
void giveHeadStart(Call& c);

// People who follow or like everybody (social.cpp).
void greetPlayer(Call& c);

// The people of npc.csv: made once, and seen in the park lately at each start of the server (social.cpp).
void makePeople(World& world, Store& store);

// The game counts the hours and minutes of an event's bonus time: one that spans many days becomes one a day, from
// three to three (events.cpp).
void splitBonusTimes(World& world);

// The prizes of each month that has ended, for the player's place in each ranking (events.cpp).
void payRankings(Call& c);

// A web page that shows something of the tables (pages.cpp).
void fillPage(std::string& page, const std::string& name, Call& c);

// cards.cpp
bool bloomed(Call& c, const Row& card);
std::int64_t cardPower(Call& c, const Row& card);
std::int64_t highestExp(Call& c, const Row& card);
bool together(Call& c, const char* column, std::int64_t id, std::int64_t count,
              const std::vector<std::int64_t>& cardIds);
std::vector<std::int64_t> deckCards(Call& c, std::int64_t no);
// park.cpp
// A guest's request; false: none fits the area's level.
bool addWork(Call& c, std::int64_t area, std::int64_t kind);

// Of the time attractions.
void fillStock(Call& c);
}  // namespace demo
