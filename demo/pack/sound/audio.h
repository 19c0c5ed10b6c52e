#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Samples at 48,000 a second and what one does to them between an instrument and a sound file.
constexpr int Rate = 48000;
constexpr float Turn = 6.2831853f;
using Mono = std::vector<float>;

struct Stereo {
  Mono left, right;
};

// The same sound in every build.
struct Random {
  std::uint32_t state = 1;

  float operator()() {
    state = state * 1664525u + 1013904223u;
    return float(std::int32_t(state)) * 4.6566e-10f;
  }  // -1 .. 1
};

// One pair of poles and zeros.
struct Filter {
  float b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0, s1 = 0, s2 = 0;

  float operator()(float x) {
    float y = b0 * x + s1;
    s1 = b1 * x - a1 * y + s2;
    s2 = b2 * x - a2 * y;
    return y;
  }

  static Filter LowPass(float hertz, float q = .707f), HighPass(float hertz, float q = .707f),
      BandPass(float hertz, float q);

  void Retune(const Filter& f) {
    b0 = f.b0;
    b1 = f.b1;
    b2 = f.b2;
    a1 = f.a1;
    a2 = f.a2;
  }
};

// Loudness as people hear it, in LUFS (ITU-R BS.1770). Sounds under three seconds count by their loudest 150 ms.
float Loudness(const Mono& left, const Mono& right);

// Between the samples too.
float Peak(const Stereo&);

// A hall; `into` must be as long as its echo shall last.
void Reverb(const Mono& send, Stereo& into, float seconds);

// Many players instead of one.
void Ensemble(const Mono& in, Stereo& into, float level);

// Looks ahead 5 ms and turns the level down, never clips.
void Limit(Stereo&, float ceiling, bool loop);

// An Ogg file, exact to the sample.
std::string Opus(const Stereo&, int channels, int bitsPerSecond, std::uint32_t serial);
