#pragma once
// Sparks, smoke and confetti.
#include <span>

#include "engine/draw.h"

namespace engine {
struct Particle {                                            // places and speeds in the units of the system's object, y up
  Vec3 position, velocity; float rotation, spin, size, age, life; Colour colour;     // radians, clockwise
  int emitter;                                               // of its effect
};
class ParticleSystem : public Renderer {                     // <ParticleSystem effect="hit"/>: one component for all emitters of the effect
 public:
  FIELDS(effect, playOnEnable, duration, unscaled, startRotation, max)
  std::string effect; bool playOnEnable = true;
  float duration = 0;                                        // 0: the effect's own, set when its object is first active
  bool unscaled = false;
  float startRotation = 0;                                   // radians, clockwise: of the particles born from now on
  int max = 200;                                             // alive at once, for each emitter
  void Play(); void Stop();                                  // Stop ends the emission; living particles finish. Hiding the object clears them
  bool Playing() const; float Time() const;                  // seconds since Play
  std::span<Particle> Particles();
  void Draw(Painter&) override;
  ~ParticleSystem() override;
 protected:
  void OnCreate() override; void OnEnable() override; void OnDisable() override;
 private:
  friend struct ParticlePass;
  struct State; State* state_ = nullptr;
  State& GetState();
};
}  // namespace engine
