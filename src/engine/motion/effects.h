#pragma once
// What particle systems play: resources/animations/*.effects, and the white pictures of fx.svg that they tint. The
// format:
//   effect hit
//   emit ring                             a picture; the lines after it describe this emitter
//   burst 0 6                             at 0 s, six of them; "rate 16": so many a second
//   life .35 .5                           two numbers: a random value between
//   colour #ffd23f #ffffff                one of these
// More words: duration, loop, speed, angle, spread, ring, turn, spin, size, gravity, drag, scale and fade (over life:
// fraction, factor), max, align (turned along its flight), local (moves with the object), glow (added light). Canvas
// units, seconds, degrees; y up.
#include "engine/motion/clips.h"

namespace engine {
struct Between {
  float low = 0, high = 0;

  float Pick() const { return low == high ? low : Random::LookFloat(low, high); }
};

struct Emitter {
  std::string picture;
  std::vector<std::pair<float, int>> bursts;  // seconds, how many
  float rate = 0, duration = 1, drag = 0, ring = 0;
  Between life{.5f, .5f}, speed, angle{0, 360}, spin, turn, size{32, 32};
  Vec2 spread, gravity;
  int max = 200;
  bool loop = false, align = false, local = false, glow = false;
  Track scale, fade;
  std::vector<Colour> colours;
};

struct Effect {
  std::vector<Emitter> emitters;
  float duration = 1;  // of its longest emitter

  // Null when there is none.
  static const Effect* Find(std::string_view name);

  static std::vector<std::string> All();
};

// None when fx.svg has no such group.
Shared<Picture> ParticlePicture(const std::string& name);
}  // namespace engine
