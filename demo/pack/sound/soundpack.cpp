// Makes sound sheets from text.
//
//   soundpack SOUND CATALOGUE OUT [-jTHREADS] [-kFOLDER] [SHEET…]
//       writes OUT/SHEET.acb.bytes (cues) and OUT/SHEET.awb.bytes (waves)
//   soundpack SOUND --notes RECIPE
//       lists the notes of a recipe
//
// CATALOGUE names the sheets and their cues. SOUND holds rules.txt (how a cue sounds), voices.txt (who speaks how) and
// the folder recipes. SHEET may be a pattern; without any, the sheets on the "make" lines of rules.txt are written. In
// the folder behind -k every finished sound is kept under the sum of its sources.
//
//   make BGM_* VO_Hero_@                      @ stands for the number of somebody in voices.txt
//   sheet VO_Hero_@                           for a sheet the first block that fits;
//                                             "each N": the cues count people, N cues each
//   cue VO_HERO_00? VO volume .9              for a cue the first rule that fits; then what the cue file says of it
//     say ohayou, {habit}! | yaa, {me} dayo   somebody speaks; of several texts each person takes another.
//                                             "say 103 …": this one
//     wave tap                                or a recipe is played
//
// All else (stop, level, control) stands in the cue file as it is.
#include <fnmatch.h>
#include <openssl/sha.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <sstream>
#include <stdexcept>
#include <thread>
#include "score.h"
#include "voice.h"

using std::string, std::vector;

namespace {
using Words = vector<string>;
const string Version = "1 ";  // another one makes all sounds anew

Words Split(const string& line) {
  std::istringstream s(line.substr(0, line.find("# ")));
  Words w;
  for (string t; s >> t;) w.push_back(t);
  return w;
}

vector<Words> Read(const string& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error("no file " + file);
  vector<Words> all;
  for (string line; std::getline(in, line);)
    if (auto w = Split(line); !w.empty()) all.push_back(std::move(w));
  return all;
}

void WriteFile(const string& path, const string& bytes) {
  if (!(std::ofstream(path, std::ios::binary) << bytes << std::flush)) throw std::runtime_error("cannot write " + path);
}

struct Rule {
  string cue, head;
  vector<Words> lines;
};

struct Block {
  Words sheets;
  int each = 0;
  vector<Rule> rules;
};

struct Wave {
  string bytes;
  float seconds = 0, loudness = 0, peak = 0;
};

// Makes the two files of each sheet from the rules and recipes of a folder.
class Pack {
 public:
  Pack(const string& folder, const string& catalogue, string kept) : folder_(folder), kept_(std::move(kept)) {
    const char* font = std::getenv("SOUNDFONT");
    font_ = font ? font : "/usr/share/fluidr3mono-gm-soundfont/FluidR3Mono_GM.sf3";
    if (!kept_.empty()) {
      std::filesystem::create_directories(kept_);
      std::vector<string> files;
      for (auto& entry : std::filesystem::directory_iterator(folder + "/recipes")) files.push_back(entry.path());
      std::sort(files.begin(), files.end());
      for (auto& file : files) {
        std::ifstream in(file, std::ios::binary);
        recipes_.append(std::istreambuf_iterator<char>(in), {});
      }
    }
    for (auto& w : Read(catalogue)) catalogue_.push_back(w);
    for (auto& w : Read(folder + "/voices.txt")) ReadVoice(w);
    for (auto& w : Read(folder + "/rules.txt")) {
      if (w[0] == "make")
        make_.insert(make_.end(), w.begin() + 1, w.end());
      else if (w[0] == "sheet") {
        Block b;
        for (std::size_t i = 1; i < w.size(); ++i)
          if (w[i] == "each")
            b.each = std::stoi(w.at(++i));
          else
            b.sheets.push_back(w[i]);
        blocks_.push_back(b);
      } else if (blocks_.empty())
        throw std::runtime_error("rules.txt: a rule before the first sheet");
      else if (w[0] == "cue") {
        Rule r{w.at(1), "", {}};
        for (std::size_t i = 2; i < w.size(); ++i) r.head += " " + w[i];
        blocks_.back().rules.push_back(r);
      } else
        blocks_.back().rules.at(blocks_.back().rules.size() - 1).lines.push_back(w);
    }
  }

  int Make(const string& out, unsigned threads, Words wanted) {
    if (wanted.empty()) wanted = make_;
    vector<Sheet> sheets;
    for (auto& line : catalogue_)
      if (std::any_of(wanted.begin(), wanted.end(), [&](auto& pattern) { return Fits(pattern, line[0]); }))
        sheets.push_back(Plan(line));
    Render(std::max(1u, threads));
    std::filesystem::create_directories(out);
    std::size_t bytes = 0, cues = 0;
    for (auto& sheet : sheets) {
      bytes += Write(sheet, out);
      cues += sheet.cues.size();
    }
    std::ofstream report(out + "/waves.txt");
    for (auto& [name, w] : waves_)
      report << name << "\t" << w.seconds << "\t" << w.loudness << "\t" << w.peak << "\t" << w.bytes.size() << "\n";
    std::cout << sheets.size() << " sheets, " << cues << " cues, " << waves_.size() << " sounds, " << bytes / 1024
              << " KB\n";
    return failed_ ? 1 : 0;
  }

 private:
  struct Sheet {
    string name;
    vector<std::pair<string, vector<Words>>> cues;  // the cue's own line, and those below it
  };

  // What each cue of a catalogue line is made of. The sounds that it needs are noted in waves_.
  Sheet Plan(const Words& line) {
    Sheet sheet{line[0], {}};
    auto block = std::find_if(blocks_.begin(), blocks_.end(), [&](auto& b) {
      return std::any_of(b.sheets.begin(), b.sheets.end(), [&](auto& p) { return Fits(p, line[0]); });
    });
    if (block == blocks_.end()) {
      Complain("no rules for " + line[0]);
      return sheet;
    }
    for (std::size_t i = 1; i < line.size(); ++i) {
      int who = 0;
      auto rule =
          std::find_if(block->rules.begin(), block->rules.end(), [&](auto& r) { return Fits(r.cue, line[i], &who); });
      if (rule == block->rules.end()) {
        Complain("no rule for " + line[0] + " " + line[i]);
        continue;
      }
      for (auto& pattern : block->sheets)
        if (!who && Fits(pattern, line[0], &who)) break;
      if (block->each) who = order_[std::size_t((Number(line[i]) - 1) / block->each) % order_.size()];
      if (!who) who = order_[std::size_t(Number(line[i]) % 100) % order_.size()];  // then one after the other
      vector<Words> lines;
      // One tune at a time: screens start the next without ending the last.
      if (rule->head.starts_with(" BGM loop")) lines.push_back({"stop", "BGM", "over", ".5"});
      for (auto words : rule->lines) {
        if (words[0] == "say") words = {"wave", Saying(words, who, int(i))};
        if (words[0] == "wave") waves_.try_emplace(words.at(1));
        lines.push_back(std::move(words));
      }
      sheet.cues.emplace_back("cue " + line[i] + rule->head, std::move(lines));
    }
    return sheet;
  }

  // The cue file is text and names places in the wave file, which holds each sound once. Returns the wave file's size.
  std::size_t Write(const Sheet& sheet, const string& out) const {
    std::map<string, string> places;
    string cues, waves;
    for (auto& [head, lines] : sheet.cues) {
      cues += head + "\n";
      for (auto words : lines) {
        if (words[0] == "wave") {
          auto [place, fresh] = places.try_emplace(words[1]);
          if (fresh) {
            const string& bytes = waves_.at(words[1]).bytes;
            place->second = std::to_string(waves.size()) + " " + std::to_string(bytes.size());
            waves += bytes;
          }
          words[1] = place->second;
        }
        cues += " ";
        for (auto& word : words) cues += " " + word;
        cues += "\n";
      }
    }
    WriteFile(out + "/" + sheet.name + ".acb.bytes", cues);
    WriteFile(out + "/" + sheet.name + ".awb.bytes", waves);
    return waves.size();
  }

  void Complain(const string& wrong) {
    std::cerr << wrong << "\n";
    ++failed_;
  }

  string folder_, kept_, font_, recipes_;
  std::map<int, string> spoken_;  // the lines of voices.txt
  vector<Words> catalogue_;
  Words make_;
  vector<Block> blocks_;
  std::map<int, Voice> voices_;
  std::map<int, std::map<string, string>> words_;
  vector<int> order_;
  std::map<string, Wave> waves_;
  std::atomic<int> failed_{0};

  void ReadVoice(const Words& w) {  // 201 pitch=215 … habit=ssho me=ore
    static const std::map<string, float Voice::*> numbers{{"pitch", &Voice::pitch},   {"size", &Voice::size},
                                                          {"pace", &Voice::pace},     {"lilt", &Voice::lilt},
                                                          {"breath", &Voice::breath}, {"rough", &Voice::rough}};
    Voice v;
    v.id = std::stoi(w[0]);
    order_.push_back(v.id);
    for (std::size_t i = 1; i < w.size(); ++i) {
      auto e = w[i].find('=');
      string key = w[i].substr(0, e), value = w[i].substr(e + 1);
      if (auto n = numbers.find(key); n != numbers.end())
        v.*n->second = std::stof(value);
      else {
        std::replace(value.begin(), value.end(), '_', ' ');
        words_[v.id][key] = value;
      }
    }
    voices_[v.id] = v;
    for (auto& word : w) spoken_[v.id] += word + " ";
  }

  bool Fits(const string& pattern, const string& name, int* who = nullptr) const {  // "@" is somebody's number
    auto at = pattern.find('@');
    if (at == string::npos) return !fnmatch(pattern.c_str(), name.c_str(), 0);
    string digits = pattern;
    digits.replace(at, 1, "[0-9][0-9][0-9]");
    if (fnmatch(digits.c_str(), name.c_str(), 0)) return false;
    for (auto& [id, v] : voices_) {
      string p = pattern;
      p.replace(at, 1, std::to_string(id));
      if (!fnmatch(p.c_str(), name.c_str(), 0)) {
        if (who) *who = id;
        return true;
      }
    }
    return false;
  }

  static int Number(const string& name) {
    auto last = name.find_last_not_of("0123456789");
    return std::atoi(name.c_str() + last + 1);
  }

  string Saying(const Words& w, int who, int cue) const {  // "@201 ohayou": a wave's name that says what is spoken
    std::size_t first = 1;
    if (w.size() > 1 && std::isdigit(static_cast<unsigned char>(w[1][0]))) who = std::stoi(w[1]), ++first;
    if (!voices_.count(who)) throw std::runtime_error("nobody speaks: " + w.at(1));
    vector<string> texts(1);
    for (std::size_t i = first; i < w.size(); ++i)
      if (w[i] == "|")
        texts.emplace_back();
      else
        texts.back() += (texts.back().empty() ? "" : " ") + w[i];
    std::size_t place = std::size_t(std::find(order_.begin(), order_.end(), who) - order_.begin());
    string text = texts[(place + std::size_t(cue) * 7) % texts.size()];
    for (std::size_t a; (a = text.find('{')) != string::npos;) {
      auto b = text.find('}', a);
      auto& mine = words_.at(who);
      auto m = mine.find(text.substr(a + 1, b - a - 1));
      text.replace(a, b - a + 1, m == mine.end() ? "" : m->second);
    }
    return "@" + std::to_string(who) + " " + text;
  }

  // A sound that was made before, else a new one. What a voice says depends on that voice, everything else on all
  // recipes.
  Wave Kept(const string& name) const {
    if (kept_.empty()) return Record(name);
    const string source = Version + name + (name[0] == '@' ? spoken_.at(std::stoi(name.substr(1))) : recipes_);
    unsigned char sum[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(source.data()), source.size(), sum);
    string path = kept_ + "/";
    for (int i = 0; i < 20; ++i) {
      char hex[3];
      std::snprintf(hex, sizeof hex, "%02x", sum[i]);
      path += hex;
    }
    Wave w;
    if (std::ifstream in(path, std::ios::binary); in >> w.seconds >> w.loudness >> w.peak && in.get() == '\n') {
      w.bytes.assign(std::istreambuf_iterator<char>(in), {});
      return w;
    }
    w = Record(name);
    const string fresh = path + "." + std::to_string(getpid());
    std::ostringstream head;
    head << w.seconds << " " << w.loudness << " " << w.peak << "\n";
    WriteFile(fresh, head.str() + w.bytes);
    std::filesystem::rename(fresh, path);
    return w;
  }

  Wave Record(const string& name) const {
    std::uint32_t serial = 1;
    for (char c : name) serial = serial * 31 + std::uint32_t(c);
    Stereo s;
    int channels = 2, bits = 72000;
    if (name[0] == '@') {
      auto blank = name.find(' ');
      Mono m = Speak(voices_.at(std::stoi(name.substr(1))), name.substr(blank + 1));
      std::size_t said = m.size();
      m.resize(said + Rate / 5);
      s = {m, m};
      Reverb([&] {
        Mono send = m;
        for (float& x : send) x *= .13f;
        return send;
      }(), s, .35f);
      float gain = std::pow(10.f, (-17 - Loudness(s.left, s.right)) / 20);
      for (Mono* side : {&s.left, &s.right})
        for (float& x : *side) x *= gain;
      Limit(s, std::pow(10.f, -4.f / 20), false);
      channels = 1;
      bits = 32000;
    } else {
      s = Play(folder_ + "/recipes", name, font_);
      if (s.left.size() < 5 * Rate) bits = 64000;
    }
    return {Opus(s, channels, bits, serial), float(s.left.size()) / Rate, Loudness(s.left, s.right),
            20 * std::log10(Peak(s) + 1e-9f)};
  }

  void Render(unsigned threads) {  // recipes first: they take longest
    vector<std::pair<const string, Wave>*> jobs;
    for (int spoken = 0; spoken < 2; ++spoken)
      for (auto& w : waves_)
        if ((w.first[0] == '@') == spoken) jobs.push_back(&w);
    std::atomic<std::size_t> next{0};
    std::mutex talk;
    vector<std::thread> crew;
    auto work = [&] {
      for (std::size_t i; (i = next++) < jobs.size();) try {
          jobs[i]->second = Kept(jobs[i]->first);
        } catch (const std::exception& e) {
          std::lock_guard l(talk);
          ++failed_;
          std::cerr << jobs[i]->first << ": " << e.what() << "\n";
        }
    };
    for (unsigned i = 1; i < threads; ++i) crew.emplace_back(work);
    work();
    for (auto& t : crew) t.join();
  }
};
}  // namespace

static int Run(int argc, char** argv) {
  if (argc < 4) return std::cerr << "usage: soundpack SOUND CATALOGUE OUT [-jTHREADS] [-kFOLDER] [SHEET…]\n", 2;
  if (string(argv[2]) == "--notes") return std::cout << Notes(string(argv[1]) + "/recipes", string(argv[3])), 0;
  unsigned threads = std::thread::hardware_concurrency();
  string kept;
  Words sheets;
  for (int i = 4; i < argc; ++i)
    if (string a = argv[i]; a.starts_with("-j"))
      threads = unsigned(std::stoi(a.substr(2)));
    else if (a.starts_with("-k"))
      kept = a.substr(2);
    else
      sheets.push_back(a);
  return Pack(argv[1], argv[2], kept).Make(argv[3], threads, sheets);
}

int main(int argc, char** argv) {
  try {
    return Run(argc, argv);
  } catch (const std::exception& e) {
    return std::cerr << "soundpack: " << e.what() << "\n", 1;
  }
}
