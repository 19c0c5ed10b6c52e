// Contact sheets of what moves: the quickest way to judge a new hero, a motion or an effect. Needs no window.
//   figures 701_A001,folun wait,attack:.45 out.png     heroes × moments; a moment is a part of the motion's length
//   figures all normal out.png                         the whole cast, or all whose name begins so: "7*", "*_B001"
//   figures effects hit,tap out.png                    effects × time
// Options:
//   --cell 250   pixels of a cell
//   --prop       with what the hero holds, also outside of battles
//   --half       pictures as in battle and park
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstring>
#include "engine/core.h"
#include "engine/data.h"
#include "engine/motion/effects.h"
#include "engine/motion/figure_body.h"
using namespace engine;

namespace {
using Texts = std::vector<std::string>;

// Names that fit the patterns, in the order of all.
Texts Choose(const std::string& patterns, const Texts& all) {
  Texts chosen;
  for (auto& pattern : SplitText(patterns, ',')) {
    auto star = pattern.find('*');
    if (pattern == "all" || star != pattern.npos) {
      const std::string head = pattern == "all" ? "" : pattern.substr(0, star),
                        tail = star == pattern.npos ? "" : pattern.substr(star + 1);
      for (auto& name : all)
        if (name.starts_with(head) && name.ends_with(tail)) chosen.push_back(name);
    } else
      chosen.push_back(pattern);
  }
  return chosen;
}

// Cells from the top left; a cell is 2.8 world units wide and high.
struct Sheet {
  static constexpr float units = 2.8f;
  int columns, rows, cell;
  Ref<Object> labels;
  Colour ink = "#3b2338";

  Sheet(int c, int r, int pixels) : columns(c), rows(r), cell(pixels) {
    Screen::Open({columns * cell, rows * cell}, true);
    auto camera = Object::Create("Camera")->Add<Camera>();
    camera->GetObject().SetPosition({0, 0, -10});
    camera->size = units * float(rows) / 2;
    camera->clear = true;
    camera->background = "#dff1fb";
    labels = Object::Create("Labels");
    labels->Add<Rect>();
    labels->Add<Canvas>();
  }

  Vec3 Place(int column, int row) const {
    return {(float(column) + .5f - float(columns) / 2) * units, (float(rows) / 2 - float(row) - .88f) * units, 0};
  }

  void Label(int column, int row, const std::string& text) {
    auto o = Object::Create("Label", labels);
    auto rect = o->Add<Rect>();
    rect->size = {float(cell), 24};
    rect->pos = {(float(column) + .5f - float(columns) / 2) * float(cell),
                 (float(rows) / 2 - float(row)) * float(cell) - 14};
    auto label = o->Add<Text>();
    label->text = text;
    label->size = 15;
    label->colour = ink;
  }
};

void DrawCast(const Texts& heroes, const Texts& moments, int cell, bool prop, bool half) {
  const bool wrap = moments.size() == 1;  // one motion: fill a square
  const int columns = wrap ? std::max(1, int(std::ceil(std::sqrt(double(heroes.size()) * 1.4)))) : int(moments.size());
  Sheet sheet(columns, wrap ? int(heroes.size() + std::size_t(columns) - 1) / columns : int(heroes.size()), cell);
  for (std::size_t h = 0; h < heroes.size(); ++h)
    for (std::size_t m = 0; m < moments.size(); ++m) {
      const int column = wrap ? int(h) % columns : int(m), row = wrap ? int(h) / columns : int(h);
      const auto colon = moments[m].find(':');
      const std::string motion = moments[m].substr(0, colon);
      float time = 0;
      if (colon != std::string::npos) ReadNumber(moments[m].substr(colon + 1), time);
      constexpr std::string_view fights[] = {"wait",  "run",          "attack",         "attack2", "damage", "damage2",
                                             "stand", "skill_attack", "skill_recovery", "dead",    "win"};
      auto o = Object::Create(heroes[h]);
      o->SetPosition(sheet.Place(column, row));
      auto figure = o->Add<Figure>();
      figure->hero = heroes[h];
      figure->half = half;
      if (!prop && std::find(std::begin(fights), std::end(fights), motion) == std::end(fights))
        figure->without = "prop_n";
      figure->SetColour("shadow", {0, 0, 0, .5f});
      auto animator = o->Add<Animator>();
      animator->speed = 0;
      animator->Play(motion, 0, time);
      sheet.Label(column, row, wrap ? heroes[h] : row == 0 ? moments[m] : column == 0 ? heroes[h] : "");
    }
}

// Each column begins when its moment before the end has come.
void DrawEffects(const Texts& effects, int cell) {
  constexpr float times[] = {.05f, .15f, .3f, .5f, .8f, 1.2f}, length = 1.25f;
  Sheet sheet(int(std::size(times)), int(effects.size()), cell);
  Find<Camera>()->background = "#4a5078";
  sheet.ink = "white";
  for (std::size_t e = 0; e < effects.size(); ++e)
    for (int t = 0; t < sheet.columns; ++t) {
      auto o = Object::Create(effects[e]);
      o->SetPosition(sheet.Place(t, int(e)) + Vec3{0, .9f, 0});
      o->SetLocalScale({.6f, .6f, 1});
      auto particles = o->Add<ParticleSystem>();
      particles->effect = effects[e];
      particles->Stop();
      particles->After(length - times[t], {particles, &ParticleSystem::Play});
      if (t == 0) sheet.Label(t, int(e), effects[e]);
    }
  for (int frame = 0; frame < int(length * 60); ++frame) Loop::Step(1 / 60.0);
}
}  // namespace

int main(int count, char** words) {
  Texts plain;
  int cell = 250;
  bool prop = false, half = false;
  for (int i = 1; i < count; ++i) {
    if (!std::strcmp(words[i], "--cell") && i + 1 < count)
      cell = std::clamp(std::atoi(words[++i]), 40, 1000);
    else if (!std::strcmp(words[i], "--prop"))
      prop = true;
    else if (!std::strcmp(words[i], "--half"))
      half = true;
    else
      plain.emplace_back(words[i]);
  }
  if (plain.size() != 3) {
    std::fprintf(stderr,
                 "figures HERO,… MOTION[:PART],… OUT.png   or   figures effects NAME,… OUT.png     [--cell PIXELS] "
                 "[--prop] [--half]\n");
    return 2;
  }
  if (plain[0] == "effects")
    DrawEffects(Choose(plain[1], Effect::All()), cell);
  else {
    DrawCast(Choose(plain[0], Hero::All()), SplitText(plain[1], ','), cell, prop, half);
    Loop::Step(1 / 60.0);
  }
  if (!Screen::Save(plain[2])) {
    std::fprintf(stderr, "%s could not be written\n", plain[2].c_str());
    return 1;
  }
  return 0;
}
