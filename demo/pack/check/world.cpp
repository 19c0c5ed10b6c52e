/*
 * Loads the tables, script names and sound cues of a demo folder once, then answers questions
 * about them and gathers problems as lines of text. The constructor must get the paths of the made
 * assets, since a sound sheet counts as known if its file is among them. Lookups leave the world
 * as it is, while say adds a problem. The text helpers work without a world; their regular
 * expressions run through ICU and are compiled once per pattern.
 */
#include "pack/check/world.h"
#include <unicode/regex.h>
#include <algorithm>
#include <filesystem>
#include <sstream>
#include "pack/picture.h"

namespace check {
namespace fs = std::filesystem;

static icu::RegexPattern& Compiled(const std::string& pattern) {
  static std::map<std::string, std::unique_ptr<icu::RegexPattern>> kept;
  // A new pattern gets an empty pointer here, which the next lines fill. The map owns the compiled
  // pattern, so the returned reference stays good.
  auto& p = kept[pattern];
  if (!p) {
    UErrorCode error = U_ZERO_ERROR;
    p.reset(icu::RegexPattern::compile(icu::UnicodeString::fromUTF8(pattern), UREGEX_DOTALL, error));
    if (U_FAILURE(error)) throw std::runtime_error("no regular expression: " + pattern);
  }
  return *p;
}

static bool Match(const std::string& pattern, std::string_view text, bool whole) {
  UErrorCode error = U_ZERO_ERROR;
  // As UTF-16, "." stands for a character and not for one byte of it. The matcher refers to this
  // string without copying it, so it must be declared first and outlive the matcher.
  auto wide = icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), int(text.size())));
  std::unique_ptr<icu::RegexMatcher> matcher(Compiled(pattern).matcher(wide, error));
  return whole ? matcher->matches(error) : matcher->find();
}

bool Fits(const std::string& pattern, std::string_view text) { return Match(pattern, text, true); }

bool Holds(const std::string& pattern, std::string_view text) { return Match(pattern, text, false); }

std::vector<std::string> Split(std::string_view text, char at) {
  std::vector<std::string> out;
  for (std::size_t from = 0; from <= text.size();) {
    // Without a further separator the piece ends with the text. "a  b" gives "a" and "b": the
    // piece between the two blanks has no length and is dropped.
    auto to = std::min(text.find(at, from), text.size());
    if (to > from) out.emplace_back(text.substr(from, to - from));
    from = to + 1;
  }
  return out;
}

World::World(const std::string& folder, std::set<std::string> made) : folder(folder), assets(std::move(made)) {
  for (std::string part : {"master", "start"})
    for (auto& file : fs::directory_iterator(folder + "/" + part)) {
      if (file.path().extension() != ".csv") continue;
      auto table = demo::Table::read(file.path());
      // Must come before the table is moved away in the next line.
      if (part == "start") started.insert(table.name);
      tables.emplace(table.name, std::move(table));
    }
  for (auto& file : fs::directory_iterator(folder + "/assets/adv_script"))
    if (file.path().extension() == ".txt") assets.insert("adv_script/" + file.path().filename().string());
  // Each line is a sheet followed by its cues, whose order matters: silent also takes a cue by its
  // number.
  std::istringstream catalogue(pack::Contents(folder + "/../resources/sound/catalogue.txt"));
  for (std::string line; std::getline(catalogue, line);)
    if (auto words = Split(line); !words.empty() && assets.contains("Sound/" + words[0] + ".acb.bytes"))
      sounds[words[0]].assign(words.begin() + 1, words.end());
}

Rows World::rows(const std::string& name) const {
  auto table = tables.find(name);
  return table == tables.end() ? Rows() : table->second.all();
}

void World::say(const std::string& table, const Row& row, const std::string& reason) {
  auto place = (started.contains(table) ? "start/" : "master/") + table + ".csv";
  // The first column tells which row is meant, as in "master/Name.csv 12: reason". With a row
  // given, the table must be a loaded one, or at() throws.
  if (row) place += " " + std::string(row.text(tables.at(table).columns()[0]));
  problems.push_back(place + ": " + reason);
}

bool World::names(const std::string& target, std::string_view value,
                  const std::function<bool(const Row&)>& holds) const {
  auto dot = target.find('.');
  auto table = tables.find(target.substr(0, dot));
  if (table == tables.end()) return true;
  // Without a dot the first column is compared. Value and the extra condition must hold in the
  // same row.
  auto column = dot == target.npos ? table->second.columns()[0] : target.substr(dot + 1);
  return std::ranges::any_of(table->second.all(),
                             [&](auto& row) { return row.text(column) == value && (!holds || holds(row)); });
}

std::string World::silent(const std::string& sheet, const std::string& cue) const {
  auto known = sounds.find(sheet);
  if (known == sounds.end()) return "there is no sound sheet " + (sheet.empty() ? "(empty)" : sheet);
  bool number = !cue.empty() && cue.find_first_not_of("0123456789") == cue.npos;
  // A cue is given by name or by its place, counted from 0: with three cues "2" is heard, and "3"
  // just if a cue has that name. An empty cue asks for the sheet alone.
  if (cue.empty() || std::ranges::count(known->second, cue) || (number && std::stoul(cue) < known->second.size()))
    return "";
  return "the sheet " + sheet + " has no cue " + cue;
}
}  // namespace check
