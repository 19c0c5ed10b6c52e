// The park: areas, their attractions, guests with requests, the ferris wheel.
#include <algorithm>
#include "server/receipt.h"

namespace demo {
// How much experience the area may have at this park rank: the next level needs a higher one. What it has already
// reached it may complete.
static std::int64_t mostExp(Call& c, const Row& area, int parkRank) {
  std::int64_t end = 0;
  // Relies on rows in rising order of level. With needs of 100, 300 and 600, the last from rank 5
  // on, an area with 50 at rank 1 stops at the third row and may have 299, one short of the next
  // level. If it already has 300, the third row is let through and it may go up to 599.
  for (auto level : c.master["area_level_table"].where("area_id", area.num("area_id"))) {
    if (level.num("park_rank_limit") > parkRank && end > area.num("exp")) break;
    end = level.num("need_area_exp");
  }
  return end - 1;
}

// What the areas have earned counts as far as the park's rank allows; the rest waits in "_area" for a higher one. Each
// level that is reached may raise the rank, and so let another area grow.
static void letAreasGrow(Call& c) {
  // Runs until a pass moves nothing. The rank is read once for each pass, so a rank raised by one
  // area helps the others in the next pass.
  for (bool grew = true; std::exchange(grew, false);) {
    const int rank = c.parkRank();
    for (auto& earned : c.rows("_area")) {
      auto& area = c.rows("user_area").get("area_id", earned.num("area_id"));
      // With 80 waiting, 250 reached and at most 299 allowed, 49 move over and 31 keep waiting.
      // The part is zero or less when nothing waits or the area is at its limit.
      auto part = std::min(earned.num("exp"), mostExp(c, area, rank) - area.num("exp"));
      if (part <= 0) continue;
      area.plus("exp", part);
      earned.plus("exp", -part);
      grew = true;
    }
  }
}

// Experience goes through "_area" and not straight into "user_area", so that the limit of the
// park's rank is applied to it.
static void gainArea(Call& c, std::int64_t area, std::int64_t exp, std::int64_t kiseki) {
  c.rows("_area").get("area_id", area).plus("exp", exp);
  letAreasGrow(c);
  c.give(Kiseki, 0, kiseki);
}

// Also serves as a check: a level without a row ends the request with 404.
static Table::Row levelRow(Call& c, const char* table, const char* column, std::int64_t id, std::int64_t level) {
  for (auto row : c.master[table].where(column, id))
    if (row.num("level") == level) return row;
  throw Refuse{404, "no such level"};
}

// ---- requests of guests ---------------------------------------------------------------------------------------------
static std::int64_t areaOf(Call& c, const Row& work) {
  return c.master["work"].find(work.num("work_id")).num("area_id");
}

static std::int64_t kindOf(Call& c, const Row& work) { return c.master["work"].find(work.num("work_id")).num("kind"); }

// Tells whether this guest already has a request open in the area, so that addWork can prefer
// somebody else.
static bool waits(Call& c, std::int64_t guest, std::int64_t area) {
  return std::ranges::any_of(c.rows("user_work"), [&](auto& work) {
    return areaOf(c, work) == area && c.master["work"].find(work.num("work_id")).num("guest_id") == guest;
  });
}

// Draws one request of that kind whose level range, both ends included, holds the area's level.
// False means that none fits and nothing was added; the pause after helping and requests already
// open in the area are for the caller to check.
bool addWork(Call& c, std::int64_t area, std::int64_t kind) {
  std::vector<Table::Row> fitting, ofWaiting;
  auto level = c.areaLevel(area);
  for (auto work : c.master["work"].where("area_id", area))
    if (work.num("kind") == kind && work.num("min_level") <= level && level <= work.num("max_level"))
      (waits(c, work.num("guest_id"), area) ? ofWaiting : fitting).push_back(work);
  if (fitting.empty()) fitting = ofWaiting;  // rather somebody at two places than nobody
  if (fitting.empty()) return false;
  auto work = c.pick(fitting);
  // The target comes from the "count" in the request's value, or is 1 if there is none.
  auto wanted = Json::parse(work.text("value"))["count"].num(1);
  c.rows("user_work")
      .add({{"work_id", work.id()},
            {"current_progress", 0},
            {"max_progress", wanted},
            {"status", 1},
            {"expire_date", c.date(DaySeconds)}});
  return true;
}

// After a guest has been helped the areas stay as they are for a while. So the park is empty once all have been: that
// is when a letter can invite others.
constexpr std::int64_t GuestPause = 30 * 60;

static bool guestsPause(Call& c) { return c.lately(c.row("_guests").num("helped_at"), GuestPause); }

static On pickUp("work/pickup", [](Call& c) {
  auto& own = c.rows("user_work");
  // Collected first and erased after the loop, so that the rows are not changed while they are
  // walked through.
  std::vector<Row*> over;
  for (auto& work : own) {
    if (seconds(work.text("expire_date")) > c.world.now()) continue;
    if (work.num("current_progress") < work.num("max_progress"))
      over.push_back(&work);
    else
      work.set("expire_date", c.date(DaySeconds));  // a guest whose wish came true waits to say thanks
  }
  // Done before the areas are looked at, so an area whose guest has just left can get a new one in
  // the same call.
  for (auto work : over) own.erase(*work);
  // Invited guests stand where ordinary ones do.
  auto isFree = [&](std::int64_t area) {
    // An important request does not occupy the area: an ordinary guest may stand beside it.
    return std::ranges::none_of(own,
                                [&](auto& work) { return areaOf(c, work) == area && kindOf(c, work) != Important; });
  };
  if (!guestsPause(c))
    for (auto area : c.master["area"].all())
      if (isFree(area.id())) addWork(c, area.id(), Ordinary);
  c.send({"user_work"});
});

// Requests for items look at what the player holds right now and ignore the progress counter; the
// others compare the counter with its target. An item the player has no row for counts as missing.
static bool fulfilled(Call& c, const Row& own, const Table::Row& work) {
  if (work.text("cls_name") != "ItemList") return own.num("current_progress") >= own.num("max_progress");
  return std::ranges::all_of(Json::parse(work.text("value")).items(), [&](auto& wanted) {
    auto item = c.rows("user_item").find("item_id", wanted["id"].num());
    return item && item->num("amount") >= wanted["count"].num();
  });
}

// The client sends the request's own id or its row's.
static Row& ownWork(Call& c) {
  auto id = c.num("work_id");
  // If the number fits both one row's "work_id" and another row's "id", the "work_id" wins.
  if (auto row = c.rows("user_work").find("work_id", id)) return *row;
  return c.rows("user_work").need("id", id);
}

// Only answers whether the request could be reported now. Nothing is paid or given here.
static On check("work/check", [](Call& c) {
  auto& own = ownWork(c);
  c.api = {{"success_flg", fulfilled(c, own, c.master["work"].at(own.num("work_id")))}};
  c.send({"user_work"});
});
static On report("work/report", [](Call& c) {
  auto& own = ownWork(c);
  auto work = c.master["work"].at(own.num("work_id"));
  // The same test as in work/check, made again before anything is taken, because items may have
  // been spent in between.
  if (!fulfilled(c, own, work)) throw Refuse{409, "not fulfilled yet"};
  if (work.text("cls_name") == "ItemList")
    for (auto& wanted : Json::parse(work.text("value")).items()) c.pay(Item, wanted["id"].num(), wanted["count"].num());
  // One prize is drawn from each group number, so the player gets as many prizes as there are
  // groups.
  std::map<std::int64_t, std::vector<Table::Row>> groups;
  for (auto prize : c.master["work_prize"].where("group_parent", work.num("prize_group_parent")))
    groups[prize.num("group_num")].push_back(prize);
  std::vector<std::int64_t> won;
  for (auto& [number, group] : groups) {
    auto prize = c.pick(group);
    c.give(int(prize.num("prize_type")), prize.num("prize_id"), prize.num("prize_amount"));
    // The client is told the rows of "work_prize", not the ids of the things won.
    won.push_back(prize.id());
  }
  gainArea(c, work.num("area_id"), work.num("area_exp"), work.num("kiseki_num"));
  // Important requests do not start the pause, just as they do not occupy an area.
  if (work.num("kind") != Important) c.row("_guests").set("helped_at", c.world.now());
  // The reference is dead after this, so whatever needs the player's row has to come before.
  c.rows("user_work").erase(own);
  c.api = {{"pickuped_work_prize_id_arr", won}, {"open_story_list", c.openStories()}};
  c.send({"user_item", "user", "user_area"});
});

// ---- time attractions -----------------------------------------------------------------------------------------------
// Until each stand holds as much as its level allows.
void fillStock(Call& c) {
  // Pieces are made one after another. With room for 3, 600 seconds each and one piece due in 300,
  // the two new ones are due in 900 and 1500 seconds. Called after pieces are taken and after a
  // stand's level rises, as both make room.
  for (auto& stand : c.rows("user_time_attraction")) {
    auto id = stand.num("time_attraction_id"), level = stand.num("level");
    auto row = levelRow(c, "time_attraction_level_table", "time_attraction_id", id, level);
    // Starting from now keeps new pieces from being dated after one that was ready long ago, which
    // would make them ready at once.
    std::int64_t count = 0, last = c.world.now();
    for (auto& stock : c.rows("user_time_attraction_stock"))
      if (stock.num("time_attraction_id") == id) {
        ++count;
        last = std::max(last, seconds(stock.text("stock_done_date")));
      }
    // What can be drawn depends on the stand's level, both ends of the range included. There has
    // to be at least one such row for each level that has room for stock.
    std::vector<Table::Row> goods;
    for (auto item : c.master["time_attraction_stock_item_table"].where("time_attraction_id", id))
      if (item.num("level_min") <= level && level <= item.num("level_max")) goods.push_back(item);
    for (; count < row.num("max_stock"); ++count)
      c.rows("user_time_attraction_stock")
          .add({{"time_attraction_id", id},
                {"time_attraction_stock_item_table_id", c.pick(goods).id()},
                {"stock_done_date", dateText(last += row.num("stock_done_time"))}});
  }
}

// A piece counts as ready from the very second of its date.
static bool pending(Call& c, const Row& stock) { return seconds(stock.text("stock_done_date")) > c.world.now(); }

static std::int64_t standArea(Call& c, const Row& stock) {
  return c.master["time_attraction"].find(stock.num("time_attraction_id")).num("area_id");
}

static On data("area/get_data", [](Call& c) {
  auto area = c.num("area_id", 0, INT64_MAX, 0);
  // The count is a flag, 1 if at least one piece is still being made and 0 otherwise. Area 0, the
  // default, looks at the stands of the whole park.
  c.api = {{"count", int(std::ranges::any_of(c.rows("user_time_attraction_stock"), [&](auto& stock) {
    return pending(c, stock) && (!area || standArea(c, stock) == area);
  }))}};
  c.send({"user_area", "user_attraction", "user_time_attraction", "user_time_attraction_stock", "user_work"});
});

// A small hero was caught: the stands of the area are ten minutes faster.
static On hurry("petit_hero/receive", [](Call& c) {
  auto area = c.num("area_id");
  auto& caught = c.rows("_petit").get("area_id", area);
  std::int64_t count = 0;
  // A further catch in the same area within 30 seconds changes nothing and answers with a count of
  // 0.
  if (!c.lately(caught.num("at"), 30)) {
    caught.set("at", c.world.now());
    for (auto& stock : c.rows("user_time_attraction_stock"))
      if (standArea(c, stock) == area && pending(c, stock)) {
        // Each unfinished piece moves by the same 600 seconds, so the distances between them stay.
        // One that was due in 400 seconds is now ready.
        stock.set("stock_done_date", dateText(seconds(stock.text("stock_done_date")) - 600));
        ++count;
      }
  }
  c.api = {{"count", count}, {"exceed_sec", 0}};
  c.send({"user_time_attraction_stock"});
});
static On collect("time_attraction/recieve", [](Call& c) {
  auto id = c.num("time_attraction_id");
  auto& stand = c.rows("user_time_attraction").need("time_attraction_id", id);
  // Type 2 pays to take the unfinished pieces too; type 1 takes only what is ready.
  bool fill = c.num("type", 1, 2) == 2;
  if (fill) {
    // This counter runs down: it holds how many paid fills are left, not how many were made.
    if (stand.num("today_stock_charge_count") < 1) throw Refuse{409, "filled often enough today"};
    c.pay(Diamonds, 0, 30);
    stand.plus("today_stock_charge_count", -1);
  }
  auto& stocks = c.rows("user_time_attraction_stock");
  // Gathered before anything is erased, since the erasing below would disturb a walk over the same
  // rows.
  std::vector<Row*> done;
  for (auto& stock : stocks)
    if (stock.num("time_attraction_id") == id && (fill || !pending(c, stock))) done.push_back(&stock);
  if (done.empty()) throw Refuse{409, "nothing is ready"};
  std::vector<std::int64_t> got;
  for (auto stock : done) {
    auto item = c.master["time_attraction_stock_item_table"].at(stock->num("time_attraction_stock_item_table_id"));
    c.give(int(item.num("prize_type")), item.num("prize_id"), item.num("prize_num"));
    got.push_back(item.id());
    stocks.erase(*stock);
  }
  // Only after the erasing, because it counts the pieces still there. After a paid fill none are
  // left for this stand, so its new ones are timed from now.
  fillStock(c);
  c.did("TimeAttraction", c.master["time_attraction"].at(id).num("area_id"), std::ssize(got));
  c.api = {{"recieved_time_attraction_stock_item_id_arr", got}};
  c.send({"user_time_attraction", "user_time_attraction_stock"});
});

// ---- main attractions -----------------------------------------------------------------------------------------------
enum { Resting = 1, Boosted = 2 };

static On boost("attraction/boost_start", [](Call& c) {
  auto attraction = c.master["attraction"].at(c.num("attraction_id"));
  auto& own = c.rows("user_attraction").need("attraction_id", attraction.id());
  if (own.num("status") == Boosted) throw Refuse{409, "boosted already"};
  auto level = own.num("level"), longest = std::int64_t(0);
  // The price in tickets follows the attraction's present level.
  c.pay(Item, BoostTicket,
        levelRow(c, "attraction_level_table", "attraction_id", attraction.id(), level).num("ticket_num"));
  // Candidates must suit the level and the area, where area 0 stands for any. One is then drawn
  // from each group.
  std::map<std::int64_t, std::vector<Table::Row>> groups;
  for (auto item : c.master["attraction_boost_item_table"].all())
    if (item.num("level_range_min") <= level && level <= item.num("level_range_max") &&
        (!item.num("area_id") || item.num("area_id") == attraction.num("area_id")))
      groups[item.num("group_num")].push_back(item);
  std::string items;
  for (auto& [number, group] : groups) {
    auto item = c.pick(group);
    items += (items.empty() ? "" : ",") + std::to_string(item.id());
    // The boost lasts as long as its slowest item: 600 and 1800 seconds make 1800.
    longest = std::max(longest, item.num("boost_done_time"));
  }
  // The draw is fixed at the start and kept in the row. finish gives exactly these items, whether
  // the player waits or pays.
  own.set("boost_item_table_id_csv", items);
  own.set("status", Boosted);
  own.set("boost_done_date", c.date(longest));
  c.send({"user_attraction", "user_item"});
});

// Shared by waiting to the end and paying to end early; the callers check the status and the time.
// The list of items is read first, because it is emptied below and the reply still needs it.
static void finish(Call& c, const Table::Row& attraction, Row& own) {
  auto items = numbers(own.text("boost_item_table_id_csv"));
  auto area = attraction.num("area_id");
  for (auto id : items) {
    auto item = c.master["attraction_boost_item_table"].at(id);
    c.give(int(item.num("prize_type")), item.num("prize_id"), item.num("prize_amount"));
    gainArea(c, area, item.num("area_exp"), item.num("kiseki_num"));
  }
  own.set("status", Resting);
  own.set("boost_item_table_id_csv", "");
  own.plus("total_boost_count", 1);
  // Every third boost of this attraction brings an important request, unless one is already open
  // in its area. If none fits the area's level, addWork adds nothing and this chance passes.
  if (own.num("total_boost_count") % 3 == 0 && std::ranges::none_of(c.rows("user_work"), [&](auto& work) {
    return areaOf(c, work) == area && kindOf(c, work) == Important;
  }))
    addWork(c, area, Important);
  c.did("Attraction", area);
  // This receipt has taken nothing itself, so its own lists are empty. It is made after the giving
  // so that it can name what went to the present box; the drawn items are added as ids of the
  // boost table.
  c.api = Receipt(c).result();
  c.api.at("user_item_arr") = items;
  c.api.at("open_story_list") = c.openStories();
  c.send({"user_attraction", "user_item", "user", "user_area", "user_work"});
}

static On boostDone("attraction/boost_done", [](Call& c) {
  auto attraction = c.master["attraction"].at(c.num("attraction_id"));
  auto& own = c.rows("user_attraction").need("attraction_id", attraction.id());
  if (own.num("status") != Boosted || seconds(own.text("boost_done_date")) > c.world.now())
    throw Refuse{409, "not done yet"};
  finish(c, attraction, own);
});
static On boostEnd("attraction/boost_end", [](Call& c) {
  auto attraction = c.master["attraction"].at(c.num("attraction_id"));
  auto& own = c.rows("user_attraction").need("attraction_id", attraction.id());
  if (own.num("status") != Boosted) throw Refuse{409, "not boosted"};
  // One diamond for each full 20 seconds left, plus one: 100 seconds cost 6, 19 cost 1. A boost
  // that is already over costs 1 as well.
  c.pay(Diamonds, 0, std::max<std::int64_t>(0, seconds(own.text("boost_done_date")) - c.world.now()) / 20 + 1);
  finish(c, attraction, own);
  c.send({"user_diamond"});
});

// Both sorts of attraction share this because their tables and columns are named alike: the kind
// gives the request's parameter, the player's table and the level table.
static void levelUp(Call& c, bool main) {
  std::string kind = main ? "attraction" : "time_attraction", key = kind + "_id";
  auto id = c.num(key.c_str());
  auto& own = c.rows("user_" + kind).need(key, id);
  auto area = c.master[kind].at(id).num("area_id"), level = own.num("level");
  // The row of the present level holds the price of leaving it.
  auto row = levelRow(c, (kind + "_level_table").c_str(), key.c_str(), id, level);
  levelRow(c, (kind + "_level_table").c_str(), key.c_str(), id, level + 1);  // there is a next one
  // An attraction can reach its area's level but not pass it: in an area of level 4 it may go from
  // 3 to 4, and no further.
  if (c.areaLevel(area) <= level) throw Refuse{409, "the area's level is too low"};
  // A main attraction is busy during a boost. A stand is busy while finished pieces wait to be
  // collected; unfinished ones do not matter.
  if (main ? own.num("status") == Boosted : std::ranges::any_of(c.rows("user_time_attraction_stock"), [&](auto& stock) {
    return stock.num("time_attraction_id") == id && !pending(c, stock);
  }))
    throw Refuse{409, "busy"};
  c.pay(Kiseki, 0, row.num("consume_kiseki"));
  // Up to three materials; an amount of 0 marks an unused column set.
  for (auto n : {"1", "2", "3"})
    if (auto amount = row.num(std::string("consume_material_amount") + n))
      c.pay(int(row.num(std::string("consume_material_type") + n)), row.num(std::string("consume_material_id") + n),
            amount);
  own.set("level", level + 1);
  // Needs the new level in place, since the level decides how much the stand holds and what it
  // makes.
  if (!main) fillStock(c);
  c.did(main ? "AttractionLv" : "TimeAttractionLv", area);
}

static On attractionUp("attraction/level_up", [](Call& c) { levelUp(c, true); });
static On standUp("time_attraction/level_up", [](Call& c) { levelUp(c, false); });

// Gives all six areas that much experience: the short way to a park rank.
static On growAreas("debug/area_exp", [](Call& c) {
  // Sets the value directly, past "_area" and the limit of the rank. So an area can have more than
  // its rank allows, a case mostExp has to cope with.
  for (auto& area : c.rows("user_area")) area.set("exp", c.num("exp", 0, 1'000'000));
});

// ---- the ferris wheel -----------------------------------------------------------------------------------------------
static On gondolas("gondola/get_list", [](Call& c) { c.send({"user_gondola"}); });
static On inject("gondola/inject_item", [](Call& c) {
  auto& own = c.rows("user_gondola").get("unit_id", c.master["unit"].at(c.num("unit_id")).id());
  // Takes the last row for the highest level, so the table has to be in rising order. The bound on
  // the value keeps the sum below from overflowing.
  auto value = c.num("value", 1, INT_MAX), most = c.master["gondola_level"].all().back().num("exp");
  // Too much is refused as a whole, before paying, and not cut down to what still fits. Each
  // Kiseki gives one point.
  if (own.num("exp") + value > most) throw Refuse{409, "above the highest level"};
  c.pay(Kiseki, 0, value);
  own.plus("exp", value);
  c.send({"user_gondola", "user"});
});
}  // namespace demo
