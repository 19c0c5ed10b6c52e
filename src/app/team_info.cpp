#include "app/team_info.h"
#include <bit>
#include "net/records/cards.h"
#include "net/table_manager.h"

namespace {
struct Team {
  TeamType type;
  int id;  // in master data
  const char *japanese, *english, *area, *colour, *path;
};

constexpr Team teams[] = {
    {TeamType::PELMORA, 2, "ペルモラ", "Pelmora", "スペースエリア", "#fb3295", "PelmoraArea"},
    {TeamType::ZOR, 3, "ZOR", "Zor", "ダークネスエリア", "#122763", "PelmoraArea"},
    {TeamType::VIZADOZU, 4, "Vizadozu", "Vizadozu", "ガーデンエリア", "#5ccff0", "PelmoraArea"},
    {TeamType::QUENVAR, 5, "QuenvaR", "Quenvar", "サバンナエリア", "#f47f28", "PelmoraArea"},
    {TeamType::DOLVINE, 6, "dol@vine", "Dolvine", "サイバーエリア", "#18d278", "PelmoraArea"},
    {TeamType::MARROWIN, 7, "麻環", "Marrowin", "シノビエリア", "#9d51a0", "PelmoraArea"},
    {TeamType::DISTRESS, 8, "ディストレス", "Distress", "", "#854cc9", ""},
};

std::string TextOf(TeamType type, const char* Team::* text) {
  for (auto& team : teams)
    if (team.type == type) return team.*text;
  return "";
}

TeamType TeamOfId(int teamId) {
  for (auto& team : teams)
    if (team.id == teamId) return team.type;
  return TeamType::NONE;
}
}  // namespace

namespace TeamInfo {
int GetTotalTeamNum() { return std::size(teams); }

int GetTeamNum(TeamType set) { return std::popcount(unsigned(set)); }

std::string GetTeamName(TeamType set, bool japanese) {
  if (GetTeamNum(set) == GetTotalTeamNum()) return "All";
  std::string names;
  for (auto& team : teams)
    if ((set & team.type) != TeamType::NONE)
      names += (names.empty() ? "" : "&") + std::string(japanese ? team.japanese : team.english);
  return names;
}

std::string getTeamNameJP(TeamType team) { return TextOf(team, &Team::japanese); }

std::string getTeamNameEn(TeamType team) { return TextOf(team, &Team::english); }

std::string GetTeamAreaName(TeamType team) { return TextOf(team, &Team::area); }

std::string GetTeamPath(TeamType team) { return TextOf(team, &Team::path); }

std::string GetColorCode(TeamType team) { return TextOf(team, &Team::colour); }

int GetTeamId(TeamType type) {
  if (type == TeamType::NONE) return 0;
  for (auto& team : teams)
    if (team.type == type) return team.id;
  return 1;
}

int GetTeamIdByGroupId(int groupId) { return groupId % 100; }

TeamType GetTeamType(int teamOrHeroId) {
  const TeamType team = TeamOfId(teamOrHeroId);
  return team != TeamType::NONE ? team : GetTeamTypeOfHero(teamOrHeroId);
}

TeamType GetTeamType(const DB::Unit* hero) { return hero ? TeamOfId(hero->team_id) : TeamType::NONE; }

TeamType GetTeamTypeOfHero(std::int64_t heroId) { return GetTeamType(TableManager<DB::Unit>::Get(heroId)); }

std::string GetHeroName(std::int64_t heroId) {
  auto* hero = TableManager<DB::Unit>::Get(heroId);
  return hero ? hero->name_l + " " + hero->name_f : "";
}

std::string GetHeroNameYomi(std::int64_t heroId) {
  auto* hero = TableManager<DB::Unit>::Get(heroId);
  return hero ? hero->yomi_l + " " + hero->yomi_f : "";
}

std::string GetHeroNickName(std::int64_t heroId) {
  auto* hero = TableManager<DB::Unit>::Get(heroId);
  return hero ? hero->name : "";
}

std::vector<std::int64_t> GetTeamHerosID(TeamType team) {
  std::vector<std::int64_t> ids;
  for (auto& hero : TableManager<DB::Unit>::GetData())
    if (hero.team_id == GetTeamId(team)) ids.push_back(hero.id);
  return ids;
}
}  // namespace TeamInfo
