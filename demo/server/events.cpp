// Events: battles for points with a ranking, and the park's event area with its own attractions and traders.
#include <algorithm>
#include <chrono>
#include <cmath>
#include "server/battle.h"
#include "server/receipt.h"

namespace demo {
// The values follow the course of an event, and event() compares them with >, so their order
// matters: a caller that names a latest state lets that one and all before it through.
enum State { Open = 1, Counting = 2, Results = 3, Over = 4 };

constexpr int kFavoursCard = 1;  // of an event_special_effect; else it favours a hero
constexpr int kBossEnemy = 2;    // type of a quest_wave_enemy
constexpr int kDrawnTrader = 1, kFixedTrader = 2;

// The first window that holds the present moment decides. A moment in none of the three counts as
// Over, also one before the opening or in a gap between two windows.
static State state(Call& c, const Table::Row& event) {
  auto within = [&](const char* from, const char* to) {
    // The start belongs to the window and the end does not, so windows that touch don't overlap.
    return seconds(event.text(from)) <= c.world.now() && c.world.now() < seconds(event.text(to));
  };
  if (within("open_start_date", "open_end_date")) return Open;
  if (within("aggregate_start_date", "aggregate_end_date")) return Counting;
  return within("confirm_start_date", "confirm_end_date") ? Results : Over;
}

// Finds the row that the request names and refuses it once its state is past the latest one
// allowed. Without that argument only an open event passes; with Over the date refuses nothing, as
// no state is greater.
static Table::Row event(Call& c, EventKind kind, State latest = Open) {
  auto row = c.master["event"].at(c.num("event_id"));
  if (row.num("kind") != kind) throw Refuse{404, "another kind of event"};
  if (state(c, row) > latest) throw Refuse{80001, "the event is over"};
  return row;
}

static void openPrologue(Call& c, std::int64_t event) {
  for (auto story : c.master["story_event"].where("event_id", event))
    if (story.num("episode_type") == Prologue) c.give(EventStory, story.id(), 1);
}

// The rewards whose threshold lies between the two totals: stories open at once, everything else waits in the present
// box.
static std::string passed(Call& c, const char* table, const char* column, const Table::Row& event, std::int64_t before,
                          std::int64_t after) {
  std::string ids;
  for (auto reward : c.master[table].where("event_id", event.id())) {
    // The lower end is left out and the upper one included, so totals that follow on each other
    // pay a threshold once. Going from 90 to 120 pays those at 91 to 120; one at exactly 90 was
    // reached by the step before. Equal totals pay nothing.
    if (reward.num(column) <= before || reward.num(column) > after) continue;
    if (reward.num("reward_type") == EventStory)
      c.give(EventStory, reward.num("reward_id"), 1);
    else
      c.present(std::string(event.text("name")), int(reward.num("reward_type")), reward.num("reward_id"),
                reward.num("reward_amount"));
    // The ids are joined by commas for replies that list the rewards; gainPoints() has no use for
    // them.
    ids += (ids.empty() ? "" : ",") + std::to_string(reward.id());
  }
  return ids;
}

// What the player's cards add to the points, in percent, as the event's top announces it: in the deck or not. A card of
// the event counts by its limit breaks, every rare enough card of one of its heroes the same.
static std::int64_t bonus(Call& c, const Table::Row& event) {
  std::int64_t sum = 0;
  for (auto effect : c.master["event_special_effect"].where("event_id", event.id())) {
    auto favoured = effect.num("special_effect_id");
    // The effects are the outer loop, so a card that several of them favour adds the percentage of
    // each. A card held in several rows would count once for each row.
    for (auto& own : c.rows("user_card")) {
      auto card = c.master["card"].at(own.num("card_id"));
      if (effect.num("it_type") == kFavoursCard) {
        if (card.id() != favoured) continue;
        // The value is an object keyed by the number of limit breaks. With {"0":10,"1":15} a card
        // that was broken once adds 15, not 25.
        sum += Json::parse(effect.text("special_effect_value"))[std::to_string(own.num("over_limit_count"))].num();
      } else if (card.num("unit_id") == favoured && card.num("rarity") >= effect.num("rarity_range")) {
        for (auto value : effect.list("special_effect_value")) sum += value;
      }
    }
  }
  return sum;
}

// ---- battle events --------------------------------------------------------------------------------------------------
constexpr std::int64_t RaidTime = 2 * 3600;

struct Place {
  std::int64_t player, points;
};

// Places are unique: of two with equal points the older player stands first.
static std::vector<Place> ranking(Call& c, std::int64_t event) {
  // Worked out anew from the points of all players at each call, so there is no stored ranking
  // that a gain of points would have to keep in step.
  std::vector<Place> all;
  for (auto player : c.whose("_event_point", "event_id", event))
    all.push_back({player, c.of(player, "_event_point").need("event_id", event).num("point")});
  // Whoever has a row but no points gets no place, and placeIn() then answers 0 for him.
  std::erase_if(all, [](auto& place) { return place.points < 1; });
  // The sort has to be stable: equal points keep the order in which the players were listed, which
  // is what decides between them.
  std::ranges::stable_sort(all, std::greater(), &Place::points);
  return all;
}

// One line of the ranking for any player. It reads the first user_profile row of that player, so
// there has to be one.
static Json standing(Call& c, std::int64_t player, std::size_t place, std::int64_t points) {
  auto favourite = c.of(player, "user_profile").begin()->num("favorite_card_id");
  // The favourite may not be among the cards held; the flag "h" is then false. Otherwise it tells
  // whether the card has all the limit breaks that its master row allows.
  auto card = c.of(player, "user_card").find("card_id", favourite);
  return {{"u", std::to_string(player)},
          {"r", place},
          {"s", points},
          {"p", c.parkRank(player)},
          {"h", card && card->num("over_limit_count") >= c.master["card"].find(favourite).num("limit_count")}};
}

// Only looks: a player without a row has 0 points and gets no row by being asked about.
static std::int64_t points(Call& c, std::int64_t event) {
  auto own = c.rows("_event_point").find("event_id", event);
  return own ? own->num("point") : 0;
}

// From 1; 0 without points.
static std::size_t placeIn(const std::vector<Place>& ranking, std::int64_t player) {
  auto own = std::ranges::find(ranking, player, &Place::player);
  return own == ranking.end() ? 0 : std::size_t(own - ranking.begin()) + 1;
}

// The months of all years, counted on.
static std::int64_t gameMonth(std::int64_t seconds) {
  // Twelve to the year makes the difference of two results a number of months, across a new year
  // too: December 2024 is 2024 * 12 + 12 = 24300 and January 2025 is 24301.
  const std::chrono::year_month_day today{std::chrono::sys_days(std::chrono::days(gameDay(seconds)))};
  return int(today.year()) * 12 + std::int64_t(unsigned(today.month()));
}

// Of the battle event, with the rewards that they pass. The ranking pays from the month of the first ones on.
static void gainPoints(Call& c, const Table::Row& event, std::int64_t points) {
  auto& own = c.rows("_event_point").get("event_id", event.id());
  // Read before the points are added, since passed() needs both totals to find the thresholds in
  // between.
  auto before = own.num("point");
  // Only the first points set the month. Setting it at later gains would drop months that
  // payRankings() still owes.
  if (!before) own.set("unpaid_month", gameMonth(c.world.now()));
  own.plus("point", points);
  passed(c, "event_battle_point_reward", "total_point", event, before, own.num("point"));
}

// Pays the ranking for each finished month since unpaid_month, every one of them at the player's
// present place. With unpaid_month in March and the clock in May, March and April are due: each
// fitting prize is presented twice and unpaid_month moves to May.
void payRankings(Call& c) {
  constexpr std::int64_t kMostMonths = 12;  // at once: a clock may be wrong by years. The others follow
  for (auto event : c.master["event"].where("kind", BattleEvent)) {
    const auto place = std::int64_t(placeIn(ranking(c, event.id()), c.me));
    if (!place) continue;
    // The month in which the event ends is its last one.
    const auto end = seconds(event.text("open_end_date"));
    // While the event is open the current month isn't due yet. Afterwards the value stays at the
    // month following the last one, so the last month gets paid and then nothing more. The end
    // itself is outside the event, hence end - 1: one that closes just as June begins has May as
    // its last month.
    const auto thisMonth = c.world.now() < end ? gameMonth(c.world.now()) : gameMonth(end - 1) + 1;
    auto& own = c.rows("_event_point").need("event_id", event.id());
    // One month counts as owed then, the one before thisMonth.
    if (!own.num("unpaid_month")) own.set("unpaid_month", thisMonth - 1);  // an older row
    // What exceeds the limit isn't lost, because unpaid_month advances only by the months paid: 30
    // months owed are paid as 12, 12 and 6 over three calls.
    const auto months = std::min(thisMonth - own.num("unpaid_month"), kMostMonths);
    // Leaving here also keeps unpaid_month from being moved backwards by a negative number.
    if (months < 1) continue;  // paid already, by a clock that ran ahead
    own.plus("unpaid_month", months);
    for (auto prize : c.master["event_ranking_reward"].where("event_id", event.id()))
      if (prize.num("rank_range_min") <= place && place <= prize.num("rank_range_max"))
        for (std::int64_t month = 0; month < months; ++month)
          c.present(std::string(event.text("name")) + " ランキング" + std::to_string(place) + "位",
                    int(prize.num("reward_type")), prize.num("reward_id"), prize.num("reward_amount"));
  }
}

static On battleEvent("event_battle/get", [](Call& c) {
  // Over as the latest state lets players look at their standing after the event as well. Without
  // points the place in the reply is 0.
  auto row = event(c, BattleEvent, Over);
  openPrologue(c, row.id());
  auto all = ranking(c, row.id());
  auto place = placeIn(all, c.me);
  c.api = {{"event_user_rank", standing(c, c.me, place, points(c, row.id()))}, {"event_state", int(state(c, row))}};
  c.send({"user_story_event"});
});
static On places("event_battle/get_ranking", [](Call& c) {
  auto row = event(c, BattleEvent, Results);
  // A request gets at most 100 places: start 101 with end 500 yields 101 to 200. The end may not
  // lie before the start.
  auto from = c.num("start", 1, INT_MAX), to = std::min(c.num("end", from), from + 99);
  auto all = ranking(c, row.id());
  Json list = Json::list();
  // Places count from 1 and the vector from 0. A start behind the last player gives an empty list,
  // while "max" still tells how many there are.
  for (auto i = from; i <= std::min(to, std::ssize(all)); ++i) {
    auto& place = all[std::size_t(i - 1)];
    list.add(standing(c, place.player, std::size_t(i), place.points));
    c.show(place.player, {"user_profile", "user_card"});
  }
  c.api = {{"list", list}, {"max", all.size()}};
});
// Builds "place:points" pairs joined by commas: for the last place of each reward bracket, the
// points of the player who stands there now.
static On borders("event_battle/get_border", [](Call& c) {
  auto row = event(c, BattleEvent, Results);
  auto all = ranking(c, row.id());
  std::string list;
  std::int64_t last = 0;
  for (auto reward : c.master["event_ranking_reward"].where("event_id", row.id())) {
    auto place = reward.num("rank_range_max");
    // Only the bracket just before is remembered, so the rewards of one bracket have to stand next
    // to each other in the table.
    if (place == last) continue;  // several rewards for one bracket
    last = place;
    // A bracket that reaches beyond the ranking has no player at its last place and shows 0: with
    // 250 players, place 300 becomes "300:0".
    list += (list.empty() ? "" : ",") + std::to_string(place) + ":" +
            std::to_string(std::size_t(place) <= all.size() ? all[std::size_t(place - 1)].points : 0);
  }
  c.api = {{"border_list", list}};
});

// Doubles as the check that a quest belongs to the event, which is why some callers care more
// about the refusal than about the row.
static Table::Row battleOf(Call& c, const Table::Row& event, std::int64_t quest) {
  for (auto battle : c.master["event_battle"].where("event_id", event.id()))
    if (battle.num("quest_id") == quest) return battle;
  throw Refuse{404, "not a show of this event"};
}

// Takes the first enemy of the boss type in the order of the waves. Its enemy_id is the id of a
// card, whose values bossHealth() and the level limit use.
static Table::Row bossCard(Call& c, std::int64_t quest) {
  for (auto wave : c.master["quest_wave"].where("quest_id", quest))
    for (auto enemy : c.master["quest_wave_enemy"].where("wave_id", wave.id()))
      if (enemy.num("type") == kBossEnemy) return c.master["card"].at(enemy.num("enemy_id"));
  throw Refuse{404, "this quest has no boss"};
}

// Health grows in a straight line from HP at level 1 to max_HP at max_level, which must be above 1
// for the division.
static std::int64_t bossHealth(Call& c, std::int64_t quest, std::int64_t level) {
  auto card = bossCard(c, quest);
  // The share is cut to five decimals before it is multiplied, and the product is rounded up. With
  // HP 1000, max_HP 2000 and max_level 4, level 2 gives 0.33333, then 333.33, then 334, so 1334 in
  // all.
  double t = std::floor(double(level - 1) / double(card.num("max_level") - 1) * 100000) / 100000;
  return std::int64_t(std::ceil(double(card.num("max_HP") - card.num("HP")) * t)) + card.num("HP");
}

static On encounter("event_battle/encount_raid", [](Call& c) {
  auto row = event(c, BattleEvent);
  auto battle = battleOf(c, row, c.num("quest_id"));
  if (points(c, battle.num("event_id")) < battle.num("open_need_point")) throw Refuse{409, "too few event points"};
  // Something other than an object here means that the call is free.
  auto price = Json::parse(battle.text("consume"));
  // A boss that is there already costs nothing: the request may be a repetition whose first reply was lost.
  if (price.isObject() && !raidWaits(c, battle.num("quest_id")))
    c.pay(Item, price["item_id"].num(), price["amount"].num());
  // It was called with tickets and no screen counts its time down: it stays as long as the event.
  raid(c, battle.num("quest_id"), seconds(row.text("open_end_date")) - c.world.now());
  c.send({"user_raid", "user_item"});
});

// The row outlives the boss and keeps the level that eventResult() raised, so he comes back
// stronger. A level below 1 is lifted to 1.
static void callSpecialBoss(Call& c, std::int64_t questId) {
  auto& boss = c.rows("user_special_raid").get("quest_id", questId);
  boss.set("status", BossHere);
  boss.set("level", std::max<std::int64_t>(1, boss.num("level")));
  // The health follows from the level, so the level has to be set first. It starts full at each
  // call; what eventGiveUp() took off before is gone.
  boss.set("health", bossHealth(c, questId, boss.num("level")));
  boss.set("closed_at", c.date(RaidTime));
}

// For tests and tours, which cannot wait for luck: a sortie or a special boss turns up.
static On summon("debug/raid", [](Call& c) {
  auto quest = c.master["quest"].at(c.num("quest_id"));
  // Special bosses have rows of their own in user_special_raid, the rest go through raid(), so the
  // quest decides which way to take.
  if (quest.num("type") == EventBoss && quest.num("difficulty") == SpecialDifficulty)
    callSpecialBoss(c, quest.id());
  else
    raid(c, quest.id(), RaidTime);
});

static void score(Call& c, const Table::Row& event, const Table::Row& quest) {
  auto base = battleOf(c, event, quest.id()).num("reward_event_point");
  // The bonus is rounded up to a whole point: base 50 with 15 percent gives (750 + 99) / 100 = 8,
  // so 58 points. Without a bonus the 99 is lost in the division and the base stays as it is.
  gainPoints(c, event, base + (base * bonus(c, event) + 99) / 100);
}

// For tests and tours: points without a battle, with the rewards that they pass.
static On grantPoints("debug/event_point",
                      [](Call& c) { gainPoints(c, event(c, BattleEvent, Over), c.num("point", 1, 1'000'000)); });

// Settles a won battle: the ordinary winnings first, then the event points, then the bosses. The
// battle is closed last, after all that is read from it.
static On eventResult("event_battle/result", [](Call& c) {
  auto row = event(c, BattleEvent, Counting);  // begun in time, finished a little late: it counts
  auto battle = openBattle(c);
  auto reported = readChallenge(c);
  win(c, battle.quest, battle.deck, battle.prizes, &reported, battle.continued);
  score(c, row, battle.quest);
  auto& bosses = c.rows("user_special_raid");
  // A beaten boss below the special difficulty goes away, and each special boss of the same group
  // may turn up in his place.
  if (battle.quest.num("type") == EventBoss && battle.quest.num("difficulty") < SpecialDifficulty) {
    if (auto own = c.rows("user_raid").find("quest_id", battle.quest.id())) c.rows("user_raid").erase(*own);
    for (auto quest : c.master["quest"].where("group_id", battle.quest.num("group_id"))) {
      if (quest.num("type") != EventBoss || quest.num("difficulty") != SpecialDifficulty) continue;
      auto boss = bosses.find("quest_id", quest.id());
      // One who is here already keeps his health and his time. For any other the roll must give 0,
      // one chance in three.
      if ((boss && boss->num("status") == BossHere) || c.roll(3)) continue;
      callSpecialBoss(c, quest.id());
    }
  } else if (battle.quest.num("type") == EventBoss) {
    // Once beaten, he is away until he is called again, one level higher but not above the last
    // level of his card.
    auto& boss = bosses.need("quest_id", battle.quest.id());
    boss.set("status", BossAway);
    boss.set("level", std::min(boss.num("level") + 1, bossCard(c, battle.quest.id()).num("max_level")));
  }
  closeBattle(c);
  c.send({"user_special_raid"});
});
static On eventGiveUp("event_battle/giveup", [](Call& c) {
  // Damage done to a special boss stays for the next try, but 1 point of health is left, so giving
  // up can't defeat him. Quests without such a row change nothing. The quest is read from
  // user_battle, hence before closeBattle().
  if (auto boss = c.rows("user_special_raid").find("quest_id", c.row("user_battle").num("quest_id")))
    boss->set("health", std::max<std::int64_t>(1, boss->num("health") - c.num("damage")));
  closeBattle(c);
  c.send({"user_special_raid"});
});
static On eventSkip("event_battle/skip", [](Call& c) {
  auto row = event(c, BattleEvent);
  // The row isn't needed; the call refuses a quest of another event before skip() does its work.
  battleOf(c, row, c.num("quest_id"));
  skip(c);
  score(c, row, c.master["quest"].at(c.num("quest_id")));
});

// ---- the event area -------------------------------------------------------------------------------------------------
static Row& area(Call& c, std::int64_t event) { return c.rows("user_event_area").get("event_id", event); }

// {"id":left}; -1: as often as one likes.
static std::string lineup(Call& c, std::int64_t trader) {
  Json left = Json::object();
  for (auto goods : c.master["event_exchange_goods_table"].where("event_exchange_character_id", trader))
    left.at(std::to_string(goods.id())) = goods.num("exchange_count");
  return left.dump();
}

// Furniture of which the player holds all that he may will never be traded: it counts as sold out.
static bool hasGoods(Call& c, std::int64_t trader) {
  auto own = c.rows("user_event_exchange").find("character_id", trader);
  // A trader without a row of his own is judged by his full lineup, as nothing was bought from him
  // yet.
  auto left = Json::parse(own ? own->text("lineup") : lineup(c, trader));
  return std::ranges::any_of(c.master["event_exchange_goods_table"].where("event_exchange_character_id", trader),
                             [&](auto& goods) {
    auto kind = int(goods.num("reward_type"));
    // Comparing with 0 rather than asking for more than 0 lets the unlimited -1 count as goods.
    return left[std::to_string(goods.id())].num() != 0 &&
           (kind != Decoration || c.fits(kind, goods.num("reward_id"), goods.num("reward_amount")));
  });
}

// Another one of those who come and go. When none of them has goods, the present one stays on, unless he is sold out or
// sent away; then the fixed trader comes.
static void nextTrader(Call& c, const Table::Row& event, bool sentAway = false) {
  // The present trader is excluded from the draw. The fixed one is taken without a look at his
  // goods, so he can come with nothing to sell.
  auto& own = area(c, event.id());
  auto next = own.num("exchange_character_id");
  std::vector<Table::Row> others, fixed;
  for (auto trader : c.master["event_exchange_character"].where("event_id", event.id())) {
    if (trader.num("type") == kDrawnTrader && trader.id() != next && hasGoods(c, trader.id())) others.push_back(trader);
    if (trader.num("type") == kFixedTrader) fixed.push_back(trader);
  }
  if (!others.empty())
    next = c.pick(others).id();
  else if (!fixed.empty() && (sentAway || !hasGoods(c, next)))
    next = fixed.front().id();
  // Written in each case: a trader who stays on gets a new eight hours too.
  own.set("exchange_character_id", next);
  own.set("exchange_character_end_time", c.date(8 * 3600));
}

static void sendArea(Call& c) {
  c.send({"user_event_area", "user_event_attraction", "user_event_attraction_deck_detail", "user_event_exchange",
          "user_item", "user_story_event"});
}

// How often another trader was called today: the price of the next time follows from it.
static std::int64_t callsToday(Call& c, Row& area) {
  // The count belongs to the game day of the last call and is set back when that day is over. This
  // changes the row, so enter() calls it for that effect alone, before the area is sent.
  if (gameDay(seconds(area.text("exchange_character_lot_time"))) != gameDay(c.world.now()))
    area.set("exchange_character_lot_count", 0);
  return area.num("exchange_character_lot_count");
}

static void enter(Call& c, const Table::Row& event) {
  auto& own = area(c, event.id());
  // No trader yet marks the first visit. nextTrader() at the end puts one in, and later visits
  // then skip this block, which would otherwise add the rows a second time.
  if (!own.num("exchange_character_id")) {
    own.set("total_event_item_num", 0);
    own.set("exchange_character_lot_count", 0);
    own.set("bonus_receipt_id_csv", "");
    std::int64_t deck = 0;
    // Each attraction gets its own deck, numbered in table order from 1.
    for (auto attraction : c.master["event_attraction"].where("event_id", event.id()))
      c.rows("user_event_attraction")
          .add({{"attraction_id", attraction.id()},
                {"deck_no", ++deck},
                {"level", 1},
                {"max_level", 1},
                {"charged_point", 0}});
    // The lineup is copied into the player's row, where trade() counts it down.
    for (auto trader : c.master["event_exchange_character"].where("event_id", event.id()))
      c.rows("user_event_exchange").add({{"character_id", trader.id()}, {"lineup", lineup(c, trader.id())}});
    openPrologue(c, event.id());
  }
  callsToday(c, own);
  // The trader changes when his time is up or when he has nothing left that the player could take.
  if (seconds(own.text("exchange_character_end_time")) <= c.world.now() ||
      !hasGoods(c, own.num("exchange_character_id")))
    nextTrader(c, event);
}

static On areaGet("event_attraction/get", [](Call& c) {
  enter(c, event(c, ParkEvent, Results));
  sendArea(c);
});
static On areaCheck("event_attraction/check", [](Call& c) {
  enter(c, event(c, ParkEvent, Results));
  sendArea(c);
});

// Empty slots hold 0 and are left out. The result has ids of master cards, not of the player's
// rows, because chargePower() looks them up that way.
static std::vector<std::int64_t> chargeDeck(Call& c, std::int64_t no) {
  std::vector<std::int64_t> out;
  for (auto& slot : c.rows("user_event_attraction_deck_detail"))
    if (slot.num("no") == no && slot.num("user_card_id"))
      out.push_back(c.rows("user_card").need("id", slot.num("user_card_id")).num("card_id"));
  return out;
}

static On chargeCards("event_attraction/update_card", [](Call& c) {
  event(c, ParkEvent);
  auto no = c.num("no", 1, 3);
  auto cards = c.ids("user_card_id_csv", 5);
  // Missing ids become 0 and so empty their slots: a list of 7 and 9 puts these in slots 1 and 2
  // and clears 3 to 5.
  cards.resize(5);
  auto& slots = c.rows("user_event_attraction_deck_detail");
  for (std::int64_t i = 1; i <= 5; ++i) {
    auto card = cards[std::size_t(i - 1)];
    // Zeros are exempt, since several slots may be empty at once.
    if (card && std::ranges::count(cards, card) > 1) throw Refuse{400, "a card twice"};
    // The row isn't used; the lookup is there to demand that the card is the player's own.
    if (card) c.rows("user_card").need("id", card);
    Row* slot = nullptr;
    for (auto& row : slots)
      if (row.num("no") == no && row.num("slot") == i) slot = &row;
    if (!slot) slot = &slots.add({{"no", no}, {"slot", i}, {"user_dress_id", 0}});
    slot->set("user_card_id", card);
  }
  c.send({"user_event_attraction_deck_detail"});
});

// What a deck charges at the rate of 1, as the panel works it out: card by card, with the attraction's element and the
// event's favour. Limit breaks do not count here.
static double chargePower(Call& c, const Table::Row& attraction, const std::vector<std::int64_t>& cards) {
  double sum = 0;
  for (auto id : cards) {
    auto card = c.master["card"].at(id);
    std::int64_t percent = 0;
    for (auto effect : c.master["event_special_effect"].where("event_id", attraction.num("event_id"))) {
      // An effect without an attraction holds for all of them. The favoured id may be that of the
      // card or of its hero.
      auto place = effect.num("event_attraction_id"), favoured = effect.num("special_effect_id");
      if ((place && place != attraction.id()) || (favoured != id && favoured != card.num("unit_id"))) continue;
      if (effect.num("special_effect_type") == kFavoursCard)
        percent += Json::parse(effect.text("special_effect_value"))["0"].num();
      else
        for (auto value : effect.list("special_effect_value")) percent += value;
    }
    // In thousandths: 1000 leaves the power as it is, 1200 would make it 1.2 times as much when
    // the elements match.
    auto thousandths = card.num("elem") == attraction.num("adv_elem") ? attraction.num("adv_elem_effect") : 1000;
    double power = double(cardPower(c, c.rows("user_card").need("card_id", id)) * thousandths) / 1000;
    // Only the percentage share is rounded down, and for each card by itself. A power of 5001 at
    // 1200 thousandths and 15 percent gives 6001.2 + 900 = 6901.2. Rounding the sum of the deck
    // instead would lead to other totals.
    sum += power + std::floor(power * double(percent) / 100);
  }
  return sum;
}

static std::string gainEventItems(Call& c, const Table::Row& event, std::int64_t count) {
  auto& own = area(c, event.id());
  // The total counts items gained, not items held, so spending them at a trader doesn't take the
  // player back below a threshold.
  auto before = own.num("total_event_item_num");
  own.plus("total_event_item_num", count);
  auto ids = passed(c, "event_attraction_item_reward", "item_num", event, before, before + count);
  if (!ids.empty()) c.openStories();
  return ids;
}

// The kind is compared first, because the id names an item only when the kind is Item.
static bool ofEvent(Call& c, const Table::Row& event, std::int64_t kind, std::int64_t id) {
  return kind == Item && c.master["item"].find(id).num("event_id") == event.id();
}

// One of the ways to charge at a level.
struct ChargeWay {
  double rate;         // of the deck's power
  std::int64_t price;  // in battle points
  std::int64_t times;  // as many as the cheapest way: what is won grows with what is paid
};

static ChargeWay chosenWay(Call& c, const Table::Row& level) {
  auto type = c.num("type", 1, 99);
  std::int64_t cheapest = 0;
  for (auto& way : Json::parse(level.text("charge_info")).items()) {
    auto price = way["bp"].num();
    // The first way in the list sets the measure, so the cheapest has to stand first. At least 1
    // keeps the division below valid for a free way. With prices 2 and 6 the second way draws 6 /
    // 2 = 3 times.
    if (!cheapest) cheapest = std::max<std::int64_t>(1, price);
    if (way["type"].num() == type) return {way["rate"].real(), price, std::max<std::int64_t>(1, price / cheapest)};
  }
  throw Refuse{400, "type"};
}

// Empties the gauge when it is full; true then. What had been gathered for the larger gauge of a higher level stays.
static bool fillGauge(Row& attraction, double points, std::int64_t full) {
  const auto before = attraction.num("charged_point");
  attraction.plus("charged_point", std::int64_t(points));
  if (attraction.num("charged_point") < full) return false;
  // Only what was there before counts, so the surplus of this charge is dropped. With a gauge of
  // 100, going from 90 by 30 leaves 0, while 250 left from a larger gauge leaves 150.
  attraction.set("charged_point", std::max<std::int64_t>(0, before - full));
  return true;
}

struct Winnings {
  std::string text;             // "type,id,amount[,fever amount]", joined by "|"
  std::int64_t eventItems = 0;  // for the rewards of the whole event
};

// Each reward of the level is drawn that many times. A fever doubles the event's items.
static Winnings winItems(Call& c, const Table::Row& event, const Table::Row& level, std::int64_t times, bool fever) {
  Winnings won;
  for (auto reward : c.master["event_attraction_level_reward_item"].where("event_attraction_level_id", level.id())) {
    std::int64_t amount = 0;
    // The draws are independent, with the rate in ten-thousandths: 2500 wins one time in four. The
    // amounts add up to one entry in the text.
    for (std::int64_t i = 0; i < times; ++i)
      if (c.roll(10'000) < reward.num("rate")) amount += reward.num("reward_amount");
    if (!amount) continue;
    auto kind = reward.num("reward_type"), id = reward.num("reward_id");
    bool counts = ofEvent(c, event, kind, id);
    // The fever's share is kept apart so that the text can show it: 3 of the event's items become
    // "3,3" at the end of the entry, and 6 are given.
    auto extra = counts && fever ? amount : 0;
    if (counts) won.eventItems += amount + extra;
    c.give(int(kind), id, amount + extra);
    won.text += (won.text.empty() ? "" : "|") + std::to_string(kind) + "," + std::to_string(id) + "," +
                std::to_string(amount) + (extra ? "," + std::to_string(extra) : "");
  }
  return won;
}

static On charge("event_attraction/charge", [](Call& c) {
  auto row = event(c, ParkEvent);
  auto& own = c.rows("user_event_attraction").need("attraction_id", c.num("attraction_id"));
  auto attraction = c.master["event_attraction"].at(own.num("attraction_id"));
  // The id of a level is made of both numbers: attraction 3 at level 4 is row 304.
  auto level = c.master["event_attraction_level"].at(attraction.id() * 100 + own.num("level"));
  auto way = chosenWay(c, level);
  auto cards = chargeDeck(c, own.num("deck_no"));
  // Checked before the battle points are paid, as an empty deck would charge nothing.
  if (cards.empty()) throw Refuse{409, "nobody is in the deck"};
  c.payBattlePoints(way.price);

  bool full = fillGauge(own, chargePower(c, attraction, cards) * way.rate, level.num("charge_success_point"));
  // The fever is looked up before this charge may start one, so the charge that begins it isn't
  // doubled yet.
  auto won = winItems(c, row, level, way.times, seconds(own.text("fever_end_time")) > c.world.now());
  grow(c, cards, level.num("charge_reward_user_exp") * way.times, level.num("charge_reward_card_exp") * way.times,
       level.num("charge_reward_card_trust") * way.times);
  // The reply tells of a fever only when it begins: the result stops to celebrate it.
  bool feverBegins = full && !c.roll(4);
  // Ten minutes from now. A fever that is still running is set to the full time again, not
  // lengthened by it.
  if (feverBegins) own.set("fever_end_time", c.date(600));

  c.api = Receipt(c).result();
  c.api.at("recieve") = won.text;
  c.api.at("isSuccess") = full;
  // This call does more than fill in the reply: it adds to the event's total and hands out the
  // rewards passed.
  c.api.at("reward_id_list") = gainEventItems(c, row, won.eventItems);
  c.api.at("fever") = feverBegins;
  c.send({"user_event_attraction", "user", "user_card", "user_event_area", "user_item", "user_story_event"});
});
static On setLevel("event_attraction/set_level", [](Call& c) {
  event(c, ParkEvent);
  auto& own = c.rows("user_event_attraction").need("attraction_id", c.num("attraction_id"));
  // The player may go back to any level that he has opened; max_level remembers how far he came.
  own.set("level", c.num("level", 1, own.num("max_level")));
  c.send({"user_event_attraction"});
});
static On levelUp("event_attraction/level_up", [](Call& c) {
  event(c, ParkEvent);
  auto& own = c.rows("user_event_attraction").need("attraction_id", c.num("attraction_id"));
  auto& levels = c.master["event_attraction_level"];
  auto next = own.num("max_level") + 1;
  // Only looked up, so that the request fails at the last level before anything is paid.
  levels.at(own.num("attraction_id") * 100 + next);
  // What the next level costs stands with the present one.
  auto price = levels.at(own.num("attraction_id") * 100 + next - 1);
  for (auto& part : Json::parse(price.text("level_open_item")).items())
    c.pay(Item, part["item_id"].num(), part["amount"].num());
  // The new level is also chosen at once.
  own.set("level", next);
  own.set("max_level", next);
  c.send({"user_event_attraction", "user_item"});
});

// Turns each bonus window longer than a day into one window per whole game day, so that gift() can
// hand out its present daily rather than once.
void splitBonusTimes(World& world) {
  constexpr std::int64_t kDaysAhead = 60;  // the next start of the server brings more
  constexpr std::int64_t kIdsOfRow = 100'000;

  if (!world.master.tables().contains("event_exchange_bonus_time_table")) return;
  auto& windows = world.master.table("event_exchange_bonus_time_table");
  // Cells are addressed by position, so the columns are found by name first.
  auto place = [&](std::string_view column) {
    return std::size_t(std::ranges::find(windows.columns(), column) - windows.columns().begin());
  };
  const auto start = place("start_time"), end = place("end_time");
  const auto today = gameDay(world.now());
  // Loops over a copy, because put() changes the table meanwhile.
  for (auto window : std::vector(windows.cells())) {
    const auto row = numbers(window[0]).at(0), from = seconds(window[start]), to = seconds(window[end]);
    if (to - from <= DaySeconds) continue;
    // With equal start and end no moment lies inside, as gift() leaves out the end.
    window[end] = window[start];  // the long one gives way to its days
    windows.put(window);
    for (auto day = today; day <= today + kDaysAhead; ++day) {
      const auto begin = dayBegin(day);
      // Days that the window covers only in part are dropped, at its beginning and at its end.
      if (begin < from || begin + DaySeconds > to) continue;
      // The same day gets the same id at each start, so a receipt noted earlier still matches. Row
      // 7 on day 20000 becomes 700020000; day numbers below 100,000 keep the ids of different rows
      // apart.
      window[0] = std::to_string(row * kIdsOfRow + day);
      window[start] = dateText(begin);
      window[end] = dateText(begin + DaySeconds - 1);
      windows.put(window);
    }
  }
}

static On gift("event_attraction/bonus", [](Call& c) {
  auto row = event(c, ParkEvent);
  auto& own = area(c, row.id());
  auto received = numbers(own.text("bonus_receipt_id_csv"));
  for (auto present : c.master["event_exchange_bonus"].where("event_id", row.id()))
    for (auto window : c.master["event_exchange_bonus_time_table"].where("event_exchange_bonus_id", present.id())) {
      // Takes the first window that is open now and not yet received; the return below ends the
      // request after one present.
      if (seconds(window.text("start_time")) > c.world.now() || seconds(window.text("end_time")) <= c.world.now() ||
          std::ranges::count(received, window.id()))
        continue;
      std::int64_t items = 0;
      for (auto& part : Json::parse(present.text("reward")).items()) {
        c.give(Item, part["item_id"].num(), part["amount"].num());
        // Other items are given too, but only the event's own count towards its rewards.
        if (ofEvent(c, row, Item, part["item_id"].num())) items += part["amount"].num();
      }
      own.set("bonus_receipt_id_csv", std::to_string(window.id()));  // two never overlap, and none comes again
      c.api = {{"reward_id_list", gainEventItems(c, row, items)}};
      return c.send({"user_event_area", "user_item", "user_story_event"});
    }
  throw Refuse{409, "nothing to fetch"};
});
static On lottery("event_attraction/lottery", [](Call& c) {
  auto row = event(c, ParkEvent, Results);  // the traders stay for some days after the event
  auto& own = area(c, row.id());
  // Nothing is paid and the count of calls stays, so the next price doesn't rise.
  if (seconds(own.text("exchange_character_end_time")) <= c.world.now()) {  // somebody else comes anyway
    nextTrader(c, row);
    return c.send({"user_event_area"});
  }
  // The number of this call within the day, starting at 1.
  std::int64_t price = 0, times = callsToday(c, own) + 1;
  // The last fitting step wins, so the steps have to stand in ascending order. With steps at 1, 2
  // and 5 calls, the third call costs what step 2 says.
  for (auto step : c.master["event_exchange_character_pickup"].where("event_id", row.id()))
    if (step.num("pickup_count") <= times) price = step.num("kiseki_consume");
  c.pay(Kiseki, 0, price);
  auto before = own.num("exchange_character_id");
  nextTrader(c, row, true);
  // The same trader as before means that the draw found nobody and that no other fixed trader
  // could step in.
  if (own.num("exchange_character_id") == before) throw Refuse{409, "nobody else has goods"};
  own.set("exchange_character_lot_count", times);
  own.set("exchange_character_lot_time", c.date());
  c.send({"user", "user_event_area", "user_event_exchange"});
});
static On trade("event_attraction/trade", [](Call& c) {
  event(c, ParkEvent, Results);
  auto goods = c.master["event_exchange_goods_table"].at(c.num("trade_id"));
  auto count = c.num("num", 1, 9999);
  auto& own = c.rows("user_event_exchange").need("character_id", goods.num("event_exchange_character_id"));
  auto left = Json::parse(own.text("lineup"));
  // A reference into the parsed lineup: the change made through it below is what dump() writes
  // back.
  auto& mine = left.at(std::to_string(goods.id()));
  // A negative number has no limit and skips this test.
  if (mine.num() >= 0 && mine.num() < count) throw Refuse{409, "sold out"};
  // Asked for the whole quantity and before paying: 3 times a pack of 10 needs room for 30.
  if (!c.fits(int(goods.num("reward_type")), goods.num("reward_id"), goods.num("reward_amount") * count))
    throw Refuse{409, "no room for more"};
  for (auto& part : Json::parse(goods.text("consume_item")).items())
    c.pay(Item, part["item_id"].num(), part["amount"].num() * count);
  Receipt receipt(c);
  receipt.take(goods.num("reward_type"), goods.num("reward_id"), goods.num("reward_amount") * count);
  c.api = receipt.result();
  // The unlimited -1 has to stay as it is; counted down, it would still be negative but no longer
  // the value of the master lineup.
  if (mine.num() > 0) mine = mine.num() - count;
  own.set("lineup", left.dump());
  c.send({"user_item", "user_event_exchange"});
});
}  // namespace demo
