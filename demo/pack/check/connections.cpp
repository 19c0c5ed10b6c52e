// What one table expects of another, where a rule of one column cannot say it.
#include <algorithm>
#include "pack/check/world.h"
#include "pack/picture.h"

namespace check {
namespace {
std::string Text(const Row& row, const char* column) { return std::string(row.text(column)); }

std::string Number(std::int64_t n) { return std::to_string(n); }

// Card levels, blooms, hero roads, costumes and special attacks.
void CheckCards(World& world) {
  // Holds cards of type 1 only. A stage of another card gets an empty Row from cards[...], so the
  // condition tests the row before it compares max_trust.
  std::map<std::int64_t, Row> cards;
  std::int64_t top = 0;
  for (auto& card : world.rows("card"))
    if (card.num("type") == 1) {
      cards[card.id()] = card;
      top = std::max(top, card.num("max_level") + 20);
    }
  // The rows are counted, their levels are not read: with a highest max_level of 80, top is 100
  // and card_level needs 100 rows. Without cards of type 1 top stays 0 and nothing is said.
  if (std::ssize(world.rows("card_level")) < top)
    world.say("card_level", {}, "must reach level " + Number(top) + ", 20 above the highest max_level");
  for (auto& stage : world.rows("card_evolution"))
    if (auto card = cards[stage.num("card_id")]; card && stage.num("max_trust") != 2 * card.num("max_trust"))
      world.say("card_evolution", stage, "max_trust must be twice the card's, " + Number(2 * card.num("max_trust")));

  // The squares of each card in table order. An entry arises only together with its first square,
  // so road[0] exists for every road below.
  std::map<std::int64_t, Rows> roads;
  for (auto& square : world.rows("hero_road")) roads[square.num("card_id")].push_back(square);
  for (auto& [card, road] : roads) {
    std::set<std::int64_t> gems;
    for (std::size_t i = 0; i < road.size(); ++i) {
      // Ids follow the order of rows: the third square of card 1001 has i = 2 and must be 1001 *
      // 100 + 3 = 100103. A row out of order is therefore told even when its id is right for
      // another place.
      if (road[i].id() != card * 100 + std::int64_t(i) + 1)
        world.say("hero_road", road[i], "the id must be " + Number(card * 100 + std::int64_t(i) + 1));
      // Each price is itself a list whose first member is the item. The set spans the whole road,
      // so an item that several squares take counts once.
      for (auto& price : Json::parse(road[i].text("consume_gem")).items())
        if (!price.items().empty()) gems.insert(price.items()[0].num());
    }
    if (road[0].num("square_type") != 4)
      world.say("hero_road", road[0], "the first square must be the bloom, square_type 4");
    if (gems.size() > 3)
      world.say("hero_road", road[0],
                "this road takes " + Number(std::ssize(gems)) + " kinds of items, the screen shows three");
  }

  // emplace succeeds only for the first row of type 1 of a hero, so later costumes are not
  // compared. It must stand behind the test of type, or a costume of another type would take the
  // place. Hero 12 needs 12 * 10000 + 1001 = 121001.
  std::map<std::int64_t, std::int64_t> first;
  for (auto& dress : world.rows("dress")) {
    auto hero = dress.num("hero_id");
    if (dress.num("type") == 1 && first.emplace(hero, dress.id()).second && dress.id() != hero * 10'000 + 1001)
      world.say("dress", dress, "the first costume of type 1 of this hero must be " + Number(hero) + "1001");
  }
  // Each column of super_skill is looked up in an asset of its own. The cell's text is searched
  // for as it stands, without reading the structure of the asset.
  for (auto [column, name] : {std::pair{"cutin_id", "CutInEffectData"}, {"motion_id", "SpecialAttackEffectData"}})
    for (auto& attack : world.rows("super_skill"))
      if (pack::Contents(world.folder + "/assets/ScriptableObject/" + name + ".asset").find(attack.text(column)) ==
          std::string::npos)
        world.say("super_skill", attack, Text(attack, column) + " is not in " + name + ".asset");
}

// Bosses where the client looks for them, the tutorial's quest in its place, talks that can be read.
void CheckBattles(World& world) {
  // Later rows overwrite earlier ones, so the last wave is the one that stands last in the table,
  // not the one with the highest id.
  std::map<std::int64_t, std::int64_t> lastWave;
  for (auto& wave : world.rows("quest_wave")) lastWave[wave.num("quest_id")] = wave.id();
  std::set<std::int64_t> bosses;
  for (auto& enemy : world.rows("quest_wave_enemy"))
    if (enemy.num("type") == 2) bosses.insert(enemy.num("wave_id"));
  std::vector<std::int64_t> easy;
  for (auto& quest : world.rows("quest")) {
    auto type = quest.num("type"), difficulty = quest.num("difficulty");
    // A quest without waves gets 0 from lastWave, and 0 is in bosses only if an enemy of type 2
    // has wave_id 0. Such a quest is thus told here too.
    if ((type == 2 || type == 4) && !bosses.contains(lastWave[quest.id()]))
      world.say("quest", quest, "its last wave has no boss, an enemy of type 2");
    if (type == 1 && difficulty == 1) easy.push_back(quest.id());
    // Image 5 leads to EventBattleImage1005.png. The name ends in png even if the source is a
    // drawing, since Gather lists drawings that way.
    auto second = "Images/Event/Battle/EventBattleImage" + Number(quest.num("image_id") + 1000) + ".png";
    if (type == 4 && difficulty == 4 && !world.assets.contains(second))
      world.say("quest", quest, "there is no asset " + second + ", shown while the boss can be met");
  }
  // The position counts, so rows of type 1 and difficulty 1 must not be sorted or inserted before
  // 121001. The size is tested first because easy[2] needs three entries.
  if (easy.size() < 3 || easy[2] != 121001)
    world.say("quest", {}, "the third row of type 1 and difficulty 1 must be 121001, which the tutorial taps");
  for (auto& battle : world.rows("event_battle")) {
    // Cell gives an empty Json when the cell is empty or lacks this shape, so there is no name to
    // look up then. Both members are required, as neither has a question mark.
    auto name = Cell(world, battle, "boss_stand", "{asset:t,pose:t}")["asset"].text(),
         path = "Images/Adv/ActorDatas/" + name + "/" + name + ".prefab";
    if (!name.empty() && !world.assets.contains(path)) world.say("event_battle", battle, "there is no asset " + path);
  }
  for (auto& talk : world.rows("quest_talk")) {
    for (auto& [name, value] : Json::parse(talk.text("condition_json")).members())
      if (name == "dress" && !world.names("dress", value.text()))
        world.say("quest_talk", talk, "dress " + value.text() + " is no costume");
    // The shape has one part, which every line of the talk must match. One bad line makes Cell
    // return nothing, and the words of the whole talk go unjudged here.
    for (auto& line : Cell(world, talk, "talk_json", "[{t:n,i:n,w:t}]").items()) {
      if (line["w"].text().find_first_of("[]{},:\"\\") != std::string::npos)
        world.say("quest_talk", talk, "these words hold a comma, colon, quote or bracket: " + line["w"].text());
      // t chooses the table in which i is looked up. The test for 1 and 2 comes first, so any
      // other t is told without a lookup.
      auto who = line["t"].num();
      if ((who != 1 && who != 2) || !world.names(who == 1 ? "card" : "dress", line["i"].text()))
        world.say("quest_talk", talk, "i " + line["i"].text() + " is no card (t 1) and no costume (t 2)");
    }
  }
}

// Requests that can be met; something to draw at every level; room talks with a voice.
void CheckPark(World& world) {
  for (auto& work : world.rows("work")) {
    // The cell's meaning depends on cls_name: HeroShow reads it as an object with id and value,
    // ItemList as a list whose members are counted.
    auto value = Json::parse(work.text("value"));
    if (work.text("cls_name") == "HeroShow" && std::ranges::none_of(world.rows("quest"), [&](auto& quest) {
      return quest.num("type") == 1 && quest.num("team_id") == value["id"].num() &&
             quest.num("difficulty") == value["value"].num();
    }))
      world.say("work", work, "team " + value["id"].text() + " has no show of difficulty " + value["value"].text());
    if (work.text("cls_name") == "ItemList" && value.items().size() > 3)
      world.say("work", work, "asks for more than three items");
  }
  // Both ends belong to the range: low 3 and high 5 cover the levels 3, 4 and 5. The three checks
  // below share this reading.
  auto within = [](const Row& row, const char* low, const char* high, std::int64_t level) {
    return row.num(low) <= level && level <= row.num(high);
  };
  // Every row is one area at one level, and a single request of kind 1 whose range covers that
  // level is enough. A gap between two ranges is told once for each level inside it.
  for (auto& level : world.rows("area_level_table"))
    if (std::ranges::none_of(world.rows("work"), [&](auto& work) {
      return work.num("area_id") == level.num("area_id") && work.num("kind") == 1 &&
             within(work, "min_level", "max_level", level.num("area_lv"));
    }))
      world.say("work", {},
                "area " + Text(level, "area_id") + " has no ordinary request at level " + Text(level, "area_lv"));
  for (auto& level : world.rows("attraction_level_table")) {
    auto area = world.tables.at("attraction").find(level.num("attraction_id")).num("area_id");
    // Groups are counted, not items: two items with the same group_num give one entry. An item
    // with area_id 0 fits every attraction, any other only those of its area.
    std::set<std::int64_t> groups;
    for (auto& item : world.rows("attraction_boost_item_table"))
      if (within(item, "level_range_min", "level_range_max", level.num("level")) &&
          (!item.num("area_id") || item.num("area_id") == area))
        groups.insert(item.num("group_num"));
    if (groups.size() < 2)
      world.say("attraction_boost_item_table", {},
                "attraction " + Text(level, "attraction_id") + " needs two groups at level " + Text(level, "level"));
  }
  for (auto& level : world.rows("time_attraction_level_table"))
    if (std::ranges::none_of(world.rows("time_attraction_stock_item_table"), [&](auto& item) {
      return item.num("time_attraction_id") == level.num("time_attraction_id") &&
             within(item, "level_min", "level_max", level.num("level"));
    }))
      world.say("time_attraction_stock_item_table", {},
                "attraction " + Text(level, "time_attraction_id") + " has nothing at level " + Text(level, "level"));
  for (auto& talk : world.rows("petit_adv"))
    for (auto& line : Cell(world, talk, "talk_json", "[{t:n,i:n,s:t,c:t}]").items()) {
      // In a line with t 2 the target unit speaks, in any other the unit itself. The speaker's id
      // must then be part of the sheet's name.
      auto speaker = Text(talk, line["t"].num() == 2 ? "target_unit_id" : "unit_id"), sheet = line["s"].text();
      if (sheet.empty()) continue;
      char number[8];
      // Fills up with zeros to three digits, so 7 becomes 007. The buffer takes seven characters
      // and the closing zero; snprintf cuts what is longer.
      std::snprintf(number, sizeof number, "%03d", int(line["i"].num()));
      // Sheet VO_Hero_12 with number 7 gives the cue VO_HERO_007 when unit 12 speaks. The question
      // mark stands for a sheet that is neither of the speaker's two, and is tested before any
      // lookup of the cue.
      auto cue = (sheet == "VO_Hero_" + speaker       ? "VO_HERO_"
                  : sheet == "VO_Birthday_" + speaker ? "VO_BIRTH_"
                                                      : "?") +
                 std::string(number);
      if (cue[0] == '?')
        world.say("petit_adv", talk, "the voice " + sheet + " is another hero's");
      else if (auto wrong = world.silent(sheet, cue); !wrong.empty())
        world.say("petit_adv", talk, wrong);
    }
}

// Parts 1, 2 …, in each chapters 0, 1 …, each with its summary and with storylines that have pictures.
void CheckStories(World& world) {
  // Lists of pairs keep the order in which parts and chapters first appear, and the loops at the
  // end judge that order. A map would sort the keys and hide a part 2 that stands before part 1.
  std::vector<std::pair<std::int64_t, std::vector<std::pair<std::int64_t, std::set<std::string>>>>> parts;
  // Finds the entry of a key or appends an empty one, for parts as well as for chapters. The
  // reference holds only until the next append to the same list, so it is used at once.
  auto place = [](auto& list, std::int64_t key) -> auto& {
    for (auto& entry : list)
      if (entry.first == key) return entry.second;
    return list.emplace_back(key, typename std::remove_cvref_t<decltype(list)>::value_type::second_type()).second;
  };
  auto summaries = world.rows("story_main_summary");
  for (auto& story : world.rows("story_main")) {
    place(place(parts, story.num("part")), story.num("chapter")).insert(Text(story, "team_id_csv"));
    if (!world.names("story_main_team.team_id_csv", story.text("team_id_csv")))
      world.say("story_main", story, "story_main_team has no row for these teams");
    if (std::ranges::none_of(summaries, [&](auto& s) {
      return s.num("part") == story.num("part") && s.num("chapter") == story.num("chapter");
    }))
      world.say("story_main", story, "story_main_summary has no row for this chapter");
  }
  for (std::size_t p = 0; p < parts.size(); ++p) {
    if (parts[p].first != std::int64_t(p) + 1) world.say("story_main", {}, "the parts must be 1, 2 …");
    for (std::size_t c = 0; c < parts[p].second.size(); ++c) {
      if (parts[p].second[c].first != std::int64_t(c))
        world.say("story_main", {}, "the chapters of a part must be 0, 1, 2 …");
      // Storylines are distinct values of team_id_csv, so several rows with the same teams count
      // as one. Zero cannot occur, because a chapter is entered together with its first storyline.
      if (auto lines = parts[p].second[c].second.size(); lines == 5 || lines > 6)
        world.say("story_main", {}, "a chapter has 1 to 4 or 6 storylines, not " + std::to_string(lines));
    }
  }
}

// Every price draws from a group of its own scout that holds what it promises.
void CheckScouts(World& world) {
  for (auto& gacha : world.rows("gacha")) {
    // A copy, because the rows of other scouts are erased from it.
    Rows prices = world.rows("gacha_consume");
    std::erase_if(prices, [&](auto& price) { return price.num("gacha_id") != gacha.id(); });
    if (gacha.num("type") == 3 &&
        std::ranges::count_if(prices, [](auto& price) { return price.num("get_num") == 1; }) != 1)
      world.say("gacha", gacha, "takes coins: it needs exactly one row in gacha_consume with get_num 1");
    if (gacha.num("type") == 5 && prices.size() != 1)
      world.say("gacha", gacha, "lets the player choose: it needs one row in gacha_consume");
    for (auto& price : prices) {
      std::set<std::int64_t> cards;
      bool rare = false;
      for (auto& prize : world.rows("gacha_table")) {
        if (prize.num("group_id") != price.num("table_group_id")) continue;
        if (prize.num("gacha_id") != gacha.id())
          world.say("gacha_consume", price, "its group holds prizes of another scout");
        // The insert stands first so that the card is noted for every type of scout; only type 5
        // turns a repeated card into a problem.
        if (!cards.insert(prize.num("prize_id")).second && gacha.num("type") == 5)
          world.say("gacha_table", prize, "a card stands twice where the player chooses");
        // fixed_flg is the least rarity that counts: with 4, a card of rarity 4 or 5 will do. An
        // empty group leaves rare false, which is told if fixed_num is not 0.
        rare = rare || world.tables.at("card").find(prize.num("prize_id")).num("rarity") >= price.num("fixed_flg");
      }
      if (price.num("fixed_num") && !rare)
        world.say("gacha_consume", price, "its group has no card of rarity " + Text(price, "fixed_flg"));
    }
  }
}
}  // namespace

// None of the five uses a result of another; they share only the World they read and report to.
void CheckConnections(World& world) {
  CheckCards(world);
  CheckBattles(world);
  CheckPark(world);
  CheckStories(world);
  CheckScouts(world);
}
}  // namespace check
