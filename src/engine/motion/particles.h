#pragma once
// Sparks, smoke and confetti.
#include <span>

#include "engine/draw.h"

namespace engine {
// Places and speeds in the units of the system's object, y up.
struct Particle {
  Vec3 position, velocity;
  float rotation, spin;  // radians, clockwise
  float size, age, life;
  Colour colour;
  int emitter;  // of its effect
};

// <ParticleSystem effect="hit"/>: one component for all emitters of the effect.
class ParticleSystem : public Renderer {
 public:
  FIELDS(effect, playOnEnable, duration, unscaled, startRotation, max)
  std::string effect;
  bool playOnEnable = true;
  float duration = 0;  // 0: the effect's own, set when its object is first active
  bool unscaled = false;
  float startRotation = 0;  // radians, clockwise: of the particles born from now on
  int max = 200;            // alive at once, for each emitter

  // Stop ends the emission; living particles finish. Hiding the object clears them.
  void Play();
  void Stop();

  bool Playing() const;

  // Seconds since Play.
  float Time() const;

  std::span<Particle> Particles();
  void Draw(Painter&) override;
  ~ParticleSystem() override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend struct ParticlePass;
  struct State;
  State* state_ = nullptr;
  State& GetState();
};
}  // namespace engine
