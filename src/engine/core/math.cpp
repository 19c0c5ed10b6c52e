#include "engine/core/math.h"
#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include "engine/core/internal.h"

namespace engine {
bool ParseNumbers(std::string_view text, float* out, int n) {
  std::array<float, 16> read;
  int count = 0;
  for (double value = 0; count < n && count < int(read.size()) && ReadNumber(text, value); ++count) {
    read[std::size_t(count)] = float(value);
    text = text.substr(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
    if (!text.empty() && text[0] == ',') text.remove_prefix(1);
  }
  if (!Trim(text).empty() || (count != n && count != 1)) return false;
  for (int i = 0; i < n; ++i) out[i] = read[std::size_t(count == 1 ? 0 : i)];
  return true;
}

std::string PrintNumbers(const float* values, int n) {
  std::string s;
  char text[40];
  for (int i = 0; i < n; ++i)
    s.append(i ? "," : "").append(text, std::to_chars(text, text + sizeof text, values[i]).ptr);
  return s;
}

float Length(Vec3 v) { return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z); }

float Length(Vec2 v) { return std::sqrt(v.x * v.x + v.y * v.y); }

// ---- rotations, poses ---------------------------------------------------------------------------------------------
constexpr float degree = 0.017453292519943295f;

Quat Quat::Degrees(Vec3 d) {
  const auto half = [](float angle) { return angle * degree / 2; };
  const Quat x{std::sin(half(d.x)), 0, 0, std::cos(half(d.x))}, y{0, std::sin(half(d.y)), 0, std::cos(half(d.y))},
      z{0, 0, std::sin(half(d.z)), std::cos(half(d.z))};
  return y * x * z;
}

Vec3 Quat::Degrees() const {
  const float sinX = std::clamp(2 * (w * x - y * z), -1.f, 1.f);
  if (std::abs(sinX) > 0.99999f) {  // straight up or down: y and z turn about the same axis, so z is 0
    const float turn = 2 * std::atan2(y, w) / degree;
    return {std::asin(sinX) / degree, turn > 180 ? turn - 360 : turn < -180 ? turn + 360 : turn, 0};
  }
  const float aboutY = std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)),
              aboutZ = std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z));
  return {std::asin(sinX) / degree, aboutY / degree, aboutZ / degree};
}

Vec3 Divide(Vec3 a, Vec3 b) {
  // What a scale of 0 hides has no place.
  const auto part = [](float x, float y) { return y == 0 ? 0 : x / y; };
  return {part(a.x, b.x), part(a.y, b.y), part(a.z, b.z)};
}

Pose Pose::Inside(const Pose& world) const {
  const Quat back = world.rotation.Inverse();
  return {Divide(back(position - world.position), world.scale), back * rotation, Divide(scale, world.scale)};
}

// ---- colours ------------------------------------------------------------------------------------------------------
bool Colour::Parse(std::string_view text, Colour& colour) {
  text = Trim(text);
  if (text.empty()) return false;
  if (text[0] == '@') return PaletteColour(text.substr(1), colour);
  if (text[0] == '#') {
    text.remove_prefix(1);
    std::uint32_t bits = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
    if (error != std::errc() || end != text.data() + text.size()) return false;
    if (text.size() == 3) {
      const std::uint32_t r = bits >> 8, g = bits >> 4 & 15, b = bits & 15;
      bits = (r << 20 | r << 16 | g << 12 | g << 8 | b << 4 | b) << 8 | 255;
    } else if (text.size() == 6)
      bits = bits << 8 | 255;
    else if (text.size() != 8)
      return false;
    const auto part = [bits](int shift) { return float(bits >> shift & 255) / 255; };
    colour = {part(24), part(16), part(8), part(0)};
    return true;
  }

  static constexpr struct {
    const char* name;
    const char* value;
  } names[] = {{"white", "#fff"},     {"black", "#000"},    {"red", "#f00"},          {"green", "#008000"},
               {"blue", "#00f"},      {"yellow", "#ff0"},   {"orange", "#ffa500"},    {"purple", "#800080"},
               {"pink", "#ffc0cb"},   {"brown", "#a52a2a"}, {"grey", "#808080"},      {"gray", "#808080"},
               {"silver", "#c0c0c0"}, {"aqua", "#0ff"},     {"cyan", "#0ff"},         {"magenta", "#f0f"},
               {"fuchsia", "#f0f"},   {"lime", "#0f0"},     {"maroon", "#800000"},    {"navy", "#000080"},
               {"olive", "#808000"},  {"teal", "#008080"},  {"lightblue", "#add8e6"}, {"darkblue", "#0000a0"},
               {"clear", "#00000000"}};

  for (auto& n : names)
    if (text == n.name) return Parse(n.value, colour);
  return false;
}

std::string Colour::Print() const {
  std::string s = "#";
  for (float part : {r, g, b, a}) {
    const int v = int(std::clamp(part, 0.f, 1.f) * 255 + 0.5f);
    s += "0123456789abcdef"[v >> 4];
    s += "0123456789abcdef"[v & 15];
  }
  return s;
}
}  // namespace engine
