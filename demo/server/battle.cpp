// Hero shows and sorties: start, result, continue, skip.
#include "server/battle.h"
#include <algorithm>
#include "server/receipt.h"

namespace demo {
// All easier ones of its group.
static bool cleared(Call& c, const Table::Row& quest) {
  for (auto other : c.master["quest"].where("group_id", quest.num("group_id"))) {
    if (other.num("difficulty") >= quest.num("difficulty") || other.num("type") != quest.num("type")) continue;
    auto own = c.rows("user_quest").find("quest_id", other.id());
    if (!own || !own->num("clear_count")) return false;
  }
  return true;
}

static bool here(Call& c, Row* raid) { return raid && seconds(raid->text("closed_at")) > c.world.now(); }

bool raidWaits(Call& c, std::int64_t questId) { return here(c, c.rows("user_raid").find("quest_id", questId)); }

void needOpen(Call& c, const Table::Row& quest) {
  for (auto battle : c.master["event_battle"].where("quest_id", quest.id()))
    if (auto event = c.master["event"].at(battle.num("event_id"));
        seconds(event.text("open_start_date")) > c.world.now() || seconds(event.text("open_end_date")) <= c.world.now())
      throw Refuse{80001, "the event is over"};
  auto type = quest.num("type"), difficulty = quest.num("difficulty");
  bool open = false;
  if (type == Sortie || (type == EventBoss && difficulty < SpecialDifficulty))
    open = raidWaits(c, quest.id());
  else if (type == EventBoss) {
    auto boss = c.rows("user_special_raid").find("quest_id", quest.id());
    open = here(c, boss) && boss->num("status") == BossHere;
  } else
    open = difficulty == 1 || (cleared(c, quest) && c.parkRank() >= quest.num("park_rank"));
  if (!open) throw Refuse{410, "this show is not open"};
}

// The ids of the prizes that fall, joined by ",".
static std::string drops(Call& c, const Table::Row& quest) {
  std::string out;
  for (auto prize : c.master["quest_prize"].where("quest_id", quest.id()))
    if (c.roll(10'000) < prize.num("rate")) out += (out.empty() ? "" : ",") + std::to_string(prize.id());
  return out;
}

static bool met(Call& c, const Json& trigger, const Json& reported, const std::vector<std::int64_t>& cards,
                bool continued) {
  auto count = [&](auto fits) {
    return std::ranges::count_if(cards, [&](auto id) { return fits(c.master["card"].find(id)); });
  };
  auto& [kind, value] = trigger.members().at(0);
  if (kind == "ncf") return !continued;
  if (kind == "ooe") return count([&](auto card) { return card.num("elem") == value.num(); }) == std::ssize(cards);
  if (kind == "uti")
    return count([&](auto card) { return c.master["unit"].find(card.num("unit_id")).num("team_id") == value.num(); }) >=
           trigger["n"].num(1);
  if (kind == "uui") return count([&](auto card) { return card.num("unit_id") == value.num(); }) > 0;
  return reported[kind].num() == 1;  // usc, ussf, ndf: only the client has seen it
}

static void meetChallenges(Call& c, Receipt& receipt, const Table::Row& quest, const Json& reported,
                           const std::vector<std::int64_t>& cards, bool continued) {
  auto& own = c.rows("user_quest_challenge");
  auto all = c.master["quest_challenge"].where("quest_id", quest.id());
  bool fresh = false, whole = !all.empty();
  auto pay = [&](const Table::Row& challenge) {
    receipt.takeNamed(challenge.num("prize_type"), challenge.num("prize_id"), challenge.num("prize_num"));
  };
  for (auto challenge : all) {
    if (challenge.num("type") != SingleChallenge || own.find("challenge_id", challenge.id())) continue;
    auto trigger = Json::parse(challenge.text("trigger_value"));
    if (trigger.members().empty() || !met(c, trigger, reported, cards, continued)) {
      whole = false;
      continue;
    }
    own.add({{"quest_id", quest.id()}, {"challenge_id", challenge.id()}});
    pay(challenge);
    fresh = true;
  }
  // The one for meeting all of them pays with the last and gets no row: the client compares the counts.
  if (fresh && whole)
    for (auto challenge : all)
      if (challenge.num("type") == AllChallenges) pay(challenge);
}

// The client gives all enemies of a raid its level, so a new one begins at that of the strongest in the quest's waves.
static std::int64_t firstRaidLevel(Call& c, std::int64_t questId) {
  std::int64_t level = 1;
  for (auto wave : c.master["quest_wave"].where("quest_id", questId))
    for (auto enemy : c.master["quest_wave_enemy"].where("wave_id", wave.id()))
      level = std::max(level, enemy.num("level"));
  return level;
}

// A sortie is a level higher for each victory over it, as the client's recommended power is; up to its cards' last.
static std::int64_t raidLevel(Call& c, std::int64_t questId) {
  constexpr std::int64_t kLastLevel = 99;
  auto own = c.rows("user_quest").find("quest_id", questId);
  bool grows = own && c.master["quest"].at(questId).num("type") == Sortie;
  return std::min(kLastLevel, firstRaidLevel(c, questId) + (grows ? own->num("clear_count") : 0));
}

void raid(Call& c, std::int64_t questId, std::int64_t seconds) {
  auto& raids = c.rows("user_raid");
  auto own = raids.find("quest_id", questId);
  if (here(c, own)) return;
  if (own) raids.erase(*own);
  raids.add({{"quest_id", questId}, {"level", raidLevel(c, questId)}, {"closed_at", c.date(seconds)}});
}

void grow(Call& c, const std::vector<std::int64_t>& cards, std::int64_t userExp, std::int64_t exp, std::int64_t trust) {
  auto& user = c.row("user");
  auto rank = [&] {
    for (auto row : c.master["rank_user_table"].all())
      if (row.num("need_exp") > user.num("rank_point")) return row.id();
    return std::int64_t(0);
  };
  auto before = rank();
  user.plus("rank_point", userExp);
  // A new rank fills the battle points: an hour ago, or a client whose clock is a second behind would miss one.
  if (rank() != before) user.set("BPT", c.world.now() - 3600);
  for (auto id : cards) {
    auto& own = c.rows("user_card").need("card_id", id);
    auto card = c.master["card"].at(id);
    auto most = card.num("max_trust");
    if (bloomed(c, own))
      for (auto stage : c.master["card_evolution"].where("card_id", id)) most = stage.num("max_trust");
    own.set("exp", std::max(own.num("exp"), std::min(own.num("exp") + exp, highestExp(c, own))));
    own.set("trust", std::max(own.num("trust"), std::min(own.num("trust") + trust, most)));
  }
}

// The ids of the links between the cards of that deck, joined by ",".
static std::string links(Call& c, std::int64_t no) {
  auto cards = deckCards(c, no);
  std::string out;
  for (auto link : c.master["link_bonus"].all())
    if (together(c, "link_id", link.id(), link.num("target_count"), cards))
      out += (out.empty() ? "" : ",") + std::to_string(link.id());
  return out;
}

// The game names a link once a show was won with it.
static void noteLinks(Call& c, std::int64_t deckNo) {
  for (auto link : numbers(links(c, deckNo))) {
    auto& found = c.row("user_link_bonus");
    auto ids = found.text("link_id_csv");
    if (std::ranges::count(numbers(ids), link)) continue;
    found.set("link_id_csv", ids + (ids.empty() ? "" : ",") + std::to_string(link));
  }
}

void win(Call& c, const Table::Row& quest, std::int64_t deckNo, const std::string& prizes, const Json* reported,
         bool continued) {
  c.payBattlePoints(quest.num("cost"));
  auto cards = deckCards(c, deckNo);
  grow(c, cards, quest.num("user_exp"), quest.num("card_exp"), quest.num("trust"));
  Receipt receipt(c);
  for (auto id : numbers(prizes)) {
    auto prize = c.master["quest_prize"].at(id);
    receipt.takeNamed(prize.num("type"), prize.num("prize_id"), prize.num("num"));
  }
  c.rows("user_quest").get("quest_id", quest.id()).plus("clear_count", 1);
  if (reported) {
    meetChallenges(c, receipt, quest, *reported, cards, continued);
    noteLinks(c, deckNo);
  }
  c.api = receipt.result();

  auto type = quest.num("type"), team = quest.num("team_id");
  if (type == Show && team && c.roll(100) < quest.num("sortie"))
    for (auto sortie : c.master["quest"].where("type", Sortie))
      if (sortie.num("team_id") == team) {
        raid(c, sortie.id(), sortie.num("enter_time") * 60);
        break;
      }
  if (type == Sortie)
    if (auto own = c.rows("user_raid").find("quest_id", quest.id())) own->set("level", raidLevel(c, quest.id()));
  c.showDifficulty = quest.num("difficulty");
  if (type == Show || type == EventShow) {
    c.did("Battle", quest.num("difficulty"));
    c.did("HeroShow", team);  // a joint show has no team
  }
  c.openStories();
  c.send({"user", "user_card", "user_quest", "user_quest_challenge", "user_raid"});
}

OpenBattle openBattle(Call& c) {
  auto& own = c.row("user_battle");
  OpenBattle battle{c.master["quest"].find(own.num("quest_id")),
                    c.rows("user_deck").need("id", own.num("user_deck_id")).num("no"), own.text("prize_csv"),
                    own.num("suspend_wave") > 0};
  if (!battle.quest) throw Refuse{409, "no show is running"};
  return battle;
}

void closeBattle(Call& c) {
  auto& own = c.row("user_battle");
  own.set("quest_id", 0);
  own.set("suspend_wave", 0);
  own.set("prize_csv", "");
  c.send({"user_battle"});
}

Json readChallenge(Call& c) { return Json::parse(c.text("challenge", 1000)); }

// ---- requests -------------------------------------------------------------------------------------------------------
static On get("battle/get", [](Call& c) {
  for (auto table : {"user_raid", "user_special_raid"}) {
    std::vector<Row*> over;
    for (auto& raid : c.rows(table))
      if (seconds(raid.text("closed_at")) <= c.world.now()) over.push_back(&raid);
    for (auto raid : over)
      if (table == std::string_view("user_raid"))
        c.rows(table).erase(*raid);
      else
        raid->set("status", BossAway);
  }
  c.send({"user_raid", "user_special_raid", "user_quest", "user_quest_challenge"});
});
static On start("battle/start", [](Call& c) {
  auto quest = c.master["quest"].at(c.num("quest_id"));
  auto no = c.num("no", 1, 6);
  needOpen(c, quest);
  if (deckCards(c, no).empty()) throw Refuse{409, "the deck is empty"};
  if (c.battlePoints() < quest.num("cost")) throw Refuse{402, "too few battle points"};  // taken with the result
  auto& own = c.row("user_battle");
  own.set("quest_id", quest.id());
  own.set("user_deck_id", c.rows("user_deck").need("no", no).id());
  own.set("prize_csv", drops(c, quest));
  own.set("suspend_wave", 0);
  own.set("started_at", c.date());
  c.api = {{"link_bonus", links(c, no)}};
  c.send({"user_battle"});
});
static On result("battle/result", [](Call& c) {
  auto battle = openBattle(c);
  auto reported = readChallenge(c);
  win(c, battle.quest, battle.deck, battle.prizes, &reported, battle.continued);
  closeBattle(c);
});
static On giveUp("battle/giveup", [](Call& c) { closeBattle(c); });
static On goOn("battle/continue", [](Call& c) {
  auto battle = openBattle(c);
  if (battle.quest.num("cotinue") != 1) throw Refuse{409, "this show cannot go on"};
  c.pay(Diamonds, 0, 50);
  c.row("user_battle").set("suspend_wave", c.num("wave", 1, 99));
  c.row("user_battle").set("suspend_at", c.date());
  c.send({"user_diamond", "user_battle"});
});
// They are in the master data already.
static On motions("battle/load_unit_data", [](Call& c) { c.send({"user_battle"}); });

void skip(Call& c) {
  auto quest = c.master["quest"].at(c.num("quest_id"));
  auto no = c.num("no", 1, 6);
  needOpen(c, quest);
  if (quest.num("type") == Sortie || quest.num("type") == EventBoss || c.parkRank() < quest.num("skip_park_rank") ||
      deckCards(c, no).empty())
    throw Refuse{409, "cannot be skipped"};
  for (auto challenge : c.master["quest_challenge"].where("quest_id", quest.id()))
    if (challenge.num("type") == SingleChallenge &&
        !c.rows("user_quest_challenge").find("challenge_id", challenge.id()))
      throw Refuse{409, "a challenge is left"};
  auto prizes = drops(c, quest);
  win(c, quest, no, prizes, nullptr, false);
  c.api.at("prize_csv") = prizes;
}

static On skipShow("battle/skip", skip);
}  // namespace demo
