// demo/rules.txt: a line of it is a rule that a column keeps. The file begins with its own description.
#include <algorithm>
#include <chrono>
#include <ctime>
#include <sstream>
#include "pack/check/world.h"
#include "pack/picture.h"

namespace check {
namespace {
using Words = std::vector<std::string>;

// Text that is no number counts as 0 instead of throwing. An empty cell therefore meets a rule or
// condition that allows 0.
std::int64_t Number(std::string_view text) { return Fits("-?\\d{1,18}", text) ? std::stoll(std::string(text)) : 0; }

std::string Shown(std::string_view text) { return text.empty() ? "(empty)" : std::string(text); }

std::string Joined(const Words& words, const char* between = " ") {
  std::string out;
  for (auto& w : words) out += (out.empty() ? "" : between) + w;
  return out;
}

// Matches 3, 1-4, 9- and numbers with a minus sign. It decides whether a condition holds numbers
// or an expression, and whether a word of a rule starts a list of values.
constexpr const char* NumberForm = "-?\\d+(-\\d*)?";

struct Range {
  std::int64_t first, last;

  explicit Range(const std::string& text) {  // "3", "1-4", "9-"
    // The search starts at 1 so that a minus sign in front is not taken for the dash: -3-4 runs
    // from -3 to 4. stoll stops at the dash by itself, so 1-4 gives first 1; 9- has nothing behind
    // the dash and gets no upper end.
    auto dash = text.find('-', 1);
    first = std::stoll(text);
    last = dash == text.npos ? first : dash + 1 == text.size() ? INT64_MAX : std::stoll(text.substr(dash + 1));
  }
};

bool InRanges(std::int64_t n, const Words& ranges) {
  return std::ranges::any_of(ranges, [&](auto& text) {
    Range r(text);
    return r.first <= n && n <= r.last;
  });
}

// "type=1 2 rarity=4": each column has one of its values, numbers or a regular expression.
using Conditions = std::vector<std::pair<std::string, Words>>;

// A word without an equals sign is one more value of the column before it: type=1 2 rarity=4 gives
// type with 1 and 2, and rarity with 4. The first word must have the sign, since back needs an
// entry.
Conditions ReadConditions(const Words& words, std::size_t from) {
  Conditions out;
  for (std::size_t i = from; i < words.size(); ++i) {
    auto equals = words[i].find('=');
    if (equals != words[i].npos) out.emplace_back(words[i].substr(0, equals), Words());
    out.back().second.push_back(equals == words[i].npos ? words[i] : words[i].substr(equals + 1));
  }
  return out;
}

// The first value decides how the column is read. If it is a number, all values are ranges and one
// must hold; otherwise it alone is the expression to match. Without conditions every row meets
// them.
bool Meets(const Conditions& conditions, const Row& row) {
  return std::ranges::all_of(conditions, [&](auto& c) {
    return Fits(NumberForm, c.second[0]) ? InRanges(Number(row.text(c.first)), c.second)
                                         : Fits(c.second[0], row.text(c.first));
  });
}

// ---- JSON shapes ----------------------------------------------------------------------------------------------------
// {id:n,dress?:t}, [x], [x,y], n, t, TABLE, TABLE?
struct Shape {
  char kind = 'n';          // { [ n t, or r: an id
  std::string table, name;  // the name of a member, with "?" when it may be absent
  bool mayBeNone = false;
  // For an object one part for each member. For a list either one part that all items share, or
  // one for each place.
  std::vector<Shape> parts;
};

// Reads one shape from position at and leaves at on the character behind it, which is how the
// caller finds the comma or closing bracket. For {id:n,dress?:t} it takes the name id, calls
// itself for n, steps over the comma and does the same for dress?. Shapes must be written without
// blanks.
Shape ReadShape(const std::string& text, std::size_t& at) {
  Shape s;
  if (text[at] == '{' || text[at] == '[') {
    s.kind = text[at];
    for (++at; text[at] != '}' && text[at] != ']';) {
      std::string name;
      if (s.kind == '{') {
        auto colon = text.find(':', at);
        name = text.substr(at, colon - at);
        at = colon + 1;
      }
      s.parts.push_back(ReadShape(text, at));
      s.parts.back().name = name;
      if (text[at] == ',') ++at;
    }
    ++at;
    return s;
  }
  auto end = text.find_first_of(",}]", at);
  auto word = text.substr(at, end - at);
  // At the end of the text find gives npos; at is brought back to the size so that it stays a
  // valid position.
  at = std::min(end, text.size());
  if (word == "n" || word == "t")
    s.kind = word[0];
  else {
    // Any other word is a table: card takes the id of a card, card? takes 0 as well.
    s.kind = 'r';
    s.mayBeNone = word.ends_with('?');
    s.table = s.mayBeNone ? word.substr(0, word.size() - 1) : word;
  }
  return s;
}

// Nothing when it fits.
std::string Misfit(const World& world, const Json& value, const Shape& shape) {
  // Goes down through value and shape together and stops at the first misfit, so a cell gets one
  // message even if more is wrong.
  auto shown = value.dump();
  if (shape.kind == '{') {
    if (!value.isObject()) return shown + " is no object";
    for (auto& [name, member] : value.members()) {
      // The name in the shape may carry a question mark, which the name in the cell does not have,
      // so both spellings are compared.
      auto part = std::ranges::find_if(shape.parts, [&](auto& p) { return p.name == name || p.name == name + "?"; });
      if (part == shape.parts.end()) return '"' + name + "\" is unknown";
      if (auto wrong = Misfit(world, member, *part); !wrong.empty()) return wrong;
    }
    // Unknown members were refused above; this finds those left out. A member that is there but
    // null counts as left out.
    for (auto& part : shape.parts)
      if (!part.name.ends_with('?') && value[part.name].null()) return '"' + part.name + "\" is missing";
    return "";
  }
  if (shape.kind == '[') {
    auto& items = value.items();
    // An empty list is refused in the same way as a value that is no list.
    if (items.empty()) return shown + " is no list";
    if (shape.parts.size() > 1 && items.size() != shape.parts.size())
      return shown + " has " + std::to_string(items.size()) + " members";
    // With one part the remainder is 0 for every item, so all share it. With [x,y] the size was
    // tested above, and each item meets the part at its own place.
    for (std::size_t i = 0; i < items.size(); ++i)
      if (auto wrong = Misfit(world, items[i], shape.parts[i % shape.parts.size()]); !wrong.empty()) return wrong;
    return "";
  }
  if (shape.kind == 't') return value.isText() ? "" : shown + " is no text";
  // Only n and ids are left here, and both must be numbers. An id is then looked up by its dumped
  // text, after 0 has been let through where the shape has a question mark.
  if (value.isText() || value.isList() || value.isObject() || value.null()) return shown + " is no number";
  if (shape.kind == 'n' || (shape.mayBeNone && value.num() == 0) || world.names(shape.table, shown)) return "";
  return shown + " is no row of " + shape.table;
}

// Joins parsing and comparing for one cell, and adds the wanted shape to the message. An empty
// cell is not excepted here; Cell does that for itself.
std::string Wrong(const World& world, const Row& row, const std::string& column, const std::string& text) {
  std::size_t at = 0;
  auto value = Json::parse(row.text(column));
  auto wrong = value.null() ? "is no JSON" : Misfit(world, value, ReadShape(text, at));
  return wrong.empty() ? "" : column + " " + Shown(row.text(column)) + ": " + wrong + "; must look like " + text;
}

// ---- the rules ------------------------------------------------------------------------------------------------------
struct Rule {
  World& world;
  std::string table, column;
  Rows rows;    // for which the line's conditions hold
  Words words;  // behind the rule's name
  // Findings are gathered here and not told at once, so that CheckRules can show the first three
  // and count the others.
  std::vector<std::pair<Row, std::string>> found = {};

  void say(const Row& row, const std::string& reason) { found.emplace_back(row, reason); }

  // Runs a test over the rows. The test returns an empty text for a good cell or the end of a
  // sentence, which is put behind the column and its value.
  void each(auto wrong) {
    for (auto& row : rows)
      if (auto reason = std::string(wrong(row, row.text(column))); !reason.empty())
        say(row, column + " " + Shown(row.text(column)) + " " + reason);
  }

  std::vector<Rows> groups() const {  // by the columns behind "by"
    // Without "by" the inner loop does not run, every key is empty and all rows form one group.
    // The word "to" ends the column names, as Rises has a number behind it.
    auto by = std::ranges::find(words, "by"), end = std::ranges::find(words, "to");
    std::vector<std::pair<std::string, Rows>> parts;
    for (auto& row : rows) {
      std::string key;
      // The comma behind each value keeps keys apart: 1 and 23 give 1,23, while 12 and 3 give
      // 12,3, instead of both giving 123.
      for (auto name = by; name != words.end() && name != end; ++name)
        if (name != by) key += std::string(row.text(*name)) + ",";
      auto part = std::ranges::find(parts, key, &std::pair<std::string, Rows>::first);
      (part == parts.end() ? parts.emplace_back(key, Rows()) : *part).second.push_back(row);
    }
    std::vector<Rows> out;
    // Groups come in the order of their first rows, and the rows inside keep the order of the
    // table, which Rises and Steps depend on. No group is empty.
    for (auto& part : parts) out.push_back(std::move(part.second));
    return out;
  }
};

std::set<std::string> Values(const Rows& rows, const std::string& column) {
  std::set<std::string> out;
  for (auto& row : rows) out.emplace(row.text(column));
  return out;
}

void OneOf(Rule& r) {
  r.each([&](auto&, auto text) { return InRanges(Number(text), r.words) ? "" : "must be " + Joined(r.words, " or "); });
}

// The first word is the table, the words behind it are conditions on its row: card type=1 accepts
// only ids of cards of type 1.
void Refers(Rule& r) {
  auto conditions = ReadConditions(r.words, 1);
  r.each([&](auto&, auto text) {
    return r.world.names(r.words[0], text, [&](auto& row) { return Meets(conditions, row); })
               ? ""
               : "is no row of " + Joined(r.words);
  });
}

// Empty cells and 0 mean no reference and are dropped first. The rows are the rule's own copy, so
// other columns of the same line still see them.
void RefersOrNone(Rule& r) {
  std::erase_if(r.rows, [&](auto& row) { return row.text(r.column).empty() || row.text(r.column) == "0"; });
  Refers(r);
}

// 1-3 asks for rows with 1, 2 and 3, counting up range.first itself. Ranges here need an upper
// end, since every number up to it is looked for.
void Has(Rule& r) {
  auto there = Values(r.rows, r.column);
  for (auto& word : r.words)
    for (Range range(word); range.first <= range.last; ++range.first)
      if (!there.contains(std::to_string(range.first)))
        r.say({}, "needs a row with " + r.column + " " + std::to_string(range.first));
}

void Free(Rule& r) {
  r.each([&](auto&, auto text) { return InRanges(Number(text), r.words) ? "is reserved by the program" : ""; });
}

// Has finds the values that are missing and OneOf those that are too many, so together the column
// holds exactly the listed ones.
void Only(Rule& r) {
  Has(r);
  OneOf(r);
}

// Demands a row here for every row of another table. The value is that row's id, or the second
// word filled from it if it holds a brace: with {id}01, row 12 asks for 1201. The conditions start
// behind the form, if there is one, and choose the other table's rows.
void Every(Rule& r) {
  bool form = r.words.size() > 1 && r.words[1].find('{') != std::string::npos;
  auto conditions = ReadConditions(r.words, form ? 2 : 1);
  auto there = Values(r.rows, r.column);
  for (auto& other : r.world.rows(r.words[0])) {
    auto value = form ? pack::Fill(r.words[1], other) : std::to_string(other.id());
    if (Meets(conditions, other) && !there.contains(value))
      r.say({},
            "needs a row with " + r.column + " " + value + ", for " + r.words[0] + " " + std::to_string(other.id()));
  }
}

// Each word is a table and a column with a dot between. A cell there may name several numbers, as
// in a list, and all of them count as used.
void Used(Rule& r) {
  std::set<std::int64_t> there;
  for (auto& word : r.words) {
    auto dot = word.find('.');
    for (auto& row : r.world.rows(word.substr(0, dot)))
      for (auto n : demo::numbers(row.text(word.substr(dot + 1)))) there.insert(n);
  }
  r.each([&](auto&, auto text) {
    return there.contains(Number(text)) ? "" : "is not named in " + Joined(r.words, " or ");
  });
}

void Count(Rule& r) {
  Words wanted(r.words.begin(), std::ranges::find(r.words, "by"));
  auto parts = r.groups();
  // When no row is left there is no group either. One empty group is put in so that a rule asking
  // for at least one row still fails with 0.
  if (parts.empty()) parts.emplace_back();
  for (auto& part : parts)
    if (!InRanges(std::ssize(part), wanted))
      r.say(part.empty() ? Row() : part[0],
            "has " + std::to_string(part.size()) + " such rows, needs " + Joined(wanted));
}

void Unique(Rule& r) {
  for (auto& part : r.groups()) {
    std::set<std::string> seen;
    // Empty cells and 0 may repeat, as they name nothing. They must be sorted out before the
    // insert.
    for (auto& row : part)
      if (std::string text(row.text(r.column)); !text.empty() && text != "0" && !seen.insert(text).second)
        r.say(row, r.column + " " + text + " stands twice");
  }
}

// Each value must be greater than the one before it in its group; equal values are told too. With
// "to 9999" the last value of every group must also reach 9999, and the word behind "to" must be
// there.
void Rises(Rule& r) {
  auto to = std::ranges::find(r.words, "to");
  for (auto& part : r.groups()) {
    for (std::size_t i = 1; i < part.size(); ++i)
      if (part[i].num(r.column) <= part[i - 1].num(r.column))
        r.say(part[i], r.column + " is not above the one before it");
    if (to != r.words.end() && part.back().num(r.column) < Number(*(to + 1)))
      r.say(part.back(), "the last " + r.column + " must be out of reach: " + *(to + 1));
  }
}

void Steps(Rule& r) {
  for (auto& part : r.groups())
    for (std::size_t i = 0; i < part.size(); ++i)
      if (part[i].num(r.column) != std::int64_t(i) + 1) {
        // Only the first wrong row of a group is told, because one missing number would shift all
        // rows after it.
        r.say(part[i], r.column + " must be " + std::to_string(i + 1) + " here");
        break;
      }
}

void Filled(Rule& r) {
  r.each([](auto&, auto text) { return text.empty() ? "must not be empty" : ""; });
}

void Until(Rule& r) {
  // gmtime gives UTC, so nine hours are added beforehand to get the clock of a zone at UTC+9,
  // whatever the zone of this machine.
  std::time_t t = std::time(nullptr) + 9 * 3600;
  char now[32];
  std::strftime(now, sizeof now, "%Y-%m-%d %H:%M:%S", std::gmtime(&t));
  r.each([&](auto& row, auto text) {
    // Dates are compared as text, which agrees with their order in time because the year comes
    // first and all parts have fixed width. The start counts as now, the end no longer does.
    return text <= now && now < row.text(r.words[0]) ? "" : "to " + Shown(row.text(r.words[0])) + " is not now";
  });
}

// An expression with blanks was cut into words with the line; Joined puts it together again with
// single blanks.
void Like(Rule& r) {
  r.each(
      [&](auto&, auto text) { return Fits(Joined(r.words), text) ? "" : "must look like " + Shown(Joined(r.words)); });
}

// One matching row is enough, and with no rows at all the rule fails.
void Some(Rule& r) {
  if (std::ranges::none_of(r.rows, [&](auto& row) { return Fits(Joined(r.words), row.text(r.column)); }))
    r.say({}, "needs a row with " + r.column + " " + Joined(r.words));
}

void Is(Rule& r) {
  // The wanted text is filled from the row that is being checked, so one column can be tied to
  // others of the same row.
  r.each([&](auto& row, auto text) {
    auto wanted = pack::Fill(r.words[0], row);
    return text == wanted ? "" : "must be " + wanted;
  });
}

void Begins(Rule& r) {
  r.each([&](auto& row, auto text) {
    auto wanted = pack::Fill(r.words[0], row);
    return text.starts_with(wanted) ? "" : "must begin with " + wanted;
  });
}

// The form is tested before the numbers are read. The word n instead of a table means that any
// numbers will do.
void Ids(Rule& r, const char* form, const char* example) {
  r.each([&](auto&, auto text) -> std::string {
    if (!Fits(form, text)) return std::string("must look like ") + example;
    if (r.words[0] != "n")
      for (auto id : demo::numbers(text))
        if (!r.world.names(r.words[0], std::to_string(id))) return std::to_string(id) + " is no row of " + r.words[0];
    return "";
  });
}

void IdList(Rule& r) { Ids(r, "\\[\\d+(,\\d+)*\\]", "[1,2]"); }

void Csv(Rule& r) { Ids(r, "\\d+(,\\d+)*", "1,2"); }

void JsonCell(Rule& r) {
  for (auto& row : r.rows)
    if (auto wrong = Wrong(r.world, row, r.column, r.words[0]); !wrong.empty()) r.say(row, wrong);
}

// The cell chooses a shape for another column. With the words value A={id:n}, a row whose cell is
// A has its column value compared with {id:n}. The first word is that other column; a cell without
// a shape is told as unread.
void Picks(Rule& r) {
  for (auto& row : r.rows) {
    auto shape = std::ranges::find_if(
        r.words, [&](auto& word) { return word.starts_with(std::string(row.text(r.column)) + "="); });
    if (row.text(r.column).empty() || shape == r.words.end())
      r.say(row, r.column + " is " + Shown(row.text(r.column)) + ", which nobody reads");
    else if (auto wrong = Wrong(r.world, row, r.words[0], shape->substr(shape->find('=') + 1)); !wrong.empty())
      r.say(row, wrong);
  }
}

void Goods(Rule& r) {
  static const std::map<std::int64_t, std::string> tables{{3, "item"},          {4, "decoration"},  {5, "card"},
                                                          {6, "daily_service"}, {7, "set_product"}, {8, "dress"},
                                                          {10, "story_event"},  {98, "dress"}};
  // The rule's column holds the kind, the first word names the column of the id, the second that
  // of the amount; the allowed kinds follow. A kind that is allowed but absent from tables has no
  // id to look up.
  Words kinds(r.words.begin() + 2, r.words.end());
  for (auto& row : r.rows) {
    auto kind = row.num(r.column);
    auto table = tables.find(kind);
    if (!InRanges(kind, kinds))
      r.say(row, r.column + " is " + std::to_string(kind) + ", must be " + Joined(kinds, " or "));
    else if (table != tables.end() && !r.world.names(table->second, row.text(r.words[0])))
      r.say(row, r.words[0] + " " + Shown(row.text(r.words[0])) + " is no row of " + table->second);
    if (row.num(r.words[1]) < 1) r.say(row, r.words[1] + " must be at least 1");
  }
}

void File(Rule& r) {
  for (auto& row : r.rows) {
    if (row.text(r.column).empty()) continue;
    std::string first;
    // Words are alternatives, and one is good if all paths it spreads into exist. When none is
    // good, the first path missing from the first word is shown.
    bool good = std::ranges::any_of(r.words, [&](auto& word) {
      for (auto& path : Spread(pack::Fill(word, row)))
        if (!r.world.assets.contains(path)) {
          if (first.empty()) first = path;
          return false;
        }
      return true;
    });
    if (!good) r.say(row, "there is no asset " + first);
  }
}

void Cue(Rule& r) {
  // The first word gives the sheet and the second, which may be left out, the cue; both are filled
  // from the row.
  for (auto& row : r.rows)
    if (auto wrong = r.world.silent(pack::Fill(r.words[0], row), r.words.size() > 1 ? pack::Fill(r.words[1], row) : "");
        !wrong.empty())
      r.say(row, wrong);
}

// A line's verb is its first word found here, so a column that has the name of a verb cannot stand
// in a rule.
const std::map<std::string, void (*)(Rule&)> Verbs{
    {"of", OneOf},      {"->", Refers},   {"->?", RefersOrNone}, {"has", Has},     {"free", Free},
    {"only", Only},     {"every", Every}, {"used", Used},        {"rows", Count},  {"unique", Unique},
    {"rises", Rises},   {"steps", Steps}, {"filled", Filled},    {"until", Until}, {"like", Like},
    {"some", Some},     {"is", Is},       {"begins", Begins},    {"list", IdList}, {"csv", Csv},
    {"json", JsonCell}, {"picks", Picks}, {"goods", Goods},      {"file", File},   {"cue", Cue}};
}  // namespace

// Takes the first group with a comma and calls itself for the rest, so different groups give every
// combination. Groups with the same text change together: {x,y}/{x,y}.png gives x/x.png and
// y/y.png, not four paths. Braces without a comma stay as they are.
std::vector<std::string> Spread(const std::string& path) {
  for (std::size_t open = path.find('{'); open != path.npos; open = path.find('{', open + 1)) {
    auto close = path.find('}', open);
    auto group = path.substr(open, close - open + 1);
    if (group.find(',') == group.npos) continue;
    std::vector<std::string> out;
    for (std::size_t from = 1; from < group.size();) {
      auto to = group.find_first_of(",}", from);
      std::string one = path;
      for (std::size_t at; (at = one.find(group)) != one.npos;)
        one.replace(at, group.size(), group.substr(from, to - from));
      for (auto& more : Spread(one)) out.push_back(more);
      from = to + 1;
    }
    return out;
  }
  return {path};
}

// Gives callers a Json that is either of the wanted shape or empty, so they can read its members
// without testing the shape again. A misfit is not told here.
Json Cell(const World& world, const Row& row, const std::string& column, const std::string& shape) {
  return row.text(column).empty() || !Wrong(world, row, column, shape).empty() ? Json() : Json::parse(row.text(column));
}

void CheckRules(World& world) {
  std::istringstream lines(pack::Contents(world.folder + "/rules.txt"));
  std::string table;
  for (std::string line; std::getline(lines, line);) {
    auto words = Split(line);
    if (words.empty() || line[0] == '#') continue;
    // A line that begins at the margin names a table and its least number of rows, both of which
    // it needs. Lines that begin with a blank are rules for the table named last.
    if (line[0] != ' ') {
      table = words[0];
      auto have = std::ssize(world.rows(table)), least = std::int64_t(std::stoll(words[1]));
      if (have < least) world.problems.push_back(table + ": has " + std::to_string(have) + " rows, needs " + words[1]);
      continue;
    }
    // For a table that is not there only the number of rows above is told; its rules would all
    // fail for the same reason.
    if (!world.tables.contains(table)) continue;
    // The conditions are cut off before the verb is looked for, so that a number among them is not
    // taken for the start of the rule.
    auto where = std::ranges::find(words, "where");
    auto conditions =
        where == words.end() ? Conditions() : ReadConditions(words, std::size_t(where - words.begin()) + 1);
    words.erase(where, words.end());
    // All words before the verb are columns. In "type rarity 1-4" the verb is 1-4 itself: named is
    // false, the word stays among the rule's words, and the rule is "of". In "type of 1 2" the
    // name is skipped. Each rule must have one or the other, since verb is read next.
    auto verb = std::ranges::find_if(words, [](auto& word) { return Verbs.contains(word) || Fits(NumberForm, word); });
    Words columns(words.begin(), verb);
    // A rule such as "rows" may stand without a column; the empty name makes the loop below run
    // once.
    if (columns.empty()) columns.emplace_back();
    bool named = Verbs.contains(*verb);
    auto rows = world.rows(table);
    std::erase_if(rows, [&](auto& row) { return !Meets(conditions, row); });
    for (auto& column : columns) {
      // Every column gets its own Rule with its own copy of the rows, because RefersOrNone erases
      // from them.
      Rule rule{world, table, column, rows, Words(verb + named, words.end())};
      Verbs.at(named ? *verb : "of")(rule);
      for (std::size_t i = 0; i < rule.found.size() && i < 3; ++i)
        world.say(table, rule.found[i].first, rule.found[i].second);
      if (rule.found.size() > 3)
        world.say(table, {}, column + ": the same in " + std::to_string(rule.found.size() - 3) + " more rows");
    }
  }
}
}  // namespace check
