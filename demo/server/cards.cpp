// Cards, heroes and decks.
#include <algorithm>
#include <cmath>
#include "server/call.h"

namespace demo {
// Whether these cards can use a special attack or a link bonus: every hero that names it in this column is there, or so
// many cards that do.
bool together(Call& c, const char* column, std::int64_t id, std::int64_t count,
              const std::vector<std::int64_t>& cardIds) {
  auto names = [&](const Table::Row& row) { return std::ranges::count(row.list(column), id) > 0; };
  std::vector<std::int64_t> heroes;
  std::int64_t cards = 0;
  for (auto cardId : cardIds) {
    auto card = c.master["card"].find(cardId);
    heroes.push_back(card.num("unit_id"));
    cards += names(card);
  }
  bool any = false, all = true;
  // Goes through every hero of the master table, not just those of the cards, because one named
  // hero who is absent must spoil all.
  for (auto hero : c.master["unit"].all())
    if (names(hero)) {
      any = true;
      all = all && std::ranges::count(heroes, hero.id());
    }
  // any is needed because all stays true when no hero is named. count > 0 keeps a count of 0 from
  // being met by every deck. With a count of 3, three cards that name the id are enough, even if a
  // named hero is missing.
  return (any && all) || (count > 0 && cards >= count);
}

// Master ids, without empty slots.
std::vector<std::int64_t> deckCards(Call& c, std::int64_t no) {
  std::vector<std::int64_t> out;
  // A slot with card 0 is empty. The slot holds the id of the player's own row, which is turned
  // into the master id here.
  for (auto& slot : c.rows("user_deck_detail"))
    if (slot.num("no") == no && slot.num("user_card_id"))
      out.push_back(c.rows("user_card").need("id", slot.num("user_card_id")).num("card_id"));
  return out;
}

// Reads the deck from the rows in memory, so a handler that changes slots must do that first.
static bool usable(Call& c, std::int64_t attack, std::int64_t no) {
  return together(c, "super_skill_id", attack, c.master["super_skill"].at(attack).num("target_count"),
                  deckCards(c, no));
}

// ---- cards ----------------------------------------------------------------------------------------------------------
static On cards("card/get", [](Call& c) { c.send({"user_card"}); });
// Nothing changes in the requests that only show a table, and commit sends just changed rows by
// itself; send makes the whole table go out.
static On albumCards("album/get_card_list", [](Call& c) { c.send({"user_card"}); });
static On albumCostumes("album/get_dress_list", [](Call& c) { c.send({"user_dress"}); });
static On albumStills("album/get_still_list", [](Call& c) { c.send({"user_still"}); });

// With which the card reaches the level that its limit breaks allow.
std::int64_t highestExp(Call& c, const Row& own) {
  // Each limit break done so far raises the level by five: a card with max_level 50 and two breaks
  // may reach 60.
  auto most = c.master["card"].at(own.num("card_id")).num("max_level") + 5 * own.num("over_limit_count");
  // A level's row holds the experience that leads on to the next level, so level 60 is looked up
  // in the row of level 59.
  for (auto level : c.master["card_level"].all())
    if (level.num("lv") == most - 1) return level.num("exp");
  return 0;
}

static On addExp("card/add_exp", [](Call& c) {
  auto card = c.master["card"].at(c.num("card_id"));
  auto& own = c.rows("user_card").need("card_id", card.id());
  auto kiseki = c.num("kiseki", 1, INT_MAX);
  // An amount that would pass the limit is refused whole, not cut down, so the player never pays
  // for lost experience. Landing exactly on the limit is allowed.
  if (own.num("exp") + kiseki > highestExp(c, own)) throw Refuse{409, "above the highest level"};
  c.pay(Kiseki, 0, kiseki);
  own.plus("exp", kiseki);
  own.set("updated_at", c.date());
  c.did("HeroCard");
  c.send({"user_card", "user"});
});
static On breakLimit("card/over_limit", [](Call& c) {
  auto card = c.master["card"].at(c.num("card_id"));
  auto& own = c.rows("user_card").need("card_id", card.id());
  auto amount = c.num("amount", 1, 4), most = card.num("limit_count");
  if (own.num("over_limit_count") + amount > most) throw Refuse{409, "no more limit breaks"};
  constexpr int kLimitBreakItem = 4;
  Table::Row price;
  // The price is the first limit break item of the card's own rarity, one for each break.
  for (auto item : c.master["item"].where("type", kLimitBreakItem))
    if (item.num("rarity") == card.num("rarity")) {
      price = item;
      break;
    }
  c.pay(Item, price.id(), amount);
  own.plus("over_limit_count", amount);
  own.set("updated_at", c.date());
  // Only the step that reaches the last limit break brings the piece. With limit_count 4, going
  // from 3 to 4 or straight from 0 to 4 gives it once; the check above stops any further step. A
  // card without a piece has 0 here.
  if (auto piece = card.num("over_limit_decoration_id"); piece && own.num("over_limit_count") == most)
    c.give(Decoration, piece, 1);
  c.send({"user_card", "user_item"});
});

// ---- the hero road --------------------------------------------------------------------------------------------------
constexpr int Bloom = 4;  // the square type, once a card

bool bloomed(Call& c, const Row& card) {
  // The row is made when the first square opens, so a card without one has nothing open and cannot
  // have bloomed.
  auto road = c.rows("user_hero_road").find("user_card_id", card.id());
  if (!road) return false;
  auto open = numbers(road->text("hero_road_id_csv"));
  return std::ranges::any_of(c.master["hero_road"].where("card_id", card.num("card_id")), [&](auto& square) {
    return square.num("square_type") == Bloom && std::ranges::count(open, square.id());
  });
}

static On roads("hero_road/get_all", [](Call& c) { c.send({"user_hero_road"}); });
static On road("hero_road/get", [](Call& c) { c.send({"user_hero_road"}); });
// Opens the wanted square together with all earlier ones of the card that are still closed, and
// charges for each. A bloom square opens alone. A refusal at any square undoes the whole request,
// including what the squares before it cost.
static On openSquares("hero_road/open", [](Call& c) {
  auto& card = c.rows("user_card").need("id", c.num("user_card_id"));
  auto wanted = c.master["hero_road"].at(c.num("hero_road_id"));
  bool diamonds = c.num("type", 1, 2) == 1, bloom = wanted.num("square_type") == Bloom;
  // Both ids come from the client, so the square must be shown to belong to this card.
  if (wanted.num("card_id") != card.num("card_id")) throw Refuse{404, "another card's square"};
  auto known = c.rows("user_hero_road").find("user_card_id", card.id());
  auto open = known ? numbers(known->text("hero_road_id_csv")) : std::vector<std::int64_t>();
  if (std::ranges::count(open, wanted.id())) throw Refuse{409, "open already"};
  for (auto square : c.master["hero_road"].where("card_id", card.num("card_id"))) {
    // If 13 is wanted, squares 10 to 13 are taken, 14 is passed over, and so is a bloom square
    // with any id. If the bloom is wanted, everything else is passed over.
    if (bloom ? square.id() != wanted.id() : square.num("square_type") == Bloom || square.id() > wanted.id()) continue;
    if (std::ranges::count(open, square.id())) continue;
    // Level and limit breaks are tested for each square that opens, not just for the wanted one.
    if (c.cardLevel(card.num("exp")) < square.num("card_level") ||
        card.num("over_limit_count") < square.num("limit_over_count"))
      throw Refuse{409, "the card is not ready"};
    // Type 1 pays in diamonds, type 2 in items. consume_gem is a list of pairs, item id and
    // amount: [[5,2],[6,1]] takes two of item 5 and one of item 6.
    if (diamonds)
      c.pay(Diamonds, 0, square.num("consume_dia"));
    else
      for (auto& gems : Json::parse(square.text("consume_gem")).items())
        c.pay(Item, gems.items().at(0).num(), gems.items().at(1).num());
    open.push_back(square.id());
    auto reward = Json::parse(square.text("reward_value"));
    // get makes the row if the player lacks it; one that is there already becomes unread again. A
    // reward without a voice reads 0 and adds nothing.
    if (auto voice = reward["voice"].num()) c.rows("user_voice").get("voice_id", voice).set("status", Unread);
    if (auto story = reward["story"].num())
      c.rows("user_story_episode").get("story_episode_id", story).set("status", Unread);
  }
  // Every evolution stage that names a decoration gives one. This happens once a card, since an
  // open bloom square is refused above.
  if (bloom)
    for (auto stage : c.master["card_evolution"].where("card_id", card.num("card_id")))
      if (stage.num("decoration_id")) c.give(Decoration, stage.num("decoration_id"), 1);
  // New squares were appended behind the old ones; sorting keeps the stored list in ascending
  // order.
  std::ranges::sort(open);
  std::string list;
  for (auto id : open) list += (list.empty() ? "" : ",") + std::to_string(id);
  c.rows("user_hero_road").get("user_card_id", card.id()).set("hero_road_id_csv", list);
  c.send({"user_hero_road"});
});

// ---- power ----------------------------------------------------------------------------------------------------------
// A value at a level, on one of the five curves of growth. In single precision, so that it rounds as the game does.
static float grown(std::int64_t curve, float level, float top, float least, float most) {
  // Avoids dividing by zero when the top level is 1.
  if (top <= 1) return least;
  // done runs from 0 at level 1 to 1 at the top level; left runs the other way and stops at 0,
  // since a negative base with a broken exponent would give no number.
  float done = (level - 1) / (top - 1);
  float left = std::max(0.f, (top - level) / (top - 1));
  // Curves 2 and 3 rise fast at first and flatten out, 4 and 5 start slowly, the others are
  // straight. From 100 to 200, at level 6 of 11, the default gives 150, curve 2 gives 156 and
  // curve 4 gives 144. The rounding differs by curve and is part of the result.
  switch (curve) {
    case 1: return std::ceil((most - least) * (std::floor(done * 100000) / 100000) + least);
    case 2: return std::floor((least - most) * std::pow(left, 1.19f) + most);
    case 3: return std::floor((least - most) * std::pow(left, 1.35f) + most);
    case 4: return std::ceil((most - least) * std::pow(done, 1.2f) + least);
    case 5: return std::ceil((most - least) * std::pow(done, 1.4f) + least);
    default: return std::trunc(least + (most - least) * std::min(done, 1.f));
  }
}

// What the open squares of one type and the bloom add to a value.
static std::int64_t fromRoad(Call& c, const Row& card, int squareType, const std::string& value) {
  auto road = c.rows("user_hero_road").find("user_card_id", card.id());
  if (!road) return 0;
  std::int64_t sum = 0;
  for (auto id : numbers(road->text("hero_road_id_csv"))) {
    auto square = c.master["hero_road"].at(id);
    // The square type alone decides what counts; the names inside the reward do not matter. value
    // is used only for the column of the evolution stages below.
    if (square.num("square_type") != squareType) continue;
    auto reward = Json::parse(square.text("reward_value"));
    for (auto& [name, amount] : reward.members()) sum += amount.num();
  }
  // A bloomed card gets the sum over all its evolution stages.
  if (bloomed(c, card))
    for (auto stage : c.master["card_evolution"].where("card_id", card.num("card_id"))) sum += stage.num(value);
  return sum;
}

// The number that the game shows for a player's card.
std::int64_t cardPower(Call& c, const Row& own) {
  auto card = c.master["card"].at(own.num("card_id"));
  auto curves = card.list("e_type");
  auto level = float(c.cardLevel(own.num("exp")));
  // Uses all limit breaks that the card can have, not those done, unlike highestExp. So a limit
  // break does not shift the values at the present level; it only lets the card climb further
  // along the same curve.
  auto top = float(card.num("max_level") + 5 * card.num("limit_count"));
  // Curves and types of squares are both in the order HP, attack, defence.
  auto status = [&](int index, const std::string& value) {
    // A card with fewer than three curves listed grows in a straight line, the default in grown.
    auto curve = curves.size() < 3 ? 0 : curves[std::size_t(index)];
    // Index 0 is HP and square type 1, hence the + 1. What the road adds comes on top of the
    // rounded curve value.
    return grown(curve, level, top, float(card.num(value)), float(card.num("max_" + value))) +
           float(fromRoad(c, own, index + 1, value));
  };
  float attack = status(1, "ATK");
  // HP counts a tenth, attack is raised by CRI percent and doubled, defence is doubled, and each
  // point of AGL adds 20. HP 1000, attack 200, CRI 10, defence 100 and AGL 5 make 100 + 440 + 200
  // + 100 = 840. CRI and AGL do not grow with the level.
  return std::int64_t(std::ceil(status(0, "HP") * .1f + (attack * float(card.num("CRI")) * .01f + attack) * 2 +
                                status(2, "DEF") * 2 + float(card.num("AGL")) * .01f * 2000));
}

// ---- heroes ---------------------------------------------------------------------------------------------------------
static On heroes("hero_profile/get_data", [](Call& c) {
  // Called for the rows it adds; the ids it returns are not needed here.
  c.openStories();
  c.send({"user_unit", "user_dress", "user_voice", "user_story_hero", "user_story_episode", "user_card"});
});

enum CostumeType { Everyday = 1, ForBattle = 2 };

// place is the field of the hero's row that gets the costume. Both hero and costume must be the
// player's own, and the costume must be made for that hero. The park takes everyday costumes only,
// the room any type.
static void dress(Call& c, const char* place, bool everydayOnly) {
  auto& hero = c.rows("user_unit").need("unit_id", c.num("unit_id"));
  auto costume = c.master["dress"].at(c.num("dress_id"));
  c.rows("user_dress").need("dress_id", costume.id());
  if (costume.num("hero_id") != hero.num("unit_id") || (everydayOnly && costume.num("type") != Everyday))
    throw Refuse{400, "this costume does not fit"};
  hero.set(place, costume.id());
  c.send({"user_unit"});
}

static On dressForPark("hero_profile/update_dress_park", [](Call& c) { dress(c, "dress_park_id", true); });
static On dressForRoom("hero_profile/update_dress_myroom", [](Call& c) { dress(c, "dress_myroom_id", false); });
static On heard("voice/played", [](Call& c) {
  c.rows("user_voice").need("voice_id", c.num("voice_id")).set("status", WasRead);
  c.send({"user_voice"});
});

// ---- decks ----------------------------------------------------------------------------------------------------------
static Row& slotOf(Call& c, std::int64_t no, std::int64_t slot) {
  for (auto& row : c.rows("user_deck_detail"))
    if (row.num("no") == no && row.num("slot") == slot) return row;
  throw Refuse{404, "no such slot"};
}

// Takes the id of the player's own card row, not the master id, and refuses a card that the player
// does not have.
static std::int64_t heroOf(Call& c, std::int64_t userCard) {
  return c.master["card"].at(c.rows("user_card").need("id", userCard).num("card_id")).num("unit_id");
}

static On decks("deck/get", [](Call& c) { c.send({"user_deck", "user_deck_detail"}); });
static On updateCards("deck/update_card", [](Call& c) {
  auto no = c.num("no", 1, 6);
  auto cards = c.ids("user_card_id_csv", 5);
  // A shorter list is filled up with 0, which empties the remaining slots; more than five were
  // refused by ids.
  cards.resize(5);
  std::map<std::int64_t, std::int64_t> costumes;  // by hero: whoever stays in the deck keeps them, in any place
  // All costumes are collected before the first slot is overwritten. A hero who moves from slot 1
  // to slot 3 would otherwise lose the costume when slot 1 gets its new card.
  for (std::int64_t i = 1; i <= 5; ++i)
    if (auto& slot = slotOf(c, no, i); slot.num("user_card_id"))
      costumes[heroOf(c, slot.num("user_card_id"))] = slot.num("user_dress_id");
  for (std::size_t i = 0; i < 5; ++i) {
    // Empty slots may repeat, a card may not. Slots written before the refusal are undone with the
    // request.
    if (cards[i] && std::ranges::count(cards, cards[i]) > 1) throw Refuse{400, "a card twice"};
    auto& slot = slotOf(c, no, std::int64_t(i) + 1);
    slot.set("user_card_id", cards[i]);
    // A hero who was not in the deck has no entry in the map, so the lookup gives 0, no costume.
    slot.set("user_dress_id", cards[i] ? costumes[heroOf(c, cards[i])] : 0);
  }
  auto& deck = c.rows("user_deck").need("no", no);
  // Comes after the slots are written, because usable reads them. An attack is dropped when a slot
  // is empty or the new cards no longer allow it; 0 means that none is set.
  if (auto attack = deck.num("super_skill_id"); attack && (std::ranges::count(cards, 0) || !usable(c, attack, no)))
    deck.set("super_skill_id", 0);
  c.send({"user_deck", "user_deck_detail"});  // the client waits for the deck row, changed or not
});
static On updateDress("deck/update_dress", [](Call& c) {
  auto& slot = slotOf(c, c.num("no", 1, 6), c.num("slot", 1, 5));
  auto costume = c.master["dress"].at(c.num("dress_id"));
  c.rows("user_dress").need("dress_id", costume.id());
  // The hero is read from the card in the slot, so the costume must fit whoever stands there now.
  // No send is needed: commit sends the changed slot itself.
  if (costume.num("hero_id") != heroOf(c, slot.num("user_card_id")) || costume.num("type") != ForBattle)
    throw Refuse{400, "this costume does not fit"};
  slot.set("user_dress_id", costume.id());
});
static On updateAttack("deck/update_super_skill", [](Call& c) {
  auto no = c.num("no", 1, 6), attack = c.num("super_skill_id");
  // 0 takes the attack off and needs no check.
  if (attack && !usable(c, attack, no)) throw Refuse{409, "these cards cannot do it"};
  c.rows("user_deck").need("no", no).set("super_skill_id", attack);
  c.send({"user_deck"});
});
static On updateName("deck/update_name", [](Call& c) {
  auto& deck = c.rows("user_deck").need("no", c.num("no", 1, 6));
  auto name = c.text("name", 60);
  // A forbidden name is not an error: the request succeeds, the old name stays, and ng_word 1
  // tells the client.
  bool wrong = c.forbidden(name);
  if (!wrong) deck.set("name", name);
  c.api = {{"ng_word", int(wrong)}};
  c.send({"user_deck"});
});
// The changed user row goes out by itself. Choosing the same number again changes nothing, so no
// row is sent.
static On showDeck("deck/update_show_deck", [](Call& c) { c.row("user").set("show_deck_no", c.num("no", 1, 6)); });
static On sortieDeck("deck/update_sortie_deck",
                     [](Call& c) { c.row("user").set("sortie_deck_no", c.num("no", 1, 6)); });
}  // namespace demo
