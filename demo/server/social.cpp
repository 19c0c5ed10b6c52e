// Friends, likes, and the other people of the world.
#include <algorithm>
#include "server/call.h"

namespace demo {
// ---- the people of npc.csv ------------------------------------------------------------------------------------------
// One of the decorations that take the same cells.
static std::int64_t lookAlike(Call& c, const Table::Row& piece, std::int64_t choice) {
  // The piece itself must not be a theme: it is then among its own look-alikes, and the list can't
  // be empty for the remainder below.
  std::vector<std::int64_t> alike;
  for (auto other : c.master["decoration"].where("type", piece.num("type")))
    if (other.num("width") == piece.num("width") && other.num("height") == piece.num("height") &&
        !isTheme(other.num("m_category")))
      alike.push_back(other.id());
  // No dice here: the same person and choice give the same piece. Choice 7 for player 100000003
  // among 4 look-alikes gives 100000010 % 4 = 2, the third.
  return alike[std::size_t(choice + c.me) % alike.size()];
}

// A room that suits them: other walls, floors and furniture, and their favourite hero with friends.
static void furnish(Call& c) {
  auto& decorations = c.master["decoration"];
  for (auto& piece : c.rows("user_decoration")) {
    auto kind = decorations.find(piece.num("decoration_id")).num("m_category");
    if (!isTheme(kind)) {
      // The row's id is the choice, so two equal pieces in one room can turn into different ones.
      piece.set("decoration_id", lookAlike(c, decorations.at(piece.num("decoration_id")), piece.id()));
      continue;
    }
    auto themes = decorations.where("m_category", kind);
    piece.set("decoration_id", themes[std::size_t(c.roll(std::ssize(themes)))].id());
  }
  // Reads the profile, so the favourite card must be set before furnish is called.
  auto favourite = c.master["card"].at(c.row("user_profile").num("favorite_card_id")).num("unit_id");
  // Pointers are shuffled and sorted, so the rows themselves stay where they are in the table.
  std::vector<Row*> heroes;
  for (auto& hero : c.rows("user_unit")) heroes.push_back(&hero);
  std::ranges::shuffle(heroes, c.world.random);
  // The stable sort keeps the shuffled order among equals. With favourite 1203, hero 1203 ranks 2,
  // hero 1207 ranks 1 (both give 12 when divided by 100) and hero 1301 ranks 0.
  std::ranges::stable_sort(heroes, std::greater(), [&](Row* hero) {
    return hero->num("unit_id") == favourite ? 2 : hero->num("unit_id") / 100 == favourite / 100;
  });
  // The favourite and its kin come first, so they get the five places before the others; with
  // fewer than five heroes all live in the room.
  for (std::size_t i = 0; i < heroes.size(); ++i) heroes[i]->set("my_hero_setting", i < 5 ? LivesInRoom : StaysAway);
}

// When others were here last.
static std::string lastVisit(Call& c, const Table::Row& person) {
  // The roll spreads the visits over nearly 14 hours, so people with equal "days" don't share one
  // moment.
  return c.date(-person.num("days") * DaySeconds - c.roll(50'000));
}

// They live on while nobody plays.
static void comeAgain(World& world, Store& store) {
  static const Call::Form none;
  const auto people = Table::read(world.folder + "/npc.csv");
  store.run("BEGIN");
  {
    // Player 0 stands for nobody; the people are reached through c.of. The inner block ends the
    // Call and the query before COMMIT.
    Call c(world, store, none, 0);
    // The n-th person made is paired with the n-th line of npc.csv, as makePeople adds them in
    // that order. Reordering the lines would give people each other's "days".
    Query made(store, "SELECT player FROM row WHERE tab='_person' ORDER BY id");
    for (auto person : people.all()) {
      // Lines beyond the people already made are left out; nobody new is created here.
      if (!made.step()) break;
      auto& user = *c.of(made.num(0), "user").begin();
      // Both are date texts and are compared as such, not as numbers of seconds.
      const auto before = user.text("updated_at"), now = lastVisit(c, person);
      // Never earlier than at the last start, unless a clock that ran ahead said so.
      if (before < now || before > c.date()) user.set("updated_at", now);
    }
    c.commit();
  }
  store.run("COMMIT");
}

// An id above 100,000,000 means that players exist already, so the people are only brought up to
// date. Otherwise all are made in one transaction: a start that breaks off midway leaves none of
// them behind.
void makePeople(World& world, Store& store) {
  if (store.lastId > 100'000'000) return comeAgain(world, store);
  static const Call::Form none;
  auto people = Table::read(world.folder + "/npc.csv");
  store.run("BEGIN");
  for (auto person : people.all()) {
    // Each person is the player of a Call of their own. The id is read anew each round and relies
    // on the round before having raised lastId.
    Call c(world, store, none, store.lastId + 1);
    makePlayer(c);
    for (auto table : {"user_item", "user_present_box", "user_diamond", "user_deck", "user_deck_detail", "user_gondola",
                       "user_attraction", "user_time_attraction", "user_battle", "user_login"})
      c.drop(table);  // nobody ever looks at these
    auto& user = c.row("user");
    // friend/search looks for this very value; without it these people would not be found there.
    user.set("seq_no", TutorialDone);
    user.set("rank_point", person.num("rank_point"));
    user.set("updated_at", lastVisit(c, person));
    auto& profile = c.row("user_profile");
    for (auto text : {"user_name", "comment"}) profile.set(text, std::string(person.text(text)));
    profile.set("favorite_card_id", person.num("favorite_card_id"));
    auto& card = c.rows("user_card").get("card_id", person.num("favorite_card_id"));
    // Differing limit breaks make brokenFavourite true for some people and false for others,
    // depending on the card's "limit_count".
    card.set("over_limit_count", c.roll(5));
    card.set("exp", c.roll(8000));
    for (auto& area : c.rows("user_area")) area.set("exp", person.num("area_exp"));
    furnish(c);
    // This row marks the player as one of the people: comeAgain lists them by it, and greetPlayer
    // picks those whose "follows" or "likes" is 1.
    auto& role = c.row("_person");
    for (auto field : {"follows", "likes"}) role.set(field, person.num(field));
    for (auto event : world.master["event"].where("kind", BattleEvent))
      c.rows("_event_point").add({{"event_id", event.id()}, {"point", person.num("event_point")}});
    c.commit();
  }
  store.run("COMMIT");
}

// Some people follow everybody, some like everybody.
void greetPlayer(Call& c) {
  // Rows are added without a look for earlier ones, so a second call for the same player would
  // double them.
  for (auto person : c.whose("_person", "follows", 1))
    c.of(person, "_follow").add({{"to_user_id", c.me}, {"created_at", c.date()}});
  for (auto person : c.whose("_person", "likes", 1)) {
    c.of(person, "_like").add({{"to_user_id", c.me}, {"at", c.world.now()}});
    // The count is kept apart from the "_like" rows, so both have to be raised together, as in
    // like/send.
    c.row("user_like").plus("take_count", 1);
  }
}

// ---- friends --------------------------------------------------------------------------------------------------------
constexpr int MostFriends = 99;

// A follow is kept once, with the one who follows; followers are found by searching everybody's
// rows. Null means that there is none.
static Row* follow(Call& c, std::int64_t from, std::int64_t to) { return c.of(from, "_follow").find("to_user_id", to); }

// The favourite card has all its limit breaks.
static bool brokenFavourite(Call& c, std::int64_t player) {
  auto id = c.of(player, "user_profile").begin()->num("favorite_card_id");
  auto card = c.of(player, "user_card").find("card_id", id);
  // A favourite card that the player has no row for counts as not broken.
  return card && card->num("over_limit_count") >= c.master["card"].find(id).num("limit_count");
}

// Leaves out the caller and unknown ids. Status 2 means that both follow each other; 1 stands for
// the rest, also for strangers found by friend/search, whose follow date stays empty.
static void list(Call& c, const std::vector<std::int64_t>& players) {
  Json out = Json::list();
  for (auto id : players) {
    if (id == c.me || !c.known(id)) continue;
    auto& profile = *c.of(id, "user_profile").begin();
    auto mine = follow(c, c.me, id), theirs = follow(c, id, c.me);
    out.add({{"user_id", id},
             {"follow_date", mine     ? mine->text("created_at")
                             : theirs ? theirs->text("created_at")
                                      : ""},
             {"name", profile.text("user_name")},
             {"park_rank", c.parkRank(id)},
             {"last_login_date", c.of(id, "user").begin()->text("updated_at")},
             {"comment", profile.text("comment")},
             {"favorite_card_id", profile.num("favorite_card_id")},
             {"status", mine && theirs ? 2 : 1},
             {"select", false},
             {"favorite_card_LimitBreak", brokenFavourite(c, id)}});
    c.show(id, {"user", "user_profile", "user_card"});
  }
  // Some screens say "nobody" only when there is no result.
  if (!out.items().empty()) c.api = {{"user_friend_info_arr", out}};
}

// Gives a copy of the ids, which friend/get_friend can thin out without touching the follows.
static std::vector<std::int64_t> followed(Call& c) {
  std::vector<std::int64_t> out;
  for (auto& f : c.rows("_follow")) out.push_back(f.num("to_user_id"));
  return out;
}

static On following("friend/get_to_user_by_from_user_id", [](Call& c) { list(c, followed(c)); });
static On followers("friend/get_from_user_by_to_user_id",
                    [](Call& c) { list(c, c.whose("_follow", "to_user_id", c.me)); });
static On friends("friend/get_friend", [](Call& c) {
  auto ids = followed(c);
  std::erase_if(ids, [&](auto id) { return !follow(c, id, c.me); });
  list(c, ids);
});
static On search("friend/search", [](Call& c) {
  auto ids = c.whose("user", "seq_no", TutorialDone);
  std::erase_if(ids, [&](auto id) { return id == c.me || follow(c, c.me, id); });
  std::ranges::shuffle(ids, c.world.random);
  // The minimum keeps a short list from being filled up with zeros.
  ids.resize(std::min<std::size_t>(ids.size(), 10));
  list(c, ids);
});
static On detail("friend/get_detail", [](Call& c) {
  auto id = c.num("target_user_id");
  bool known = c.known(id);
  auto status = [&](bool mine, bool theirs, std::size_t followed, std::size_t followers, int rank) {
    c.api = {{"is_following", int(mine)},   {"is_followed", int(theirs)},
             {"my_follow_count", followed}, {"terget_user_follower_count", followers},
             {"park_rank", rank},           {"not_found", int(!known)}};
  };
  // Unknown players are answered here, before anything of theirs is read; the caller's own follow
  // count is still true.
  if (!known) return status(false, false, c.rows("_follow").size(), 0, 0);
  status(follow(c, c.me, id), follow(c, id, c.me), c.rows("_follow").size(),
         c.whose("_follow", "to_user_id", id).size(), c.parkRank(id));
  if (id != c.me) c.show(id, {"user", "user_profile", "user_card", "user_like"});
});
static On startFollowing("friend/follow", [](Call& c) {
  auto to = c.num("to_user_id");
  if (to == c.me || !c.known(to)) throw Refuse{404, "player"};
  // Comes before the limits, so repeating a follow succeeds even with 99 friends.
  if (follow(c, c.me, to)) return;
  // Both sides are bounded: the 99th follow passes, the 100th is refused, and likewise for the
  // followers of the other player.
  if (c.rows("_follow").size() >= MostFriends || c.whose("_follow", "to_user_id", to).size() >= MostFriends)
    throw Refuse{409, "too many friends"};
  c.rows("_follow").add({{"to_user_id", to}, {"created_at", c.date()}});
});
static On stopFollowing("friend/unfollow", [](Call& c) {
  // Ids that are not followed are passed over, so a repeated request does no harm.
  for (auto to : c.ids("to_user_id_csv", MostFriends))
    if (auto f = follow(c, c.me, to)) c.rows("_follow").erase(*f);
});
static On removeFollowers("friend/unfollower", [](Call& c) {
  for (auto from : c.ids("from_user_id_csv", MostFriends))
    if (auto f = follow(c, from, c.me)) c.of(from, "_follow").erase(*f);
  c.api = {{"user_friend_info_arr", Json::list()}};
});

// ---- likes ----------------------------------------------------------------------------------------------------------
static void likes(Call& c, bool received) {
  Json out = Json::list();
  // The player is the other side of the like: the sender for likes received, the receiver for
  // likes sent.
  auto add = [&](std::int64_t player, Row& like) {
    if (!c.known(player)) return;
    auto& user = *c.of(player, "user").begin();
    auto& profile = *c.of(player, "user_profile").begin();
    out.add({{"user_id", player},
             {"like_date", dateText(like.num("at"))},
             {"name", profile.text("user_name")},
             {"rank_point", user.num("rank_point")},
             {"last_login_date", user.text("updated_at")},
             {"comment", profile.text("comment")},
             {"favorite_card_id", profile.num("favorite_card_id")},
             {"park_rank", c.parkRank(player)},
             {"favorite_card_LimitBreak", brokenFavourite(c, player)}});
    c.show(player, {"user", "user_profile", "user_card"});
  };
  if (received)
    for (auto from : c.whose("_like", "to_user_id", c.me)) add(from, *c.of(from, "_like").find("to_user_id", c.me));
  else
    for (auto& like : c.rows("_like")) add(like.num("to_user_id"), like);
  // The total can exceed the length of the list: someone who liked three times has one row but
  // counted 3.
  if (!out.items().empty())
    c.api = {{"user_like_info_arr", out},
             {"total_receive_count", c.row("user_like").num("take_count")},
             {"prize_list", Json::list()}};
}

static On likeCount("like/get_like_receive_count",
                    [](Call& c) { c.api = {{"total_receive_count", c.row("user_like").num("take_count")}}; });
static On likesReceived("like/get_from_user_by_to_user_id", [](Call& c) { likes(c, true); });
static On likesSent("like/get_to_user_by_from_user_id", [](Call& c) { likes(c, false); });
static On sendLike("like/send", [](Call& c) {
  auto to = c.num("to_user_id");
  if (to == c.me || !c.known(to)) throw Refuse{404, "player"};
  // One row for each receiver is used again and again; its "at" holds the latest like, from which
  // the day's wait runs.
  auto& like = c.rows("_like").get("to_user_id", to);
  if (c.lately(like.num("at"), DaySeconds)) throw Refuse{409, "liked within a day"};
  like.set("at", c.world.now());
  // The receiver may have no such row yet, so the first like adds it.
  auto& taken = c.of(to, "user_like");
  (taken.empty() ? taken.add() : *taken.begin()).plus("take_count", 1);
  // The reward goes to the sender. The reply below states the same 100, so the two have to change
  // together.
  c.give(Kiseki, 0, 100);
  c.api = {{"prize_list", Json::List{{{"type", int(Kiseki)}, {"id", 1}, {"num", 100}}}}};
});
}  // namespace demo
