// The room: its furniture, its heroes, visits, login cards.
#include <algorithm>
#include "server/call.h"

namespace demo {
// Each campaign gives its next day once a game day, into the present box. Returns the days' rows.
static std::vector<std::int64_t> loginCards(Call& c) {
  enum { Always = 1, ComeBack = 2, Newcomer = 3 };

  // Since the last visit to the room: somebody may get no further than the title on the first day back.
  // Days that are still to come were told by a clock that ran ahead.
  const auto today = gameDay(c.world.now());
  std::int64_t lastVisit = 0;
  for (auto& card : c.rows("_login_card"))
    if (card.num("day") <= today) lastVisit = std::max(lastVisit, card.num("day"));
  const bool back = lastVisit && today - lastVisit >= 14;

  std::vector<std::int64_t> given;
  for (auto campaign : c.master["login_bonus"].all()) {
    if (!c.running(campaign)) continue;
    auto& own = c.rows("user_login_bonus").get("login_bonus_id", campaign.id());
    auto& card = c.rows("_login_card").get("login_bonus_id", campaign.id());
    if (!c.isNewDay(card)) continue;
    if (campaign.num("type") == Newcomer &&
        seconds(c.row("user_login").text("first_login_at")) + 14 * DaySeconds < c.world.now())
      continue;
    auto days = c.master["login_bonus_table"].where("login_bonus_id", campaign.id());
    auto next = own.num("day") + 1;
    if (next > std::ssize(days)) {
      if (!campaign.num("table_loop")) continue;
      next = 1;
    }
    if (campaign.num("type") == ComeBack) {
      // Who comes back again before the card is full fills it first, and then gets a new one.
      if (next == 1 && !back && !card.num("another")) continue;
      if (next == 1 || back) card.set("another", next > 1);
    }
    auto prize = days[std::size_t(next - 1)];
    own.set("day", next);
    c.present("ログインボーナス " + std::to_string(next) + "日目", int(prize.num("prize_type")), prize.num("prize_id"),
              prize.num("prize_amount"));
    given.push_back(prize.id());
  }
  return given;
}

static On data("my_room/get_data", [](Call& c) {
  Json banners = Json::list();
  std::int64_t presents = 0, missions = 0;
  std::vector<std::int64_t> cards;
  auto reply = [&] {
    c.api = {
        {"received_login_bonus_table_id_arr", cards}, {"present_count", presents}, {"active_banner_ids", banners},
        {"gift_decoration_list", Json::list()},       {"info_count", 0},           {"comp_mission_count", missions}};
  };
  if (auto target = c.num("target_user_id", 0, INT64_MAX, 0); target && target != c.me) {  // a visit
    if (!c.known(target)) throw Refuse{404, "player"};
    c.show(target, {"user", "user_profile", "user_decoration", "user_unit", "user_like"});
    return reply();
  }
  cards = loginCards(c);
  auto& box = c.rows("user_present_box");
  // They go on the second day behind their time: a clock that is wrong for a day takes none.
  auto beyond = [&](const Row& present) {
    return c.world.now() - seconds(present.text("created_at")) - 90 * DaySeconds;
  };
  std::vector<Row*> old;
  for (auto& present : box)
    if (beyond(present) > c.row("_day").num("absent") * DaySeconds) old.push_back(&present);
  for (auto present : old) box.erase(*present);
  c.refreshMissions();
  for (auto banner : c.master["slide_banner"].all())
    if (c.running(banner)) banners.add(banner.id());
  presents = std::ranges::count_if(
      box, [&](auto& present) { return present.num("status") == Waiting && beyond(present) <= 0; });
  missions = c.fulfilledMissions();
  c.send({"user_decoration", "user_unit", "user_present_box", "user_mission"});
  reply();
});
static On heroes("my_room/get", [](Call& c) { c.send({"user_unit"}); });

static On choose("my_room/set_my_hero", [](Call& c) {
  auto wanted = c.ids("unit_id_csv", 5);
  if (wanted.empty()) throw Refuse{400, "nobody"};
  for (auto id : wanted) c.rows("user_unit").need("unit_id", id);
  for (auto& hero : c.rows("user_unit"))
    hero.set("my_hero_setting", std::ranges::count(wanted, hero.num("unit_id")) ? LivesInRoom : StaysAway);
  c.send({"user_unit"});
});

// ---- furniture ------------------------------------------------------------------------------------------------------
// Its category, or 0 for a piece of furniture.
static std::int64_t theme(Call& c, const Row& piece) {
  auto kind = c.master["decoration"].find(piece.num("decoration_id")).num("m_category");
  return isTheme(kind) ? kind : 0;
}

static On place("decoration/update", [](Call& c) {
  auto& piece = c.rows("user_decoration").need("id", c.num("id"));
  auto status = c.num("status", Stored, Placed);
  if (auto kind = theme(c, piece)) {
    if (status == Stored) return c.send({"user_decoration"});
    for (auto& other : c.rows("user_decoration"))
      if (&other != &piece && other.num("status") == Placed && theme(c, other) == kind) other.set("status", Stored);
  }
  piece.set("status", status);
  if (status == Placed)
    for (auto at : {"x_coordinate", "y_coordinate"})
      if (c.has(at)) piece.set(at, c.num(at, -10'000, 10'000));
  piece.set("updated_at", c.date());
});
static On tidy("decoration/collect_all", [](Call& c) {
  for (auto& piece : c.rows("user_decoration"))
    if (!theme(c, piece)) piece.set("status", Stored);
  c.send({"user_decoration"});
});
}  // namespace demo
