// The rules that all areas share: paying and giving, levels, missions and requests, stories, the change of days.
#include <algorithm>
#include "server/call.h"

namespace demo {
// ---- paying and giving ----------------------------------------------------------------------------------------------
void Call::pay(int kind, std::int64_t id, std::int64_t amount) {
  auto take = [&](Row& row, const char* field) {
    auto part = std::min(row.num(field), amount);
    row.plus(field, -part);
    amount -= part;
  };
  if (kind == Kiseki)
    take(row("user"), "kiseki");
  else if (kind == Item) {
    for (auto& item : rows("user_item"))
      if (item.num("item_id") == id && amount > 0) {
        take(item, "amount");
        item.set("updated_at", date());
      }
  } else if (kind == Diamonds || kind == PaidDiamonds) {
    // Free ones first.
    for (Purse type : {FreePurse, PaidPurse})
      for (auto& purse : rows("user_diamond"))
        if (purse.num("type") == type && (kind == Diamonds || type == PaidPurse)) take(purse, "amount");
  }
  if (amount > 0) throw Refuse{402, "too little of kind " + std::to_string(kind) + ", id " + std::to_string(id)};
}

std::int64_t Call::room(int kind, std::int64_t id) {
  auto left = std::int64_t(INT64_MAX);
  if (kind == Item) {
    auto own = rows("user_item").find("item_id", id);
    left = master["item"].at(id).num("amount_limit") - (own ? own->num("amount") : 0);
  } else if (kind == Decoration) {
    auto own = std::ranges::count_if(rows("user_decoration"), [&](auto& d) { return d.num("decoration_id") == id; });
    left = master["decoration"].at(id).num("amount_limit") - own;
  } else if (kind == Set) {
    for (auto part : master["set_product_list"].where("set_id", id))
      left = std::min(left, room(int(part.num("product_type")), part.num("product_id")) /
                                std::max<std::int64_t>(1, part.num("product_amount")));
  }
  return std::max<std::int64_t>(0, left);
}

// A new card; limit breaks for one that is owned; white items once it can grow no further.
Call::Gain Call::giveCard(std::int64_t id, std::int64_t amount) {
  Gain gain;
  auto card = master["card"].at(id);
  auto limit = int(card.num("limit_count"));
  static constexpr int whiteItems[] = {0, 0, 1, 10, 50};  // by rarity
  for (; amount > 0; --amount) {
    auto own = rows("user_card").find("card_id", id);
    if (!own) {
      own = &rows("user_card")
                 .add({{"card_id", id}, {"exp", 0}, {"trust", 0}, {"over_limit_count", 0}, {"updated_at", date()}});
      if (auto dress = card.num("dress_id"); dress && !give(Costume, dress, 1).discarded)
        gain.also.emplace_back(Costume, dress);
    } else if (auto breaks = int(own->num("over_limit_count")); breaks < limit) {
      if (gain.before < 0) gain.before = breaks;
      own->set("over_limit_count", gain.after = breaks + 1);
      own->set("updated_at", date());
      if (auto piece = card.num("over_limit_decoration_id"); piece && breaks + 1 == limit) {
        give(Decoration, piece, 1);
        gain.also.emplace_back(Decoration, piece);
      }
    } else {
      if (gain.before < 0) gain.before = gain.after = limit;
      gain.each = whiteItems[std::clamp<std::int64_t>(card.num("rarity"), 0, 4)];
      ++gain.converted;
      if (gain.each) give(Item, WhiteItem, gain.each);
    }
    gain.row = own->id();
  }
  return gain;
}

Call::Gain Call::give(int kind, std::int64_t id, std::int64_t amount) {
  Gain gain;
  if (kind == Kiseki)
    row("user").plus("kiseki", amount);
  else if (kind == BattlePoints)
    row("user").plus("OBP", amount);
  else if (kind == Diamonds || kind == PaidDiamonds)
    rows("user_diamond").get("type", kind == Diamonds ? FreePurse : PaidPurse).plus("amount", amount);
  else if (kind == Item) {
    auto fitting = std::min(amount, room(kind, id));
    auto& item = rows("user_item").get("item_id", id);
    item.plus("amount", fitting);
    item.set("updated_at", date());
    if (amount > fitting) putAside(id, amount - fitting);
  } else if (kind == Decoration) {
    master["decoration"].at(id);
    while (amount-- > 0)
      gain.row = rows("user_decoration")
                     .add({{"decoration_id", id}, {"status", Stored}, {"updated_at", date()}, {"created_at", date()}})
                     .id();
  } else if (kind == Costume || kind == CostumeToo) {
    master["dress"].at(id);
    gain.discarded = rows("user_dress").find("dress_id", id);
    if (!gain.discarded) rows("user_dress").add({{"dress_id", id}});
  } else if (kind == Service) {
    auto service = master["daily_service"].at(id);
    auto& own = rows("user_daily_service").get("daily_service_id", id);
    own.set("expire_date", dateText(std::max(seconds(own.text("expire_date")), world.now()) +
                                    service.num("expire_day") * amount * DaySeconds));
    // It brings nothing for the days before, wherever the clock is put.
    auto& served = rows("_service").get("daily_service_id", id);
    served.set("day", std::max(served.num("day"), gameDay(world.now())));
  } else if (kind == Set) {
    master["set_product"].at(id);
    for (auto part : master["set_product_list"].where("set_id", id))
      give(int(part.num("product_type")), part.num("product_id"), part.num("product_amount") * amount);
  } else if (kind == EventStory) {
    if (!rows("user_story_event").find("story_event_id", id))
      rows("user_story_event")
          .add(
              {{"event_id", master["story_event"].at(id).num("event_id")}, {"story_event_id", id}, {"status", Unread}});
  } else if (kind == Card)
    gain = giveCard(id, amount);
  else
    throw Refuse{500, "nothing is of kind " + std::to_string(kind)};
  return gain;
}

Row& Call::present(std::string detail, int kind, std::int64_t id, std::int64_t amount) {
  return rows("user_present_box")
      .add({{"detail", std::move(detail)},
            {"present_type", kind},
            {"present_id", id},
            {"present_amount", amount},
            {"status", Waiting},
            {"created_at", date()},
            {"updated_at", date()}});
}

Row& Call::growPresent(const std::string& detail, int kind, std::int64_t id, std::int64_t amount) {
  for (auto& row : rows("user_present_box"))
    if (row.num("status") == Waiting && row.num("present_type") == kind && row.num("present_id") == id &&
        row.text("detail") == detail) {
      row.plus("present_amount", amount);
      for (auto when : {"created_at", "updated_at"}) row.set(when, date());  // its days begin anew
      return row;
    }
  return present(detail, kind, id, amount);
}

constexpr const char* kTooMany = "駅長より「持ちきれない分は、ここだぞ」";

// Whoever owns as many as he may wins more with every show.
void Call::putAside(std::int64_t item, std::int64_t amount) {
  aside.push_back({&growPresent(kTooMany, Item, item, amount), amount});
}

// Older state files have a present a day for what was too much of an item: the latest takes in the others.
static void joinPresents(Call& c) {
  std::map<std::int64_t, Row*> latest;  // by item
  std::vector<Row*> joined;
  for (auto& row : c.rows("user_present_box")) {
    if (row.num("status") != Waiting || row.text("detail") != kTooMany) continue;
    auto& before = latest[row.num("present_id")];
    if (before) {
      row.plus("present_amount", before->num("present_amount"));
      row.set("created_at", std::max(row.text("created_at"), before->text("created_at")));
      joined.push_back(before);
    }
    before = &row;
  }
  for (auto row : joined) c.rows("user_present_box").erase(*row);
}

// ---- levels ---------------------------------------------------------------------------------------------------------
static Table::Row areaRow(const Master& master, std::int64_t area, std::int64_t exp) {
  Table::Row last;
  for (auto row : master["area_level_table"].where("area_id", area))
    if (last = row; row.num("need_area_exp") > exp) break;
  return last;
}

int Call::areaLevel(std::int64_t area) {
  auto own = rows("user_area").find("area_id", area);
  return int(areaRow(master, area, own ? own->num("exp") : 0).num("area_lv"));
}

int Call::parkRank(std::int64_t player) {
  std::int64_t sum = 0;
  for (auto& area : of(player ? player : me, "user_area"))
    sum += areaRow(master, area.num("area_id"), area.num("exp")).num("park_exp");
  for (auto rank : master["park_rank_table"].all())
    if (rank.num("need_park_rank_point") > sum) return int(rank.num("rank"));
  return int(master["park_rank_table"].cells().size());
}

int Call::cardLevel(std::int64_t exp) {
  int level = 1;
  for (auto row : master["card_level"].all())
    if (row.num("exp") <= exp)
      level = int(row.num("lv")) + 1;
    else
      break;
  return level;
}

// ---- battle points --------------------------------------------------------------------------------------------------
constexpr int PointSeconds = 180;  // one comes back in three minutes; BPT is when all are there

// As many come back by themselves.
static std::int64_t mostPoints(Call& c) {
  auto& user = c.row("user");
  for (auto rank : c.master["rank_user_table"].all())
    if (rank.num("need_exp") > user.num("rank_point")) return user.num("max_BP") + rank.num("max_BP_add");
  return user.num("max_BP");
}

static std::int64_t pointsBack(Call& c) {
  auto missing = std::max<std::int64_t>(0, c.row("user").num("BPT") - c.world.now() + PointSeconds - 1) / PointSeconds;
  return std::max<std::int64_t>(0, mostPoints(c) - missing);
}

std::int64_t Call::battlePoints() { return row("user").num("OBP") + pointsBack(*this); }

void Call::payBattlePoints(std::int64_t points) {
  if (battlePoints() < points) throw Refuse{402, "too few battle points"};
  auto& user = row("user");
  auto extra = std::min(user.num("OBP"), points);
  user.plus("OBP", -extra);
  if (points > extra) user.set("BPT", std::max(user.num("BPT"), world.now()) + (points - extra) * PointSeconds);
}

// ---- missions and requests ------------------------------------------------------------------------------------------
void Call::did(std::string_view what, std::int64_t id, std::int64_t count) {
  auto counts = [&](const Table::Row& rule) {
    if (!rule || rule.text("cls_name") != what) return false;
    auto wanted = Json::parse(rule.text("value"))["id"].num();
    return !wanted || wanted == id;
  };
  auto move = [&](Row& row) {
    row.set("current_progress", std::min(row.num("current_progress") + count, row.num("max_progress")));
    return row.num("current_progress") == row.num("max_progress");
  };
  for (auto& own : rows("user_mission"))
    if (own.num("status") == Running && counts(master["mission"].find(own.num("mission_id"))) && move(own)) {
      own.set("status", Fulfilled);
      cleared_.push_back(std::to_string(own.id()));
    }
  for (auto& own : rows("user_work")) {
    auto work = master["work"].find(own.num("work_id"));
    if (!counts(work)) continue;
    // A show of this team may have to be of this difficulty.
    auto level = Json::parse(work.text("value"))["value"].num();
    if (!level || level == showDifficulty) move(own);
  }
}

// How often the player has done already what can be done only so often: reading stories, raising levels.
static std::int64_t doneSoFar(Call& c, const Table::Row& mission) {
  auto what = mission.text("cls_name");
  std::int64_t done = 0;
  if (what == "Story")
    for (auto stories : {"user_story_main", "user_story_hero", "user_story_event", "user_story_episode"})
      done += std::ranges::count_if(c.rows(stories), [](auto& story) { return story.num("status") == WasRead; });
  if (what == "AttractionLv" || what == "TimeAttractionLv") {
    auto area = Json::parse(mission.text("value"))["id"].num();
    const std::string kind = what == "AttractionLv" ? "attraction" : "time_attraction";
    for (auto& own : c.rows("user_" + kind))
      if (!area || c.master[kind].find(own.num(kind + "_id")).num("area_id") == area) done += own.num("level") - 1;
  }
  return done;
}

// How often it has to be done.
static std::int64_t goal(const Table::Row& mission) {
  return std::max<std::int64_t>(1, Json::parse(mission.text("value"))["count"].num());
}

// A mission begins with its period, or once the one before it has been received. Then it also counts what was done for
// that one: there might not be enough left to do.
void Call::refreshMissions() {
  auto& all = rows("user_mission");
  for (auto mission : master["mission"].all()) {
    auto own = all.find("mission_id", mission.id());
    // The mission that must have been received first, whatever its name says.
    auto before = mission.num("child_mission_id");
    if (!own) {
      if (!running(mission) || (before && std::ranges::none_of(all, [&](auto& other) {
        return other.num("mission_id") == before && other.num("status") == Received;
      })))
        continue;
      own = &all.add({{"mission_id", mission.id()},
                      {"current_progress", 0},
                      {"max_progress", goal(mission)},
                      {"status", Running}});
    }
    if (!before || own->num("status") != Running) continue;
    auto progress = std::max(own->num("current_progress"), doneSoFar(*this, mission));
    own->set("current_progress", std::min(progress, own->num("max_progress")));
    if (progress >= own->num("max_progress")) own->set("status", Fulfilled);
  }
}

// ---- stories --------------------------------------------------------------------------------------------------------
std::string Call::openMainStories() {
  std::string opened;
  auto& main = rows("user_story_main");
  for (auto story : master["story_main"].all()) {
    if (main.find("story_main_id", story.id()) || !running(story)) continue;
    bool reached = true;
    for (auto team : story.list("team_id_csv"))
      for (auto area : master["area"].where("team_id", team))
        reached = reached && areaLevel(area.id()) >= story.num("open_area_lv");
    if (!reached) continue;
    main.add({{"story_main_id", story.id()}, {"status", Unread}});
    opened += (opened.empty() ? "" : ",") + std::to_string(story.id());
  }
  return opened;
}

// Stories and voices of heroes.
void Call::openByTrust() {
  std::map<std::int64_t, std::int64_t> trust;  // of a hero, over all cards
  for (auto& card : rows("user_card"))
    trust[master["card"].find(card.num("card_id")).num("unit_id")] += card.num("trust");
  // A row's trust is the sum at which its rank is left: a rank is reached when all below it have been left.
  auto hasRank = [&](std::int64_t hero, std::int64_t rankId) {
    auto rank = master["trust_rank"].find(rankId).num("rank");
    return std::ranges::all_of(master["trust_rank"].all(),
                               [&](auto& row) { return row.num("rank") >= rank || trust[hero] >= row.num("trust"); });
  };
  auto& heroes = rows("user_story_hero");
  for (auto story : master["story_hero"].all())
    if (!heroes.find("story_hero_id", story.id()) && hasRank(story.num("unit_id"), story.num("trust_rank_id")))
      heroes.add({{"story_hero_id", story.id()}, {"status", Unread}});
  constexpr int kOpenedByTrust = 2;
  auto& voices = rows("user_voice");
  for (auto voice : master["voice"].where("open_type", kOpenedByTrust))
    if (!voices.find("voice_id", voice.id()) && hasRank(voice.num("unit_id"), voice.num("open_id")))
      voices.add({{"voice_id", voice.id()}, {"status", Unread}});
}

// An epilogue opens when everything else of its event is read.
void Call::openEpilogues() {
  auto& events = rows("user_story_event");
  for (auto story : master["story_event"].where("episode_type", Epilogue)) {
    if (events.find("story_event_id", story.id())) continue;
    auto all = master["story_event"].where("event_id", story.num("event_id"));
    if (std::ranges::all_of(all, [&](auto& other) {
      auto own = events.find("story_event_id", other.id());
      return other.id() == story.id() || (own && own->num("status") == WasRead);
    }))
      give(EventStory, story.id(), 1);
  }
}

std::string Call::openStories() {
  auto opened = openMainStories();
  openByTrust();
  openEpilogues();
  return opened;
}

std::int64_t Call::fulfilledMissions() {
  // The page shows those of events once the beginner's have all been received.
  bool beginner = std::ranges::any_of(rows("user_mission"), [&](auto& own) {
    return master["mission"].find(own.num("mission_id")).num("mission_type") == BeginnerMission &&
           own.num("status") != Received;
  });
  return std::ranges::count_if(rows("user_mission"), [&](auto& own) {
    auto mission = master["mission"].find(own.num("mission_id"));
    return own.num("status") == Fulfilled && mission && running(mission) &&
           !(beginner && mission.num("mission_type") == EventMission);
  });
}

// ---- days -----------------------------------------------------------------------------------------------------------
bool Call::isNewDay(Row& row) {
  auto today = gameDay(world.now()), last = row.num("day");
  row.set("day", today);  // also after a day that is still to come, of a clock that was wrong
  return last < today;
}

void Call::followClock() {
  struct Wait {
    const char *table, *field;
  };

  auto now = world.now();
  auto& user = row("user");
  auto& last = row("_day");
  // Older state files know only the last login.
  const auto seen = last.num("seen");
  const auto ahead = (seen ? seen : seconds(user.text("updated_at"))) - now;
  if (ahead > 0) {
    // What was under way goes on from where it was.
    for (auto [table, field] :
         {Wait{"user_attraction", "boost_done_date"}, Wait{"user_time_attraction_stock", "stock_done_date"},
          Wait{"user_event_area", "exchange_character_end_time"}, Wait{"user_event_attraction", "fever_end_time"}})
      for (auto& under : rows(table))
        if (auto end = seconds(under.text(field)); end > now) under.set(field, dateText(std::max(now, end - ahead)));
    if (user.num("BPT") > now) user.plus("BPT", -ahead);
    // What came for a day stays for a day.
    for (auto [table, field] : {Wait{"user_work", "expire_date"}, Wait{"user", "item_time_expire_date"}})
      for (auto& here : rows(table))
        if (seconds(here.text(field)) > now + DaySeconds) here.set(field, date(DaySeconds));
  }
  if (user.num("BPT") > now) user.set("BPT", std::min(user.num("BPT"), now + mostPoints(*this) * PointSeconds));
  last.set("seen", now);
}

// A mission that was done keeps its prize when its time is over before the player has fetched it.
void Call::keepMissionPrizes(bool newWeek) {
  auto isOver = [&](const Table::Row& mission) {
    auto kind = mission.num("mission_type");
    return kind == DailyMission || (kind == WeeklyMission && newWeek) || !running(mission);
  };
  // One that counts others may be done with them.
  for (bool more = true; std::exchange(more, false);)
    for (auto& own : rows("user_mission")) {
      auto mission = master["mission"].find(own.num("mission_id"));
      if (own.num("status") != Fulfilled || !mission || !isOver(mission)) continue;
      own.set("status", Received);
      std::erase(cleared_, std::to_string(own.id()));  // no news any more
      growPresent("駅長より「ミッションのわすれものだぞ」", int(mission.num("prize_type")), mission.num("prize_id"),
                  mission.num("prize_amount"));
      did("MissionClear", mission.num("mission_type"));
      more = true;
    }
}

// What daily services bring, also for the days on which nobody came.
static void serve(Call& c, std::int64_t lastDay) {
  for (auto& own : c.rows("user_daily_service")) {
    auto service = c.master["daily_service"].find(own.num("daily_service_id"));
    if (!service) continue;
    auto& served = c.rows("_service").get("daily_service_id", service.id());
    // A clock that ran ahead has brought later days already: the service ends so much earlier, and goes on now.
    if (const auto early = served.num("day") - lastDay; early > 0) {
      served.set("day", lastDay);
      own.set("expire_date", dateText(seconds(own.text("expire_date")) - early * DaySeconds));
    }
    // On its last day also after the hour at which it was bought.
    const auto until = std::min(gameDay(c.world.now()), gameDay(seconds(own.text("expire_date"))));
    const auto days = until - std::max(lastDay, served.num("day"));
    if (days <= 0) continue;
    served.set("day", until);
    c.present(std::string(service.text("name")), int(service.num("product_type")), service.num("product_id"),
              service.num("product_amount") * days);
  }
}

void Call::newDay() {
  auto today = gameDay(world.now());
  auto& last = row("_day");
  auto before = last.num("day");
  if (!isNewDay(last)) return;
  last.set("absent", before ? today - before : 0);  // days
  // The first of January 1970 was a Thursday.
  auto week = [](std::int64_t day) { return (day + 3) / 7; };
  auto month = [&](std::int64_t day) { return dateText(day * DaySeconds - 9 * 3600).substr(0, 7); };
  bool newWeek = week(before) != week(today), newMonth = month(before) != month(today);
  row("user_login").plus("t_login_count", 1);
  joinPresents(*this);
  keepMissionPrizes(newWeek);
  for (auto& own : rows("user_mission")) {
    auto mission = master["mission"].find(own.num("mission_id"));
    auto kind = mission.num("mission_type");
    if (kind == DailyMission || (kind == WeeklyMission && newWeek)) {
      own.set("current_progress", 0);
      own.set("max_progress", goal(mission));  // the world may ask for less than yesterday
      own.set("status", Running);
    }
  }
  if (newMonth) payRankings(*this);
  for (auto& stand : rows("user_time_attraction")) stand.set("today_stock_charge_count", 3);
  for (auto& bought : rows("user_shop_history")) {
    bought.set("day_count", 0);
    if (newWeek) bought.set("week_count", 0);
    if (newMonth) bought.set("month_count", 0);
  }
  serve(*this, before);
}

// ---- small things ---------------------------------------------------------------------------------------------------
Table::Row Call::pick(const std::vector<Table::Row>& rows) {
  std::int64_t sum = 0;
  for (auto& row : rows) sum += row.num("rate");
  if (sum <= 0) throw Refuse{404, "nothing to draw"};
  auto left = roll(sum);
  for (auto& row : rows)
    if ((left -= row.num("rate")) < 0) return row;
  return {};
}

bool Call::running(const Table::Row& row) const {
  return seconds(row.text("open_at")) <= world.now() && world.now() < seconds(row.text("close_at"));
}
}  // namespace demo
