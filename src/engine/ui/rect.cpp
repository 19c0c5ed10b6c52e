// Rectangles and canvases: where things are. Nothing is kept between frames, so every answer is right at once.
#include <algorithm>
#include <cmath>
#include "engine/ui/internal.h"

namespace engine {
REGISTER(Rect, Component)
REGISTER(Canvas, Component)
REGISTER(CanvasScaler, Component)
REGISTER(Group, Component)
REGISTER(Mask, Component)
REGISTER(ClipRect, Component)

// ---- anchors --------------------------------------------------------------------------------------------------------
namespace {
struct NamedAnchors {
  std::string_view name;
  Anchors anchors;
};

const NamedAnchors namedAnchors[] = {
    {"center", {}},
    {"top", {{.5f, 1}, {.5f, 1}, {.5f, 1}}},
    {"bottom", {{.5f, 0}, {.5f, 0}, {.5f, 0}}},
    {"left", {{0, .5f}, {0, .5f}, {0, .5f}}},
    {"right", {{1, .5f}, {1, .5f}, {1, .5f}}},
    {"top-left", {{0, 1}, {0, 1}, {0, 1}}},
    {"top-right", {{1, 1}, {1, 1}, {1, 1}}},
    {"bottom-left", {{0, 0}, {0, 0}, {0, 0}}},
    {"bottom-right", {{1, 0}, {1, 0}, {1, 0}}},
    {"fill", {{0, 0}, {1, 1}, {.5f, .5f}}},
    {"fill-top", {{0, 1}, {1, 1}, {.5f, 1}}},
    {"fill-bottom", {{0, 0}, {1, 0}, {.5f, 0}}},
    {"fill-left", {{0, 0}, {0, 1}, {0, .5f}}},
    {"fill-right", {{1, 0}, {1, 1}, {1, .5f}}},
    {"fill-center", {{0, .5f}, {1, .5f}, {.5f, .5f}}},  // full width at half the height
    {"fill-middle", {{.5f, 0}, {.5f, 1}, {.5f, .5f}}},  // full height in the middle
};
}  // namespace

bool Anchors::Parse(std::string_view text, Anchors& out) {
  for (auto& n : namedAnchors)
    if (n.name == text) {
      out = n.anchors;
      return true;
    }
  float v[6];
  if (text.find(',') == text.npos || !ParseNumbers(text, v, 6)) return false;
  out = {{v[0], v[1]}, {v[2], v[3]}, {v[4], v[5]}};
  return true;
}

std::string Anchors::Print() const {
  for (auto& n : namedAnchors)
    if (n.anchors == *this) return std::string(n.name);
  const float v[6] = {min.x, min.y, max.x, max.y, pivot.x, pivot.y};
  return PrintNumbers(v, 6);
}

// ---- canvases -------------------------------------------------------------------------------------------------------
Canvas* UiTree::CanvasOn(const Object& o) {
  static const TypeInfo& canvas = TypeOf<Canvas>();
  for (auto* c : o.Components())
    if (&c->GetType() == &canvas) return static_cast<Canvas*>(c);
  return nullptr;
}

Canvas* UiTree::RootCanvas(const Object& from) {
  Canvas* root = nullptr;
  for (const Object* o = &from; o; o = o->Parent().Get())
    if (auto* c = CanvasOn(*o)) root = c;
  return root;
}

// Its rectangle follows the camera.
void Canvas::OnCreate() { GetObject().GetOrAdd<Rect>(); }

// The part of the screen, or of its target, that a canvas fills, in pixels.
static Vec2 PixelsOf(const Canvas& c) {
  Vec2 size = c.camera ? c.camera->PixelSize() : Vec2(Screen::Size());
  return size.x > 0 && size.y > 0 ? size : Vec2(1280, 720);
}

float Canvas::Scale() const {
  Vec2 pixels = PixelsOf(*this);
  auto scaler = Get<CanvasScaler>();
  if (!scaler || !scaler->Enabled() || scaler->reference.x <= 0 || scaler->reference.y <= 0) return 1;
  const float wide = pixels.x / scaler->reference.x, high = pixels.y / scaler->reference.y;
  return scaler->match == 0   ? wide
         : scaler->match == 1 ? high
                              : std::pow(wide, 1 - scaler->match) * std::pow(high, scaler->match);
}

Vec2 Canvas::Units() const { return PixelsOf(*this) * (1 / Scale()); }

// Where a canvas stands that fills its camera's view, or the screen.
Pose Canvas::Seat() const {
  Vec2 pixels = PixelsOf(*this);
  float height = pixels.y / Scale();  // in canvas units
  if (!camera) return {Vec3{pixels.x / 2, pixels.y / 2, 0}, {}, Vec3{1, 1, 1} * Scale()};
  Pose eye = camera->GetObject().World();
  float distance = 10, unit = 2 * camera->size / height;
  if (camera->perspective) {
    unit = .01f;
    distance = height * unit / 2 / std::tan(camera->fieldOfView * 3.14159265f / 360);
  }
  return {eye.position + eye.rotation(Vec3{0, 0, distance}), eye.rotation, Vec3{unit, unit, unit}};
}

// ---- rectangles -----------------------------------------------------------------------------------------------------
Frame2 UiTree::FrameOn(const Object& o) {
  if (auto* r = RectOf(o)) return {r->Size(), r->at.pivot};
  if (auto* c = CanvasOn(o)) return {c->Units()};
  return {};
}

static bool IsRoot(const Object& o, const Canvas* canvas) {
  return canvas && (!o.Parent() || !UiTree::RootCanvas(*o.Parent()));
}

void Rect::Above(Vec2& above, Vec2& pivot) const {
  above = {};
  pivot = {.5f, .5f};
  const Object* parent = GetObject().parent_;
  if (!parent) return;
  if (auto* r = UiTree::RectOf(*parent)) {
    above = r->Size();
    pivot = r->at.pivot;
  } else if (auto* c = UiTree::CanvasOn(*parent))
    above = c->Units();
}

Vec2 Rect::Size() const {
  if (auto* canvas = UiTree::CanvasOn(GetObject());
      IsRoot(GetObject(), canvas) && !(canvas->fixed && size.x > 0 && size.y > 0))
    return canvas->Units();
  const Vec2 span = at.max - at.min;
  if (span == Vec2()) return size;
  Vec2 above, pivot;
  Above(above, pivot);
  return {above.x * span.x + size.x, above.y * span.y + size.y};
}

Vec2 Rect::Place() const {
  Object& o = GetObject();
  if (auto* canvas = UiTree::CanvasOn(o); IsRoot(o, canvas)) {
    Pose& pose = o.pose_;
    if (!canvas->fixed)
      pose = o.parent_ ? canvas->Seat().Inside(o.parent_->World()) : canvas->Seat();
    else if (pose.scale == Vec3{1, 1, 1})
      pose.scale = {.01f, .01f, .01f};
    return Vec2(pose.position);
  }
  Vec2 above, pivot;
  Above(above, pivot);
  return {above.x * (Lerp(at.min.x, at.max.x, at.pivot.x) - pivot.x) + pos.x,
          above.y * (Lerp(at.min.y, at.max.y, at.pivot.y) - pivot.y) + pos.y};
}

void Rect::SetPlace(Vec2 to) {
  // A canvas goes where its camera goes; a fixed one has its own place.
  if (IsRoot(GetObject(), UiTree::CanvasOn(GetObject()))) return;
  pos += to - Place();
}

std::array<Vec3, 4> Rect::Corners() const {
  const Vec2 s = Size();
  const Pose w = GetObject().World();
  const float left = -at.pivot.x * s.x, bottom = -at.pivot.y * s.y, right = left + s.x, top = bottom + s.y;
  auto corner = [&](float x, float y) { return w.position + w.rotation(w.scale * Vec3{x, y, 0}); };
  return {corner(left, bottom), corner(left, top), corner(right, top), corner(right, bottom)};
}

Corner2 OnScreen(const Rect& r) {
  const Vec2 s = r.Size(), low{-r.at.pivot.x * s.x, -r.at.pivot.y * s.y};
  return {Vec2(r.ToScreen(low)), Vec2(r.ToScreen(low + s))};
}

static Ref<Camera> CameraOf(const Object& o, bool& screen) {
  auto* canvas = UiTree::RootCanvas(o);
  screen = canvas && !canvas->camera;
  return canvas ? canvas->camera : Camera::Main();
}

Vec3 Rect::ToScreen(Vec2 local) const {
  const Pose w = GetObject().World();
  const Vec3 at = w.position + w.rotation(w.scale * Vec3(local));
  bool screen;
  auto camera = CameraOf(GetObject(), screen);
  return screen || !camera ? at : camera->ToScreen(at);
}

// Where the line of sight through the point meets the rectangle's plane.
Vec2 Rect::ToLocal(Vec3 point) const {
  bool screen;
  auto camera = CameraOf(GetObject(), screen);
  const bool flat = screen || !camera;
  auto along = [&](float depth) {
    return flat ? Vec3{point.x, point.y, depth} : camera->ToWorld({point.x, point.y, depth});
  };
  const Pose w = GetObject().World();
  const Vec3 from = Pose{along(1), {}, {1, 1, 1}}.Inside(w).position,
             to = Pose{along(2), {}, {1, 1, 1}}.Inside(w).position;
  const float depth = to.z - from.z;
  return Vec2(std::abs(depth) < 1e-9f ? from : from + (to - from) * (-from.z / depth));
}
}  // namespace engine
