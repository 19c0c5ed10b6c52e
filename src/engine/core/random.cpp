// Two generators of the PCG family (XSH RR, 64 bits of state): one for rules, one for looks.
#include "engine/core/internal.h"

namespace engine {
namespace {
constexpr std::uint64_t firstRules = 0x853c49e6748fea9bull, firstLook = 0x2545f4914f6cdd1dull;
std::uint64_t rules = firstRules, look = firstLook;
bool seeded = false;

std::uint32_t Next(std::uint64_t& state) {
  const std::uint64_t s = state;
  state = s * 6364136223846793005ull + 1442695040888963407ull;
  const auto mixed = std::uint32_t(((s >> 18) ^ s) >> 27), turn = std::uint32_t(s >> 59);
  return (mixed >> turn) | (mixed << ((32 - turn) & 31));
}

int Whole(std::uint64_t& state, int low, int below) {
  if (below <= low) return low;
  return int(low + std::int64_t(std::uint64_t(Next(state)) * std::uint64_t(std::int64_t(below) - low) >> 32));
}

float Part(std::uint64_t& state, float low, float high) {
  return low + (high - low) * (float(Next(state) >> 8) / 16777215.0f);
}

void SeedState(std::uint64_t& state, std::uint64_t seed) {
  state = 0;
  Next(state);
  state += seed;
  Next(state);
}
}  // namespace

void Random::Seed(std::uint32_t seed) {
  SeedState(rules, seed);
  seeded = true;
}

int Random::Int(int low, int below) { return Whole(rules, low, below); }

float Random::Float(float low, float high) { return Part(rules, low, high); }

int Random::LookInt(int low, int below) { return Whole(look, low, below); }

float Random::LookFloat(float low, float high) { return Part(look, low, high); }

void Core::ResetRandom() {
  rules = firstRules;
  look = firstLook;
  seeded = false;
}

// Every player's start is another one, unless somebody chose a seed.
void Core::SeedFromClock(std::uint64_t time) {
  if (!seeded) SeedState(rules, time);
  SeedState(look, ~time);
}
}  // namespace engine
