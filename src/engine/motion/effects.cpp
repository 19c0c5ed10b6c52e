#include "engine/motion/effects.h"
#include <algorithm>
#include <map>
#include "engine/draw/pixels.h"

namespace engine {
namespace {
struct Effects {
  std::map<std::string, Effect, std::less<>> all;
  std::string drawing;  // fx.svg
  std::map<std::string, Shared<Picture>, std::less<>> pictures;

  Effects() {
    drawing = ReadShipped("animations/fx.svg");
    for (auto& file : ListShipped("animations", ".effects")) Read(WordFile(file, ReadShipped("animations/" + file)));
  }

  void Read(const WordFile&);
};

Lasting<Effects> effects;

Track OverLife(std::initializer_list<ClipKey> keys) {
  Track track;
  track.keys = keys;
  return track;
}

// scale 0 .2 1 1
bool ReadOverLife(const WordLine& line, Track& track) {
  std::vector<ClipKey> keys;
  for (std::size_t i = 1; i < line.words.size(); i += 2) {
    ClipKey key;
    if (!ReadNumber(line.At(i), key.time) || !ReadNumber(line.At(i + 1), key.value) ||
        (!keys.empty() && key.time < keys.back().time))
      return false;
    keys.push_back(key);
  }
  if (keys.empty()) return false;
  track.keys = std::move(keys);
  return true;
}

bool ReadColours(const WordLine& line, std::vector<Colour>& colours) {
  bool good = line.words.size() > 1;
  for (std::size_t i = 1; i < line.words.size(); ++i) {
    if (Colour colour; Colour::Parse(line.words[i], colour))
      colours.push_back(colour);
    else
      good = false;
  }
  return good;
}

// A word with one number or two.
bool ReadMeasure(const WordLine& line, Emitter& emitter) {
  constexpr float kMost = 1000, kShortest = 1 / 60.f;
  constexpr std::pair<std::string_view, Between Emitter::*> kRanges[] = {{"speed", &Emitter::speed},
                                                                         {"angle", &Emitter::angle},
                                                                         {"spin", &Emitter::spin},
                                                                         {"turn", &Emitter::turn},
                                                                         {"size", &Emitter::size}};
  const std::string& word = line.At(0);
  float first = 0, second = 0;
  if (!ReadNumber(line.At(1), first)) return false;
  const bool two = ReadNumber(line.At(2), second);
  const Between range{first, two ? second : first};
  for (const auto& [name, member] : kRanges) {
    if (word != name) continue;
    emitter.*member = range;
    return true;
  }
  if (word == "burst" && two && second >= 0)
    emitter.bursts.emplace_back(first, int(std::min(second, kMost)));
  else if (word == "rate")
    emitter.rate = std::clamp(first, 0.f, kMost);
  else if (word == "max")
    emitter.max = int(std::clamp(first, 0.f, kMost));
  else if (word == "duration")
    emitter.duration = std::max(kShortest, first);
  else if (word == "life")
    emitter.life = {std::max(kShortest, range.low), std::max(kShortest, range.high)};
  else if (word == "drag")
    emitter.drag = first;
  else if (word == "ring")
    emitter.ring = first;
  else if (word == "spread")
    emitter.spread = {first, second};
  else if (word == "gravity")
    emitter.gravity = {first, second};
  else
    return false;
  return true;
}

// One of the lines after "emit". False: it does not fit.
bool ReadProperty(const WordLine& line, Emitter& emitter) {
  constexpr std::pair<std::string_view, bool Emitter::*> kFlags[] = {
      {"loop", &Emitter::loop}, {"align", &Emitter::align}, {"local", &Emitter::local}, {"glow", &Emitter::glow}};
  const std::string& word = line.At(0);
  for (const auto& [name, member] : kFlags) {
    if (word != name) continue;
    emitter.*member = true;
    return true;
  }
  if (word == "scale") return ReadOverLife(line, emitter.scale);
  if (word == "fade") return ReadOverLife(line, emitter.fade);
  if (word == "colour") return ReadColours(line, emitter.colours);
  return ReadMeasure(line, emitter);
}

void Effects::Read(const WordFile& file) {
  Effect* effect = nullptr;
  for (auto& line : file.lines) {
    const std::string& word = line.At(0);
    if (word == "effect") {
      auto [place, fresh] = all.try_emplace(line.At(1));
      if (!fresh) file.Wrong(line, "a second effect \"" + line.At(1) + "\"");
      effect = &place->second;
      effect->duration = 0;
      continue;
    }
    if (!effect) {
      file.Wrong(line, "no effect yet");
      continue;
    }
    if (word == "emit") {
      Emitter e;
      e.picture = line.At(1);
      e.scale = OverLife({{0, 1, ClipKey::step, 0}});
      e.fade = OverLife({{.6f, 1, int(Ease::linear), 0}, {1, 0, int(Ease::linear), 0}});
      if (drawing.find("<g id=\"" + e.picture + "\"") == drawing.npos)
        file.Wrong(line, "fx.svg has no \"" + e.picture + "\"");
      effect->emitters.push_back(std::move(e));
      effect->duration = std::max(effect->duration, 1.f);
      continue;
    }
    if (effect->emitters.empty()) {
      file.Wrong(line, "no emitter yet");
      continue;
    }
    if (!ReadProperty(line, effect->emitters.back())) file.Wrong(line, "\"" + word + "\" does not fit here");
  }
  for (auto& [name, e] : all)
    for (auto& emitter : e.emitters)
      e.duration = &emitter == e.emitters.data() ? emitter.duration : std::max(e.duration, emitter.duration);
}
}  // namespace

const Effect* Effect::Find(std::string_view name) {
  auto found = effects->all.find(name);
  return found == effects->all.end() ? nullptr : &found->second;
}

std::vector<std::string> Effect::All() {
  std::vector<std::string> names;
  for (auto& [name, e] : effects->all) names.push_back(name);
  return names;
}

Shared<Picture> ParticlePicture(const std::string& name) {
  if (auto made = effects->pictures.find(name); made != effects->pictures.end()) return made->second;
  const std::string& all = effects->drawing;
  Shared<Picture>& picture = effects->pictures[name];
  auto first = all.find("\n<g id=\""), at = all.find("<g id=\"" + name + "\"");
  if (at == all.npos || first == all.npos) return picture;
  constexpr int width = 128;  // 64 in the drawing; effects show them up to four times as large

  class Source final : public PixelSource {
   public:
    explicit Source(std::string s) : svg(std::move(s)) {}

    PixelWork Plan(float scale) override {
      int side = std::clamp(int(float(width) * scale + .5f), 32, 512);
      return PlanSvg(svg, {side, side});
    }

   private:
    std::string svg;
  };

  auto end = std::min(all.find("\n<g id=\"", at), all.rfind("</svg>"));
  picture = MakePicture("effect:" + name, {width, width}, {.5f, .5f},
                        std::make_unique<Source>(all.substr(0, first) + "\n" + all.substr(at, end - at) + "</svg>"));
  return picture;
}
}  // namespace engine
