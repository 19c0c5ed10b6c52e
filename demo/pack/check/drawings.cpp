// Drawings, templates, battle motions, pages and people: that they are well formed and find what they name.
#include <algorithm>
#include <pugixml.hpp>
#include <sstream>
#include "pack/assets.h"
#include "pack/check/world.h"
#include "pack/picture.h"

namespace check {
namespace {
// What follows each mark, up to one of these characters.
void Each(const std::string& text, std::string_view before, std::string_view ends, auto found) {
  // The search goes on from the start of the value, not from its end. A newline that closes one
  // value can so open the next mark, as with the heroes in cast.txt. Without an end character the
  // value runs to the end of the text. The second argument of found is the position of the value.
  for (std::size_t at = 0; (at = text.find(before, at)) != text.npos;) {
    at += before.size();
    found(text.substr(at, text.find_first_of(ends, at) - at), at);
  }
}

void CheckAssets(World& world, const pack::Assets& assets) {
  // The same words are told once, with the first path that has them, since one template or piece
  // can serve many assets.
  std::set<std::string> told;
  auto say = [&](const std::string& path, const std::string& wrong) {
    if (told.insert(wrong).second) world.problems.push_back(path + ": " + wrong);
  };
  std::set<std::string> heroes;
  // The newline put in front lets a hero on the very first line match the mark as well.
  Each("\n" + pack::Contents(world.folder + "/../resources/figures/cast.txt"), "\nhero ", " \n",
       [&](auto name, auto) { heroes.insert(name); });
  for (auto& [path, source] : assets) {
    bool drawing = pack::Drawn(source),
         markup = path.ends_with(".prefab") || path.ends_with(".asset") || path.ends_with(".controller");
    if (!drawing && !markup) continue;
    // A template is judged as it looks with the columns of its row filled in, so each row that
    // uses it is checked anew.
    auto text = pack::Fill(pack::Contents(source.file), source.row);
    // Prefabs and other assets may hold something else than XML, so only text that begins with an
    // angle bracket is parsed.
    if (text.starts_with("<"))
      if (auto result = pugi::xml_document().load_buffer(text.data(), text.size()); !result)
        say(path, std::string("is no XML: ") + result.description());
    if (drawing) {
      if (auto piece = pack::MissingPiece(source.file, source.row); !piece.empty())
        say(path, "there is no " + piece);
      else if (auto element = pack::MissingElement(source.file, source.row); !element.empty())
        say(path, "shows " + element + ", which is not there");
      if (auto piece = pack::NestedPiece(source.file, source.row); !piece.empty())
        say(path, piece + " loses its own images in it");
      continue;
    }
    // A name without a dot is passed over, as it names no file with an extension and could not be
    // matched against the list of assets.
    Each(text, "Assets/AssetBundle/", "\";<> \n", [&](auto name, auto) {
      if (name.find('.') != name.npos && !world.assets.contains(name)) say(path, "there is no asset " + name);
    });
    Each(text, "<Figure hero=\"", "\"", [&](auto name, auto) {
      if (!heroes.contains(name)) say(path, "figures/cast.txt has no hero " + name);
    });
    Each(text, "Type=\"10\" Value1=\"", "\"", [&](auto sheet, auto at) {
      // The search starts at the value of Value1, so it finds the Value2 that follows it; the
      // attributes must stand in this order. The 8 is the length of the mark up to and including
      // its quote.
      auto cue = text.find("Value2=\"", at) + 8;
      if (auto wrong = world.silent(sheet, text.substr(cue, text.find('"', cue) - cue)); !wrong.empty())
        say(path, wrong);
    });
  }
}

void CheckNeeded(World& world) {
  std::istringstream lines(pack::Contents(world.folder + "/needed_assets.txt"));
  for (std::string line; std::getline(lines, line);)
    if (line[0] != '#')
      for (auto& word : Split(line))
        for (auto& path : Spread(word))
          if (!world.assets.contains(path))
            world.problems.push_back("there is no asset " + path + ", which the program names");
}

// A file for every hero, enemy (+ 10000) and boss (+ 20000), whose effects and sounds exist.
void CheckMotions(World& world) {
  std::map<std::int64_t, std::string> units;
  for (auto& hero : world.rows("unit")) units[hero.id()] = "Units";
  // Unit 12 is file 10012 as an enemy of type 5 and 20012 as a boss of type 6. Several cards of
  // one unit share a key, so the file is checked once.
  for (auto& card : world.rows("card"))
    if (auto type = card.num("type"); type == 5 || type == 6)
      units[card.num("unit_id") + 10'000 * (type - 4)] = type == 5 ? "Enemies" : "Bosses";
  for (auto& [unit, folder] : units) {
    auto place = "serial_data/" + std::to_string(unit) + ".json";
    auto say = [&](const std::string& wrong) { world.problems.push_back("master/" + place + ": " + wrong); };
    auto data = Json::parse(pack::Contents(world.folder + "/master/" + place));
    // No return is needed after this, as the loops below then have nothing to go through.
    if (data["BattleAnimDataList"].items().empty()) say("is missing or holds no motions");
    for (auto& motion : data["BattleAnimDataList"].items())
      for (auto& moment : motion["AnimKeyList"].items())
        for (auto& key : moment["KeyValueDataList"].items()) {
          auto type = key["Type"].num();
          auto name = key["Value1"].text();
          // Only the part before the first semicolon is the name, so Hit;1 becomes Hit. Without a
          // semicolon find gives npos and min keeps the full size.
          name.resize(std::min(name.find(';'), name.size()));
          // Names with Common in them lie in a folder shared by all units. The path is built for
          // every key but asked for only with types 0 and 3; with type 2 the same Value1 is a
          // sheet of sounds.
          auto path = "Effects/Battle/EffectData/" + (name.find("Common") != name.npos ? "Other" : folder) + "/" +
                      name + ".asset";
          if ((type == 0 || type == 3) && !world.assets.contains(path)) say("there is no asset " + path);
          if (type == 2)
            if (auto wrong = world.silent(name, key["Value2"].text()); !wrong.empty()) say(wrong);
        }
  }
}

void CheckPages(World& world) {
  for (auto name : {"test", "newslist", "news", "term", "fund", "scc", "privacy_policy", "contact", "scout", "ratio",
                    "box_content_detail", "helplist", "questions", "maintenance", "inquiry", "right_notation"}) {
    auto& page = pack::Contents(world.folder + "/pages/" + name + ".html");
    if (page.empty() || page.find("<script") != page.npos)
      world.problems.push_back(std::string("pages/") + name +
                               ".html: " + (page.empty() ? "is missing" : "holds a script"));
  }
}

void CheckPeople(World& world) {
  auto people = demo::Table::read(world.folder + "/npc.csv");
  // Counts characters of UTF-8, not bytes: bytes of the form 10xxxxxx continue a character and are
  // left out. The two bytes C3 A9 are one letter.
  auto letters = [](std::string_view text) {
    return std::ranges::count_if(text, [](unsigned char c) { return (c & 0xC0) != 0x80; });
  };
  std::int64_t followers = 0;
  for (auto& person : people.all()) {
    auto say = [&](const std::string& wrong) {
      world.problems.push_back("npc.csv " + std::string(person.text("user_name")) + ": " + wrong);
    };
    if (auto n = letters(person.text("user_name")); n < 1 || n > 10) say("the name must have 1 to 10 letters");
    if (letters(person.text("comment")) > 60) say("the comment has more than 60 letters");
    if (!world.names("card", person.text("favorite_card_id"), [](auto& card) { return card.num("type") == 1; }))
      say("the favourite card is none");
    followers += person.num("follows");
  }
  if (people.cells().size() < 12 || followers < 2)
    world.problems.emplace_back("npc.csv: needs 12 people, two of whom follow every new player");
}
}  // namespace

// Only CheckAssets needs the sources behind the paths; the others work from the World alone. All
// of them append to world.problems.
void CheckDrawings(World& world, const pack::Assets& assets) {
  CheckAssets(world, assets);
  CheckNeeded(world);
  CheckMotions(world);
  CheckPages(world);
  CheckPeople(world);
}
}  // namespace check
