#include "voice.h"
#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <cstring>
#include <map>

namespace {
// The first three resonances in Hz.
using Mouth = std::array<float, 3>;
const std::map<char, Mouth> Vowels{{'a', {780, 1250, 2650}},
                                   {'i', {300, 2250, 3050}},
                                   {'u', {340, 1250, 2350}},
                                   {'e', {480, 1950, 2650}},
                                   {'o', {470, 830, 2600}}};

struct Sound {
  Mouth mouth;
  float seconds, voiced, air, airHertz, airWidth;
  bool mora;
};  // one step of the tongue

struct Resonance {
  float a = 0, b = 0, c = 0, y1 = 0, y2 = 0;

  void Tune(float hertz, float width) {
    float r = std::exp(-Turn / 2 * width / Rate);
    c = -r * r;
    b = 2 * r * std::cos(Turn * std::min(hertz, 20000.f) / Rate);
    a = 1 - b - c;
  }

  float operator()(float x) {
    float y = a * x + b * y1 + c * y2;
    y2 = y1;
    y1 = y;
    return y;
  }
};

std::vector<Sound> Read(const std::string& text) {
  std::vector<Sound> out;
  Mouth last = Vowels.at('a');
  auto next = [&](std::size_t i) {
    for (; i < text.size(); ++i)
      if (auto v = Vowels.find(char(std::tolower(text[i]))); v != Vowels.end()) return v->second;
    return last;
  };
  for (std::size_t i = 0; i < text.size(); ++i) {
    char c = char(std::tolower(text[i])), after = i + 1 < text.size() ? char(std::tolower(text[i + 1])) : ' ';
    Mouth to = next(i);
    auto say = [&](float seconds, float voiced, float air = 0, float hertz = 2000, float width = 1, bool mora = false) {
      out.push_back({to, seconds, voiced, air, hertz, width, mora});
    };
    if (auto v = Vowels.find(c); v != Vowels.end()) {
      last = v->second;
      say(.098f, 1, 0, 0, 1, true);
    } else if (c == '~')
      to = last, say(.13f, .95f);
    else if (c == ' ')
      to = last, say(.012f, .55f);
    else if (c == ',')
      to = last, say(.16f, 0);
    else if (c == 'n' && !std::strchr("aiueoy", after))
      to = {270, 1150, 2300}, say(.085f, .55f, 0, 0, 1, true);
    else if (c == after && std::strchr("kstpc", c))
      say(.075f, 0);  // the held breath of a small "tsu"
    else if (std::strchr("nm", c))
      to = {260, c == 'm' ? 950.f : 1500.f, 2300}, say(.05f, .5f);
    else if (c == 's' || c == 'c' || c == 'j' || c == 'z') {
      bool soft = after == 'h' || c == 'j' || c == 'c', hard = c == 'c' || c == 'j';
      if (hard) say(.03f, c == 'j' ? .25f : 0);
      say(hard ? .045f : .07f, c == 'z' || c == 'j' ? .45f : .03f, soft ? .34f : .26f, soft ? 3300 : 6300,
          soft ? 1.6f : 2.2f);
      if (after == 'h') ++i;
    } else if (c == 't' && after == 's')
      say(.035f, 0), say(.05f, 0, .26f, 6000, 2), ++i;
    else if (std::strchr("kpt", c))
      say(.042f, 0),
          say(.014f, 0, .5f,
              c == 'k'   ? 1900.f
              : c == 'p' ? 800.f
                         : 4200.f,
              1.2f),
          say(.012f, .3f, .08f, 1500, .6f);
    else if (std::strchr("gbd", c))
      say(.032f, .16f), say(.008f, .5f, .2f, c == 'g' ? 1700.f : c == 'b' ? 700.f : 3600.f, 1);
    else if (c == 'h' || c == 'f')
      say(.05f, .12f, .2f, c == 'f' ? 1100.f : to[1], .7f);
    else if (c == 'r')
      to[2] = 1900, say(.022f, .32f);
    else if (c == 'y')
      to = Vowels.at('i'), say(.035f, .75f);
    else if (c == 'w')
      to = Vowels.at('u'), say(.035f, .7f);
  }
  return out;
}
}  // namespace

Mono Speak(const Voice& who, const std::string& text) {
  std::vector<Sound> sounds = Read(text);
  int morae = 0;
  for (auto& s : sounds) morae += s.mora;
  bool asks = text.find('?') != std::string::npos, calls = text.find('!') != std::string::npos;
  float shout = 0;
  for (char c : text) shout += std::isupper(static_cast<unsigned char>(c)) ? 1.f / float(text.size()) : 0;
  Random noise, taste;
  for (char c : text) taste.state = taste.state * 31 + std::uint32_t(c);
  taste.state += std::uint32_t(who.id) * 977u;
  taste();
  // A melody for the sentence: up after the first mora, hopping down to the end; a question climbs at last.
  std::vector<float> tune;
  for (int i = 0; i < morae; ++i) {
    float way = morae > 1 ? float(i) / float(morae - 1) : 1, hop = (i & 1 ? .35f : -.1f) + .35f * taste();
    tune.push_back(who.lilt * ((i == 0 ? -.35f : .55f - 1.1f * way) + hop) + (calls ? 1.5f + 2 * (1 - way) : 0) +
                   (asks && i + 2 > morae ? (i + 1 == morae ? 6.f : 1.f) : 0) + 4 * shout);
  }
  Mono out;
  std::array<Resonance, 5> tract;
  Resonance air;
  Mouth now = sounds.empty() ? Vowels.at('a') : sounds[0].mouth;
  float phase = 0, voiced = 0, blow = 0, f0 = who.pitch * .94f, tilt = 0, flutter = 0;
  int mora = -1;
  Filter clean = Filter::HighPass(110), warm = Filter::LowPass(9500), bright = Filter::HighPass(1700, .5f);
  float speed = who.pace * (calls ? 1.08f : 1);
  auto sing = [&](const Sound& s, float seconds, float fall) {  // fall: how much quieter it ends than it began
    float stress = s.voiced * (1 + .1f * taste());
    for (int all = int(seconds * Rate), k = all; k > 0; --k) {
      if (k % 32 == 0) {  // the tongue moves slower than the sound
        for (std::size_t j = 0; j < 3; ++j) now[j] += (s.mouth[j] - now[j]) * .055f;
        for (std::size_t j = 0; j < 5; ++j)
          tract[j].Tune((j < 3    ? now[j]
                         : j == 3 ? 3500.f
                                  : 4500.f) *
                            who.size,
                        (j == 0   ? 65.f
                         : j == 1 ? 90.f
                         : j == 2 ? 140.f
                                  : 240.f) *
                            (1 + who.breath));
        air.Tune(s.airHertz * (s.airHertz > 3000 ? 1 : who.size), 500 * s.airWidth);
        flutter += (noise() - flutter) * .08f;
        float semitones = mora < 0 ? -2 : tune[std::size_t(mora)];
        f0 += (who.pitch * std::exp2(semitones / 12) - f0) * .022f;
      }
      voiced += (stress * (1 - fall * (1 - float(k) / float(all))) - voiced) * .0034f;
      blow += (s.air - blow) * .006f;
      float t = float(out.size()) / Rate, step = f0 * (1 + .012f * std::sin(Turn * 5.6f * t) + .012f * flutter) / Rate;
      phase += step;
      if (phase >= 1) phase -= 1;
      constexpr float Open = .62f;
      float x = phase / Open, flow = x < 1 ? 2 * x - 3 * x * x : 0;  // the vocal cords open, then clap shut
      if (float d = (phase - Open) / step; d >= 0 && d < 1)
        flow -= (1 - d) * (1 - d) / 2;
      else if (d < 0 && d > -1)
        flow += (1 + d) * (1 + d) / 2;
      float hiss = noise(), y = (flow * (1 + who.rough * .5f * std::sin(Turn * f0 * .5f * t)) +
                                 hiss * who.breath * (x < 1 ? .5f : .15f)) *
                                voiced;
      tilt += (y - tilt) * (.5f + .3f * shout);
      y = tilt;
      for (auto& r : tract) y = r(y);
      y = y * 1.6f + 1.7f * bright(y) + air(hiss) * blow * .55f;
      out.push_back(warm(clean(y)));
    }
  };
  for (std::size_t i = 0; i < sounds.size(); ++i) {
    if (sounds[i].mora) ++mora;
    bool last = sounds[i].mora && mora + 1 == morae;
    sing(sounds[i], sounds[i].seconds / speed * (last ? 1.7f : 1 + .12f * taste()),
         last             ? .55f
         : sounds[i].mora ? .18f
                          : 0);
  }
  sing({now, .09f, 0, 0, 1000, 1, false}, .09f, 0);
  return out;
}
