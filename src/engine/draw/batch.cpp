// Records what is drawn: each call with its place on the surface and a number that stands for its look.
#include "engine/draw/batch.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <functional>
#include "engine/draw/gpu.h"

namespace engine {
namespace {
std::uint64_t Mix(std::uint64_t look, std::uint64_t more) {
  look = (look ^ more) * 0x9E3779B97F4A7C15ull;
  return look ^ look >> 29;
}

std::uint64_t Mix(std::uint64_t look, const void* data, std::size_t bytes) {
  auto* at = static_cast<const char*>(data);
  std::uint64_t word;
  for (; bytes >= 8; bytes -= 8, at += 8) {
    std::memcpy(&word, at, 8);
    look = Mix(look, word);
  }
  if (bytes) {
    word = 0;
    std::memcpy(&word, at, bytes);
    look = Mix(look, word);
  }
  return look;
}

std::uint64_t LookOf(std::uint64_t look, const MaskShape* mask) {
  if (!mask) return Mix(look, 1);
  look = Mix(look, Gpu::Look(mask->texture) + mask->hole);
  return Mix(Mix(look, mask->toUv, sizeof mask->toUv), mask->uv, sizeof mask->uv);
}

std::uint64_t LookOf(const BatchState& s) {
  std::uint64_t look = Mix(Gpu::Look(s.texture), &s.clip, sizeof s.clip);
  look = LookOf(LookOf(LookOf(look, s.mask[0]), s.mask[1]), s.rule);
  return Mix(look, &s.range, sizeof s.range);
}

bool Whole(float edge) { return std::fabs(edge - std::round(edge)) < .01f; }

// A quad within its rim: its corners, then the outer corners of the rim.
constexpr std::uint16_t withRim[] = {0, 1, 2, 0, 2, 3, 0, 4, 5, 0, 5, 1, 1, 5, 6,
                                     1, 6, 2, 2, 6, 7, 2, 7, 3, 3, 7, 4, 3, 4, 0};

// Puts a rim around the last four vertices, a pixel wide, in which the picture fades; only beside those sides that lean
// on the screen. The picture itself stays as it is, so that neighbours leave no gap. False: it needs none.
bool AddRim(std::vector<Vertex>& vertices, Vec2i screen, Sides soft) {
  constexpr float upright = .001f;  // at this slope a side as long as the screen has one step
  constexpr float needle = .2f;     // sharper corners would reach far out
  const std::size_t first = vertices.size() - 4;
  Vec2 side[4];  // from each corner to the next, in pixels
  float length[4];
  bool leans[4];
  for (std::size_t i = 0; i < 4; ++i) {
    const Vec3 from = vertices[first + i].at, to = vertices[first + (i + 1) % 4].at;
    side[i] = {(to.x / to.z - from.x / from.z) / 2 * float(screen.x),
               (to.y / to.z - from.y / from.z) / 2 * float(screen.y)};
    const auto [less, more] = std::minmax({std::fabs(side[i].x), std::fabs(side[i].y)});
    length[i] = Length(side[i]);
    leans[i] = soft >> i & 1 && less > more * upright;
  }
  if (std::ranges::none_of(leans, std::identity())) return false;
  for (std::size_t i = 0; i < 4; ++i) {
    const std::size_t last = (i + 3) % 4;
    const float turn = std::fabs(side[last].x * side[i].y - side[last].y * side[i].x);
    if (length[i] < 1 || turn < needle * length[last] * length[i]) {
      vertices.resize(first + 4);
      return false;
    }
    const Vec3 corner = vertices[first + i].at;
    Vertex outer = vertices[first + i];
    if (leans[i]) outer.at = outer.at + (corner - vertices[first + last].at) * (length[i] / turn);
    if (leans[last]) outer.at = outer.at + (corner - vertices[first + (i + 1) % 4].at) * (length[last] / turn);
    outer.colour[3] = 0;
    vertices.push_back(outer);
  }
  return true;
}
}  // namespace

void Batch::Begin(const View& view, Recording& into) {
  view_ = view;
  into_ = &into;
  quads = 0;
}

void Batch::End() { into_ = nullptr; }

const MaskShape* Batch::Keep(const MaskShape& mask) { return &into_->masks.emplace_back(mask); }

void Batch::Quad(const BatchState& state, const Vertex (&corners)[4], Sides soft, bool opaque) {
  Add(state, corners, {}, soft, opaque);
}

void Batch::Triangles(const BatchState& state, std::span<const Vertex> points,
                      std::span<const std::uint16_t> triangles) {
  if (!points.empty() && !triangles.empty()) Add(state, points, triangles, noSides, false);
}

void Batch::Add(const BatchState& state, std::span<const Vertex> points, std::span<const std::uint16_t> triangles,
                Sides soft, bool opaque) {
  Recording& r = *into_;
  const float width = float(view_.size.x), height = float(view_.size.y);
  const float* m = view_.matrix.m;
  const std::size_t first = r.vertices.size();
  constexpr float nearest = 1e-4f;  // what is closer to the camera lies behind it
  float left = width, right = 0, low = height, high = 0;
  bool effects = false, solid = true, behind = false;
  for (const Vertex& point : points) {
    Vertex& v = r.vertices.emplace_back(point);
    const Vec3 p = point.at;
    v.at = {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15]};
    effects |= v.grey || v.sepia || v.glow || v.light;
    solid &= v.colour[3] == 255 && !v.glow;
    behind |= v.at.z < nearest;
  }
  const bool rim = soft && !behind && AddRim(r.vertices, view_.size, soft);
  if (rim) triangles = withRim;
  for (const Vertex& v : std::span(r.vertices).subspan(first)) {
    if (v.at.z < nearest) continue;
    const float x = (v.at.x / v.at.z + 1) / 2 * width, y = (v.at.y / v.at.z + 1) / 2 * height;
    left = std::min(left, x);
    right = std::max(right, x);
    low = std::min(low, y);
    high = std::max(high, y);
  }
  if (behind) {
    left = low = 0;
    right = width;
    high = height;
  }
  // Clamped before the conversion: a figure far outside has places that no int holds.
  auto pixel = [](float v, float most) { return int(std::clamp(v, 0.f, most)); };
  Recti bounds{pixel(std::floor(left), width), pixel(std::floor(low), height), 0, 0};
  bounds.width = pixel(std::ceil(right), width) - bounds.x;
  bounds.height = pixel(std::ceil(high), height) - bounds.y;
  if (state.clip.width) {
    const int x = std::max(bounds.x, state.clip.x), y = std::max(bounds.y, state.clip.y);
    bounds = {x, y, std::min(bounds.x + bounds.width, state.clip.x + state.clip.width) - x,
              std::min(bounds.y + bounds.height, state.clip.y + state.clip.height) - y};
  }
  if (bounds.width <= 0 || bounds.height <= 0) {
    r.vertices.resize(first);
    return;
  }

  if (r.states.empty() || !(r.states.back() == state)) {
    r.states.push_back(state);
    r.stateLooks.push_back(LookOf(state));
  }
  std::uint64_t look = Mix(r.stateLooks.back(), &r.vertices[first], (r.vertices.size() - first) * sizeof(Vertex));
  look = Mix(look, triangles.data(), triangles.size_bytes());
  bool covers = false, exact = false;
  Recti hides;
  if (triangles.empty() && !behind && state.texture) {
    const Vertex* v = &r.vertices[first];
    const bool standing =
        v[0].at.x == v[1].at.x && v[1].at.y == v[2].at.y && v[2].at.x == v[3].at.x && v[3].at.y == v[0].at.y;
    const bool even = Whole(left) && Whole(low);
    const Vec2 texels{std::fabs(v[2].uv.x - v[0].uv.x) * float(state.texture->size.x),
                      std::fabs(v[2].uv.y - v[0].uv.y) * float(state.texture->size.y)};
    const bool inside = v[0].uv.x >= 0 && v[0].uv.y >= 0 && v[2].uv.x >= 0 && v[2].uv.y >= 0 && v[0].uv.x <= 1 &&
                        v[0].uv.y <= 1 && v[2].uv.x <= 1 && v[2].uv.y <= 1;
    // One single colour, or pixel for pixel as in the texture.
    exact = (v[0].uv == v[2].uv || state.texture->size == Vec2i{1, 1}) ||
            (standing && even && inside && std::fabs(texels.x - (right - left)) < .02f &&
             std::fabs(texels.y - (high - low)) < .02f);
    if (standing && solid && (opaque || Gpu::Opaque(*state.texture)) && !state.mask[0] && !state.mask[1] &&
        !state.rule) {
      constexpr float slack = .01f;
      const int x = std::max(bounds.x, pixel(std::ceil(left - slack), width));
      const int y = std::max(bounds.y, pixel(std::ceil(low - slack), height));
      const int toX = std::min(bounds.x + bounds.width, pixel(std::floor(right + slack), width));
      const int toY = std::min(bounds.y + bounds.height, pixel(std::floor(high + slack), height));
      hides = {x, y, std::max(0, toX - x), std::max(0, toY - y)};
      covers = long(hides.width) * hides.height >= DrawItem::large;
    }
  }
  const std::uint32_t firstIndex = std::uint32_t(r.indices.size());
  r.indices.insert(r.indices.end(), triangles.begin(), triangles.end());
  r.items.push_back({std::uint32_t(r.states.size() - 1), std::uint32_t(first), std::uint32_t(r.vertices.size() - first),
                     firstIndex, std::uint32_t(triangles.size()), look, bounds, hides, effects, rim, covers, exact});
  ++quads;
}
}  // namespace engine
