// Draws what lies below a canvas: a parent first, then its children, first to last.
#include <unordered_map>
#include "engine/draw/scene_drawer.h"
#include "engine/ui/internal.h"

namespace engine {
Role RoleOf(const Component& c) {
  static std::unordered_map<const TypeInfo*, Role> known;
  static const TypeInfo* last = nullptr;
  static Role lastRole;
  const TypeInfo* t = &c.GetType();
  if (t == last) return lastRole;
  auto [it, fresh] = known.try_emplace(t, Role::Other);
  if (fresh)
    for (auto [base, role] : {std::pair{&TypeOf<Graphic>(), Role::Graphic},
                              {&TypeOf<Renderer>(), Role::Renderer},
                              {&TypeOf<Mask>(), Role::Mask},
                              {&TypeOf<ClipRect>(), Role::Clip},
                              {&TypeOf<Group>(), Role::Group},
                              {&TypeOf<LayoutGroup>(), Role::Layout}})
      if (t->Is(*base)) it->second = role;
  last = t;
  return lastRole = it->second;
}

Pose UiTree::LocalOf(const Object& o, const Rect* r, const Frame2& above) {
  Pose p = o.pose_;
  if (r) {
    p.position.x = above.size.x * (Lerp(r->at.min.x, r->at.max.x, r->at.pivot.x) - above.pivot.x) + r->pos.x;
    p.position.y = above.size.y * (Lerp(r->at.min.y, r->at.max.y, r->at.pivot.y) - above.pivot.y) + r->pos.y;
  }
  return p;
}

Pose UiTree::PoseOf(const Object& o, const Rect* r, const Frame2& above) {
  return WithMotion(LocalOf(o, r, above), o.motion);
}

namespace {
Box BoxOf(const Frame2& f) { return {{-f.pivot.x * f.size.x, -f.pivot.y * f.size.y}, f.size}; }

bool Upright(const Quat& q) { return q.x == 0 && q.y == 0 && q.z == 0; }

// What an object does to the painter of all below it: opacity, then clips and masks. False when nothing of it can be
// seen.
bool Limit(const Object& o, const Box& box, Painter& p) {
  for (auto* c : o.Components())
    if (c->Enabled()) switch (RoleOf(*c)) {
        case Role::Clip:
          if (!p.Clip(box)) return false;
          break;
        case Role::Mask: {
          auto& mask = static_cast<Mask&>(*c);
          if (mask.picture ? !p.Mask(*mask.picture, box, mask.hole) : !mask.hole && !p.Clip(box)) return false;
          break;
        }
        default: break;
      }
  return true;
}

bool OwnOrder(const Object& o) {
  auto* c = UiTree::CanvasOn(o);
  return c && c->ownOrder && c->Enabled();
}

void DrawFrom(Object& o, Painter& p, const Frame2& frame);

// Rows and cells that lie outside the clip by more than their own size are left out with all below them.
bool OutOfSight(const Painter& p, const Frame2& f) {
  const Recti& clip = p.state.clip;
  if (clip.width <= 0 || f.size.x <= 0 || f.size.y <= 0 || !Upright(p.world.rotation)) return false;
  const Box b = BoxOf(f);
  const Vec3 low = p.view.ToPixels(p.At({b.at.x - b.size.x, b.at.y - b.size.y}));
  const Vec3 high = p.view.ToPixels(p.At({b.at.x + 2 * b.size.x, b.at.y + 2 * b.size.y}));
  return high.x < float(clip.x) || high.y < float(clip.y) || low.x > float(clip.x + clip.width) ||
         low.y > float(clip.y + clip.height);
}

void DrawChildren(Object& o, Painter& p, const Frame2& frame) {
  bool placed = false;
  for (auto* c : o.Components()) placed |= RoleOf(*c) == Role::Layout;
  for (auto* child : UiTree::ChildrenOf(o)) {
    if (!UiTree::Shown(*child)) continue;
    auto* rect = UiTree::RectOf(*child);
    if (!rect) {
      DrawFree(*child, p);
      continue;
    }
    if (OwnOrder(*child)) continue;
    Painter there(p);
    there.Enter(*child, UiTree::LocalOf(*child, rect, frame));
    const Frame2 own = UiTree::FrameOf(*rect, frame);
    if (!placed || !OutOfSight(there, own)) DrawFrom(*child, there, own);
  }
}

// An object whose painter has been entered: the graphics on it, then what lies below.
void DrawFrom(Object& o, Painter& p, const Frame2& frame) {
  for (auto* c : o.Components())
    if (c->Enabled() && RoleOf(*c) == Role::Group) p.opacity *= static_cast<Group*>(c)->opacity;
  if (p.opacity <= .002f) return;
  const Box box = BoxOf(frame);
  for (auto* c : o.Components())
    if (c->Enabled()) {
      const Role role = RoleOf(*c);
      if (role == Role::Graphic)
        UiTree::Draw(static_cast<Graphic&>(*c), p, box);
      else if (role == Role::Renderer)
        static_cast<Renderer*>(c)->Draw(p);
    }
  if (!UiTree::ChildrenOf(o).empty() && Limit(o, box, p)) DrawChildren(o, p, frame);
}

// From the topmost object down to this one, with all that its parents fade, clip and mask: a canvas with an order of
// its own is drawn apart from them.
bool EnterFromTop(const Object& o, Painter& p) {
  if (!UiTree::Shown(o)) return false;
  if (auto* parent = UiTree::ParentOf(o)) {
    if (!EnterFromTop(*parent, p) || !Limit(*parent, BoxOf(UiTree::FrameOn(*parent)), p)) return false;
    for (auto* c : parent->Components())
      if (c->Enabled() && RoleOf(*c) == Role::Group) p.opacity *= static_cast<Group*>(c)->opacity;
  }
  p.Enter(o);
  return true;
}

void DrawCanvas(Canvas& canvas, Painter& p) {
  Object& o = canvas.GetObject();
  p.SetWorld({});
  if (EnterFromTop(o, p)) DrawFrom(o, p, UiTree::FrameOn(o));
}

void DrawTree(Object& o, Painter& parent) {
  if (!UiTree::Shown(o) || OwnOrder(o)) return;
  Painter p(parent);
  p.Enter(o);
  DrawFrom(o, p, UiTree::FrameOn(o));
}

[[maybe_unused]] const bool seam = (drawCanvas = &DrawCanvas, drawTree = &DrawTree, true);
}  // namespace
}  // namespace engine
