// New players who begin rich or far into the game, so that tests and tours need not play up to there.
#include <algorithm>
#include "server/call.h"

namespace demo {
namespace {
void makeRich(Call& c) {
  c.give(Diamonds, 0, 30'000);
  c.give(PaidDiamonds, 0, 10'000);
  c.give(Kiseki, 0, 1'000'000);
  for (auto item : c.master["item"].all()) c.give(Item, item.id(), 60);
}

// All cards; the first deck holds the first team's rarest, fully grown.
void collectCards(Call& c) {
  constexpr int kHeroCard = 1;  // enemies stand in the same table
  constexpr int kRarest = 4;
  std::vector<std::int64_t> heroes;
  auto slot = c.rows("user_deck_detail").begin();
  for (auto card : c.master["card"].where("type", kHeroCard)) {
    if (!c.rows("user_card").find("card_id", card.id())) c.give(Card, card.id(), 1);
    if (card.num("rarity") != kRarest || heroes.size() == 5 || std::ranges::count(heroes, card.num("unit_id")))
      continue;
    heroes.push_back(card.num("unit_id"));
    auto& own = c.rows("user_card").need("card_id", card.id());
    own.set("over_limit_count", 2);
    own.set("exp", highestExp(c, own));
    own.set("trust", card.num("max_trust") / 2);
    (slot++)->set("user_card_id", own.id());
  }
}

void advance(Call& c) {
  collectCards(c);
  for (auto costume : c.master["dress"].all()) c.give(Costume, costume.id(), 1);
  for (auto still : c.master["still"].all()) c.rows("user_still").get("still_id", still.id());
  for (auto piece : c.master["decoration"].all())
    if (!c.rows("user_decoration").find("decoration_id", piece.id())) c.give(Decoration, piece.id(), 1);

  constexpr int kAreaExp = 900;  // level 8 in every area: park rank A
  for (auto& area : c.rows("user_area")) area.set("exp", kAreaExp);
  c.row("user").set("rank_point", c.master["rank_user_table"].at(20).num("need_exp"));

  // The two easiest difficulties of every show are won, with all their challenges.
  for (auto quest : c.master["quest"].where("type", Show)) {
    if (quest.num("difficulty") > 2) continue;
    c.rows("user_quest").get("quest_id", quest.id()).set("clear_count", 1);
    for (auto challenge : c.master["quest_challenge"].where("quest_id", quest.id()))
      if (challenge.num("type") == SingleChallenge)
        c.rows("user_quest_challenge").add({{"quest_id", quest.id()}, {"challenge_id", challenge.id()}});
  }
}
}  // namespace

void giveHeadStart(Call& c) {
  if (c.world.headStart == HeadStart::None) return;
  makeRich(c);
  if (c.world.headStart == HeadStart::Advanced) advance(c);
}
}  // namespace demo
