#include "engine/motion.h"

namespace engine {
REGISTER(ParticleSystem, Renderer, Play, Stop)

void ParticleSystem::Play() {}
void ParticleSystem::Stop() {}
bool ParticleSystem::Playing() const { return false; }
float ParticleSystem::Time() const { return 0; }
std::span<Particle> ParticleSystem::Particles() { return {}; }
void ParticleSystem::Draw(Painter&) {}
}  // namespace engine
