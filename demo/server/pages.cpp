// The web pages that show something of the tables: news by tab, what a scout brings, what is left in a box.
#include <algorithm>
#include "server/call.h"

namespace demo {
namespace {
// Each search starts again at the front, so a mark that occurs several times is filled everywhere,
// and the text put in must not contain the mark itself.
void put(std::string& page, const std::string& mark, const std::string& text) {
  for (std::size_t at; (at = page.find(mark)) != page.npos;) page.replace(at, mark.size(), text);
}

// Fills two cells but leaves the outer ones to the caller: the result has "</td><td>" in its
// middle and belongs between "<td>" and "</td>". The clamp keeps a rarity outside 0 to 4 within
// the array.
std::string cardName(const Master& master, std::int64_t id) {
  static constexpr const char* rarities[] = {"", "N", "R", "SR", "SSR"};
  auto card = master["card"].find(id);
  return std::string(rarities[std::clamp<std::int64_t>(card.num("rarity"), 0, 4)]) + "</td><td>" +
         std::string(master["unit"].find(card.num("unit_id")).text("name")) + "「" + std::string(card.text("name")) +
         "」";
}

// Works on its own copy of the rows. The sort is stable, so cards of equal rarity keep the order
// of the table.
std::vector<Table::Row> bestFirst(const Master& master, std::vector<Table::Row> prizes) {
  std::ranges::stable_sort(prizes, std::greater(),
                           [&](auto& prize) { return master["card"].find(prize.num("prize_id")).num("rarity"); });
  return prizes;
}

// How many the scout still holds for this player.
std::int64_t leftOf(const Table::Row& limit, Rows* drawn) {
  // Without a player, or before the first draw, nothing is subtracted and the full limit counts as
  // left.
  auto own = drawn ? drawn->find("limit_id", limit.id()) : nullptr;
  return limit.num("limit_num") - (own ? own->num("count") : 0);
}

// Without what the player has drawn out.
std::string ratios(const Master& master, std::int64_t gacha, Rows* drawn) {
  std::vector<std::pair<std::int64_t, std::string>> groups;  // each with the ways to draw from it
  for (auto way : master["gacha_consume"].where("gacha_id", gacha)) {
    // Ways that share a prize group share one table, and their names are joined for its heading,
    // as in "1回、10回".
    auto group = std::ranges::find(groups, way.num("table_group_id"), &std::pair<std::int64_t, std::string>::first);
    auto name = std::string(way.text("get_num")) + "回";
    if (group == groups.end())
      groups.emplace_back(way.num("table_group_id"), name);
    else if (group->second.find(name) == std::string::npos)
      group->second += "、" + name;
  }
  std::string out;
  for (auto& [group, name] : groups) {
    auto prizes = bestFirst(master, master["gacha_table"].where("group_id", group));
    // A prize goes as soon as one of its limits is used up: 3 allowed and 3 drawn leaves 0. Prizes
    // without a limit row stay.
    std::erase_if(prizes, [&](auto& prize) {
      return std::ranges::any_of(master["gacha_limit"].where("gacha_table_id", prize.id()),
                                 [&](auto& limit) { return leftOf(limit, drawn) < 1; });
    });
    // Summed after the removal, so the shares refer to what can still be drawn. Rates of 50 and
    // 150 show as 25.000% and 75.000%; once the second is gone, the first shows 100.000%.
    std::int64_t sum = 0;
    for (auto& prize : prizes) sum += prize.num("rate");
    if (groups.size() > 1) out += "<h2>" + name + "のスカウト</h2>";
    out += "<table><tr><th></th><th>ヒーロー</th><th>割合</th></tr>";
    for (auto& prize : prizes) {
      char percent[32];
      std::snprintf(percent, sizeof percent, "%.3f%%",
                    double(prize.num("rate")) * 100 / double(std::max<std::int64_t>(1, sum)));
      out += "<tr><td>" + cardName(master, prize.num("prize_id")) + "</td><td>" + percent + "</td></tr>";
    }
    out += "</table>";
  }
  return out;
}

// Lists a line for each limit row, so a prize without one does not appear. Unlike in the ratios,
// what is used up stays, with 0 left.
std::string boxContents(const Master& master, std::int64_t gacha, Rows* drawn) {
  std::string out = "<table><tr><th></th><th>ヒーロー</th><th>のこり</th></tr>";
  for (auto& prize : bestFirst(master, master["gacha_table"].where("gacha_id", gacha)))
    for (auto limit : master["gacha_limit"].where("gacha_table_id", prize.id()))
      out += "<tr><td>" + cardName(master, prize.num("prize_id")) + "</td><td>" + std::to_string(leftOf(limit, drawn)) +
             " / " + std::string(limit.text("limit_num")) + "</td></tr>";
  return out + "</table>";
}

// Tab 1 shows what is new, 2 events, 3 repairs, 0 everything. The entries say by their tag what they are.
void keepNews(std::string& page, std::int64_t tab) {
  constexpr std::string_view begin = "<div class=\"news\">", end = "</div>\n";
  for (std::size_t at = 0; tab && (at = page.find(begin, at)) != page.npos;) {
    // An entry ends at the first "</div>" that is followed by a line break, so no inner element
    // may end like that.
    auto to = page.find(end, at) + end.size();
    std::string_view entry(page.data() + at, to - at);
    auto kind = entry.find("tag event") != entry.npos ? 2 : entry.find("tag fix") != entry.npos ? 3 : 1;
    // A kept entry is stepped over. After an erased one the position stays, since the rest of the
    // page has moved up to it.
    if (kind == tab)
      at = to;
    else
      page.erase(at, to - at);
  }
}
}  // namespace

void fillPage(std::string& page, const std::string& name, Call& c) {
  if (name == "newslist") return keepNews(page, c.num("tab_id", 0, 3, 0));
  if (name != "ratio" && name != "box_content_detail") return;
  auto gacha = c.master["gacha"].find(c.num("gacha_id", 0, INT64_MAX, 0));
  // Null when nobody is logged in: the page then shows the limits as untouched.
  auto drawn = c.me ? &c.rows("user_gacha_apply") : nullptr;
  put(page, "{name}", std::string(gacha.text("name")));
  put(page, "{table}",
      name == "ratio" ? ratios(c.master, gacha.id(), drawn) : boxContents(c.master, gacha.id(), drawn));
}
}  // namespace demo
