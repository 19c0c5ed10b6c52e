// Named curves, value tweens, shakes and pushes, and Curve.
#include <charconv>
#include <numbers>
#include "engine/motion.h"
#include "engine/motion/spline.h"

namespace engine {
// ---- the 33 named curves --------------------------------------------------------------------------------------------
namespace {
constexpr float pi = std::numbers::pi_v<float>;

// Quad, cubic, quart, quint, sine, expo, circ.
float InShape(int family, float x) {
  switch (family) {
    case 0: return x * x;
    case 1: return x * x * x;
    case 2: return x * x * x * x;
    case 3: return x * x * x * x * x;
    case 4: return 1 - std::cos(x * pi / 2);
    case 5: return std::exp2(10 * (x - 1));  // 1/1024 at 0: no special case at the ends
    default: return 1 - std::sqrt(std::max(0.f, 1 - x * x));
  }
}

float OutBounce(float x) {
  constexpr float steep = 7.5625f, width = 2.75f;
  if (x < 1 / width) return steep * x * x;
  if (x < 2 / width) {
    x -= 1.5f / width;
    return steep * x * x + .75f;
  }
  if (x < 2.5f / width) {
    x -= 2.25f / width;
    return steep * x * x + .9375f;
  }
  x -= 2.625f / width;
  return steep * x * x + .984375f;
}

float InBack(float x, float overshoot) { return x * x * ((overshoot + 1) * x - overshoot); }

float ElasticWave(float x) { return std::sin((x - .075f) * 2 * pi / .3f); }
}  // namespace

float Eased(Ease ease, float v) {
  if (int(ease) >= 0 && ease < Ease::linear) {  // seven families of three: in, out, in and out
    int family = int(ease) / 3;
    switch (int(ease) % 3) {
      case 0: return InShape(family, v);
      case 1: return 1 - InShape(family, 1 - v);
      default: return v < .5f ? InShape(family, 2 * v) / 2 : 1 - InShape(family, 2 - 2 * v) / 2;
    }
  }
  constexpr float over = 1.70158f, overBoth = over * 1.525f;
  switch (ease) {
    case Ease::spring:
      v = std::clamp(v, 0.f, 1.f);
      return (std::sin(v * pi * (.2f + 2.5f * v * v * v)) * std::pow(1 - v, 2.2f) + v) * (1 + 1.2f * (1 - v));
    case Ease::easeInBounce: return 1 - OutBounce(1 - v);
    case Ease::easeOutBounce: return OutBounce(v);
    case Ease::easeInOutBounce: return v < .5f ? (1 - OutBounce(1 - 2 * v)) / 2 : (1 + OutBounce(2 * v - 1)) / 2;
    case Ease::easeInBack: return InBack(v, over);
    case Ease::easeOutBack: return 1 - InBack(1 - v, over);
    case Ease::easeInOutBack: return v < .5f ? InBack(2 * v, overBoth) / 2 : 1 - InBack(2 - 2 * v, overBoth) / 2;
    case Ease::easeInElastic: return v == 0 || v == 1 ? v : -std::exp2(10 * (v - 1)) * ElasticWave(v - 1);
    case Ease::easeOutElastic: return v == 0 || v == 1 ? v : std::exp2(-10 * v) * ElasticWave(v) + 1;
    case Ease::easeInOutElastic: {
      if (v == 0 || v == 1) return v;
      float u = 2 * v - 1;
      return v < .5f ? -.5f * std::exp2(10 * u) * ElasticWave(u) : .5f * std::exp2(-10 * u) * ElasticWave(u) + 1;
    }
    case Ease::punch: return v == 0 || v == 1 ? 0 : std::exp2(-10 * v) * std::sin(v * 2 * pi / .3f);
    default: return std::clamp(v, 0.f, 1.f);  // linear, and whatever is none of them
  }
}

// ---- tweens ---------------------------------------------------------------------------------------------------------
namespace {
double Now(Timing t) {
  return t == Timing::Game ? Clock::time : t == Timing::Unscaled ? Clock::unscaledTime : Clock::realTime;
}

// A share of an object's push. Leaving the block, however that happens, takes it away again.
class Push {
 public:
  explicit Push(Ref<Object> o) : object_(o) {}

  ~Push() {
    if (!object_) return;
    Set({});
    Vec2& rest = object_->motion.push;  // adding and taking away leaves rounding errors behind
    if (std::abs(rest.x) < 1e-4f) rest.x = 0;
    if (std::abs(rest.y) < 1e-4f) rest.y = 0;
  }

  Push(const Push&) = delete;

  void Set(Vec2 v) {
    object_->motion.push += v - mine_;
    mine_ = v;
  }

  explicit operator bool() const { return bool(object_); }

 private:
  Ref<Object> object_;
  Vec2 mine_;
};

constexpr double hair = 1e-5;  // frames that add up to the length count as having reached it
}  // namespace

Task Tween(float from, float to, float seconds, Ease ease, Callback<void(float)> step, Callback<void()> done,
           Timing timing) {
  const double start = Now(timing);
  for (;;) {
    co_await NextFrame();
    double passed = Now(timing) - start;
    if (passed >= double(seconds) - hair) break;
    step(from + (to - from) * Eased(ease, float(passed / double(seconds))));
  }
  step(ease == Ease::punch ? from : to);
  done();
}

Task ShakeObject(Ref<Object> object, Vec2 amount, float seconds) {
  Push push(object);
  const double start = Clock::time;
  for (;;) {
    double passed = Clock::time - start;
    if (!push || passed >= double(seconds) - hair) co_return;
    float left = 1 - float(passed / double(seconds));
    push.Set({Random::LookFloat(-amount.x, amount.x) * left, Random::LookFloat(-amount.y, amount.y) * left});
    co_await NextFrame();
  }
}

Task PushAndBack(Ref<Object> object, Vec2 by, float seconds, Callback<void()> leg) {
  Push push(object);
  const double start = Clock::time, half = double(seconds) / 2;
  for (int legs = 0; legs < 2;) {
    co_await NextFrame();
    if (!push) co_return;
    double passed = Clock::time - start;
    bool there = passed >= half - hair, back = passed >= 2 * half - hair;
    float way = half <= 0 ? 0 : float(passed / half);
    push.Set(back ? Vec2() : by * Eased(Ease::easeInOutSine, way <= 1 ? way : 2 - way));
    if (there && legs == 0) {
      legs = 1;
      leg();
    }
    if (back && legs == 1) {
      legs = 2;
      leg();
    }
  }
}

// ---- Curve ----------------------------------------------------------------------------------------------------------
float Curve::At(float t) const {
  if (keys.empty()) return 0;
  if (!(t > keys.front().time)) return keys.front().value;
  if (t >= keys.back().time) return keys.back().value;
  std::size_t i = 1;
  while (keys[i].time <= t) ++i;
  auto rise = [&](std::size_t k) {
    return (keys[k + 1].value - keys[k].value) / std::max(1e-6f, keys[k + 1].time - keys[k].time);
  };
  auto slope = [&](std::size_t k) { return k == 0 || k + 1 == keys.size() ? 0 : SplineSlope(rise(k - 1), rise(k)); };
  const Key &a = keys[i - 1], &b = keys[i];
  float length = b.time - a.time;
  return SplineAt(a.value, slope(i - 1), b.value, slope(i), length, (t - a.time) / length);
}

void Curve::Move(int key, float time, float value) {
  if (key < 0 || key >= int(keys.size())) return;
  keys[std::size_t(key)] = {time, value};
  std::stable_sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) { return a.time < b.time; });
}

bool Curve::Parse(std::string_view text, Curve& to) {
  std::vector<Key> keys;
  while (!text.empty()) {
    std::string_view pair = text.substr(0, text.find(','));
    text.remove_prefix(std::min(text.size(), pair.size() + 1));
    float numbers[2];
    for (float& n : numbers) {
      while (!pair.empty() && pair[0] == ' ') pair.remove_prefix(1);
      auto [end, error] = std::from_chars(pair.data(), pair.data() + pair.size(), n);
      if (error != std::errc() || !std::isfinite(n)) return false;
      pair.remove_prefix(std::size_t(end - pair.data()));
    }
    if (pair.find_first_not_of(' ') != pair.npos) return false;
    if (!keys.empty() && numbers[0] < keys.back().time) return false;
    keys.push_back({numbers[0], numbers[1]});
  }
  to.keys = std::move(keys);
  return true;
}

std::string Curve::Print() const {
  std::string text;
  for (auto& k : keys) {
    char line[64];
    std::snprintf(line, sizeof line, "%s%g %g", text.empty() ? "" : ", ", double(k.time), double(k.value));
    text += line;
  }
  return text;
}
}  // namespace engine
