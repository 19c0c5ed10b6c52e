// Scouts: drawing new cards.
#include <algorithm>
#include "server/call.h"

namespace demo {
// The values stand in the "type" column of gacha. Each address at the end of the file names the
// ones it takes, and scout() refuses a way to draw that belongs to another.
enum ScoutType { Beginner = 1, Premier = 2, Coins = 3, DiamondScout = 4, Selection = 5, Box = 6 };

// The price is the row's consume_num for each time, so 5 asked for 3 times is 15. Diamonds are
// told apart by kind alone and go with id 0; Coin and Ticket are both items and need theirs.
static void pay(Call& c, const Table::Row& way, std::int64_t times) {
  enum { PaidOnly = 1, AnyDiamonds, Coin, Ticket };

  auto kind = way.num("consume_type");
  c.pay(kind == PaidOnly      ? PaidDiamonds
        : kind == AnyDiamonds ? Diamonds
                              : Item,
        kind >= Coin ? way.num("consume_id") : 0, way.num("consume_num") * times);
}

// The period is not in gacha but in its rows of gacha_top. One that is running is enough, and a
// gacha without such rows is closed.
static void needOpen(Call& c, const Table::Row& gacha) {
  if (std::ranges::none_of(c.master["gacha_top"].where("gacha_id", gacha.id()),
                           [&](auto& top) { return c.running(top); }))
    throw Refuse{410, "not open now"};
  if (gacha.num("type") == Beginner && seconds(c.row("user").text("created_at")) + 7 * DaySeconds < c.world.now())
    throw Refuse{410, "for new players only"};
}

// Counts one use of this way to draw, or refuses when none is left.
static void use(Call& c, const Table::Row& way) {
  auto& own = c.rows("user_gacha").get("gacha_consume_id", way.id());
  // An available_count of 0 sets no limit. With 1, the first use finds a count of 0 and passes,
  // the second finds 1 and is refused.
  if (auto most = way.num("available_count"); most && own.num("count") >= most) throw Refuse{409, "used up"};
  // Compares game days, not 24 hours: a use shortly before the change of the day allows the next
  // one shortly after it. It has to read updated_at before that is set anew below.
  if (way.num("available_count_daily") && gameDay(seconds(own.text("updated_at"))) == gameDay(c.world.now()))
    throw Refuse{409, "once a day"};
  own.plus("count", 1);
  own.set("updated_at", c.date());
}

// Its row of gacha_limit, if it has one.
static Table::Row limitOf(Call& c, const Table::Row& prize) {
  auto all = c.master["gacha_limit"].where("gacha_table_id", prize.id());
  return all.empty() ? Table::Row() : all[0];
}

// A prize without a limit never runs out. With a limit_num of 3 it can still be drawn at a count
// of 2, but not at 3.
static bool isLeft(Call& c, const Table::Row& prize) {
  auto limit = limitOf(c, prize);
  if (!limit) return true;
  auto taken = c.rows("user_gacha_apply").find("limit_id", limit.id());
  return (taken ? taken->num("count") : 0) < limit.num("limit_num");
}

// chosen: the prize that the player has named, or 0. fixed: it is sure to be a good one.
static Table::Row drawPrize(Call& c, const Table::Row& way, std::int64_t chosen, bool fixed) {
  // Gathered anew for every single draw, so a limited prize that ran out earlier in the same scout
  // is no longer among them.
  std::vector<Table::Row> prizes;
  for (auto prize : c.master["gacha_table"].where("group_id", way.num("table_group_id")))
    if (isLeft(c, prize) && (!chosen || prize.id() == chosen) &&
        (!fixed || c.master["card"].find(prize.num("prize_id")).num("rarity") >= way.num("fixed_flg")))
      prizes.push_back(prize);
  // This may come after the price was paid and some prizes were given. The exception leaves the
  // handler, and Server::run rolls all of it back.
  if (prizes.empty()) throw Refuse{409, "nothing is left"};
  return chosen ? prizes[0] : c.pick(prizes);
}

// Returns its entry in the reply.
static Json givePrize(Call& c, const Table::Row& gacha, const Table::Row& prize) {
  if (auto limit = limitOf(c, prize)) {
    auto& taken = c.rows("user_gacha_apply").get("limit_id", limit.id());
    taken.set("gacha_id", gacha.id());
    taken.plus("count", 1);
  }
  auto gain = c.give(int(prize.num("prize_type")), prize.num("prize_id"), prize.num("prize_amount"));
  auto units = gain.converted * gain.each;
  constexpr int kNothingNew = -1;  // a common card that can grow no further: with both counts 0 it would look new
  // A first copy shows 0, a limit break the number reached. At the limit, a card of rarity 3 shows
  // 0 with 10 units, while one of rarity 1 brings no units and shows -1.
  auto breaks = gain.before < 0 ? 0 : !gain.converted ? gain.after : units ? 0 : kNothingNew;
  return {{"gacha_table_id", prize.id()}, {"limit_over_count", breaks}, {"velkwin_count", units}};
}

static void scout(Call& c, std::initializer_list<ScoutType> types) {
  auto way = c.master["gacha_consume"].at(c.num("gacha_consume_id"));
  auto gacha = c.master["gacha"].at(way.num("gacha_id"));
  auto type = gacha.num("type"), count = way.num("get_num"), times = std::int64_t(1);
  if (!std::ranges::count(types, type)) throw Refuse{400, "another kind of scout"};
  needOpen(c, gacha);
  if (type == Coins) {
    // The player names the number of cards, which must be a multiple of get_num: with 10 for one
    // price, 30 cards cost three prices and 25 are refused.
    auto wanted = c.num("num", 1, 100);
    if (wanted % count) throw Refuse{400, "no whole price"};
    times = wanted / count;
    count = wanted;
  }
  const auto chosen = type == Selection ? c.num("selected_gacha_table_id") : 0;
  if (type == Selection && c.master["gacha_table"].find(chosen).num("group_id") != way.num("table_group_id"))
    throw Refuse{400, "no card of this scout was chosen"};
  use(c, way);
  pay(c, way, times);

  Json list = Json::list();
  // The sure ones come last: of 10 cards with a fixed_num of 1, only i = 9 is fixed. For coins
  // this counts over the whole number wanted, not for each price.
  for (std::int64_t i = 0; i < count; ++i)
    list.add(givePrize(c, gacha, drawPrize(c, way, chosen, i >= count - way.num("fixed_num"))));
  for (auto extra : c.master["gacha_omake"].where("gacha_consume_id", way.id()))
    c.give(int(extra.num("omake_type")), extra.num("omake_id"), extra.num("omake_amount") * times);
  // Missions count cards, not scouts. One whose rule has the id 0 counts both kinds.
  c.did("Scout", type == Coins ? 2 : 1, count);
  c.api = {{"list", list}};
  c.send({"user_gacha", "user_gacha_apply"});
}

static On get("gacha/get", [](Call& c) { c.send({"user_gacha", "user_gacha_apply", "user_card"}); });
static On draw("gacha/gacha", [](Call& c) { scout(c, {Beginner, Premier, DiamondScout}); });
static On coins("gacha/coin_gacha", [](Call& c) { scout(c, {Coins}); });
static On select("gacha/select_gacha", [](Call& c) { scout(c, {Selection}); });
static On box("gacha/box_gacha", [](Call& c) { scout(c, {Box}); });
}  // namespace demo
