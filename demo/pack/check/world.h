#pragma once
// The world as its check sees it: tables, assets, sounds, and what was found wrong.
#include "pack/assets.h"
#include "server/json.h"
#include "server/master.h"
#include <functional>
#include <set>
#include <string>
#include <vector>

namespace check {
using demo::Json;
using Row = demo::Table::Row;
using Rows = std::vector<Row>;

bool Fits(const std::string& pattern, std::string_view text);                // the whole text; "." is any character, line breaks too
bool Holds(const std::string& pattern, std::string_view text);               // somewhere in it
std::vector<std::string> Split(std::string_view text, char at = ' ');        // without empty pieces
std::vector<std::string> Spread(const std::string& path);                    // all paths that {S,M} in a path stands for; the same braces twice mean the same word

// Columns of the client's records by table, each with its kind: int, long, text, date, real.
const std::map<std::string, std::map<std::string, std::string>>& Fields();

struct World {
  World(const std::string& folder, std::set<std::string> assets);
  std::string folder;
  std::map<std::string, demo::Table> tables;                 // master and start
  std::set<std::string> started;                             // the names of those in start/
  std::set<std::string> assets;                              // paths below Assets/AssetBundle, and the scripts
  std::map<std::string, std::vector<std::string>> sounds;    // sheet -> its cues
  std::vector<std::string> problems;

  Rows rows(const std::string& table) const;
  void say(const std::string& table, const Row& row, const std::string& reason);               // row may be none
  // Whether a value names a row of "table" or "table.column". A table that is not there holds everything.
  bool names(const std::string& target, std::string_view value, const std::function<bool(const Row&)>& holds = {}) const;
  std::string silent(const std::string& sheet, const std::string& cue = "") const;             // why nothing would be heard, or nothing
};

// A JSON cell that looks like the shape, else null; what is wrong is told once, by the rules.
Json Cell(const World&, const Row&, const std::string& column, const std::string& shape);

void CheckColumns(World&);
void CheckRules(World&);                                     // demo/rules.txt
void CheckConnections(World&);                               // what rules cannot say
void CheckScripts(World&);                                   // demo/script_rules.txt
void CheckDrawings(World&, const pack::Assets&);             // drawings, templates, motions, pages, people
}  // namespace check
