// How objects and components wake, sleep and end.
//
// Any callback may create, move, switch and destroy anything, also what is just being woken or destroyed. So:
// - the flags of a whole subtree are set before its first callback runs;
// - lists of components are walked by pointer: memory is freed in Purge alone, when no game code is on the stack;
// - each component is looked at again right before its callback.
#include <algorithm>
#include "engine/core/internal.h"

namespace engine {
World& TheWorld() {
  static World& world = *new World;  // never destroyed: other statics may still need it at the end of the program
  return world;
}

// ---- waking and sleeping ------------------------------------------------------------------------------------------
void Core::Show(Object* o, std::vector<Component*>& touched) {
  o->shown_ = true;
  touched.insert(touched.end(), o->components_.begin(), o->components_.end());
  for (auto* c : o->children_)
    if (c->active_ && !c->ending_) Show(c, touched);
}

void Core::Hide(Object* o, std::vector<Component*>& touched) {
  o->shown_ = false;
  touched.insert(touched.end(), o->components_.begin(), o->components_.end());
  for (auto* c : o->children_)
    if (c->shown_) Hide(c, touched);
}

// All are created before the first is enabled.
void Core::Wake(const std::vector<Component*>& components) {
  for (auto* c : components)
    if (!c->created_ && c->object_ && c->object_->shown_ && !c->ending_) {
      c->created_ = true;
      Guarded(c, "OnCreate", [c] { c->OnCreate(); });
    }
  for (auto* c : components) Adjust(c);
}

// Enables or disables a component, whichever its flags ask for.
void Core::Adjust(Component* c) {
  const bool wanted = c->enabled_ && !c->ending_ && c->object_ && c->object_->shown_;
  if (c->running_ && !wanted) {
    c->running_ = false;
    Guarded(c, "OnDisable", [c] { c->OnDisable(); });
  } else if (!c->running_ && wanted && c->created_ && !c->dying_) {
    c->running_ = true;
    World& world = TheWorld();
    if (!c->started_) world.starting.push_back(c);
    if (!std::exchange(c->listed_, true)) {
      const auto calls = c->type_->calls;
      if (calls & CallsFixed) world.fixed.push_back(c);
      if (calls & CallsUpdate) world.updating.push_back(c);
      if (calls & CallsLate) world.late.push_back(c);
    }
    Guarded(c, "OnEnable", [c] { c->OnEnable(); });
  }
}

void Core::Refresh(Object* o) {
  const bool shown = o->active_ && (o->parent_ ? o->parent_->shown_ : o->scene_ != nullptr);
  if (o->ending_ || shown == o->shown_) return;
  std::vector<Component*> touched;
  if (shown) {
    Show(o, touched);
    Wake(touched);
  } else {
    Hide(o, touched);
    for (auto* c : touched) StopHosted(c);
    for (auto* c : touched) Adjust(c);
  }
}

void Core::ShowAll(const std::vector<Object*>& tops) {
  std::vector<Component*> touched;
  for (auto* o : tops)
    if (o->active_) Show(o, touched);
  Wake(touched);
}

void Object::SetActive(bool on) {
  if (active_ == on) return;
  active_ = on;
  Core::Refresh(this);
}

void Component::SetEnabled(bool on) {
  enabled_ = on;
  Core::Adjust(this);
}

// ---- destruction --------------------------------------------------------------------------------------------------
void Destroy(Ref<Entity> e) {
  if (Entity* entity = e.Get()) Core::Ask(entity);
}

void Core::Ask(Entity* e) {
  bool again = false;
  if (e->sort_ == Entity::Sort::Object)
    again = std::exchange(static_cast<Object*>(e)->dying_, true);
  else if (e->sort_ == Entity::Sort::Component)
    again = std::exchange(static_cast<Component*>(e)->dying_, true);
  if (!again) TheWorld().doomed.push_back(e);
}

void DestroyNow(Ref<Entity> e) {
  if (Entity* entity = e.Get()) Core::End(entity);
}

void Core::End(Entity* e) {
  if (e->sort_ == Entity::Sort::Object)
    DestroyObjects({static_cast<Object*>(e)});
  else if (e->sort_ == Entity::Sort::Component)
    DestroyComponent(static_cast<Component*>(e));
  else {
    StopOwned(e);
    if (e->Alive()) Bury(e);
  }
}

void Core::Gather(Object* o, std::vector<Object*>& all) {
  all.push_back(o);
  for (auto* c : o->children_) Gather(c, all);
}

void Core::DestroyObjects(std::vector<Object*> tops) {
  // A callback of its own destruction asks again.
  std::erase_if(tops, [](Object* o) { return o->ending_; });
  const auto below = [&tops] {
    std::vector<Object*> all;
    for (auto* o : tops) Gather(o, all);
    return all;
  };
  const std::vector<Object*> all = below();
  std::vector<Component*> components;
  for (auto* o : all) {
    o->ending_ = true;  // from here on nothing leaves or enters these trees
    o->shown_ = false;
    components.insert(components.end(), o->components_.begin(), o->components_.end());
  }
  for (auto* o : tops) o->dying_ = true;
  for (auto* c : components) StopHosted(c);
  for (auto* c : components) StopOwned(c);
  for (auto* c : components) Adjust(c);
  for (auto* c : components) SayGoodbye(c);

  // A callback destroyed an ancestor, and them with it.
  std::erase_if(tops, [](Object* o) { return !o->Alive(); });
  for (auto* o : tops)
    if (auto* siblings = Siblings(o)) siblings->erase(std::find(siblings->begin(), siblings->end(), o));
  for (auto* o : below()) {  // callbacks may have added some
    for (auto* c : o->components_) Bury(c);
    o->components_.clear();
    Bury(o);
  }
}

void Core::DestroyComponent(Component* c) {
  if (c->ending_ || c->object_->ending_) return;
  c->dying_ = c->ending_ = true;
  StopHosted(c);
  StopOwned(c);
  Adjust(c);
  SayGoodbye(c);
  if (!c->Alive()) return;  // its object went meanwhile
  if (c->type_->placed) c->object_->rect_ = nullptr;
  std::erase(c->object_->components_, c);
  Bury(c);
}

void Core::SayGoodbye(Component* c) {
  if (std::exchange(c->destroyed_, true) || !c->created_) return;
  Guarded(c, "OnDestroy", [c] { c->OnDestroy(); });
}

void Core::Bury(Entity* e) {
  Forget(e);
  if (e->sort_ == Entity::Sort::Component) {
    auto* c = static_cast<Component*>(e);
    c->object_ = nullptr;
    c->running_ = false;
  }
  TheWorld().graves.push_back(e);
}

void Core::Purge() {
  World& world = TheWorld();
  // Callbacks ask for more; endless chains go on in the next frame.
  for (int round = 0; round < 10 && !world.doomed.empty(); ++round)
    for (auto& e : std::exchange(world.doomed, {})) DestroyNow(e);
  if (world.graves.empty()) return;
  // Tasks that were started during the destruction.
  for (std::size_t i = 0; i < world.graves.size(); ++i) StopOwned(world.graves[i]);
  const auto dead = [](Component* c) { return !c->object_; };
  for (auto* list : {&world.starting, &world.fixed, &world.updating, &world.late}) std::erase_if(*list, dead);
  for (auto* e : std::exchange(world.graves, {}))
    if (e->frames_)
      world.graves.push_back(e);  // a task that has not begun still holds it
    else
      delete e;
}
}  // namespace engine
