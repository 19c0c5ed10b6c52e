// The park floor: what lies under a point or along a line, and boxes that touch.
#include <algorithm>
#include <cmath>
#include "engine/motion/floor_grid.h"

namespace engine {
REGISTER(FloorBox, Component)
REGISTER(FloorMesh, Component)

namespace {
Lasting<std::vector<Ref<FloorBox>>> boxes;
Lasting<std::vector<Ref<FloorMesh>>> meshes;
}  // namespace

void FloorBox::OnCreate() { boxes->push_back(*this); }

void FloorMesh::OnCreate() { meshes->push_back(*this); }

FlatBox Flatten(const Object& object, Vec3 centre, Vec3 size) {
  const Pose world = object.World();
  const Vec3 middle = (world * Pose{centre, {}, {1, 1, 1}}).position;
  Vec3 reach;  // half the size of the upright box around it
  for (Vec3 edge : {Vec3{size.x, 0, 0}, Vec3{0, size.y, 0}, Vec3{0, 0, size.z}}) {
    edge = world.rotation(world.scale * edge) * .5f;
    reach += {std::abs(edge.x), std::abs(edge.y), std::abs(edge.z)};
  }
  return {{middle.x - reach.x, middle.z - reach.z}, {middle.x + reach.x, middle.z + reach.z}, middle.y + reach.y};
}

namespace {
bool InTriangle(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
  auto side = [](Vec2 p, Vec2 a, Vec2 b) { return (p.x - b.x) * (a.y - b.y) - (a.x - b.x) * (p.y - b.y); };
  const float u = side(p, a, b), v = side(p, b, c), w = side(p, c, a);
  return !((u < 0 || v < 0 || w < 0) && (u > 0 || v > 0 || w > 0));
}

struct Found {
  FloorHit hit;
  float top;
  Ref<Renderer> renderer;
};

// Whether a is drawn after b.
bool Above(const Found& a, const Found& b) {
  if (a.top != b.top) return a.top > b.top;
  if (a.renderer && b.renderer) {
    if (a.renderer->sortingLayer != b.renderer->sortingLayer)
      return a.renderer->sortingLayer > b.renderer->sortingLayer;
    if (a.renderer->order != b.renderer->order) return a.renderer->order > b.renderer->order;
  }
  auto place = [](Ref<Object> o) {
    std::vector<int> way;
    for (; o; o = o->Parent()) way.insert(way.begin(), o->Index());
    return way;
  };
  return place(a.hit.object) > place(b.hit.object);
}
}  // namespace

std::vector<FloorHit> Floor::Under(Vec2 at, LayerMask layers) {
  std::vector<Found> found;
  auto add = [&](Object& o, int triangle, float top) { found.push_back({{o, triangle}, top, o.GetBelow<Renderer>()}); };
  for (auto& b : *boxes)
    if (b && b->Running() && layers.Has(b->GetObject().layer))
      if (FlatBox flat = Flatten(b->GetObject(), b->centre, b->size); flat.Holds(at)) add(b->GetObject(), -1, flat.top);
  for (auto& m : *meshes)
    if (m && m->Running() && m->mesh && layers.Has(m->GetObject().layer)) {
      const Pose world = m->GetObject().World();
      auto& points = m->mesh->points;
      auto& corners = m->mesh->triangles;
      for (std::size_t t = 0; t + 2 < corners.size(); t += 3) {
        Vec3 p[3];
        bool good = true;
        for (std::size_t i = 0; i < 3; ++i)
          if ((good &= corners[t + i] < points.size()))
            p[i] = (world * Pose{points[corners[t + i]], {}, {1, 1, 1}}).position;
        if (!good || !InTriangle(at, {p[0].x, p[0].z}, {p[1].x, p[1].z}, {p[2].x, p[2].z})) continue;
        add(m->GetObject(), int(t / 3), std::max({p[0].y, p[1].y, p[2].y}));
        break;
      }
    }
  std::stable_sort(found.begin(), found.end(), Above);
  std::vector<FloorHit> hits;
  for (auto& f : found) hits.push_back(f.hit);
  return hits;
}

FloorHit Floor::Along(Vec2 from, Vec2 direction, float length, LayerMask layers) {
  FloorHit nearest;
  const float size = Length(direction);
  if (!(size > 1e-6f)) return nearest;
  direction = direction * (1 / size);
  float best = length;
  for (auto& b : *boxes) {
    if (!b || !b->Running() || !layers.Has(b->GetObject().layer)) continue;
    const FlatBox flat = Flatten(b->GetObject(), b->centre, b->size);
    if (flat.Holds(from)) continue;
    float enter = 0, leave = length;  // the part of the line that lies between the sides
    auto cut = [&](float start, float way, float low, float high) {
      if (std::abs(way) < 1e-9f) {
        if (start < low || start > high) leave = -1;
        return;
      }
      float a = (low - start) / way, c = (high - start) / way;
      enter = std::max(enter, std::min(a, c));
      leave = std::min(leave, std::max(a, c));
    };
    cut(from.x, direction.x, flat.low.x, flat.high.x);
    cut(from.y, direction.y, flat.low.y, flat.high.y);
    if (enter <= leave && enter <= best) {
      best = enter;
      nearest.object = b->GetObject();
    }
  }
  return nearest;
}

// ---- contacts -------------------------------------------------------------------------------------------------------
namespace {
struct Contact {
  Ref<FloorBox> a, b;
  bool operator==(const Contact&) const = default;
};

Lasting<std::vector<Contact>> touching;

// Parts of one thing never touch each other.
bool Related(const Object& a, const Object& b) {
  for (Ref<Object> o = a; o; o = o->Parent())
    if (o == &b) return true;
  for (Ref<Object> o = b; o; o = o->Parent())
    if (o == &a) return true;
  return false;
}

void FindContacts() {
  std::erase_if(*boxes, [](auto& b) { return !b; });
  std::erase_if(*meshes, [](auto& m) { return !m; });
  if (boxes->empty() && touching->empty()) return;

  struct Placed {
    FloorBox* box;
    FlatBox flat;
  };

  std::vector<Placed> placed;
  for (auto& b : *boxes)
    if (b->Running()) placed.push_back({b.Get(), Flatten(b->GetObject(), b->centre, b->size)});
  std::vector<Contact> now;
  for (std::size_t i = 0; i < placed.size(); ++i)
    for (std::size_t j = i + 1; j < placed.size(); ++j) {
      auto &a = placed[i], &b = placed[j];
      if (!a.box->trigger && !b.box->trigger) continue;
      if (a.flat.low.x < b.flat.high.x && b.flat.low.x < a.flat.high.x && a.flat.low.y < b.flat.high.y &&
          b.flat.low.y < a.flat.high.y && !Related(a.box->GetObject(), b.box->GetObject()))
        now.push_back({*a.box, *b.box});
    }
  auto before = std::move(*touching);
  *touching = now;
  auto in = [](const std::vector<Contact>& all, const Contact& c) {
    return std::find(all.begin(), all.end(), c) != all.end();
  };
  auto tell = [](const Contact& c, Event<void(Ref<FloorBox>)> FloorBox::* event) {  // a listener may destroy either
    if (c.a && c.b) ((*c.a).*event)(c.b);
    if (c.a && c.b) ((*c.b).*event)(c.a);
  };
  for (auto& c : before)
    if (!in(now, c)) tell(c, &FloorBox::exited);
  for (auto& c : now) tell(c, in(before, c) ? &FloorBox::stayed : &FloorBox::entered);
}

const Loop::Hook findContacts(Phase::Fixed, &FindContacts);
}  // namespace
}  // namespace engine
