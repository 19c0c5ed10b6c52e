#include "score.h"
#include <fluidsynth.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <sstream>
#include <stdexcept>

using std::string, std::vector;

namespace {
struct Instrument {
  string name, wave;  // wave: an oscillator; else program and bank of the soundfont
  int channel = -1, program = 0, bank = 0, center = -1;
  float mix = 1000, vol = 1, pan = 0, room = .2f, wide = 0, sing = 0, hold = .96f, low = 0, high = 0, late = 0,
        pedal = 0;
  float attack = .002f, decay = .2f, drop = 0, glide = .03f, cut = 0, to = 0, ratio = 2, index = 0, vib = 0;

  void Set(const string& key, float value) {
    static const std::map<string, float Instrument::*> f{
        {"mix", &Instrument::mix},     {"vol", &Instrument::vol},     {"pan", &Instrument::pan},
        {"room", &Instrument::room},   {"wide", &Instrument::wide},   {"sing", &Instrument::sing},
        {"hold", &Instrument::hold},   {"low", &Instrument::low},     {"high", &Instrument::high},
        {"late", &Instrument::late},   {"pedal", &Instrument::pedal}, {"attack", &Instrument::attack},
        {"decay", &Instrument::decay}, {"drop", &Instrument::drop},   {"glide", &Instrument::glide},
        {"cut", &Instrument::cut},     {"to", &Instrument::to},       {"ratio", &Instrument::ratio},
        {"index", &Instrument::index}, {"vib", &Instrument::vib}};
    auto i = f.find(key);
    if (i == f.end()) throw std::runtime_error("no property " + key);
    this->*i->second = value;
  }
};

struct Note {
  float at, length;
  int with, key;
  float strength;
  string chord;
};

struct Chord {
  int root = 0, bass = 0;
  vector<int> tones;
  string name;
};

using Bar = vector<string>;

struct Section {
  string name;
  int shift;
};

// "c4" is 60.
int Key(const string& t) {
  static const int base[] = {9, 11, 0, 2, 4, 5, 7};
  std::size_t i = 1;
  if (t.size() < 2 || t[0] < 'a' || t[0] > 'g') throw std::runtime_error("no note: " + t);
  int n = base[t[0] - 'a'];
  for (; t[i] == '#' || t[i] == 'b'; ++i) n += t[i] == '#' ? 1 : -1;
  return n + 12 * (std::atoi(t.c_str() + i) + 1);
}

Chord ReadChord(const string& t) {
  static const std::map<string, vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},        {"7", {0, 4, 7, 10}},    {"m7", {0, 3, 7, 10}},
      {"^7", {0, 4, 7, 11}},   {"m^7", {0, 3, 7, 11}},  {"6", {0, 4, 7, 9}},     {"m6", {0, 3, 7, 9}},
      {"sus", {0, 5, 7}},      {"7sus", {0, 5, 7, 10}}, {"dim", {0, 3, 6}},      {"dim7", {0, 3, 6, 9}},
      {"m7b5", {0, 3, 6, 10}}, {"aug", {0, 4, 8}},      {"9", {0, 4, 10, 14}},   {"add9", {0, 4, 7, 14}},
      {"m9", {0, 3, 10, 14}},  {"^9", {0, 4, 11, 14}},  {"7b9", {0, 4, 10, 13}}, {"5", {0, 7}}};
  auto slash = t.find('/');
  string head = t.substr(0, slash);
  std::size_t n = head.size() > 1 && (head[1] == '#' || head[1] == 'b') ? 2 : 1;
  auto k = kinds.find(head.substr(n));
  if (k == kinds.end()) throw std::runtime_error("no chord: " + t);
  auto pitch = [](string s) {
    s[0] = char(std::tolower(s[0]));
    return Key(s + "3");
  };
  Chord c;
  c.name = t;
  c.root = pitch(head.substr(0, n));
  c.tones = k->second;
  for (int& x : c.tones) x += c.root;
  c.bass = slash == string::npos ? c.root : pitch(t.substr(slash + 1));
  return c;
}

// A recipe as it has been read: instruments, chords and notes.
class Score {
 public:
  float tempo = 120, beats = 4, swing = 0, hall = 1.6f, tail = .4f, loud = -18, top = -3, period = 0;
  bool loop = false;
  vector<Instrument> band;
  vector<Note> notes;

  Score(const string& folder, string name) : folder_(folder) {  // "hit+3": the same, three semitones higher
    int shift = 0;
    if (auto sign = name.find_last_of("+-"); sign != string::npos)
      shift = std::atoi(name.c_str() + sign), name.resize(sign);
    if (std::ifstream(folder + "/" + name + ".tune"))
      Read(name + ".tune");
    else {
      wanted_ = name;
      Read("effects.txt");
      if (!found_) throw std::runtime_error("no recipe " + name);
    }
    Arrange();
    for (auto& n : notes) n.key += band[std::size_t(n.with)].bank == 128 ? 0 : shift;
    int channel = 0;
    for (std::size_t i = 0; i < band.size(); ++i)
      if (band[i].wave.empty() && std::any_of(notes.begin(), notes.end(), [&](auto& n) { return n.with == int(i); }))
        band[i].channel = channel++;
    if (channel > 16) throw std::runtime_error("more than 16 instruments in " + name);
  }

 private:
  // By section; "*": all others.
  using Part = std::map<string, vector<Bar>>;
  string folder_, wanted_;
  bool found_ = false;
  vector<Section> form_;
  std::map<string, vector<string>> chords_;
  std::map<string, Part> lines_, parts_;
  vector<string> order_;
  Random dice_;

  int Find(const string& name) {
    for (std::size_t i = 0; i < band.size(); ++i)
      if (band[i].name == name) return int(i);
    throw std::runtime_error("no instrument " + name);
  }

  void Read(const string& file) {
    std::ifstream in(folder_ + "/" + file);
    if (!in) throw std::runtime_error("no recipe " + file);
    static const std::map<string, float Score::*> numbers{
        {"tempo", &Score::tempo}, {"beats", &Score::beats}, {"swing", &Score::swing}, {"hall", &Score::hall},
        {"tail", &Score::tail},   {"loud", &Score::loud},   {"top", &Score::top}};
    int row = 0;
    bool mine = true;  // of a file with many sounds only the wanted one counts, and what stands before the first
    for (string line; std::getline(in, line);) try {
        ++row;
        if (line[0] == '#') continue;
        std::istringstream s(line.substr(0, line.find(" # ")));
        string word;
        if (!(s >> word)) continue;
        if (word == "sound") {
          s >> word;
          mine = word == wanted_;
          found_ |= mine;
          continue;
        }
        if (!mine) continue;
        if (auto n = numbers.find(word); n != numbers.end())
          s >> this->*n->second;
        else if (word == "loop")
          loop = true;
        else if (word == "include") {
          s >> word;
          Read(word);
        } else if (word == "form") {
          form_.clear();
          for (string t; s >> t;) {
            auto plus = t.find_first_of("+-");
            form_.push_back({t.substr(0, plus), plus == string::npos ? 0 : std::atoi(t.c_str() + plus)});
          }
        } else if (word == "chords") {
          vector<string> sections = Names(s), list;
          for (string t; s >> t;) list.push_back(t);
          for (auto& section : sections) chords_[section] = list;
        } else if (word == "inst")
          ReadInstrument(s);
        else if (word == "note") {
          string with, keys;
          float at, length, strength = 1;
          s >> with >> at >> length >> keys;
          s >> strength;
          Strike(with, at, length, keys, strength);
        } else if (word == "run") {
          string with;
          float at, step, length;
          s >> with >> at >> step >> length;
          for (string t; s >> t; at += step)
            if (t != ".") Strike(with, at, length, t, .85f);
        } else {
          bool named = word == "line";
          if (named)
            s >> word;
          else
            Find(word);
          ReadPart((named ? lines_ : parts_)[word], s);
        }
      } catch (const std::exception& e) {
        throw std::runtime_error(file + ":" + std::to_string(row) + ": " + e.what());
      }
  }

  void Strike(const string& with, float at, float length, const string& keys, float strength) {
    int i = Find(with);
    std::istringstream all(keys);
    for (string t; std::getline(all, t, '+');)
      notes.push_back({at, length, i, band[std::size_t(i)].bank == 128 ? Drum(t[0]) : Key(t), strength, ""});
  }

  static vector<string> Names(std::istringstream& s) {  // "A B:" before the contents; none: "*"
    auto start = s.tellg();
    string rest;
    std::getline(s, rest);
    s.clear();
    s.seekg(start);
    vector<string> names;
    auto colon = rest.find(": ");
    if (colon == string::npos) return {"*"};
    for (string t; s >> t;) {
      bool end = t.back() == ':';
      if (end) t.pop_back();
      names.push_back(t);
      if (end) break;
    }
    return names;
  }

  void ReadInstrument(std::istringstream& s) {
    string name, kind;
    s >> name >> kind;
    Instrument i;
    for (auto& old : band)
      if (old.name == name) i = old;
    i.name = name;
    i.wave = "";
    if (kind == "gm") {
      string t;
      s >> t;
      auto c = t.find(':');
      i.bank = c == string::npos ? 0 : std::atoi(t.c_str());
      i.program = std::atoi(t.c_str() + (c == string::npos ? 0 : c + 1));
    } else if (kind == "drums") {
      i.bank = 128;
      i.hold = .5f;
    } else
      i.wave = kind;
    for (string t; s >> t;) {
      auto e = t.find('=');
      if (e == string::npos)
        i.program = std::atoi(t.c_str());
      else if (t.substr(0, e) == "near")
        i.center = Key(t.substr(e + 1));
      else
        i.Set(t.substr(0, e), std::stof(t.substr(e + 1)));
    }
    for (auto& old : band)
      if (old.name == name) {
        old = i;
        return;
      }
    band.push_back(i);
  }

  void ReadPart(Part& part, std::istringstream& s) {
    vector<string> names = Names(s);
    vector<Bar> bars;
    string t;
    while (s >> t)
      if (t == "|")
        bars.emplace_back();
      else {
        if (bars.empty()) bars.emplace_back();
        bars.back().push_back(t);
      }
    if (!bars.empty() && bars.back().empty()) bars.pop_back();
    for (auto& n : names) part[n] = bars;
  }

  static const vector<Bar>* In(const Part& p, const string& section) {
    auto i = p.find(section);
    if (i == p.end()) i = p.find("*");
    return i == p.end() ? nullptr : &i->second;
  }

  float Seconds(float beat) const {  // swing: the second half of a beat comes later
    float whole = std::floor(beat), part = beat - whole, middle = .5f + swing;
    part = part < .5f ? part * middle / .5f : middle + (part - .5f) * (1 - middle) / .5f;
    return (whole + part) * 60 / tempo;
  }

  void Arrange() {
    if (parts_.empty()) return;
    if (form_.empty()) form_.push_back({"*", 0});
    float start = 0;  // in beats
    for (auto& section : form_) {
      auto c = chords_.find(section.name);
      if (c == chords_.end()) c = chords_.find("*");
      std::size_t bars = c == chords_.end() ? 0 : c->second.size();
      vector<vector<Chord>> harmony;
      if (c != chords_.end())
        for (auto& t : c->second) {
          harmony.emplace_back();
          std::istringstream all(t);
          for (string one; std::getline(all, one, ',');) harmony.back().push_back(ReadChord(one));
        }
      if (!bars)
        for (auto& [name, part] : parts_)
          if (auto* p = In(part, section.name)) bars = std::max(bars, p->size());
      for (auto& [name, part] : parts_) {
        const vector<Bar>* p = In(part, section.name);
        int octave = 0;
        if (!p || p->empty()) continue;
        if ((*p)[0].size() == 1 && (*p)[0][0][0] == '=') {  // "=tune'"
          string line = (*p)[0][0].substr(1);
          while (line.back() == '\'' || line.back() == ',') octave += line.back() == ',' ? -12 : 12, line.pop_back();
          auto l = lines_.find(line);
          if (l == lines_.end()) throw std::runtime_error("no line " + line);
          p = In(l->second, section.name);
          if (!p || p->empty()) continue;
        }
        Perform(Find(name), *p, bars, harmony, start, section.shift, octave);
      }
      start += float(bars) * beats;
    }
    period = Seconds(start);
  }

  void Perform(int with, const vector<Bar>& part, std::size_t bars, const vector<vector<Chord>>& harmony, float start,
               int shift, int octave) {
    const Instrument& i = band[std::size_t(with)];
    std::size_t open = notes.size(), opened = 0;  // the notes that "-" makes longer
    const Chord* held = nullptr;
    string tonal;
    for (std::size_t b = 0; b < bars; ++b) {
      const Bar& bar = part[b % part.size()];
      float step = beats / float(bar.size());
      for (std::size_t k = 0; k < bar.size(); ++k) {
        float at = start + float(b) * beats + float(k) * step;
        string token = bar[k];
        const Chord* chord = nullptr;
        float lift = start + float(b + 1) * beats;  // when a pedal lets go: where the harmony changes
        if (!harmony.empty()) {
          auto& h = harmony[b % harmony.size()];
          std::size_t n = std::min(h.size() - 1, std::size_t(float(k) * step / beats * float(h.size()) + .001f));
          chord = &h[n];
          lift += beats * (float(n + 1) / float(h.size()) - 1);
        }
        if (token == "-" && chord != held && !tonal.empty())
          ;  // the harmony moves on below a held chord: take the new tones
        else if (token == "-") {
          for (std::size_t n = open; n < open + opened; ++n)
            notes[n].length = std::max(notes[n].length, (Seconds(at + step) - notes[n].at) * i.hold);
          continue;
        }
        if (token == "-") token = tonal;
        open = notes.size();
        opened = 0;
        held = chord;
        tonal = chord && std::isdigit(static_cast<unsigned char>(token[0])) ? token : "";
        if (token == ".") continue;
        float beat = float(k) * step, strength = .8f +
                                                 (k == 0                        ? .1f
                                                  : std::fmod(beat, 1.f) > .01f ? -.07f
                                                  : beats == 4 && beat == 2     ? .05f
                                                                                : 0) +
                                                 .03f * dice_();
        std::istringstream tones(token);
        std::set<int> keys;
        for (string t; std::getline(tones, t, '+');) {
          while (t.size() > 1 && (t.back() == '!' || t.back() == '?'))
            strength += t.back() == '!' ? .17f : -.25f, t.pop_back();
          if (i.bank == 128)
            for (char c : t) keys.insert(Drum(c));
          else
            keys.insert(Tone(t, i, chord) + shift + octave);
        }
        float from = Seconds(at), order = 0;
        string below = chord ? chord->name : "";
        if (shift) below += (shift > 0 ? "+" : "") + std::to_string(shift);
        if (tonal.empty() && i.bank != 128)
          strength +=
              .07f * std::sin(Turn / 8 * std::fmod(float(b) + beat / beats, 4.f)) - .04f +
              .005f * float(std::clamp(*keys.begin() - 74, -12, 12));  // a tune breathes in fours, and high notes shine
        float length = i.pedal > 0 ? Seconds(lift) - from - .02f : (Seconds(at + step) - from) * i.hold;
        for (int key : keys) {
          notes.push_back({from + order++ * i.late, length, with, key, strength, below});
          ++opened;
        }
      }
    }
  }

  static int Drum(char c) {
    static const char* names = "kKsxphfotmuczrbjaigvqwn";
    static const int keys[] = {36, 35, 38, 37, 39, 42, 44, 46, 45, 47, 50, 49,
                               55, 51, 53, 54, 70, 81, 80, 69, 75, 76, 56};
    const char* p = std::strchr(names, c);
    if (!p) throw std::runtime_error(string("no drum ") + c);
    return keys[p - names];
  }

  static int Tone(const string& t, const Instrument& i, const Chord* chord) {
    if (!std::isdigit(static_cast<unsigned char>(t[0]))) return Key(t);
    if (!chord) throw std::runtime_error("a chord tone without chords: " + t);
    int d = t[0] - '1', n = int(chord->tones.size()),
        key = d < 0 ? chord->bass : chord->tones[std::size_t(d % n)] + 12 * (d / n);
    if (i.center >= 0) {
      while (key > i.center + 6) key -= 12;
      while (key <= i.center - 6) key += 12;
    }
    for (char c : t) key += c == '\'' ? 12 : c == ',' ? -12 : 0;
    return key;
  }
};

// Bows, lips and bellows take their time: milliseconds until this program of the soundfont is heard. They begin that
// much earlier.
const std::map<int, int> Breath{{19, 30}, {21, 30}, {29, 20}, {40, 90},  {41, 60}, {42, 120}, {43, 60},
                                {44, 80}, {45, 15}, {48, 55}, {49, 110}, {52, 60}, {53, 45},  {57, 30},
                                {60, 50}, {61, 20}, {66, 15}, {68, 35},  {70, 20}, {71, 35},  {72, 30},
                                {73, 40}, {74, 35}, {75, 30}, {77, 40},  {78, 45}, {90, 30},  {103, 25}};

void Sampled(const Score& score, std::size_t frames, vector<Mono>& stems, const string& font) {
  // FluidSynth and its file readers share tables and caches over all synthesisers of a process: they come, load and go
  // one at a time.
  static std::mutex shared;
  std::unique_lock lock(shared);
  std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings(new_fluid_settings(), delete_fluid_settings);
  fluid_settings_setnum(settings.get(), "synth.sample-rate", Rate);
  fluid_settings_setnum(settings.get(), "synth.gain", .5);
  fluid_settings_setint(settings.get(), "synth.audio-channels", 16);
  fluid_settings_setint(settings.get(), "synth.audio-groups", 16);
  fluid_settings_setint(settings.get(), "synth.reverb.active", 0);
  fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
  fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
  fluid_settings_setint(settings.get(), "synth.polyphony", 256);
  auto close = [&](fluid_synth_t* s) {
    if (!lock.owns_lock()) lock.lock();
    delete_fluid_synth(s);
  };
  std::unique_ptr<fluid_synth_t, decltype(close)> synth(new_fluid_synth(settings.get()), close);
  int id = fluid_synth_sfload(synth.get(), font.c_str(), 0);
  if (id < 0) throw std::runtime_error("no soundfont " + font);

  struct Event {
    std::size_t at;
    int order, channel, a, b;
  };

  vector<Event> events;
  Random dice;  // order: controls, ends, starts
  for (auto& i : score.band)
    if (i.channel >= 0) {
      fluid_synth_program_select(synth.get(), i.channel, id, i.bank, i.program);
      fluid_synth_cc(synth.get(), i.channel, 7, 127);
      fluid_synth_cc(synth.get(), i.channel, 11, i.sing > 0 ? 104 : 127);
    }
  lock.unlock();
  for (auto& n : score.notes)
    if (auto& i = score.band[std::size_t(n.with)]; i.channel >= 0) {
      auto breath = Breath.find(i.bank ? -1 : i.program);
      float at = n.at + (i.bank == 128 ? .002f : .007f) * (1 + dice()) / 2 -
                 (breath == Breath.end() ? 0 : float(breath->second) / 1000);
      if (at < 0) at = score.loop ? at + score.period : 0;  // in a loop the first breath is taken at its end
      std::size_t from = std::size_t(at * Rate), to = std::size_t((at + std::max(.03f, n.length)) * Rate);
      events.push_back({from, 2, i.channel, n.key, std::clamp(int(112 * n.strength), 8, 127)});
      events.push_back({to, 1, i.channel, n.key, 0});
      if (i.sing > 0)
        // Long notes open up, tremble, and close again.
        for (float t = 0; t < n.length; t += .04f) {
          float way = t / n.length, swell = n.length > .5f ? std::sin(way * Turn / 2) : .3f;
          std::size_t when = from + std::size_t(t * Rate);
          events.push_back({when, 0, i.channel, 11, int(96 + 28 * swell * i.sing)});
          events.push_back({when, 0, i.channel, 1, int(std::clamp((t - .22f) * 140, 0.f, 42.f) * i.sing)});
        }
    }
  std::sort(events.begin(), events.end(), [](auto& a, auto& b) {
    return std::tie(a.at, a.order, a.channel, a.a) < std::tie(b.at, b.order, b.channel, b.a);
  });
  vector<Mono> side(32, Mono(4096));
  float* out[32];
  std::size_t at = 0;
  auto advance = [&](std::size_t to) {
    while (at < to) {
      std::size_t n = std::min<std::size_t>(4096, to - at);
      for (int k = 0; k < 32; ++k)
        std::fill_n(side[std::size_t(k)].begin(), n, 0.f), out[k] = side[std::size_t(k)].data();
      fluid_synth_process(synth.get(), int(n), 0, nullptr, 32, out);
      for (std::size_t k = 0; k < score.band.size(); ++k)
        if (int c = score.band[k].channel; c >= 0)
          for (std::size_t i = 0; i < n; ++i) stems[k][at + i] = out[2 * c][i] + out[2 * c + 1][i];
      at += n;
    }
  };
  for (auto& e : events) {
    advance(std::min(e.at, frames));
    if (e.order == 2)
      fluid_synth_noteon(synth.get(), e.channel, e.a, e.b);
    else if (e.order == 1)
      fluid_synth_noteoff(synth.get(), e.channel, e.a);
    else
      fluid_synth_cc(synth.get(), e.channel, e.a, e.b);
  }
  advance(frames);
}

void Oscillate(const Instrument& i, const Note& n, Mono& stem, Random& noise) {
  float f0 = 440 * std::exp2(float(n.key - 69) / 12), phase = 0, partner = 0;
  Filter shade, colour;
  bool noisy = i.wave == "noise";
  std::size_t start = std::size_t(n.at * Rate),
              end = std::min(stem.size(), start + std::size_t((n.length + i.decay * 6) * Rate));
  for (std::size_t k = start; k < end; ++k) {
    float t = float(k - start) / Rate,
          f = f0 *
              std::exp2((i.drop * std::exp(-t / i.glide) + (i.vib > 0 ? .4f * std::sin(Turn * i.vib * t) : 0)) / 12),
          step = f / Rate;
    if ((k - start) % 64 == 0) {
      if (i.cut > 0)
        shade.Retune(Filter::LowPass(
            i.to > 0 ? i.cut * std::pow(i.to / i.cut, std::min(1.f, t / std::max(.01f, n.length))) : i.cut, .9f));
      if (noisy) colour.Retune(Filter::BandPass(f, i.index > 0 ? i.index : .9f));
    }
    phase += step;
    if (phase >= 1) phase -= std::floor(phase);
    partner += step * i.ratio;
    if (partner >= 1) partner -= std::floor(partner);
    auto edge = [&](float p) {
      p -= std::floor(p);
      return p < step       ? 2 * p / step - p * p / step / step - 1
             : p > 1 - step ? (p - 1) * (p - 1) / step / step + 2 * (p - 1) / step + 1
                            : 0;
    };  // rounds off a jump
    float fade = t < n.length ? 1 : std::exp(-(t - n.length) / i.decay), bell = std::exp(-t / (i.decay + n.length));
    float y = noisy                  ? 1.8f * colour(noise())
              : i.wave == "saw"      ? 2 * phase - 1 - edge(phase)
              : i.wave == "square"   ? (phase < .5f ? .7f : -.7f) + .7f * (edge(phase) - edge(phase + .5f))
              : i.wave == "triangle" ? 4 * std::fabs(phase - .5f) - 1
                                     : std::sin(Turn * phase + i.index * bell * std::sin(Turn * partner));
    if (i.cut > 0) y = shade(y);
    stem[k] += y * std::min(1.f, t / i.attack) * fade * n.strength * .5f;
  }
}
}  // namespace

Stereo Play(const string& folder, const string& recipe, const string& font) {
  Score score(folder, recipe);
  float end = 0;
  for (auto& n : score.notes) end = std::max(end, n.at + n.length);
  std::size_t count = std::size_t(std::lround((score.loop ? score.period : end + score.tail) * Rate)),
              frames =
                  count +
                  (score.loop ? std::size_t(std::max(0.f, end - score.period) + score.hall * 1.3f + 1.5f) * Rate : 0);
  vector<Mono> stems(score.band.size(), Mono(frames));
  Random noise;
  if (std::any_of(score.band.begin(), score.band.end(), [](auto& i) { return i.channel >= 0; }))
    Sampled(score, frames, stems, font);
  for (auto& n : score.notes)
    if (auto& i = score.band[std::size_t(n.with)]; !i.wave.empty()) Oscillate(i, n, stems[std::size_t(n.with)], noise);
  Stereo all{Mono(frames), Mono(frames)};
  Mono echo(frames);
  for (std::size_t k = 0; k < stems.size(); ++k) {
    const Instrument& i = score.band[k];
    Mono& m = stems[k];
    if (i.low > 0) {
      Filter f = Filter::HighPass(i.low);
      for (float& x : m) x = f(x);
    }
    if (i.high > 0) {
      Filter f = Filter::LowPass(i.high);
      for (float& x : m) x = f(x);
    }
    float gain = i.vol;
    if (i.mix < 1000) gain = std::pow(10.f, (i.mix - 20 - Loudness(m, m)) / 20);
    float left = std::cos((i.pan + 1) * Turn / 8), right = std::sin((i.pan + 1) * Turn / 8);
    for (std::size_t j = 0; j < frames; ++j) {
      float x = m[j] * gain;
      m[j] = x;
      all.left[j] += x * left;
      all.right[j] += x * right;
      echo[j] += x * i.room;
    }
    if (i.wide > 0) Ensemble(m, all, i.wide);
    m = {};
  }
  Reverb(echo, all, score.hall);
  if (score.loop) {
    for (std::size_t j = count; j < frames; ++j)
      all.left[j % count] += all.left[j], all.right[j % count] += all.right[j];
  }
  all.left.resize(count);
  all.right.resize(count);
  for (Mono* m : {&all.left, &all.right}) {  // a little more warmth and air, a little less nose
    Filter rumble = Filter::HighPass(28), warm = Filter::LowPass(160, .5f), air = Filter::HighPass(8500, .5f),
           nose = Filter::BandPass(2200, .5f);
    float tune = score.period > 0 ? 1 : 0;
    auto polish = [&](float x) {
      x = rumble(x);
      return x + tune * (.45f * warm(x) + .4f * air(x) - .22f * nose(x));
    };
    if (score.loop)
      for (std::size_t j = count - std::min(count, std::size_t(Rate)); j < count; ++j) polish((*m)[j]);
    for (float& x : *m) x = polish(x);
  }
  float gain = std::pow(10.f, (score.loud - Loudness(all.left, all.right)) / 20);
  for (Mono* m : {&all.left, &all.right})
    for (float& x : *m) x *= gain;
  Limit(all, std::pow(10.f, score.top / 20), score.loop);
  if (!score.loop)
    for (std::size_t j = 0, fade = std::min<std::size_t>(count, std::size_t(score.tail * Rate / 2) + 240); j < fade;
         ++j) {
      float g = float(j) / float(fade);
      all.left[count - 1 - j] *= g;
      all.right[count - 1 - j] *= g;
    }
  return all;
}

static bool Drums(const Instrument& i) {
  return i.bank == 128 || (i.channel >= 0 && i.program >= 112 && i.program < 120);
}

string Notes(const string& folder, const string& recipe) {
  Score score(folder, recipe);
  std::ostringstream out;
  out << "# " << score.tempo << " " << score.beats << " " << score.period << "\n";
  for (auto& n : score.notes)
    out << n.at << " " << n.length << " " << score.band[std::size_t(n.with)].name << " "
        << (Drums(score.band[std::size_t(n.with)]) ? -n.key : n.key) << " " << n.strength << " "
        << (n.chord.empty() ? "-" : n.chord) << "\n";
  return out.str();
}
