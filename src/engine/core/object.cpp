// The tree: places, parents, searches. What wakes and ends objects stands in life.cpp.
#include "engine/core/object.h"
#include <algorithm>
#include "engine/core/internal.h"

namespace engine {
REGISTER(Object, void)
REGISTER(Component, void)

bool LayerMask::Parse(std::string_view text, LayerMask& mask) {
  std::uint32_t bits = 0;
  for (std::string_view rest = Trim(text); !rest.empty(); rest = Trim(rest)) {
    Layer layer;
    if (!FromText(CutFirst(rest, ' '), layer)) return false;
    bits |= 1u << int(layer);
  }
  mask.bits = bits;
  return true;
}

std::string LayerMask::Print() const {
  std::string text;
  for (int i = 0; i < 32; ++i)
    if (const char* name = ToText(Layer(i)); bits >> i & 1 && *name) text.append(text.empty() ? "" : " ").append(name);
  return text;
}

// ---- parents and children -----------------------------------------------------------------------------------------
Ref<Object> Object::Create(std::string name, Ref<Object> parent) {
  auto* o = new Object;
  o->name = std::move(name);
  if (parent) {
    Core::Put(o, parent.Get());
    o->shown_ = parent->shown_;
  } else {
    o->scene_ = Core::ActiveScene();
    o->scene_->roots_.push_back(o);
    o->shown_ = true;
  }
  return o;
}

Scene* Object::GetScene() const {
  auto* o = this;
  while (o->parent_) o = o->parent_;
  return o->scene_;
}

std::vector<Object*>* Core::Siblings(Object* o) {
  return o->parent_ ? &o->parent_->children_ : o->scene_ ? &o->scene_->roots_ : nullptr;
}

void Object::SetParent(Ref<Object> to, Keep keep) {
  Object* parent = to.Get();
  if (ending_ || (parent && parent->ending_))
    return Log::Error("an object that is being destroyed takes no new parent or child: " + Path());
  for (Object* o = parent; o; o = o->parent_)
    if (o == this) return Log::Error("an object cannot be put below itself: " + Path());
  const Pose seen = keep == Keep::World ? World() : Pose();
  if (parent != parent_ || (!parent && !scene_)) {
    if (auto* siblings = Core::Siblings(this)) std::erase(*siblings, this);
    parent_ = parent;
    scene_ = parent ? nullptr : Core::ActiveScene();
    Core::Siblings(this)->push_back(this);
  }
  if (keep == Keep::World)
    SetWorld(seen);
  else if (keep == Keep::Nothing)
    SetLocal({});
  Core::Refresh(this);
}

void Object::Persist() {
  auto& world = TheWorld();
  if (parent_ || ending_) return Log::Error("only a top-level object can survive scene loads: " + Path());
  if (scene_ == &world.persistent) return;
  if (scene_) std::erase(scene_->roots_, this);
  scene_ = &world.persistent;
  scene_->roots_.push_back(this);
  Core::Refresh(this);
}

std::vector<Ref<Object>> Object::Children() const { return {children_.begin(), children_.end()}; }

int Object::Index() const {
  auto* siblings = Core::Siblings(const_cast<Object*>(this));
  return siblings ? int(std::find(siblings->begin(), siblings->end(), this) - siblings->begin()) : 0;
}

void Object::SetIndex(int index) {
  auto* siblings = Core::Siblings(this);
  if (!siblings) return;
  const auto from = siblings->begin() + Index(),
             to = siblings->begin() + std::clamp(index, 0, int(siblings->size()) - 1);
  if (from < to)
    std::rotate(from, from + 1, to + 1);
  else
    std::rotate(to, from, from + 1);
}

void Object::SetLayer(Layer l) {
  layer = l;
  for (auto* c : children_) c->SetLayer(l);
}

// ---- places -------------------------------------------------------------------------------------------------------
// World = the parent's world × (the local pose with the Motion block on top). Without() gives the layout that shows a
// wished pose.
static Quat Turned(const Quat& q, float degrees) { return degrees == 0 ? q : q * Quat::Degrees({0, 0, degrees}); }

Pose WithMotion(const Pose& p, const Motion& m) {
  return {p.position + Vec3(m.offset + m.push), Turned(p.rotation, m.rotation),
          p.scale * Vec3{m.scale.x, m.scale.y, 1}};
}

static Pose Without(const Pose& p, const Motion& m) {
  return {p.position - Vec3(m.offset + m.push), Turned(p.rotation, -m.rotation),
          Divide(p.scale, {m.scale.x, m.scale.y, 1})};
}

Pose Object::Local() const {
  if (!rect_) return pose_;
  const Vec2 place = rect_->Place();  // first: a canvas that follows its camera renews pose_ there
  Pose p = pose_;
  p.position.x = place.x;
  p.position.y = place.y;
  return p;
}

void Object::SetLocal(const Pose& p) {
  pose_ = p;
  if (rect_) rect_->SetPlace(Vec2(p.position));
}

Pose Object::World() const {
  return parent_ ? parent_->World() * WithMotion(Local(), motion) : WithMotion(Local(), motion);
}

void Object::SetWorld(const Pose& p) { SetLocal(Without(parent_ ? p.Inside(parent_->World()) : p, motion)); }

void Object::SetPosition(Vec3 position) {
  Pose p = World();
  p.position = position;
  SetLocalPosition(Without(parent_ ? p.Inside(parent_->World()) : p, motion).position);
}

void Object::SetLocalPosition(Vec3 position) {
  Pose p = Local();
  p.position = position;
  SetLocal(p);
}

void Object::SetLocalRotation(Vec3 degrees) { pose_.rotation = Quat::Degrees(degrees); }

void Object::SetLocalScale(Vec3 scale) { pose_.scale = scale; }

// ---- searches -----------------------------------------------------------------------------------------------------
std::string Object::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }

Ref<Object> Object::Child(std::string_view path) const {
  const Object* o = this;
  while (o && !path.empty()) {
    const auto cut = path.find('/');
    const std::string_view part = path.substr(0, cut);
    path = cut == path.npos ? std::string_view() : path.substr(cut + 1);
    if (part.empty() || part == ".") continue;
    if (part == "..") {
      o = o->parent_;
      continue;
    }
    const auto child = std::find_if(o->children_.begin(), o->children_.end(),
                                    [part](Object* c) { return !c->dying_ && c->name == part; });
    o = child == o->children_.end() ? nullptr : *child;
  }
  return o;
}

Ref<Object> Object::FindBelow(std::string_view wanted) const {
  for (auto* c : children_)
    if (!c->dying_ && c->name == wanted) return c;
  for (auto* c : children_)
    if (!c->dying_)
      if (auto found = c->FindBelow(wanted)) return found;
  return {};
}

Ref<Component> Object::GetType(std::string_view path, const TypeInfo& type) const {
  const Object* o = path.empty() ? this : Child(path).Get();
  if (o)
    for (auto* c : o->components_)
      if (!c->dying_ && c->type_->Is(type)) return c;
  return {};
}

Ref<Component> Object::AboveType(const TypeInfo& type) const {
  for (auto* o = this; o; o = o->parent_)
    if (auto c = o->GetType({}, type)) return c;
  return {};
}

void Object::Collect(std::vector<Component*>& found, const TypeInfo& type, Hidden hidden, bool first) const {
  if (dying_ || (hidden == SkipHidden && !shown_)) return;
  for (auto* c : components_)
    if (!c->dying_ && c->type_->Is(type)) {
      found.push_back(c);
      if (first) return;
    }
  for (auto* o : children_) {
    o->Collect(found, type, hidden, first);
    if (first && !found.empty()) return;
  }
}

// Calls visit for every top-level object until it returns true: scenes in order of loading, persistent objects last.
template <class F>
static void EachTop(F visit) {
  auto& world = TheWorld();
  for (auto* scene : world.scenes)
    for (auto* o : Core::Tops(*scene))
      if (visit(*o)) return;
  for (auto* o : Core::Tops(world.persistent))
    if (visit(*o)) return;
}

Ref<Component> FindType(const TypeInfo& type, Hidden hidden) {
  std::vector<Component*> found;
  EachTop([&](Object& o) {
    Core::Collect(o, found, type, hidden, true);
    return !found.empty();
  });
  return found.empty() ? Ref<Component>() : Ref<Component>(found[0]);
}

std::vector<Ref<Component>> AllOfType(const TypeInfo& type, Hidden hidden) {
  std::vector<Component*> found;
  EachTop([&](Object& o) {
    Core::Collect(o, found, type, hidden, false);
    return false;
  });
  return {found.begin(), found.end()};
}

// Depth first, parents before children; ends at the first one when only one is wanted.
void Core::Match(Object& o, std::string Object::* field, std::string_view wanted, Hidden hidden, bool first,
                 std::vector<Ref<Object>>& found) {
  if (o.dying_ || (hidden == SkipHidden && !o.shown_)) return;
  if (o.*field == wanted) found.push_back(o);
  for (std::size_t i = 0; i < o.children_.size() && !(first && !found.empty()); ++i)
    Match(*o.children_[i], field, wanted, hidden, first, found);
}

static std::vector<Ref<Object>> Search(std::string Object::* field, std::string_view wanted, Hidden hidden,
                                       bool first) {
  std::vector<Ref<Object>> found;
  EachTop([&](Object& o) {
    Core::Match(o, field, wanted, hidden, first, found);
    return first && !found.empty();
  });
  return found;
}

static Ref<Object> FirstOf(const std::vector<Ref<Object>>& found) { return found.empty() ? Ref<Object>() : found[0]; }

Ref<Object> FindObject(std::string_view name, Hidden hidden) {
  return FirstOf(Search(&Object::name, name, hidden, true));
}

Ref<Object> FindTagged(std::string_view tag, Hidden hidden) { return FirstOf(Search(&Object::tag, tag, hidden, true)); }

std::vector<Ref<Object>> AllTagged(std::string_view tag, Hidden hidden) {
  return Search(&Object::tag, tag, hidden, false);
}

// ---- components ---------------------------------------------------------------------------------------------------
Component* Core::Attach(const TypeInfo& type, Object* o) {
  void* made = type.create();
  auto* c = static_cast<Component*>(type.entity(made));
  if (type.placed) o->rect_ = type.placed(made);
  c->object_ = o;
  c->type_ = &type;
  o->components_.push_back(c);
  return c;
}

Ref<Component> Object::AddType(const TypeInfo& type, bool enabled) {
  if (!type.create || !type.Is(TypeOf<Component>())) {
    Log::Error(type.name + " is no component that can be made");
    return {};
  }
  Component* c = Core::Attach(type, this);
  c->enabled_ = enabled;
  if (shown_) Core::Wake({c});
  return c;
}

bool Object::Call(std::string_view method, const Argument& argument) {
  for (auto* c : components_)
    if (auto* m = c->dying_ ? nullptr : c->type_->FindMethod(method)) {
      Guarded(c, m->name, [&] { m->call(c, m->name, argument); });
      return true;
    }
  return false;
}
}  // namespace engine
