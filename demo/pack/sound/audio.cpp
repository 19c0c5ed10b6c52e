#include "audio.h"
#include <opusenc.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <stdexcept>

static Filter Cooked(float b0, float b1, float b2, float a0, float a1, float a2) {
  Filter f;
  f.b0 = b0 / a0;
  f.b1 = b1 / a0;
  f.b2 = b2 / a0;
  f.a1 = a1 / a0;
  f.a2 = a2 / a0;
  return f;
}

static float Angle(float hertz) { return Turn * std::clamp(hertz, 10.f, Rate * .48f) / Rate; }

Filter Filter::LowPass(float hertz, float q) {
  float w = Angle(hertz), c = std::cos(w), a = std::sin(w) / (2 * q);
  return Cooked((1 - c) / 2, 1 - c, (1 - c) / 2, 1 + a, -2 * c, 1 - a);
}

Filter Filter::HighPass(float hertz, float q) {
  float w = Angle(hertz), c = std::cos(w), a = std::sin(w) / (2 * q);
  return Cooked((1 + c) / 2, -1 - c, (1 + c) / 2, 1 + a, -2 * c, 1 - a);
}

Filter Filter::BandPass(float hertz, float q) {
  float w = Angle(hertz), c = std::cos(w), a = std::sin(w) / (2 * q);
  return Cooked(a, 0, -a, 1 + a, -2 * c, 1 - a);
}

float Loudness(const Mono& left, const Mono& right) {
  std::size_t n = left.size(), step = Rate / 20;
  std::vector<double> slice(n / step + 1);  // energy of 50 ms each
  for (const Mono* m : {&left, &right}) {
    Filter head = Cooked(1.53512486f, -2.69169619f, 1.19839281f, 1, -1.69065929f, .73248077f),
           ear = Cooked(1, -2, 1, 1, -1.99004745f, .99007225f);
    for (std::size_t i = 0; i < n; ++i) {
      float y = ear(head((*m)[i]));
      slice[i / step] += double(y) * y;
    }
  }
  bool brief = n < 3 * Rate;
  std::size_t wide = brief ? 3 : 8;
  std::vector<double> block;
  for (std::size_t i = 0; i < slice.size(); ++i) {
    double sum = 0;
    for (std::size_t k = 0; k < wide && i + k < slice.size(); ++k) sum += slice[i + k];
    if (brief || i + wide <= slice.size()) block.push_back(sum / double(wide * step));
  }
  auto mean = [&](double gate) {
    double sum = 0;
    int count = 0;
    for (double b : block)
      if (b > gate) sum += b, ++count;
    return count ? sum / count : 1e-12;
  };
  // -70 LUFS, then 10 below the mean.
  double energy = brief ? *std::max_element(block.begin(), block.end()) : mean(mean(1.17e-7) / 10);
  return float(-.691 + 10 * std::log10(energy + 1e-12));
}

// Four points a sample, by a short sinc.
float Peak(const Stereo& s) {
  static const auto taps = [] {
    std::array<std::array<float, 12>, 3> t{};
    for (int p = 0; p < 3; ++p)
      for (int k = 0; k < 12; ++k) {
        float x = float(k) - 5 - float(p + 1) / 4, pi = Turn / 2;
        t[p][k] = std::sin(pi * x) / (pi * x) * (.5f + .5f * std::cos(pi * x / 6.5f));
      }
    return t;
  }();
  float peak = 0;
  for (const Mono* m : {&s.left, &s.right})
    for (std::size_t i = 0; i < m->size(); ++i) {
      float here = std::fabs((*m)[i]);
      peak = std::max(peak, here);
      if (here > peak * .5f && i >= 5 && i + 7 <= m->size())
        for (auto& t : taps) {
          float y = 0;
          for (std::size_t k = 0; k < 12; ++k) y += t[k] * (*m)[i - 5 + k];
          peak = std::max(peak, std::fabs(y));
        }
    }
  return peak;
}

// Eight echoes that feed each other.
void Reverb(const Mono& send, Stereo& into, float seconds) {
  constexpr int Lines = 8;
  static const int length[Lines] = {1433, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
  constexpr std::size_t Before = Rate / 50;
  std::array<Mono, Lines> line;
  std::array<float, Lines> keep{}, dark{};
  std::array<std::size_t, Lines> at{};
  for (int k = 0; k < Lines; ++k)
    line[k].assign(std::size_t(length[k]), 0), keep[k] = std::pow(10.f, -3 * float(length[k]) / Rate / seconds);
  Filter low = Filter::HighPass(180), high = Filter::LowPass(7500);
  for (std::size_t i = Before; i < into.left.size(); ++i) {
    float x = i - Before < send.size() ? high(low(send[i - Before])) : 0, y[Lines], sum = 0;
    for (int k = 0; k < Lines; ++k) {
      float out = line[k][at[k]];
      dark[k] += (out - dark[k]) * .62f;
      y[k] = dark[k] * keep[k];
      sum += y[k];
    }
    into.left[i] += (y[0] - y[2] + y[4] - y[6]) * .5f;
    into.right[i] += (y[1] - y[3] + y[5] - y[7]) * .5f;
    for (int k = 0; k < Lines; ++k) {
      line[k][at[k]] = y[k] - sum * .25f + (k & 1 ? -x : x) * .5f;
      if (++at[k] == line[k].size()) at[k] = 0;
    }
  }
}

void Ensemble(const Mono& in, Stereo& into, float level) {
  for (int side = 0; side < 2; ++side)
    for (std::size_t i = Rate / 20; i < in.size(); ++i) {
      float t = float(i) / Rate, late = (side ? 17 : 12) + 2.2f * std::sin(Turn * (side ? .43f : .61f) * t),
            at = float(late * Rate / 1000);
      std::size_t whole = std::size_t(at);
      float part = at - float(whole);
      (side ? into.right : into.left)[i] += (in[i - whole] * (1 - part) + in[i - whole - 1] * part) * level;
    }
}

void Limit(Stereo& s, float ceiling, bool loop) {
  std::size_t n = s.left.size(), ahead = Rate / 200;
  Mono want(n), low(n, 1);
  if (n < 2 * ahead) return;
  for (std::size_t i = 0; i < n; ++i)
    want[i] = std::min(1.f, ceiling / std::max(1e-9f, std::max(std::fabs(s.left[i]), std::fabs(s.right[i]))));
  std::deque<std::size_t> least;  // places of what may still be the lowest of the next 5 ms
  for (std::size_t i = 0; i < n + ahead; ++i) {
    float w = i < n || loop ? want[i % n] : 1;
    while (!least.empty() && want[least.back() % n] >= w) least.pop_back();
    least.push_back(i);
    while (least.front() + ahead < i) least.pop_front();
    if (i >= ahead) low[i - ahead] = least.front() < n || loop ? want[least.front() % n] : 1;
  }
  float gain = 1;  // a loop runs in for a second, so that both ends meet
  for (std::size_t i = loop ? n - std::min(n, std::size_t(Rate)) : 0, round = loop ? 0 : 1; round < 2;) {
    gain += (low[i] - gain) * (low[i] < gain ? .02f : .00012f);
    float g = std::min(gain, want[i]);
    if (round) s.left[i] *= g, s.right[i] *= g;
    if (++i == n) i = 0, ++round;
  }
}

std::string Opus(const Stereo& s, int channels, int bits, std::uint32_t serial) {
  std::string out;
  Mono pcm;
  pcm.reserve(s.left.size() * std::size_t(channels));
  for (std::size_t i = 0; i < s.left.size(); ++i)
    if (channels == 2)
      pcm.push_back(s.left[i]), pcm.push_back(s.right[i]);
    else
      pcm.push_back((s.left[i] + s.right[i]) / 2);
  OpusEncCallbacks write{[](void* p, const unsigned char* d, opus_int32 n) {
    static_cast<std::string*>(p)->append(reinterpret_cast<const char*>(d), std::size_t(n));
    return 0;
  }, [](void*) { return 0; }};
  OggOpusComments* comments = ope_comments_create();
  OggOpusEnc* e = ope_encoder_create_callbacks(&write, &out, comments, Rate, channels, 0, nullptr);
  if (!e) throw std::runtime_error("no Opus encoder");
  ope_encoder_ctl(e, OPUS_SET_BITRATE(bits));
  ope_encoder_ctl(e, OPE_SET_SERIALNO(serial));
  ope_encoder_write_float(e, pcm.data(), int(s.left.size()));
  ope_encoder_drain(e);
  ope_encoder_destroy(e);
  ope_comments_destroy(comments);
  return out;
}
