// Particle systems: a few hundred small pictures, each for a moment.
#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include "engine/draw/batch.h"
#include "engine/motion/effects.h"

namespace engine {
REGISTER(ParticleSystem, Renderer, Play, Stop)

namespace {
constexpr float radian = std::numbers::pi_v<float> / 180;
Lasting<std::vector<Ref<ParticleSystem>>> systems;
}  // namespace

struct ParticleSystem::State {
  std::string name;  // of the effect below
  const Effect* effect = nullptr;
  std::vector<Particle> particles;
  std::vector<float> owed;  // of each emitter with a rate: parts of a particle
  bool emitting = false;
  float time = 0;  // since Play
  Pose last;       // of the object: what does not move along stays in the world
  bool placed = false;
};

ParticleSystem::~ParticleSystem() { delete state_; }

ParticleSystem::State& ParticleSystem::GetState() {
  if (!state_) state_ = new State;
  if (state_->name != effect) {
    state_->name = effect;
    state_->effect = Effect::Find(effect);
    state_->particles.clear();
    static Lasting<std::set<std::string>> said;
    if (!state_->effect && !effect.empty() && said->insert(effect).second) Log::Error("no effect \"" + effect + "\"");
    state_->owed.assign(state_->effect ? state_->effect->emitters.size() : 0, 0);
    if (state_->effect && duration <= 0) duration = state_->effect->duration;
  }
  return *state_;
}

void ParticleSystem::OnCreate() {
  systems->push_back(*this);
  GetState();
}

void ParticleSystem::OnEnable() {
  if (playOnEnable) Play();
}

void ParticleSystem::OnDisable() {
  State& s = GetState();
  s.particles.clear();
  s.emitting = s.placed = false;
}

void ParticleSystem::Play() {
  State& s = GetState();
  if (s.emitting) return;
  s.emitting = true;
  s.time = 0;
  std::fill(s.owed.begin(), s.owed.end(), 0.f);
}

void ParticleSystem::Stop() { GetState().emitting = false; }

bool ParticleSystem::Playing() const { return state_ && (state_->emitting || !state_->particles.empty()); }

float ParticleSystem::Time() const { return state_ ? state_->time : 0; }

std::span<Particle> ParticleSystem::Particles() { return GetState().particles; }

struct ParticlePass {
  using State = ParticleSystem::State;

  static void Bear(const ParticleSystem& p, State& s, int emitter, float unit) {
    const Emitter& e = s.effect->emitters[std::size_t(emitter)];
    if (std::count_if(s.particles.begin(), s.particles.end(), [&](auto& q) { return q.emitter == emitter; }) >=
        std::min(e.max, p.max))
      return;
    const float angle = e.angle.Pick() * radian, speed = e.speed.Pick() * unit;
    const Vec2 way(std::cos(angle), std::sin(angle));
    Particle q;
    q.position = way * (e.ring * unit) +
                 Vec2(Between{-e.spread.x, e.spread.x}.Pick(), Between{-e.spread.y, e.spread.y}.Pick()) * unit;
    q.velocity = way * speed;
    q.rotation = p.startRotation - e.turn.Pick() * radian;
    q.spin = -e.spin.Pick() * radian;
    q.size = e.size.Pick() * unit;
    q.age = 0;
    q.life = e.life.Pick();
    q.colour = e.colours.empty() ? Colour() : e.colours[std::size_t(Random::LookInt(0, int(e.colours.size())))];
    q.emitter = emitter;
    s.particles.push_back(q);
  }

  // The emission between two moments of the system.
  static void Emit(const ParticleSystem& p, State& s, float from, float to, float unit) {
    bool more = false;
    for (std::size_t i = 0; i < s.effect->emitters.size(); ++i) {
      const Emitter& e = s.effect->emitters[i];
      // The field stretches the whole effect.
      const float length = e.duration == s.effect->duration ? std::max(p.duration, 1 / 60.f) : e.duration;
      more |= e.loop || to < length;
      if (!e.loop && from >= length) continue;
      const float round = e.loop ? std::floor(from / length) * length : 0;
      for (auto& [time, count] : e.bursts)
        for (float at = round + time; at < to; at += length) {
          if (at >= from)
            for (int n = 0; n < count; ++n) Bear(p, s, int(i), unit);
          if (!e.loop) break;
        }
      for (s.owed[i] += e.rate * ((e.loop ? to : std::min(to, length)) - from); s.owed[i] >= 1; --s.owed[i])
        Bear(p, s, int(i), unit);
    }
    s.emitting = more;
  }

  static void Step(ParticleSystem& p) {
    State& s = p.GetState();
    if (!s.effect) {
      s.emitting = false;
      return;
    }
    const float delta = p.unscaled ? std::min(Clock::unscaledDelta, Clock::maxDelta) : Clock::delta;
    const float unit = p.GetObject().GetAbove<Canvas>() ? 1 : .01f;
    const Pose now = p.GetObject().World();
    if (s.placed && !s.particles.empty() && now.scale.x != 0 && now.scale.y != 0 &&
        (!(now.position == s.last.position) || !(now.scale == s.last.scale)))
      for (auto& q : s.particles)
        if (!s.effect->emitters[std::size_t(q.emitter)].local) {
          const Vec3 away = now.rotation.Inverse()((s.last * Pose{q.position, {}, {1, 1, 1}}).position - now.position);
          q.position = {away.x / now.scale.x, away.y / now.scale.y, now.scale.z != 0 ? away.z / now.scale.z : 0};
        }
    s.last = now;
    s.placed = true;

    for (auto& q : s.particles) {
      const Emitter& e = s.effect->emitters[std::size_t(q.emitter)];
      q.age += delta;
      q.velocity += Vec3(e.gravity) * (unit * delta);
      q.velocity = q.velocity * std::exp(-e.drag * delta);
      q.position += q.velocity * delta;
      q.rotation += q.spin * delta;
    }
    std::erase_if(s.particles, [](auto& q) { return q.age >= q.life; });
    if (s.emitting) Emit(p, s, s.time, s.time + delta, unit);
    s.time += delta;
  }

  static void Run() {
    std::erase_if(*systems, [](auto& p) { return !p; });
    for (auto& p : *systems)
      if (p->Running()) Step(*p);
  }
};

static const Loop::Hook moveParticles(Phase::Animate, &ParticlePass::Run, 20);  // after the followers

void ParticleSystem::Draw(Painter& painter) {
  State& s = GetState();
  if (!s.effect) return;
  for (std::size_t i = 0; i < s.effect->emitters.size(); ++i) {
    const Emitter& e = s.effect->emitters[i];
    Shared<Picture> picture;
    for (auto& q : s.particles) {
      if (q.emitter != int(i)) continue;
      if (!picture && !(picture = ParticlePicture(e.picture))) break;
      const float part = q.age / q.life, half = q.size * e.scale.At(part) / 2;
      const float angle = e.align ? std::atan2(q.velocity.y, q.velocity.x) : -q.rotation;
      const Vec2 along = Vec2(std::cos(angle), std::sin(angle)) * half, up(-along.y, along.x), at(q.position);
      const Colour colour = q.colour.WithAlpha(q.colour.a * std::clamp(e.fade.At(part), 0.f, 1.f));
      if (half > 0 && colour.a > 0)
        painter.Draw(*picture, {at - along - up, at - along + up, at + along + up, at + along - up}, material.Get(),
                     colour, e.glow ? 1.f : 0.f);
    }
  }
}
}  // namespace engine
