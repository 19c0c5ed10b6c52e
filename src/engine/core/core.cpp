#include "engine/core.h"
#include <algorithm>
#include <cassert>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <thread>
#include <typeinfo>
#include <unordered_map>
#include "engine/core/internal.h"

namespace engine {
// ---- log, errors --------------------------------------------------------------------------------------------------
int errorsLogged = 0;
void LogError(const std::string& s) { ++errorsLogged; std::fprintf(stderr, "error: %s\n", s.c_str()); }
void ThrowNone(const char* where) { throw NoneError(std::string("a reference that is none was used: ") + where); }
void ReportException(const char* where) {
  try { throw; } catch (const std::exception& e) { LogError(std::string(where) + ": " + e.what()); } catch (...) { LogError(std::string(where) + ": unknown exception"); }
}

// ---- handles ------------------------------------------------------------------------------------------------------
static std::uint32_t slotCount = 0, slotCapacity = 0;
static std::vector<std::uint32_t> freeSlots;
static EntitySlot none{nullptr, 1};
EntitySlot* entitySlots = &none;
Entity::Entity() {
  static std::uint32_t ids = 0; id_ = ++ids;
  if (!freeSlots.empty()) { slot_ = freeSlots.back(); freeSlots.pop_back(); }
  else {
    if (slotCount + 1 >= slotCapacity) {
      std::uint32_t n = slotCapacity ? slotCapacity * 2 : 1024; auto* s = new EntitySlot[n];
      std::copy(entitySlots, entitySlots + slotCount + 1, s); if (slotCapacity) delete[] entitySlots; entitySlots = s; slotCapacity = n;
    }
    slot_ = ++slotCount; entitySlots[slot_].generation = 0;
  }
  generation_ = ++entitySlots[slot_].generation; entitySlots[slot_].entity = this;
}
void Core::Kill(Entity* e) { if (!e->Alive()) return; EntitySlot& s = entitySlots[e->slot_]; s.entity = nullptr; ++s.generation; freeSlots.push_back(e->slot_); }
Entity::~Entity() { Core::Kill(this); }

// ---- types --------------------------------------------------------------------------------------------------------
struct EnumInfo { std::vector<std::pair<std::string_view, long>> members; std::unordered_map<std::string_view, long> byName; std::unordered_map<long, const char*> byValue; std::string store; };
static std::string_view Trim(std::string_view s) { while (!s.empty() && std::isspace((unsigned char)s.front())) s.remove_prefix(1); while (!s.empty() && std::isspace((unsigned char)s.back())) s.remove_suffix(1); return s; }
const EnumInfo& EnumTable(const char* text) {
  auto* e = new EnumInfo; std::string_view s = text; long next = 0;
  e->store.reserve(s.size() + 1);                      // names end with 0 there
  while (!Trim(s).empty()) {
    auto comma = s.find(','); std::string_view item = Trim(s.substr(0, comma)); s = comma == s.npos ? std::string_view() : s.substr(comma + 1);
    auto eq = item.find('='); std::string_view name = Trim(item.substr(0, eq));
    if (eq != item.npos) { std::string v(Trim(item.substr(eq + 1))); auto it = e->byName.find(v); char* end; next = it != e->byName.end() ? it->second : std::strtol(v.c_str(), &end, 0); if (it == e->byName.end() && *end) { LogError("ENUM: a value must be a number or an earlier member: " + v); std::abort(); } }
    std::size_t at = e->store.size(); e->store += name; e->store += '\0'; std::string_view kept(e->store.data() + at, name.size());
    e->members.push_back({kept, next}); e->byName.emplace(kept, next); e->byValue.emplace(next, kept.data()); ++next;
  }
  return *e;
}
const char* EnumName(const EnumInfo& e, long v) { auto it = e.byValue.find(v); return it == e.byValue.end() ? "" : it->second; }
bool EnumValue(const EnumInfo& e, std::string_view n, long& v) { auto it = e.byName.find(n); if (it == e.byName.end()) return false; v = it->second; return true; }

static std::vector<const TypeInfo& (*)()>& Registry() { static std::vector<const TypeInfo& (*)()> r; return r; }
Registered::Registered(const TypeInfo& (*f)()) { Registry().push_back(f); }
static std::string FullName(const char* pretty) {       // "... [T = FerrisWheel::LvUpResultPopup]"
  std::string s = pretty; s = s.substr(s.find("T = ") + 4); s.pop_back();
  for (std::size_t i; (i = s.find("::")) != s.npos;) s.replace(i, 2, "."); return s;
}
std::string SimpleName(const char* pretty) { std::string s = FullName(pretty); return s.substr(s.rfind('.') + 1); }
const TypeInfo& MakeType(const TypeData& d, const Method* methods) {
  std::string s = FullName(d.pretty); auto* t = new TypeInfo(d); t->name = std::move(s); t->base = d.baseType ? &d.baseType() : nullptr; t->methods = methods; return *t;
}
void CopyRefs(void* to, const void* from) { *static_cast<std::vector<Ref<Entity>>*>(to) = *static_cast<const std::vector<Ref<Entity>>*>(from); }
const ListAccess refList = listAccess<std::vector<Ref<Entity>>>;
const TypeInfo* TypeInfo::Find(std::string_view name) {
  static std::unordered_map<std::string_view, const TypeInfo*> all;
  if (all.empty()) for (auto f : Registry()) {
    const TypeInfo& t = f(); std::string_view full = t.name;
    if (!all.emplace(full, &t).second) LogError("two classes are called " + t.name);
    auto dot = full.rfind('.'); if (dot != full.npos) { auto [it, fresh] = all.emplace(full.substr(dot + 1), &t); if (!fresh && it->second && it->second->name != it->first) it->second = nullptr; }
  }
  auto it = all.find(name); return it == all.end() ? nullptr : it->second;
}
void FieldSink::Put(const char* names, const RawField* raw, std::size_t n) {
  std::string_view s = names;
  for (std::size_t i = 0; i < n; ++i) { auto c = s.find(','); std::erase_if(out, [&](auto& f) { return f.name == Trim(s.substr(0, c)); }); out.push_back({Trim(s.substr(0, c)), std::uint32_t(static_cast<char*>(raw[i].address) - object), raw[i].value}); s = c == s.npos ? std::string_view() : s.substr(c + 1); }
}
const std::vector<Field>& TypeInfo::Fields() const {    // read off one object made for it
  if (!built_ && create) { built_ = true; void* o = create(); FieldSink s{static_cast<char*>(o), fields_}; visit(o, s); destroy(o); }
  return fields_;
}
const Field* TypeInfo::FindField(std::string_view n) const { for (auto& f : Fields()) if (f.name == n) return &f; return nullptr; }
const Method* TypeInfo::FindMethod(std::string_view n) const { for (auto* t = this; t; t = t->base) for (auto* m = t->methods; m->name; ++m) if (m->name == n) return m; return nullptr; }
bool ReadValue(const ValueType& v, void* p, const std::string& s) {
  char* end = nullptr; long n;
  switch (v.kind) {
    case Kind::Text: *static_cast<std::string*>(p) = s; return true;
    case Kind::Bool: *static_cast<bool*>(p) = s == "true"; return s == "true" || s == "false";
    case Kind::Int: { long long i = std::strtoll(s.c_str(), &end, 0); if (*end || s.empty()) return false; std::memcpy(p, &i, v.size); return true; }
    case Kind::Enum: if (!EnumValue(v.enumeration(), s, n)) return false; std::memcpy(p, &n, v.size); return true;
    case Kind::Float: { double d = std::strtod(s.c_str(), &end); if (*end || s.empty()) return false; if (v.size == 4) *static_cast<float*>(p) = float(d); else *static_cast<double*>(p) = d; return true; }
    case Kind::Value: return v.parse(s, p);
    default: return false;
  }
}
std::int64_t IntValue(const ValueType& v, const void* p) { std::int64_t n = 0; std::memcpy(&n, p, v.size); int shift = 64 - 8 * v.size; return v.isSigned ? n << shift >> shift : n; }
std::string PrintValue(const ValueType& v, const void* p) {
  switch (v.kind) {
    case Kind::Text: return *static_cast<const std::string*>(p);
    case Kind::Bool: return *static_cast<const bool*>(p) ? "true" : "false";
    case Kind::Int: return v.isSigned ? std::to_string(IntValue(v, p)) : std::to_string(std::uint64_t(IntValue(v, p)));
    case Kind::Enum: return EnumName(v.enumeration(), long(IntValue(v, p)));
    case Kind::Float: { char b[40]; std::snprintf(b, sizeof b, "%.9g", v.size == 4 ? double(*static_cast<const float*>(p)) : *static_cast<const double*>(p)); return b; }
    case Kind::Value: return v.print(p);
    default: return {};
  }
}
void CopyFields(const TypeInfo& t, void* to, const void* from) { for (auto& f : t.Fields()) f.value->copy(static_cast<char*>(to) + f.offset, static_cast<const char*>(from) + f.offset); }
double NumberOf(const Argument& a) { return a.text.empty() ? a.number : a.text == "true" ? 1 : std::strtod(a.text.c_str(), nullptr); }
void StartNamed(Entity* e, Task&& t, const char* name) { static_cast<Component*>(e)->StartTask(std::move(t), name); }
CallbackBase::CallbackBase(const CallbackBase& o) : owner_(o.owner_), call_(o.call_), closure_(o.closure_), member_{o.member_[0], o.member_[1]} { if (closure_) ++closure_->uses; }
CallbackBase::CallbackBase(CallbackBase&& o) noexcept : owner_(o.owner_), call_(std::exchange(o.call_, nullptr)), closure_(std::exchange(o.closure_, nullptr)), member_{o.member_[0], o.member_[1]} {}
CallbackBase& CallbackBase::operator=(CallbackBase o) noexcept { std::swap(owner_, o.owner_); std::swap(call_, o.call_); std::swap(closure_, o.closure_); std::swap(member_, o.member_); return *this; }
CallbackBase::~CallbackBase() { if (closure_ && --closure_->uses == 0) closure_->free(closure_); }
bool operator==(const CallbackBase& a, const CallbackBase& b) { return !std::memcmp(&a.owner_, &b.owner_, sizeof a.owner_) && a.call_ == b.call_ && a.closure_ == b.closure_ && a.member_[0] == b.member_[0] && a.member_[1] == b.member_[1]; }
class Run : public Entity { public: Run() = default; };
static Ref<Entity> thisRun; const Ref<Entity>& ThisRun() { if (!thisRun) thisRun = new Run; return thisRun; }
static LastingBase* lastings; void LastingBase::Keep(void* v, void (*f)(void*)) { value = v; free = f; next = lastings; lastings = this; }
EventBase::Sending::~Sending() { if (list && --list->uses == 0) delete list; }
void EventBase::Clear() { if (auto* l = std::exchange(list_, nullptr); l && --l->uses == 0) delete l; }
bool EventBase::Empty() const { if (list_) for (auto& c : list_->calls) if (c) return false; return bound.calls.empty(); }
void EventBase::AddCall(CallbackBase&& c) {
  if (!list_) list_ = new List;
  else if (list_->uses > 1) { auto* n = new List; n->calls = list_->calls; --list_->uses; list_ = n; }     // it is being sent
  std::erase_if(list_->calls, [](const CallbackBase& x) { return !x; });
  if (c) list_->calls.push_back(std::move(c));
}
void EventBase::RemoveCall(const CallbackBase& c) { AddCall({}); auto& v = list_->calls; for (std::size_t i = v.size(); i--;) if (v[i] == c) { v.erase(v.begin() + long(i)); return; } }
void BoundCalls::Run(const Argument& value) const {
  auto now = calls;
  for (auto& c : now) if (auto* t = c.target.Get()) try { c.method->call(t, c.method->name, c.argument.given ? c.argument : value); } catch (...) { ReportException(c.method->name); }
}
bool ParseNumbers(std::string_view s, float* out, int n) {
  std::string t(s); char* p = t.data(); int i = 0;
  for (; i < n; ++i) { char* e; float v = std::strtof(p, &e); if (e == p) break; out[i] = v; p = e; while (*p == ' ' || *p == ',') ++p; }
  if (i == 1) for (; i < n; ++i) out[i] = out[0];
  return i == n && !*p;
}
std::string PrintNumbers(const float* v, int n) { std::string s; char b[32]; for (int i = 0; i < n; ++i) { std::snprintf(b, sizeof b, "%s%g", i ? "," : "", double(v[i])); s += b; } return s; }
Quat Quat::Degrees(Vec3 d) { auto h = [](float a) { return a * 3.14159265f / 360; }; Quat x{std::sin(h(d.x)), 0, 0, std::cos(h(d.x))}, y{0, std::sin(h(d.y)), 0, std::cos(h(d.y))}, z{0, 0, std::sin(h(d.z)), std::cos(h(d.z))}; return y * x * z; }
float Length(Vec3 v) { return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z); }
float Length(Vec2 v) { return std::hypot(v.x, v.y); }
Vec3 Quat::Degrees() const { const float k = 57.29578f; return {std::asin(std::clamp(2 * (w * x - y * z), -1.f, 1.f)) * k, std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * k, std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * k}; }
bool LayerMask::Parse(std::string_view s, LayerMask& m) { m.bits = 0; while (!s.empty()) { auto e = s.find(' '); Layer l; if (!FromText(s.substr(0, e), l)) return false; m.bits |= 1u << int(l); s = e == s.npos ? std::string_view() : s.substr(e + 1); } return true; }
std::string LayerMask::Print() const { std::string r; for (int i = 0; i < 32; ++i) if (const char* n = ToText(Layer(i)); bits >> i & 1 && *n) r += (r.empty() ? "" : " ") + std::string(n); return r; }
Pose Pose::Inside(const Pose& w) const {                // *this is the wished world pose
  Quat i = w.rotation.Inverse(); Vec3 p = i(position - w.position); auto d = [](float a, float b) { return b ? a / b : 0; };
  return {{d(p.x, w.scale.x), d(p.y, w.scale.y), d(p.z, w.scale.z)}, i * rotation, {d(scale.x, w.scale.x), d(scale.y, w.scale.y), d(scale.z, w.scale.z)}};
}

// ---- world --------------------------------------------------------------------------------------------------------
double Clock::time, Clock::unscaledTime, Clock::realTime; static DateTime utcStart; DateTime Clock::Utc() { return utcStart + TimeSpan::OfSeconds(realTime); } void Clock::SetUtc(DateTime t) { utcStart = t - TimeSpan::OfSeconds(realTime); }
float Clock::delta, Clock::unscaledDelta, Clock::smoothDelta, Clock::scale = 1, Clock::fixedDelta = 0.02f, Clock::maxDelta = 1 / 3.0f; std::uint64_t Clock::frame; int Clock::targetFps = 60;
static World world;
World& Core::W() { return world; }

Scene* Core::ActiveScene() { if (world.scenes.empty()) { world.scenes.push_back(new Scene); } return world.active ? world.active : world.scenes.back(); }

Ref<Object> Object::Create(std::string name, Ref<Object> parent) {
  auto* o = new Object; o->name = std::move(name);
  if (parent) { o->parent_ = parent.Get(); parent->children_.push_back(o); o->shown_ = parent->shown_; }
  else { o->scene_ = Core::ActiveScene(); o->scene_->roots_.push_back(o); o->shown_ = true; }
  return o;
}
Object::~Object() { for (auto* c : components_) delete c; }
Scene* Object::GetScene() const { auto* o = this; while (o->parent_) o = o->parent_; return o->scene_; }
void Object::Persist() {
  if (parent_) { LogError("only a top-level object can survive scene loads: " + Path()); return; }
  if (scene_) std::erase(scene_->roots_, this);
  scene_ = &world.persistent; world.persistent.roots_.push_back(this);
}
std::string Object::Path() const { return parent_ ? parent_->Path() + "/" + name : name; }
Ref<Object> Object::Child(std::string_view path) const {
  const Object* o = this;
  while (o && !path.empty()) {
    auto cut = path.find('/'); auto part = path.substr(0, cut); path = cut == path.npos ? std::string_view() : path.substr(cut + 1);
    if (part.empty() || part == ".") continue;
    if (part == "..") { o = o->parent_; continue; }
    const Object* next = nullptr; for (auto* c : o->children_) if (!c->dying_ && c->name == part) { next = c; break; }
    o = next;
  }
  return o;
}
Ref<Object> Object::FindBelow(std::string_view n) const {
  for (auto* c : children_) if (!c->dying_ && c->name == n) return c;
  for (auto* c : children_) if (!c->dying_) if (auto f = c->FindBelow(n)) return f;
  return {};
}
std::vector<Ref<Object>> Object::Children() const { return {children_.begin(), children_.end()}; }
int Object::Index() const { if (!parent_) return 0; auto& v = parent_->children_; return int(std::find(v.begin(), v.end(), this) - v.begin()); }
void Object::SetIndex(int i) { if (!parent_) return; auto& v = parent_->children_; v.erase(v.begin() + Index()); v.insert(v.begin() + std::clamp(i, 0, int(v.size())), this); }
// World = parent's world * (local with the motion block on top). Its inverse gives the layout that shows a wished world pose.
static Pose With(Pose p, const Motion& m) { return {p.position + Vec3(m.offset + m.push), p.rotation * Quat::Degrees({0, 0, m.rotation}), p.scale * Vec3{m.scale.x, m.scale.y, 1}}; }
static Pose Without(Pose p, const Motion& m) { auto d = [](float a, float b) { return b ? a / b : 0; }; return {p.position - Vec3(m.offset + m.push), p.rotation * Quat::Degrees({0, 0, -m.rotation}), {d(p.scale.x, m.scale.x), d(p.scale.y, m.scale.y), p.scale.z}}; }
Pose Object::Local() const { if (!rect_) return pose_; Vec2 v = rect_->Place(); Pose p = pose_; p.position.x = v.x; p.position.y = v.y; return p; }   // Place first: a canvas that follows its camera renews pose_ there
void Object::SetLocal(const Pose& p) { pose_ = p; if (rect_) rect_->SetPlace(Vec2(p.position)); }
Pose Object::World() const { Pose p = With(Local(), motion); return parent_ ? parent_->World() * p : p; }
void Object::SetWorld(const Pose& p) { SetLocal(Without(parent_ ? p.Inside(parent_->World()) : p, motion)); }
void Object::SetPosition(Vec3 v) { Pose p = World(); p.position = v; SetLocalPosition(Without(parent_ ? p.Inside(parent_->World()) : p, motion).position); }
void Object::SetLocalPosition(Vec3 v) { Pose p = Local(); p.position = v; SetLocal(p); }
void Object::SetLocalRotation(Vec3 v) { Pose p = Local(); p.rotation = Quat::Degrees(v); SetLocal(p); }
void Object::SetLocalScale(Vec3 v) { Pose p = Local(); p.scale = v; SetLocal(p); }
void Object::SetLayer(Layer l) { layer = l; for (auto* c : children_) c->SetLayer(l); }
void Object::SetParent(Ref<Object> to, Keep keep) {
  if (ending_ || (to && to->ending_)) { LogError("an object that is being destroyed takes no new parent or child: " + Path()); return; }
  for (auto* o = to.Get(); o; o = o->parent_) if (o == this) { LogError("an object cannot be put below itself: " + Path()); return; }
  Pose world_pose = World();
  if (parent_) std::erase(parent_->children_, this); else if (scene_) std::erase(scene_->roots_, this);
  parent_ = to.Get(); scene_ = nullptr;
  if (parent_) parent_->children_.push_back(this); else { scene_ = Core::ActiveScene(); scene_->roots_.push_back(this); }
  if (keep == Keep::World) SetWorld(world_pose); else if (keep == Keep::Nothing) SetLocal({});
  Core::Refresh(this);
}
Ref<Component> Object::GetType(std::string_view path, const TypeInfo& t) const {
  const Object* o = path.empty() ? this : Child(path).Get(); if (!o) return {};
  for (auto* c : o->components_) if (!c->dying_ && c->type_->Is(t)) return c;
  return {};
}
Ref<Component> Object::AboveType(const TypeInfo& t) const { for (auto* o = this; o; o = o->parent_) if (auto c = o->GetType({}, t)) return c; return {}; }
void Object::Collect(std::vector<Component*>& v, const TypeInfo& t, Hidden h, bool first) const {
  if (dying_ || (h == SkipHidden && !shown_)) return;
  for (auto* c : components_) if (!c->dying_ && c->type_->Is(t)) { v.push_back(c); if (first) return; }
  for (auto* o : children_) { o->Collect(v, t, h, first); if (first && !v.empty()) return; }
}
template <class F> static void EachRoot(F f) { for (auto* s : world.scenes) if (Core::Roots(s, f)) return; Core::Roots(&world.persistent, f); }
Ref<Component> FindType(const TypeInfo& t, Hidden h) { Component* r = nullptr; EachRoot([&](Object* o) { std::vector<Component*> v; Core::Collect(o, v, t, h); if (!v.empty()) r = v[0]; return r; }); return r; }
std::vector<Ref<Component>> AllOfType(const TypeInfo& t, Hidden h) { std::vector<Ref<Component>> r; EachRoot([&](Object* o) { std::vector<Component*> v; Core::Collect(o, v, t, h, false); r.insert(r.end(), v.begin(), v.end()); return false; }); return r; }
static Object* Match(Object* o, bool (*test)(Object*, std::string_view), std::string_view s, Hidden h, std::vector<Ref<Object>>* all) {
  if ((h == SkipHidden && !o->ActiveInTree()) || Core::Dying(o)) return nullptr;
  if (test(o, s)) { if (!all) return o; all->push_back(o); }
  for (int i = 0; i < o->ChildCount(); ++i) if (auto* r = Match(o->Child(i).Get(), test, s, h, all)) return r;
  return nullptr;
}
static bool ByName(Object* o, std::string_view s) { return o->name == s; }
static bool ByTag(Object* o, std::string_view s) { return o->tag == s; }
Ref<Object> FindObject(std::string_view n, Hidden h) { Object* r = nullptr; EachRoot([&](Object* o) { return r = Match(o, ByName, n, h, nullptr); }); return r; }
Ref<Object> FindTagged(std::string_view n, Hidden h) { Object* r = nullptr; EachRoot([&](Object* o) { return r = Match(o, ByTag, n, h, nullptr); }); return r; }
std::vector<Ref<Object>> AllTagged(std::string_view n, Hidden h) { std::vector<Ref<Object>> v; EachRoot([&](Object* o) { return Match(o, ByTag, n, h, &v); }); return v; }

// ---- activation ---------------------------------------------------------------------------------------------------
template <class F> static void Guard(const Component* c, const char* what, F f) { try { f(); } catch (...) { ReportException((c->GetType().name + "::" + what).c_str()); } }
void Core::Show(Object* o, std::vector<Component*>& v) {
  o->shown_ = true; for (auto* c : o->components_) v.push_back(c);
  for (auto* k : o->children_) if (k->active_) Show(k, v);
}
void Core::Hide(Object* o, std::vector<Component*>& v) {
  o->shown_ = false; for (auto* c : o->components_) v.push_back(c);
  for (auto* k : o->children_) if (k->shown_) Hide(k, v);
}
void Core::Wake(const std::vector<Component*>& v) {     // all created first, then all enabled
  std::vector<Ref<Component>> r(v.begin(), v.end());    // callbacks may destroy or switch off what follows
  for (auto& c : r) if (c && !c->created_ && c->object_->shown_) { c->created_ = true; Guard(c.Get(), "OnCreate", [&] { c.Get()->OnCreate(); }); }
  for (auto& c : r) if (c) Enable(c.Get());
}
void Core::Enable(Component* c) {
  if (c->running_ || c->dying_ || !c->enabled_ || !c->object_->shown_ || !c->created_) return;
  c->running_ = true;
  if (!c->started_) world.starts.push_back(c); 
  if (!c->listed_) { c->listed_ = true; auto f = c->type_->calls; if (f & CallsUpdate) world.updates.push_back(c); if (f & CallsFixed) world.fixed.push_back(c); if (f & CallsLate) world.lates.push_back(c); }
  Guard(c, "OnEnable", [&] { c->OnEnable(); });
}
void Core::Disable(Component* c) { if (!c->running_) return; c->running_ = false; Guard(c, "OnDisable", [&] { c->OnDisable(); }); }
void Core::Refresh(Object* o) {                         // after a change of its flag or its parent
  if (o->ending_) return;
  bool want = o->active_ && (o->parent_ ? o->parent_->shown_ : o->scene_ != nullptr);
  if (want == o->shown_) return;
  std::vector<Component*> v;
  if (want) { Show(o, v); Wake(v); return; }
  Hide(o, v);
  StopTasksOf(v);
  for (auto* c : v) Disable(c);
}
void Object::SetActive(bool on) { if (active_ == on) return; active_ = on; Core::Refresh(this); }
void Component::SetEnabled(bool on) { if (enabled_ == on) return; enabled_ = on; if (on) Core::Enable(this); else Core::Disable(this); }
Component* Core::Make(const TypeInfo& t, Object* o) { void* p = t.create(); auto* c = static_cast<Component*>(t.entity(p)); if (t.placed) o->rect_ = t.placed(p); c->object_ = o; c->type_ = &t; o->components_.push_back(c); return c; }
Ref<Component> Object::AddType(const TypeInfo& t, bool enabled) {
  if (!t.create || !t.Is(TypeOf<Component>())) { LogError(t.name + " is no component that can be made"); return {}; }
  auto* c = Core::Make(t, this); c->enabled_ = enabled; if (shown_) Core::Wake({c}); return c;
}

// ---- destruction --------------------------------------------------------------------------------------------------
void Core::Gather(Object* o, std::vector<Object*>& v) { v.push_back(o); for (auto* k : o->children_) Gather(k, v); }
bool Object::Call(std::string_view method, const Argument& a) {
  for (auto* c : std::vector<Component*>(components_)) if (auto* m = c->type_->FindMethod(method)) { try { m->call(c, m->name, a); } catch (...) { ReportException(m->name); } return true; }
  return false;
}
void Destroy(Ref<Entity> e) { if (auto* p = e.Get()) { if (auto* o = dynamic_cast<Object*>(p)) { if (Core::Dying(o)) return; Core::SetDying(o); } else if (auto* c = dynamic_cast<Component*>(p)) { if (Core::Dying(c)) return; Core::SetDying(c); } world.dying.push_back(e); } }
void Core::DestroyObjects(std::vector<Object*> tops) {
  std::erase_if(tops, [](Object* o) { return o->ending_; });                                  // a callback of its own destruction asks again
  std::vector<Object*> all; for (auto* o : tops) Gather(o, all);
  for (auto* o : all) o->ending_ = true;                                                      // from here on nothing leaves or enters these trees
  std::vector<Component*> v; for (auto* o : tops) { SetDying(o); o->active_ = false; }
  for (auto* o : all) { o->shown_ = false; v.insert(v.end(), o->components_.begin(), o->components_.end()); }
  StopTasksOf(v); StopTasksBy(v); for (auto* c : v) Disable(c);
  for (auto* o : all) for (std::size_t i = 0; i < o->components_.size(); ++i) End(o->components_[i]);
  std::erase_if(tops, [](Object* o) { return !o->Alive(); });                                 // a callback destroyed an ancestor
  all.clear(); for (auto* o : tops) Gather(o, all);
  std::vector<std::vector<Object*>*> from; for (auto* o : tops) if (auto* l = o->parent_ ? &o->parent_->children_ : o->scene_ ? &o->scene_->roots_ : nullptr; l && (from.empty() || from.back() != l)) from.push_back(l);
  for (auto* o : all) { for (auto* c : o->components_) Bury(c); o->components_.clear(); Bury(o); }
  for (auto* l : from) std::erase_if(*l, [](Object* o) { return !o->Alive(); });
}
void Core::End(Component* c) { if (c->destroyed_) return; c->destroyed_ = true; if (c->created_) Guard(c, "OnDestroy", [&] { c->OnDestroy(); }); }
void Core::Bury(Entity* e) { assert(e->Alive()); e->doomed_ = true; Kill(e); if (auto* c = dynamic_cast<Component*>(e)) { assert(!c->tasks_); c->object_ = nullptr; c->running_ = false; } world.graves.push_back(e); world.died = true; }
void DestroyNow(Ref<Entity> e) {
  if (auto* o = dynamic_cast<Object*>(e.Get())) Core::DestroyObjects({o});
  else if (auto* c = dynamic_cast<Component*>(e.Get())) Core::DestroyComponent(c);
  else if (auto* p = e.Get()) { Core::Bury(p); }
}
void Core::DestroyComponent(Component* c) {
  if (c->destroyed_ || c->leaving_ || c->object_->ending_) return;
  c->dying_ = c->leaving_ = true; if (c->tasks_) StopTasksOf(c, nullptr);
  StopTasksBy({c});
  Disable(c); End(c);
  if (!c->Alive()) return;                                                                    // its object went meanwhile
  std::erase(c->object_->components_, c); Bury(c);
}
void Core::Purge() {                                    // no game code is on the stack here
  for (std::size_t i = 0; i < world.dying.size(); ++i) DestroyNow(world.dying[i]);
  world.dying.clear();
  if (!world.died && world.graves.empty()) return;
  DropOrphanTasks();
  auto dead = [](Component* c) { return !c->Alive(); };
  std::erase_if(world.updates, dead); std::erase_if(world.fixed, dead); std::erase_if(world.lates, dead); std::erase_if(world.starts, dead);
  auto graves = std::move(world.graves); world.graves.clear(); world.died = false;
  for (auto* e : graves) if (e->frames_) world.graves.push_back(e); else delete e;             // a task stepped by hand may still hold it
}

// ---- copies -------------------------------------------------------------------------------------------------------
static void Remap(const ValueType& v, void* p) {
  switch (v.kind) {
    case Kind::Reference: Core::Twin(*static_cast<Ref<Entity>*>(p)); break;
    case Kind::Calls: for (auto& c : static_cast<BoundCalls*>(p)->calls) Core::Twin(c.target); break;
    case Kind::Record: for (auto& f : v.type().Fields()) Remap(*f.value, static_cast<char*>(p) + f.offset); break;
    case Kind::List: if (v.element->kind == Kind::Reference || v.element->kind == Kind::Record || v.element->kind == Kind::List) for (std::size_t i = 0, n = v.list->size(p); i < n; ++i) Remap(*v.element, v.list->at(p, i)); break;
    default: break;
  }
}
void Core::Twin(Ref<Entity>& r) { if (auto* e = r.Get()) if (e->twin_) r = e->twin_; }
Object* Core::CopyTree(Object* from) {
  auto* o = new Object; from->twin_ = o; o->name = from->name; o->tag = from->tag; o->layer = from->layer; o->pose_ = from->pose_; o->active_ = from->active_;
  o->components_.reserve(from->components_.size()); o->children_.reserve(from->children_.size());
  for (auto* c : from->components_) if (!c->dying_) { auto* n = Make(*c->type_, o); n->enabled_ = c->enabled_; c->twin_ = n; CopyFields(*c->type_, n, c); }
  for (auto* k : from->children_) if (!k->dying_) { auto* n = CopyTree(k); n->parent_ = o; o->children_.push_back(n); }
  return o;
}
void Core::Finish(Object* from, bool remap) {
  for (auto* c : from->components_) if (c->twin_) { if (remap) for (auto& f : c->type_->Fields()) Remap(*f.value, reinterpret_cast<char*>(c->twin_) + f.offset); else c->twin_ = nullptr; }
  for (auto* k : from->children_) if (k->twin_) Finish(k, remap);
  if (!remap) from->twin_ = nullptr;
}
Ref<Object> Copy(Ref<Object> original, Ref<Object> parent, Keep keep) {
  if (!original) { LogError("Copy: no original"); return {}; }
  Object* o = Core::CopyTree(original.Get()); Core::Finish(original.Get(), true); Core::Finish(original.Get(), false);
  o->name += "(Clone)";
  Core::Place(o, parent.Get(), keep);
  return o;
}
void Core::Place(Object* o, Object* parent, Keep keep) {
  if (keep == Keep::Nothing) o->SetLocal({});
  o->parent_ = parent;
  if (parent) parent->children_.push_back(o); else { o->scene_ = ActiveScene(); o->scene_->roots_.push_back(o); }
  if (keep == Keep::World) o->SetWorld(o->pose_);
  Refresh(o);
}

// ---- tasks --------------------------------------------------------------------------------------------------------
struct TaskState {
  int uses = 0; Task root; TaskFrame* leaf; TaskWait* wait = nullptr; TaskState* joining = nullptr; std::vector<TaskHandle> joiners;
  Component* host = nullptr; std::string name; std::uint64_t frame = 0; double since = 0; bool onStack = false, paused = false;
  enum { Running, Ended, Stopped } status = Running;
  TaskState(Task t) : root(std::move(t)), leaf(root.Root()) { leaf->task = this; }
};
static std::vector<TaskHandle> tasks;
static TaskWait oneFrame;
std::coroutine_handle<> TaskFrame::Enter(TaskFrame& outer, TaskFrame& inner) noexcept { inner.parent = &outer; inner.task = outer.task; outer.task->leaf = &inner; return inner.self; }
std::coroutine_handle<> TaskFrame::Leave(TaskFrame& f) noexcept { if (!f.parent) return std::noop_coroutine(); f.task->leaf = f.parent; return f.parent->self; }
void TaskFrame::Suspend(TaskFrame& f, TaskWait* w) noexcept { f.task->wait = w; }
TaskHandle::TaskHandle(TaskState* t) : t_(t) { if (t_) ++t_->uses; }
TaskHandle::TaskHandle(const TaskHandle& o) : TaskHandle(o.t_) {}
TaskHandle::~TaskHandle() { if (t_ && --t_->uses == 0) delete t_; }
bool TaskHandle::Running() const { return t_ && t_->status == TaskState::Running; }
bool TaskHandle::Ended() const { return t_->status == TaskState::Ended; }
void TaskHandle::Pause() { if (t_) t_->paused = true; }
void TaskHandle::Resume() { if (t_) t_->paused = false; }
void TaskHandle::Join(TaskFrame& f) {
  f.task->wait = &oneFrame;
  if (!t_) return;
  f.task->joining = t_; t_->joiners.push_back(TaskHandle(f.task));
}
void Core::Unhost(TaskState& t) { if (t.host) { --t.host->tasks_; t.host = nullptr; } }
static void Free(TaskState& t) { Task gone(std::move(t.root)); }
void TaskHandle::Stop() {
  if (!Running()) return;
  TaskHandle keep(*this); auto& t = *t_; t.status = TaskState::Stopped; Core::Unhost(t);
  if (!t.onStack) Free(t);
  auto j = std::move(t.joiners); for (auto& h : j) if (h.Running() && h.t_->joining == &t) h.Stop();
}
static void Resume(TaskState& t) {                      // one step
  TaskHandle keep(&t);
  t.onStack = true; t.wait = nullptr; t.joining = nullptr; t.frame = Clock::frame; t.since = Clock::realTime;
  t.leaf->self.resume();
  t.onStack = false;
  TaskFrame* root = t.root.Root();
  if (!root->self.done()) { if (t.status == TaskState::Stopped) Free(t); return; }
  if (root->error) try { std::rethrow_exception(root->error); } catch (...) { ReportException(("task " + t.name).c_str()); }
  if (t.status == TaskState::Running) t.status = TaskState::Ended;
  Core::Unhost(t); Free(t);
}
static bool Ready(TaskState& t) { if (!t.wait || !t.wait->ready) return true; t.onStack = true; bool r = false, failed = false; try { r = t.wait->ready(*t.wait); } catch (...) { ReportException(("task " + t.name).c_str()); failed = true; } t.onStack = false; if (failed) { t.status = TaskState::Ended; Core::Unhost(t); Free(t); auto j = std::move(t.joiners); for (auto& h : j) { auto& w = *Core::State(h); if (w.joining == &t) { w.joining = nullptr; w.wait = &oneFrame; } } return false; } if (t.status == TaskState::Stopped) Free(t); return r && t.status == TaskState::Running; }
static void WakeJoiners(TaskState& ended) {             // those that wait go on in the same frame
  std::vector<TaskHandle> q = std::move(ended.joiners); ended.joiners.clear();
  for (std::size_t i = 0; i < q.size(); ++i) {
    TaskState& t = *Core::State(q[i]);
    if (t.status != TaskState::Running) continue;
    if (t.paused) { t.joining = nullptr; continue; }
    Resume(t);
    if (t.status == TaskState::Ended) { for (auto& h : t.joiners) q.push_back(h); t.joiners.clear(); }
  }
}
void Core::StepTasks(bool endOfFrame) {
  for (std::size_t i = 0, n = tasks.size(); i < n; ++i) {
    TaskState& t = *State(tasks[i]);
    if (t.status != TaskState::Running || t.paused || t.joining || t.onStack) continue;
    if ((t.wait && t.wait->endOfFrame) != endOfFrame || (!endOfFrame && t.frame == Clock::frame)) continue;
    TaskHandle keep(&t);
    if (Ready(t)) { Resume(t); if (t.status == TaskState::Ended && !t.joiners.empty()) WakeJoiners(t); }
  }
  std::erase_if(tasks, [](const TaskHandle& h) { return !h.Running(); });
}
void Core::StopTasksOf(Component* c, const std::string_view* name) {
  for (std::size_t i = 0; i < tasks.size(); ++i) { auto& t = *State(tasks[i]); if (t.host == c && (!name || t.name == *name)) TaskHandle(tasks[i]).Stop(); }
}
void Core::StopTasksOf(const std::vector<Component*>& v) {   // one pass over the tasks, however many components
  bool any = false; for (auto* c : v) if (c->tasks_) any = c->ending_ = true;
  if (any) for (std::size_t i = 0; i < tasks.size(); ++i) { auto& t = *State(tasks[i]); if (t.host && t.host->ending_) TaskHandle(tasks[i]).Stop(); }
  for (auto* c : v) { c->ending_ = false; if (c->tasks_) StopTasksOf(c, nullptr); }           // a scope guard may have done the same inside this pass
}
void Core::StopTasksBy(const std::vector<Component*>& v) {   // tasks of their member functions, on whatever host
  bool any = false; for (auto* c : v) { c->doomed_ = true; any |= c->frames_ > 0; }
  if (any) DropOrphanTasks();
}
void Core::DropOrphanTasks() {
  for (std::size_t i = 0; i < tasks.size(); ++i) { TaskHandle h = tasks[i]; auto& t = *State(h); if (t.status != TaskState::Running) continue;
    for (TaskFrame* f = t.leaf; f; f = f->parent) if (f->owner && f->owner->doomed_) { h.Stop(); break; } }
}
std::string Core::Report() {
  std::string r; char b[400];
  for (auto& h : tasks) { auto& t = *State(h); if (t.status != TaskState::Running) continue;
    std::snprintf(b, sizeof b, "%s %s \"%s\": %s:%d, %.1f s\n", t.host ? t.host->GetObject().Path().c_str() : "", t.host ? t.host->type_->name.c_str() : "", t.name.c_str(), t.wait ? t.wait->file : "", t.wait ? t.wait->line : 0, Clock::realTime - t.since); r += b; }
  return r;
}
int Core::TaskCount() { return int(tasks.size()); }
static Task Nothing() { co_return; }
TaskHandle Component::StartTask(Task task, std::string_view name) {
  if (!object_ || !object_->ActiveInTree() || leaving_) return {};
  if (!task.Root()) task = Nothing();
  auto* t = new TaskState(std::move(task)); t->name = name; t->host = this; ++tasks_;
  TaskHandle h(t); tasks.push_back(h); Resume(*t); return h;
}
void Component::StopTasks(std::string_view name) { if (tasks_) Core::StopTasksOf(this, &name); }
void Component::StopTasks() { if (tasks_) Core::StopTasksOf(this, nullptr); }
static Task Later(float first, float period, Callback<void()> c, Timing t) {
  auto now = [t] { return t == Timing::Game ? Clock::time : t == Timing::Unscaled ? Clock::unscaledTime : Clock::realTime; };
  double due = now() + double(first) - 1e-5;
  if (first > 0 || period < 0) { co_await NextFrame(); co_await Until([&] { return now() >= due; }); }
  for (;;) { c(); if (period < 0) co_return; due = now() + double(period) - 1e-5; co_await NextFrame(); co_await Until([&] { return now() >= due; }); }
}
TaskHandle Component::After(float s, Callback<void()> c, Timing t) { return StartTask(Later(s, -1, std::move(c), t), "After"); }
TaskHandle Component::Every(float first, float period, Callback<void()> c, Timing t) { return StartTask(Later(first, period, std::move(c), t), "Every"); }
Frames::Frames(int n, const char* f, int l) : left(n) { file = f; line = l; ready = [](TaskWait& w) { return --static_cast<Frames&>(w).left <= 0; }; }
Seconds::Seconds(float s, const char* f, int l) : until(Clock::time + double(s) - 1e-5) { file = f; line = l; ready = [](TaskWait& w) { return Clock::time >= static_cast<Seconds&>(w).until; }; }
RealSeconds::RealSeconds(float s, const char* f, int l) : until(Clock::realTime + double(s) - 1e-5) { file = f; line = l; ready = [](TaskWait& w) { return Clock::realTime >= static_cast<RealSeconds&>(w).until; }; }
Stepper::Stepper(Task t) : t_(new TaskState(std::move(t))) {}
bool Stepper::Step() {
  if (!t_.Running()) return false;
  auto& t = *Core::State(t_);
  for (TaskFrame* f = t.leaf; f; f = f->parent) if (f->owner && !f->owner->Alive()) { t_.Stop(); return false; }
  if (t.joining || !Ready(t)) return t_.Running();
  Resume(t); return t_.Running();
}

// ---- scenes -------------------------------------------------------------------------------------------------------
std::vector<Ref<Object>> Scene::Roots() const { return {roots_.begin(), roots_.end()}; }
namespace Scenes {
Event<void(const std::string&, LoadMode)> loaded; Event<void(const std::string&)> unloaded;
Scene* Get(std::string_view n) { for (auto* s : world.scenes) if (s->name == n) return s; return nullptr; }
bool IsLoaded(std::string_view n) { return Get(n); }
const std::string& Active() { static const std::string empty; return world.active ? world.active->name : empty; }
static Task Waits(std::shared_ptr<bool> done) { co_await Until([done] { return *done; }); }
static TaskHandle Ask(SceneRequest r) { r.done = std::make_shared<bool>(false); auto d = r.done; world.requests.push_back(std::move(r)); return Core::Host()->StartTask(Waits(d)); }
TaskHandle Load(std::string n, LoadMode m) { return Ask({std::move(n), m, false, {}}); }
TaskHandle Unload(std::string n) { return Ask({std::move(n), {}, true, {}}); }
}
class EngineHost : public Component { FIELDS() };
REGISTER(EngineHost, Component)
REGISTER(Component, void)
Component* Core::Host() { static Ref<EngineHost> h; if (!h) { auto o = Object::Create("Engine"); o->Persist(); h = o->Add<EngineHost>(); } return h.Get(); }
void Core::Close(Scene* s) {
  for (int i = 0; i < 10 && !s->roots_.empty(); ++i) DestroyObjects(std::vector<Object*>(s->roots_));   // a callback may have made new ones
  std::erase(world.scenes, s); if (world.active == s) world.active = nullptr;
  std::string n = s->name; delete s; Scenes::unloaded(n);
}
void Core::ServeScenes() {
  auto q = std::move(world.requests); world.requests.clear();
  for (auto& r : q) {
    if (r.unload) { if (auto* s = Scenes::Get(r.name)) Close(s); *r.done = true; continue; }
    if (!Scenes::IsLoaded(r.name)) {
      std::vector<Object*> roots; if (!ReadScene(r.name, roots)) { *r.done = true; continue; }          // read before anything is lost
      if (r.mode == LoadMode::Single) { while (!world.scenes.empty()) Close(world.scenes.back()); Purge(); }
      auto* s = new Scene; s->name = r.name; world.scenes.push_back(s); if (r.mode == LoadMode::Single || !world.active) world.active = s;
      std::vector<Component*> v;
      for (auto* o : roots) { o->scene_ = s; s->roots_.push_back(o); }
      for (auto* o : roots) if (o->active_) Show(o, v);
      Wake(v);
      Scenes::loaded(r.name, r.mode);
    }
    *r.done = true;
  }
}

// ---- frame loop ---------------------------------------------------------------------------------------------------
namespace Loop {
Event<void(bool)> paused, focused; Event<void()> quitting;
static Event<void()> phases[6]; static bool quit = false; static Callback<void(double)> idle; static Callback<void()> settle;
void Idle(Callback<void(double)> p, Callback<void()> s) { idle = std::move(p); settle = std::move(s); }
void At(Phase p, Callback<void()> c) { phases[int(p)].Add(std::move(c)); }
void Quit() { quit = true; }
struct Fixed { int order; void (*call)(); };
static std::vector<Fixed>& Hooks(Phase p) { static std::vector<Fixed> all[6]; return all[int(p)]; }
Hook::Hook(Phase p, void (*call)(), int order) { auto& v = Hooks(p); auto i = v.begin(); while (i != v.end() && i->order <= order) ++i; v.insert(i, {order, call}); }
static void RunPhase(Phase p) { for (auto& h : Hooks(p)) try { h.call(); } catch (...) { ReportException("a frame hook"); } phases[int(p)](); }
std::string Report() { return Core::Report(); }
void Reset() {                                          // everything gone, as at the start of the program
  for (int i = 0; i < 10 && (i < 2 || Core::TaskCount()); ++i) {   // callbacks and guards may make new things
    while (!world.scenes.empty()) Core::Close(world.scenes.back());
    for (auto& o : world.persistent.Roots()) DestroyNow(o);
    world.requests.clear(); Core::Purge(); Core::StepTasks(false);
  }
  Templates::Clear(); Core::ForgetData(); DestroyNow(thisRun); Core::Purge();
  while (auto* l = lastings) { lastings = l->next; void* v = l->value; l->value = nullptr; l->free(v); }
  for (auto& p : phases) p.Clear();
  paused.Clear(); focused.Clear(); quitting.Clear(); Scenes::loaded.Clear(); Scenes::unloaded.Clear();
  Clock::time = Clock::unscaledTime = Clock::realTime = world.fixedTime = 0; Clock::scale = 1; Clock::targetFps = 60;
}
void Step(double dt) { settle(); Core::Step(dt, phases); }
void Run() {
  using namespace std::chrono; auto last = steady_clock::now();
  while (!quit) { auto due = last + duration_cast<steady_clock::duration>(duration<double>(1.0 / Clock::targetFps)); idle(duration<double>(due - steady_clock::now()).count()); std::this_thread::sleep_until(due); auto now = steady_clock::now(); Core::Step(duration<double>(now - last).count(), phases); last = now; }
  quitting();
}
}
void Core::Starts() {
  for (int turn = 0; turn < 100 && !world.starts.empty(); ++turn) {
    auto v = std::move(world.starts); world.starts.clear();
    std::vector<Ref<Component>> r(v.begin(), v.end());
    for (auto& c : r) if (c && !c->started_ && c->running_) { c->started_ = true; if (c->type_->calls & CallsStart) Guard(c.Get(), "OnStart", [&] { c.Get()->OnStart(); }); }
  }
}
template <void (Component::*F)()> void Core::Each(std::vector<Component*>& v, const char* what) {
  std::size_t i = 0; const std::size_t n = v.size();
  while (i < n) try { for (; i < n; ++i) { Component* c = v[i]; if (c->running_ && c->started_) (c->*F)(); } } catch (...) { ReportException((v[i]->type_->name + "::" + what).c_str()); ++i; }
}
void Core::Step(double dt, Event<void()>*) {
  ++Clock::frame; Clock::realTime += dt;
  Clock::unscaledDelta = float(dt); Clock::unscaledTime += dt;
  Clock::delta = std::min(Clock::unscaledDelta, Clock::maxDelta) * Clock::scale; Clock::time += double(Clock::delta); Clock::smoothDelta += (Clock::delta - Clock::smoothDelta) * 0.2f;
  Loop::RunPhase(Phase::Input);
  Starts();
  for (world.fixedTime += double(Clock::delta); world.fixedTime >= double(Clock::fixedDelta) - 1e-6 && Clock::scale > 0; world.fixedTime -= double(Clock::fixedDelta)) { Each<&Component::OnFixedUpdate>(world.fixed, "OnFixedUpdate"); Loop::RunPhase(Phase::Fixed); }
  Starts();
  Each<&Component::OnUpdate>(world.updates, "OnUpdate");
  Loop::RunPhase(Phase::Tasks);
  StepTasks(false);
  Loop::RunPhase(Phase::Animate);
  Each<&Component::OnLateUpdate>(world.lates, "OnLateUpdate");
  StepTasks(true);
  Purge();
  if (!world.requests.empty()) { ServeScenes(); Purge(); }
  Loop::RunPhase(Phase::Layout); Loop::RunPhase(Phase::Draw);
}

// ---- random -------------------------------------------------------------------------------------------------------
namespace Random {
static std::uint64_t rules = 0x853c49e6748fea9bull, look = 0x2545f4914f6cdd1dull;
static std::uint32_t Next(std::uint64_t& state = rules) { std::uint64_t s = state; state = s * 6364136223846793005ull + 1442695040888963407ull; std::uint32_t x = std::uint32_t(((s >> 18) ^ s) >> 27), r = std::uint32_t(s >> 59); return (x >> r) | (x << ((32 - r) & 31)); }
void Seed(std::uint32_t s) { rules = 0; Next(); rules += s; Next(); }
int LookInt(int low, int below) { return below <= low ? low : low + int(std::uint64_t(Next(look)) * std::uint64_t(std::int64_t(below) - low) >> 32); }
float LookFloat(float low, float high) { return low + (high - low) * (float(Next(look) >> 8) / 16777215.0f); }
int Int(int low, int below) { return below <= low ? low : low + int(std::uint64_t(Next()) * std::uint64_t(std::int64_t(below) - low) >> 32); }
float Float(float low, float high) { return low + (high - low) * (float(Next() >> 8) / 16777215.0f); }
}
}  // namespace engine
