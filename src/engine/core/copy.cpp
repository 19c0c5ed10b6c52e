// Copies of objects: every component anew, with the listed fields of the original.
#include "engine/core/internal.h"

namespace engine {
void Core::Redirect(Ref<Entity>& r) {
  if (Entity* e = r.Get(); e && e->twin_) r = e->twin_;
}

static bool Refers(const ValueType& type) {
  return type.kind == Kind::Reference || type.kind == Kind::Record || type.kind == Kind::Calls ||
         (type.kind == Kind::List && Refers(*type.element));
}

static void RedirectValue(const ValueType& type, void* p) {
  switch (type.kind) {
    case Kind::Reference: Core::Redirect(*static_cast<Ref<Entity>*>(p)); break;
    case Kind::Calls:
      for (auto& call : static_cast<EventBase*>(p)->bound.calls) Core::Redirect(call.target);
      break;
    case Kind::Record:
      for (auto& f : type.type().Fields()) RedirectValue(*f.value, static_cast<char*>(p) + f.offset);
      break;
    case Kind::List:
      if (Refers(*type.element))
        for (std::size_t i = 0, n = type.list->size(p); i < n; ++i) RedirectValue(*type.element, type.list->at(p, i));
      break;
    default: break;
  }
}

// Copies the tree and notes in each original which one is its copy.
Object* Core::CopyNodes(Object* from) {
  auto* o = new Object;
  from->twin_ = o;
  o->name = from->name;
  o->tag = from->tag;
  o->layer = from->layer;
  o->pose_ = from->pose_;
  o->active_ = from->active_;
  o->components_.reserve(from->components_.size());
  for (auto* c : from->components_)
    if (!c->dying_) {
      Component* copy = Attach(*c->type_, o);
      copy->enabled_ = c->enabled_;
      c->twin_ = copy;
      CopyFields(*c->type_, copy, c);
    }
  o->children_.reserve(from->children_.size());
  for (auto* c : from->children_)
    if (!c->dying_) Put(CopyNodes(c), o);
  return o;
}

void Core::RedirectNodes(Object* from) {
  for (auto* c : from->components_)
    if (c->twin_)
      for (auto& f : c->type_->Fields()) RedirectValue(*f.value, reinterpret_cast<char*>(c->twin_) + f.offset);
  for (auto* c : from->children_)
    if (c->twin_) RedirectNodes(c);
}

void Core::ForgetTwins(Object* from) {
  from->twin_ = nullptr;
  for (auto* c : from->components_) c->twin_ = nullptr;
  for (auto* c : from->children_)
    if (c->twin_) ForgetTwins(c);
}

Object* Core::CopyTree(Object* from) {
  Object* o = CopyNodes(from);
  RedirectNodes(from);
  ForgetTwins(from);
  return o;
}

Ref<Object> Copy(Ref<Object> original, Ref<Object> parent, Keep keep) {
  if (!original) {
    Log::Error("Copy: there is no original");
    return {};
  }
  const Pose seen = keep == Keep::World ? original->World() : Pose();
  Object* o = Core::CopyTree(original.Get());
  o->name += "(Clone)";
  Core::Enter(o, parent.Get());
  if (keep == Keep::World)
    o->SetWorld(seen);
  else if (keep == Keep::Nothing)
    o->SetLocal({});
  Core::Refresh(o);
  return o;
}

void Core::Enter(Object* o, Object* parent) {
  if (parent) return Put(o, parent);
  o->scene_ = ActiveScene();
  o->scene_->roots_.push_back(o);
}
}  // namespace engine
