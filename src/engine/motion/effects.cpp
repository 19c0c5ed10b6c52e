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
    Emitter& e = effect->emitters.back();
    float numbers[2] = {};
    const bool one = ReadNumber(line.At(1), numbers[0]), two = ReadNumber(line.At(2), numbers[1]);
    const Between range{numbers[0], two ? numbers[1] : numbers[0]};
    bool good = one;
    if (word == "burst") {
      good = one && two && numbers[1] >= 0;
      if (good) e.bursts.emplace_back(numbers[0], int(std::min(numbers[1], 1000.f)));
    } else if (word == "rate")
      e.rate = std::clamp(range.low, 0.f, 1000.f);
    else if (word == "duration")
      e.duration = std::max(1 / 60.f, range.low);
    else if (word == "drag")
      e.drag = range.low;
    else if (word == "ring")
      e.ring = range.low;
    else if (word == "max")
      e.max = int(std::clamp(range.low, 0.f, 1000.f));
    else if (word == "life")
      e.life = {std::max(1 / 60.f, range.low), std::max(1 / 60.f, range.high)};
    else if (word == "speed")
      e.speed = range;
    else if (word == "angle")
      e.angle = range;
    else if (word == "spin")
      e.spin = range;
    else if (word == "turn")
      e.turn = range;
    else if (word == "size")
      e.size = range;
    else if (word == "spread")
      e.spread = {numbers[0], numbers[1]};
    else if (word == "gravity")
      e.gravity = {numbers[0], numbers[1]};
    else if (word == "scale")
      good = ReadOverLife(line, e.scale);
    else if (word == "fade")
      good = ReadOverLife(line, e.fade);
    else if (word == "loop")
      good = e.loop = true;
    else if (word == "align")
      good = e.align = true;
    else if (word == "local")
      good = e.local = true;
    else if (word == "glow")
      good = e.glow = true;
    else if (word == "colour") {
      good = line.words.size() > 1;
      for (std::size_t i = 1; i < line.words.size(); ++i) {
        Colour c;
        if (Colour::Parse(line.words[i], c))
          e.colours.push_back(c);
        else
          good = false;
      }
    } else
      good = false;
    if (!good) file.Wrong(line, "\"" + word + "\" does not fit here");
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
