#pragma once
// The world as its check sees it: tables, assets, sounds, and what was found wrong.
#include <functional>
#include <set>
#include <string>
#include <vector>
#include "pack/assets.h"
#include "server/json.h"
#include "server/master.h"

namespace check {
using demo::Json;
using Row = demo::Table::Row;
using Rows = std::vector<Row>;

// The whole text; "." is any character, line breaks too.
bool Fits(const std::string& pattern, std::string_view text);

// Somewhere in it.
bool Holds(const std::string& pattern, std::string_view text);

// Without empty pieces.
std::vector<std::string> Split(std::string_view text, char at = ' ');

// All paths that {S,M} in a path stands for; the same braces twice mean the same word.
std::vector<std::string> Spread(const std::string& path);

// Columns of the client's records by table, each with its kind: int, long, text, date, real.
const std::map<std::string, std::map<std::string, std::string>>& Fields();

struct World {
  World(const std::string& folder, std::set<std::string> assets);
  std::string folder;
  std::map<std::string, demo::Table> tables;               // master and start
  std::set<std::string> started;                           // the names of those in start/
  std::set<std::string> assets;                            // paths below Assets/AssetBundle, and the scripts
  std::map<std::string, std::vector<std::string>> sounds;  // sheet -> its cues
  std::vector<std::string> problems;

  Rows rows(const std::string& table) const;

  // Row may be none.
  void say(const std::string& table, const Row& row, const std::string& reason);

  // Whether a value names a row of "table" or "table.column". A table that is not there holds everything.
  bool names(const std::string& target, std::string_view value,
             const std::function<bool(const Row&)>& holds = {}) const;

  // Why nothing would be heard, or nothing.
  std::string silent(const std::string& sheet, const std::string& cue = "") const;
};

// A JSON cell that looks like the shape, else null; what is wrong is told once, by the rules.
Json Cell(const World&, const Row&, const std::string& column, const std::string& shape);

void CheckColumns(World&);

// demo/rules.txt.
void CheckRules(World&);

// What rules cannot say.
void CheckConnections(World&);

// demo/script_rules.txt.
void CheckScripts(World&);

// Drawings, templates, motions, pages, people.
void CheckDrawings(World&, const pack::Assets&);
}  // namespace check
