// Scenario scripts: commands as they must be, names that are loaded, a last message that is closed.
// demo/script_rules.txt has the forms.
#include <algorithm>
#include <filesystem>
#include <sstream>
#include "pack/check/world.h"
#include "pack/picture.h"

namespace check {
namespace {
using Words = std::vector<std::string>;

// Sorts the rules by their first word: "=" gives a kind its regular expression, ">" gives a
// settings command the path of what it loads, "tap" gives a script its number of taps, and another
// word is a command with one of its forms. A command may stand on several lines, hence the
// multimap.
struct Forms {
  std::multimap<std::string, Words> commands;       // what they take: "seconds", "text?", "loaded*"
  std::map<std::string, std::string> kinds, loads;  // regular expressions; what a settings line loads
  std::map<std::string, std::int64_t> taps;         // the tutorial's scripts

  explicit Forms(const std::string& text) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
      auto words = Split(line);
      if (words.empty() || line[0] == '#') continue;
      // Split cuts at blanks and one word is kept here, so a regular expression in the rules must
      // do without blanks.
      if (words[0] == "=")
        kinds[words[1]] = words[2];
      else if (words[0] == ">")
        loads[words[1]] = words[2];
      else if (words[0] == "tap")
        taps[words[1]] = std::stoll(words[2]);
      else
        commands.emplace(words[0], Words(words.begin() + 1, words.end()));
    }
  }
};

// Fills each "{}" of a form: "a/{}/{}.txt" with "7" becomes "a/7/7.txt".
std::string Put(std::string form, const std::string& name) {
  for (std::size_t at; (at = form.find("{}")) != form.npos;) form.replace(at, 2, name);
  return form;
}

struct Script {
  World& world;
  const Forms& forms;
  std::string name;
  // Grows while read goes down the script, so a name counts from the line after the one that loads
  // it. OFF and NONE need no loading.
  std::set<std::string> loaded{"OFF", "NONE"};
  // Second word of SETTING_LOAD_ACTOR -> its first, which leads to the asset.
  std::map<std::string, std::string> actors;
  Words found;  // commands in their order

  // What is wrong, or nothing.
  std::string wrongCommand(const std::string& line, const std::string& command, const Words& arguments) {
    auto [from, to] = forms.commands.equal_range(command);
    // The closing bracket must be the very last character: a blank behind it fails too.
    if (from == to || (line.back() != '>' && line.back() != ']')) return line + " is no command";
    for (; from != to; ++from) {
      auto& kinds = from->second;
      // Kinds that end in ? or * may be left out: "sheet cue?" takes one or two words, "text
      // loaded*" takes one or more.
      auto needed = std::ranges::count_if(kinds, [](auto& kind) { return kind.back() != '?' && kind.back() != '*'; });
      if (std::ssize(arguments) < needed ||
          (arguments.size() > kinds.size() && !(kinds.size() && kinds.back().back() == '*')))
        continue;
      // The first form with a fitting number of words decides. Later forms are not tried, even if
      // a word turns out wrong.
      return wrongArguments(command, kinds, arguments);
    }
    return command + " does not take " + std::to_string(arguments.size()) + " words";
  }

  std::string wrongArguments(const std::string& command, const Words& kinds, const Words& arguments) {
    Words sound;
    for (std::size_t i = 0; i < std::min(kinds.size(), arguments.size()); ++i) {
      auto kind = kinds[i].substr(0, kinds[i].find_first_of("?*"));
      auto& word = arguments[i];
      if (kind == "loaded" && !loaded.contains(word)) return word + " is not loaded by a settings line";
      // A kind without a regular expression passes this test with whatever word it gets.
      if (auto form = forms.kinds.find(kind); form != forms.kinds.end() && !Fits(form->second, word))
        return command + ": " + (word.empty() ? "(empty)" : word) + " is no " + kind;
      // Gathers the sheet and then the cue, so a form must name them in that order. An effect_cue
      // brings no sheet: it is looked up in SE_ADV and replaces what was gathered, unless it is
      // None.
      if (kind == "sheet" || kind == "cue") sound.push_back(word);
      if (kind == "effect_cue" && word != "None") sound = {"SE_ADV", word};
    }
    if (!sound.empty())
      if (auto wrong = world.silent(sound[0], sound.size() > 1 ? sound[1] : ""); !wrong.empty()) return wrong;
    return wrongLook(command, arguments);
  }

  // A template names "10102": costume 101, pose 02.
  std::string wrongLook(const std::string& command, const Words& arguments) {
    if (command != "ACTOR_CHANGE_POSE" && command != "ACTOR_CHANGE_COSTUME") return "";
    auto actor = actors.find(arguments[0]);
    // No settings line has named this actor, so there is no template to look into.
    if (actor == actors.end()) return "";
    auto& drawing =
        pack::Contents(world.folder + "/assets/" + Put(forms.loads.at("SETTING_LOAD_ACTOR"), actor->second));
    // Pose 02 looks for name="\d{3}02", costume 101 for name="101\d\d", and both find
    // name="10102". The quotes in the pattern keep parts of longer names from matching.
    auto form =
        command == "ACTOR_CHANGE_POSE" ? "name=\"\\d{3}" + arguments[1] + "\"" : "name=\"" + arguments[1] + "\\d\\d\"";
    return drawing.empty() || Holds(form, drawing)
               ? ""
               : command + ": Adv_Chara" + actor->second + " has no " + arguments[1];
  }

  // Goes through the script once and tells at most one problem per line. While open is true, a
  // message waits for its empty line: text sets it, a line with 【 or a <command> clears it, a
  // [command] leaves it as it was.
  void read(const std::string& text) {
    bool open = false;
    int number = 0;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
      ++number;
      line.resize(std::min(line.find("//"), line.size()));
      // With the \r of Windows line ends gone, an empty line is truly empty and can close a
      // message.
      std::erase_if(line, [](char c) { return c == '\t' || c == '\r'; });
      std::string wrong;
      bool inlined = line.starts_with("[") && !line.starts_with("[PAUSE]");
      // [PAUSE] is treated as text, and so is a line with < that also holds "color", since the tag
      // is part of the message.
      if (inlined || (line.find('<') != line.npos && line.find("color") == line.npos)) {
        Words words;
        for (std::size_t from = 1; from < line.size();) {
          // size() - 1 leaves out the closing bracket: "<A,b>" gives A and b, "<A,>" gives A and
          // an empty word.
          auto to = std::min(line.find(',', from), line.size() - 1);
          words.push_back(line.substr(from, to - from));
          from = to + 1;
        }
        auto name = words.empty() ? "" : words[0];
        Words rest(words.begin() + !words.empty(), words.end());
        // Comes before the loading below, so a settings line cannot lean on the name that it
        // brings itself.
        wrong = wrongCommand(line, name, rest);
        if (name == "SETTING_LOAD_ACTOR" && rest.size() > 1) actors[rest[1]] = rest[0];
        if (name.starts_with("SETTING_LOAD") && !rest.empty()) {
          // Added even if the asset is missing: the settings line is reported once, not each later
          // use of its name.
          loaded.insert(rest.back());
          if (auto form = forms.loads.find(name);
              form != forms.loads.end() && !world.assets.contains(Put(form->second, rest[0])))
            wrong = "there is no asset " + Put(form->second, rest[0]);
        }
        found.push_back(name);
        open = open && inlined;
      } else if (!line.empty() && line.find_first_not_of(' ') == line.npos)
        wrong = "holds only blanks: it counts as text";
      else
        open = !line.empty() && line.find("【") == line.npos;
      if (!wrong.empty()) say(wrong, number);
    }
    if (open) say("ends with a message that no empty line closes, so it is never shown");
  }

  // Needs the commands that read has gathered in found. A script without a "tap" rule is done
  // after the test for SETTING_END.
  void whole() {
    auto times = [&](const char* command) { return std::ranges::count(found, command); };
    if (!times("SETTING_END")) say("has no SETTING_END after its settings");
    auto tutorial = forms.taps.find(name);
    if (tutorial == forms.taps.end()) return;
    auto needs = [&](const char* command, std::int64_t count) {
      if (times(command) != count)
        say(std::string("has ") + command + " " + std::to_string(times(command)) + " times, needs it " +
            std::to_string(count) + " times");
    };
    needs("TUTORIAL_TAP", tutorial->second);
    // The comparisons count as 0 or 1: with 3 taps MiniADV_01_04 needs 4 focuses, another script
    // 3. Likewise the scene change below must come once in two scripts and not at all in the
    // others.
    needs("TUTORIAL_FOCUS", tutorial->second + (name == "MiniADV_01_04"));
    needs("TUTORIAL_CHANGE_SCENE", name == "MiniADV_01_01" || name == "MiniADV_01_10");
    if (name == "MiniADV_01_08" && !times("TUTORIAL_WAIT")) say("needs a TUTORIAL_WAIT");
    if (name != "MiniADV_01_10" && (found.empty() || found.back() != "TUTORIAL_NEXT_SCENARIO"))
      say("must end with TUTORIAL_NEXT_SCENARIO");
  }

  void say(const std::string& wrong, int line = 0) {
    world.problems.push_back("assets/adv_script/" + name + ".txt" + (line ? ":" + std::to_string(line) : "") + ": " +
                             wrong);
  }
};
}  // namespace

void CheckScripts(World& world) {
  Forms forms(pack::Contents(world.folder + "/script_rules.txt"));
  // Tutorial scripts are looked up by name, because the loop below meets just those that exist.
  for (auto& [name, taps] : forms.taps)
    if (!world.assets.contains("adv_script/" + name + ".txt"))
      world.problems.push_back("assets/adv_script/" + name + ".txt is missing");
  for (auto& path : world.assets) {
    if (!path.starts_with("adv_script/")) continue;
    // Cuts off "adv_script/" (11) and ".txt" (4): a path of 28 characters leaves the 13 of
    // MiniADV_01_01. Each script starts with fresh names and actors.
    Script script{world, forms, path.substr(11, path.size() - 15), {"OFF", "NONE"}, {}, {}};
    script.read(pack::Contents(world.folder + "/assets/" + path));
    script.whole();
  }
}
}  // namespace check
