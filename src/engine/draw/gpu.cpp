// Textures, shaders and surfaces.
#include "engine/draw/gpu.h"
#include <GLES3/gl3.h>
#include <algorithm>
#include <array>
#include <cstddef>
#include <cstring>
#include <unordered_map>

namespace engine {
namespace {
std::uint32_t serials = 0;

// ---- shaders ----
constexpr const char* vertexShader = R"(
layout(location=0) in vec3 at; layout(location=1) in vec2 uv; layout(location=2) in vec4 colour; layout(location=3) in vec4 effect;
out vec2 place; TINT out vec4 tint; flat out vec4 fx;
void main() { gl_Position = vec4(at.xy, 0., at.z); place = uv; tint = vec4(colour.rgb * colour.a, colour.a); fx = effect; })";

// Effects: x grey, y sepia, z added light, w towards white.
constexpr const char* pixelShader = R"(
uniform sampler2D picture;
in vec2 place; TINT in vec4 tint; flat in vec4 fx; out vec4 pixel;
#if defined(MASK) || defined(WIPE)
vec2 spot(mat3x2 way) { return way * vec3(gl_FragCoord.xy, 1.); }
#endif
#ifdef MASK
uniform sampler2D mask0, mask1; uniform mat3x2 way0, way1; uniform vec4 part0, part1; uniform vec2 hole;
float seen(sampler2D mask, mat3x2 way, vec4 part, float hole) {
  vec2 at = spot(way), near = clamp(at, part.xy, part.zw);
  return abs(hole - texture(mask, near).a * float(at == near));
}
#endif
#ifdef WIPE
uniform sampler2D rule; uniform mat3x2 ruleWay; uniform float range;
#endif
void main() {
  pixel = texture(picture, place) * tint;
#ifdef EFFECTS
  float light = dot(pixel.rgb, vec3(.3, .59, .11));
  pixel.rgb = mix(pixel.rgb, vec3(light), fx.x);
  pixel.rgb = mix(pixel.rgb, min(light * vec3(1.12, .93, .68), pixel.a), fx.y);
  pixel.rgb = mix(pixel.rgb, vec3(pixel.a), fx.w);
  pixel.a *= 1. - fx.z;
#endif
#ifdef MASK
  pixel *= seen(mask0, way0, part0, hole.x) * seen(mask1, way1, part1, hole.y);
#endif
#ifdef WIPE
  pixel *= clamp((range * 1.04 - texture(rule, spot(ruleWay)).r) * 25., 0., 1.);
#endif
})";

constexpr const char* wholeShader =
    "out vec2 place; void main() { vec2 p = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2); place = p; gl_Position = "
    "vec4(p * 2. - 1., 0., 1.); }";
constexpr const char* blurShader = R"(
uniform sampler2D picture; uniform vec2 step; in vec2 place; out vec4 pixel;
void main() {
  pixel = texture(picture, place) * .2270270;
  pixel += (texture(picture, place + step * 1.3846154) + texture(picture, place - step * 1.3846154)) * .3162162;
  pixel += (texture(picture, place + step * 3.2307692) + texture(picture, place - step * 3.2307692)) * .0702703;
})";
constexpr const char* copyShader = R"(
uniform sampler2D picture; uniform float veil; in vec2 place; out vec4 pixel;
void main() { pixel = vec4(mix(texture(picture, place).rgb, vec3(.29, .17, .36), veil), 1.); })";

constexpr const char* showShader =
    "uniform sampler2D picture; in vec2 place; out vec4 pixel; void main() { pixel = texture(picture, place); }";

struct Program {
  GLuint id = 0;
  GLint way[2], part[2], hole, ruleWay, range, step, veil;

  GLint At(const char* name) const { return glGetUniformLocation(id, name); }
};

GLuint Compile(GLenum kind, const std::string& text) {
  GLuint shader = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (!good) {
    char why[1000] = "";
    glGetShaderInfoLog(shader, sizeof why, nullptr, why);
    Log::Error(std::string("shader: ") + why);
  }
  return shader;
}

Program Link(const char* defines, const char* vertices, const char* pixels) {
  const std::string head =
      std::string("#version 300 es\nprecision highp float; precision highp sampler2D;\n") + defines;
  Program p;
  p.id = glCreateProgram();
  GLuint parts[2] = {Compile(GL_VERTEX_SHADER, head + vertices), Compile(GL_FRAGMENT_SHADER, head + pixels)};
  for (GLuint part : parts) {
    glAttachShader(p.id, part);
    glDeleteShader(part);
  }
  glLinkProgram(p.id);
  GLint good = 0;
  glGetProgramiv(p.id, GL_LINK_STATUS, &good);
  if (!good) Log::Error("a shader program does not link");
  glUseProgram(p.id);
  int unit = 0;
  for (const char* sampler : {"picture", "mask0", "mask1", "rule"}) glUniform1i(p.At(sampler), unit++);
  p.way[0] = p.At("way0");
  p.way[1] = p.At("way1");
  p.part[0] = p.At("part0");
  p.part[1] = p.At("part1");
  p.hole = p.At("hole");
  p.ruleWay = p.At("ruleWay");
  p.range = p.At("range");
  p.step = p.At("step");
  p.veil = p.At("veil");
  return p;
}

// Made once, with the context.
struct Kit {
  Program plain, effects, soft, masked, wipe, blur, copy, show;
  GLuint array = 0, empty = 0, vertices = 0, indices = 0, white = 0, nearest = 0;

  Kit() {
    // One tint for all of a picture costs less than one that fades; what is masked costs more anyway.
    plain = Link("#define TINT flat\n", vertexShader, pixelShader);
    effects = Link("#define TINT flat\n#define EFFECTS\n", vertexShader, pixelShader);
    soft = Link("#define TINT\n#define EFFECTS\n", vertexShader, pixelShader);
    masked = Link("#define TINT\n#define EFFECTS\n#define MASK\n", vertexShader, pixelShader);
    wipe = Link("#define TINT\n#define EFFECTS\n#define MASK\n#define WIPE\n", vertexShader, pixelShader);
    blur = Link("", wholeShader, blurShader);
    copy = Link("", wholeShader, copyShader);
    show = Link("", wholeShader, showShader);
    glReleaseShaderCompiler();  // 6 MB
    glGenVertexArrays(1, &empty);
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    glGenBuffers(1, &vertices);
    glGenBuffers(1, &indices);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    auto field = [](GLuint i, GLint count, GLenum type, std::size_t at) {
      glEnableVertexAttribArray(i);
      glVertexAttribPointer(i, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                            reinterpret_cast<const void*>(at));
    };
    field(0, 3, GL_FLOAT, offsetof(Vertex, at));
    field(1, 2, GL_FLOAT, offsetof(Vertex, uv));
    field(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, colour));
    field(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, grey));
    const std::uint8_t one[4] = {255, 255, 255, 255};
    glGenTextures(1, &white);
    glBindTexture(GL_TEXTURE_2D, white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, one);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    // For what is shown pixel by pixel: half the work of a mixed one without a graphics card.
    glGenSamplers(1, &nearest);
    glSamplerParameteri(nearest, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glSamplerParameteri(nearest, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glSamplerParameteri(nearest, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glSamplerParameteri(nearest, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DITHER);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  }
};

Kit& TheKit() {
  static Kit kit;
  return kit;
}

void Bind(int unit, Texture* texture) {
  GLuint handle = texture ? Gpu::Handle(*texture) : 0;
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  glBindTexture(GL_TEXTURE_2D, handle ? handle : TheKit().white);
}

// The software rasteriser keeps a list for each surface that waits to be drawn, and in it every texture that it needs,
// deleted ones too, until it uses that list again. When nothing waits, it gets by with one.
void DrawInto(GLuint framebuffer) {
  if (Gpu::Software()) glFinish();
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

// ---- rectangles of pixels ----
long AreaOf(const Recti& r) { return long(r.width) * r.height; }

Recti Common(const Recti& a, const Recti& b) {
  const int left = std::max(a.x, b.x), low = std::max(a.y, b.y), right = std::min(a.x + a.width, b.x + b.width),
            high = std::min(a.y + a.height, b.y + b.height);
  return {left, low, std::max(0, right - left), std::max(0, high - low)};
}

Recti Around(const Recti& a, const Recti& b) {
  const int left = std::min(a.x, b.x), low = std::min(a.y, b.y);
  return {left, low, std::max(a.x + a.width, b.x + b.width) - left, std::max(a.y + a.height, b.y + b.height) - low};
}

bool Contains(const Recti& a, const Recti& b) {
  return a.x <= b.x && a.y <= b.y && a.x + a.width >= b.x + b.width && a.y + a.height >= b.y + b.height;
}

// What lies below, above, left and right of the hole; some may be empty.
std::array<Recti, 4> Without(const Recti& all, Recti hole) {
  hole = Common(all, hole);
  if (!AreaOf(hole)) return {all};
  const int right = hole.x + hole.width, top = hole.y + hole.height;
  return {{{all.x, all.y, all.width, hole.y - all.y},
           {all.x, top, all.width, all.y + all.height - top},
           {all.x, hole.y, hole.x - all.x, hole.height},
           {right, hole.y, all.x + all.width - right, hole.height}}};
}

// The most of an area that one of these items hides; none when that is too little to be worth leaving out.
Recti HiddenPart(const Recti& area, std::span<const DrawItem> above) {
  if (AreaOf(area) < DrawItem::large) return {};
  Recti most;
  for (const DrawItem& item : above)
    if (item.covers) most = std::ranges::max(most, Common(area, item.hides), {}, AreaOf);
  return AreaOf(most) < DrawItem::large ? Recti{} : most;
}

// Adds an area; what lies close together becomes one, since each area costs a pass over the list.
void AddArea(std::vector<Recti>& areas, Recti add) {
  constexpr std::size_t most = 12;
  if (!AreaOf(add)) return;
  for (std::size_t i = 0; i < areas.size();) {
    const Recti both = Around(areas[i], add);
    if (AreaOf(both) <= (AreaOf(areas[i]) + AreaOf(add)) * 9 / 8 + 4096) {
      add = both;
      areas.erase(areas.begin() + long(i));
      i = 0;
    } else
      ++i;
  }
  areas.push_back(add);
  if (areas.size() <= most) return;
  std::size_t first = 0, second = 1;  // too many: those two become one that waste the least
  long least = -1;
  for (std::size_t i = 0; i < areas.size(); ++i)
    for (std::size_t k = i + 1; k < areas.size(); ++k)
      if (const long waste = AreaOf(Around(areas[i], areas[k])) - AreaOf(areas[i]) - AreaOf(areas[k]);
          least < 0 || waste < least) {
        least = std::max(0l, waste);
        first = i;
        second = k;
      }
  const Recti both = Around(areas[first], areas[second]);
  areas.erase(areas.begin() + long(second));
  areas.erase(areas.begin() + long(first));
  AddArea(areas, both);
}
}  // namespace

// ---- textures ----
Texture::Texture() : serial_(++serials) {}

Texture::~Texture() {
  if (handle_ && Gpu::Exists()) glDeleteTextures(1, &handle_);
}

void Texture::Set(Vec2i s, const void* rgba) {
  const std::size_t count = std::size_t(std::max(0, s.x)) * std::size_t(std::max(0, s.y));
  auto* from = static_cast<const std::uint8_t*>(rgba);
  bool opaque = true;
  for (std::size_t i = 0; i < count && opaque; ++i) opaque = from[i * 4 + 3] == 255;
  if (opaque) {
    Gpu::Upload(*this, s, from, true);
    return;
  }
  std::vector<std::uint8_t> mixed(count * 4);
  for (std::size_t i = 0; i < count * 4; ++i)
    mixed[i] = i % 4 == 3 ? from[i] : std::uint8_t(from[i] * from[i | 3] / 255);
  Gpu::Upload(*this, s, mixed.data(), false);
}

namespace {
void Allocate(std::uint32_t& handle, Vec2i size, bool repeats, const void* pixels) {
  if (!handle) glGenTextures(1, &handle);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, handle);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  const GLint edge = repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
}
}  // namespace

void Gpu::Upload(Texture& t, Vec2i size, const std::uint8_t* pixels, bool opaque, bool repeats) {
  const bool fits = t.handle_ && t.size == size && t.repeats_ == repeats;
  t.size = size;
  t.opaque_ = opaque;
  t.repeats_ = repeats;
  t.fromBottom_ = false;
  ++t.version_;
  t.waiting_.clear();
  if (!Exists()) {
    t.waiting_.assign(pixels, pixels + std::size_t(size.x) * std::size_t(size.y) * 4);
  } else if (fits) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, t.handle_);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  } else {
    Allocate(t.handle_, size, repeats, pixels);
  }
}

void Gpu::UploadPart(Texture& t, Recti part, const std::uint8_t* pixels) {
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, Handle(t));
  glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void Gpu::MakeBlank(Texture& t, Vec2i size, bool fromBottom) {
  t.size = size;
  t.fromBottom_ = fromBottom;
  t.opaque_ = false;
  t.repeats_ = false;
  t.waiting_.clear();
  ++t.version_;
  Allocate(t.handle_, size, false, nullptr);
}

std::uint32_t Gpu::Handle(Texture& t) {
  if (!t.waiting_.empty()) {
    Allocate(t.handle_, t.size, t.repeats_, t.waiting_.data());
    t.waiting_ = {};
  }
  return t.handle_;
}

bool Gpu::Software() {
  static const bool software = [] {
    const auto* text = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string name = text ? text : "";
    return name.find("llvmpipe") != name.npos || name.find("softpipe") != name.npos ||
           name.find("SwiftShader") != name.npos;
  }();
  return software;
}

// ---- surfaces ----
Movement Compare(const Recording& before, const Recording& now, Vec2i size) {
  if (before.items.size() != now.items.size() || before.vertices.size() != now.vertices.size() ||
      before.indices != now.indices)
    return Movement::other;
  Movement most = Movement::little;
  for (std::size_t i = 0; i < now.items.size(); ++i) {
    const DrawItem &a = before.items[i], &b = now.items[i];
    if (a.look == b.look) continue;
    if (a.firstVertex != b.firstVertex) return Movement::other;
    if (before.stateLooks[a.state] != now.stateLooks[b.state]) most = Movement::some;
    for (std::uint32_t k = b.firstVertex; k < b.firstVertex + b.vertices && most == Movement::little; ++k) {
      const Vertex &from = before.vertices[k], &to = now.vertices[k];
      if (!(from.uv == to.uv) || std::memcmp(&from.grey, &to.grey, 4) || from.at.z <= 0 || to.at.z <= 0)
        most = Movement::some;
      for (int c = 0; c < 4; ++c)
        if (std::abs(from.colour[c] - to.colour[c]) > 6) most = Movement::some;
      const float x = (from.at.x / from.at.z - to.at.x / to.at.z) / 2 * float(size.x),
                  y = (from.at.y / from.at.z - to.at.y / to.at.z) / 2 * float(size.y);
      if (x * x + y * y > 1) most = Movement::some;
    }
  }
  return most;
}

Surface::~Surface() {
  if (frame_ && Gpu::Exists()) glDeleteFramebuffers(1, &frame_);
}

void Surface::Attach(Texture& texture) {
  if (!frame_) glGenFramebuffers(1, &frame_);
  DrawInto(frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, Gpu::Handle(texture), 0);
}

std::vector<Recti> Surface::Changes(const Recording& now, Vec2i size) {
  const Recti all{0, 0, size.x, size.y};
  if (!known_) return {all};
  auto& items = now.items;
  std::size_t first = 0, oldEnd = last_.size(), newEnd = items.size();
  while (first < oldEnd && first < newEnd && last_[first].look == items[first].look) ++first;
  while (oldEnd > first && newEnd > first && last_[oldEnd - 1].look == items[newEnd - 1].look) {
    --oldEnd;
    --newEnd;
  }
  std::vector<Recti> areas;
  // What is in both, in the same order, looks as before; everything else has changed where it was and where it is.
  std::unordered_map<std::uint64_t, std::vector<std::size_t>> before;
  if (newEnd > first)
    for (std::size_t i = oldEnd; i > first; --i) before[last_[i - 1].look].push_back(i - 1);
  std::size_t old = first;
  for (std::size_t i = first; i < newEnd; ++i) {
    auto found = before.find(items[i].look);
    if (found != before.end())
      while (!found->second.empty() && found->second.back() < old) found->second.pop_back();
    if (found == before.end() || found->second.empty()) {
      AddArea(areas, items[i].bounds);
      continue;
    }
    for (const std::size_t same = found->second.back(); old < same; ++old) AddArea(areas, last_[old].bounds);
    ++old;
  }
  for (; old < oldEnd; ++old) AddArea(areas, last_[old].bounds);
  long sum = 0;
  for (auto& area : areas) sum += AreaOf(area);
  if (sum * 10 > AreaOf(all) * 9) return {all};
  return areas;
}

bool Surface::Show(const Recording& now, Texture* on, Vec2i size, bool clearToBlack) {
  draws = 0;
  pixels = 0;
  const std::uint32_t there = on ? std::uint32_t(Gpu::Look(on) >> 32) : 0;
  if (attached_ != there) {
    known_ = false;
    attached_ = there;
  }
  auto changes = Changes(now, size);
  last_.clear();
  for (auto& item : now.items) last_.push_back({item.look, item.bounds});
  known_ = true;
  if (changes.empty()) return false;
  if (on)
    Attach(*on);
  else
    DrawInto(0);
  glViewport(0, 0, size.x, size.y);
  Kit& kit = TheKit();
  glBindVertexArray(kit.array);
  glBindBuffer(GL_ARRAY_BUFFER, kit.vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(now.vertices.size() * sizeof(Vertex)), now.vertices.data(), GL_STREAM_DRAW);
  glEnable(GL_SCISSOR_TEST);
  for (auto& area : changes) Paint(now, area, clearToBlack);
  glDisable(GL_SCISSOR_TEST);
  if (on) Gpu::Touch(*on);
  return true;
}

void Surface::Paint(const Recording& now, Recti damage, bool clearToBlack) {
  Kit& kit = TheKit();
  pixels += AreaOf(damage);
  std::size_t first = now.items.size();  // whatever lies below a picture that hides all of the area is left out
  while (first > 0 && !Contains(now.items[first - 1].hides, damage)) --first;
  if (first > 0) {
    --first;
  } else {
    glScissor(damage.x, damage.y, damage.width, damage.height);
    glClearColor(0, 0, 0, clearToBlack ? 1 : 0);
    glClear(GL_COLOR_BUFFER_BIT);
  }

  struct Run {
    std::uint32_t state;
    std::size_t from, to;
    bool effects, soft, covers, exact;
    long area;
    Recti hidden;  // by what comes later
  };

  constexpr long large = DrawItem::large;
  static std::vector<std::uint32_t> indices;
  static std::vector<Run> runs;
  indices.clear();
  runs.clear();
  for (std::size_t i = first; i < now.items.size(); ++i) {
    const DrawItem& item = now.items[i];
    const Recti touched = Common(item.bounds, damage);
    if (!AreaOf(touched)) continue;
    const Recti hidden = HiddenPart(touched, std::span(now.items).subspan(i + 1));
    const std::size_t from = indices.size();
    if (item.indices)
      for (std::uint32_t k = 0; k < item.indices; ++k)
        indices.push_back(item.firstVertex + now.indices[item.firstIndex + k]);
    else
      for (std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(item.firstVertex + corner);
    const long area = AreaOf(item.bounds);
    Run* run = runs.empty() ? nullptr : &runs.back();
    if (run && !AreaOf(hidden) && !AreaOf(run->hidden) && run->covers == item.covers &&
        ((run->exact == item.exact && run->soft == item.soft) || (run->area < large && area < large)) &&
        (run->state == item.state || now.states[run->state] == now.states[item.state])) {
      run->to = indices.size();
      run->effects |= item.effects;
      run->soft |= item.soft;
      run->exact &= item.exact;
      run->area = std::max(run->area, area);
    } else {
      runs.push_back(
          {item.state, from, indices.size(), item.effects, item.soft, item.covers, item.exact, area, hidden});
    }
  }
  if (runs.empty()) return;
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STREAM_DRAW);
  for (auto& run : runs) {
    const BatchState& state = now.states[run.state];
    const Recti clip = state.clip.width ? Common(damage, state.clip) : damage;
    if (!AreaOf(clip)) continue;
    if (run.covers)
      glDisable(GL_BLEND);
    else
      glEnable(GL_BLEND);
    const Program& program = state.rule                       ? kit.wipe
                             : state.mask[0] || state.mask[1] ? kit.masked
                             : run.soft                       ? kit.soft
                             : run.effects                    ? kit.effects
                                                              : kit.plain;
    glUseProgram(program.id);
    if (state.rule || state.mask[0] || state.mask[1]) {
      float holes[2];
      for (int i = 0; i < 2; ++i) {
        const MaskShape* mask = state.mask[i];
        static const MaskShape all{nullptr, {}, {0, 0, 1, 1}, false};  // a white pixel: everything is seen
        const MaskShape& m = mask ? *mask : all;
        const float way[6] = {m.toUv[0], m.toUv[3], m.toUv[1], m.toUv[4], m.toUv[2], m.toUv[5]};
        glUniformMatrix3x2fv(program.way[i], 1, GL_FALSE, way);
        glUniform4fv(program.part[i], 1, m.uv);
        holes[i] = m.hole;
        Bind(1 + i, m.texture);
      }
      glUniform2fv(program.hole, 1, holes);
    }
    if (state.rule) {
      const float* u = state.rule->toUv;
      const float way[6] = {u[0], u[3], u[1], u[4], u[2], u[5]};
      glUniformMatrix3x2fv(program.ruleWay, 1, GL_FALSE, way);
      glUniform1f(program.range, state.range);
      Bind(3, state.rule->texture);
    }
    Bind(0, state.texture);
    glBindSampler(0, run.exact ? kit.nearest : 0);
    for (const Recti& part : Without(clip, run.hidden)) {
      if (!AreaOf(part)) continue;
      glScissor(part.x, part.y, part.width, part.height);
      glDrawElements(GL_TRIANGLES, GLsizei(run.to - run.from), GL_UNSIGNED_INT,
                     reinterpret_cast<const void*>(run.from * 4));
      ++draws;
    }
  }
  glBindSampler(0, 0);
}

void Surface::Blur(Texture& from, Texture& to, float veil) {
  const Vec2i half{(from.size.x + 1) / 2, (from.size.y + 1) / 2}, quarter{(half.x + 1) / 2, (half.y + 1) / 2};
  if (half_.size != half) Gpu::MakeBlank(half_, half, true);
  if (quarter_.size != quarter) Gpu::MakeBlank(quarter_, quarter, true);
  if (to.size != quarter) Gpu::MakeBlank(to, quarter, true);
  Kit& kit = TheKit();
  glBindVertexArray(kit.empty);
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  auto whole = [&](const Program& program, Texture& source, Texture& target, Vec2 step, float dark) {
    Attach(target);
    glViewport(0, 0, target.size.x, target.size.y);
    glUseProgram(program.id);
    glUniform2f(program.step, step.x, step.y);
    glUniform1f(program.veil, dark);
    Bind(0, &source);
    glDrawArrays(GL_TRIANGLES, 0, 3);
  };
  const Vec2 across{1.f / float(quarter.x), 0}, up{0, 1.f / float(quarter.y)};
  whole(kit.copy, from, half_, {}, 0);
  whole(kit.copy, half_, to, {}, veil);
  for (int i = 0; i < 3; ++i) {
    whole(kit.blur, to, quarter_, across, 0);
    whole(kit.blur, quarter_, to, up, 0);
  }
  Gpu::Touch(to);
}

void Surface::Present(Texture& from, Vec2i window) {
  Kit& kit = TheKit();
  DrawInto(0);
  glViewport((window.x - from.size.x) / 2, (window.y - from.size.y) / 2, from.size.x, from.size.y);
  glBindVertexArray(kit.empty);
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  if (!(from.size == window)) {  // bars around it
    glClearColor(.14f, .08f, .2f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  glUseProgram(kit.show.id);
  Bind(0, &from);
  glBindSampler(0, kit.nearest);
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glBindSampler(0, 0);
}

void Surface::Read(Texture& from, std::vector<std::uint8_t>& rgba) {
  Attach(from);
  rgba.resize(std::size_t(from.size.x) * std::size_t(from.size.y) * 4);
  glReadPixels(0, 0, from.size.x, from.size.y, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
}
}  // namespace engine
