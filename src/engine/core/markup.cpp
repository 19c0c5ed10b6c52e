// Scenes and templates from markup.
#include "engine/core/internal.h"
#include <cstring>
#include <fstream>
#include <pugixml.hpp>
#include <unordered_map>

namespace engine {
namespace {
int errors = 0;
std::string Folder() { const char* e = std::getenv("RESOURCES"); return e ? e : "resources"; }
struct Pending { char* field; const ValueType* value; std::string text; Component* from; Object* root; const char* what; };   // a reference or a call, resolved when the tree stands
struct Reader {
  std::string file; std::vector<Pending> pending;
  void Wrong(const std::string& s) { ++errors; LogError(file + ": " + s); }

  void Text(const ValueType& v, void* p, const std::string& s, Component* c, Object* root, const char* what) {
    switch (v.kind) {
      case Kind::Reference: case Kind::Calls: pending.push_back({static_cast<char*>(p), &v, s, c, root, what}); return;
      case Kind::Optional: v.list->resize(p, 1); Text(*v.element, v.list->at(p, 0), s, c, root, what); return;
      case Kind::List: {                                // "a, b, c"
        std::vector<std::string> parts; for (std::size_t i = 0; i <= s.size();) { auto k = s.find(',', i); if (k == s.npos) k = s.size(); auto a = s.find_first_not_of(' ', i); parts.push_back(a < k ? s.substr(a, k - a) : ""); i = k + 1; }
        if (s.empty()) parts.clear();
        v.list->resize(p, parts.size()); for (std::size_t i = 0; i < parts.size(); ++i) Text(*v.element, v.list->at(p, i), parts[i], c, root, what); return; }
      default: if (ReadValue(v, p, s)) return;
    }
    Wrong(std::string(what) + ": cannot read \"" + s + "\"");
  }
  static pugi::xml_node Style(const TypeInfo& t, const char* name) {   // resources/styles.xml: an element named like the component
    static pugi::xml_document d; static bool read = d.load_file((Folder() + "/styles.xml").c_str()); (void)read;
    for (auto n : d.document_element().children(t.name.c_str() + (t.name.rfind('.') + 1))) if (!std::strcmp(n.attribute("name").value(), name)) return n;
    return {};
  }
  void Fill(const TypeInfo& t, char* o, const pugi::xml_node& n, Component* c, Object* root) {
    const bool own = c && o == reinterpret_cast<char*>(c);
    if (auto st = n.attribute("style"); st && own) { if (auto x = Style(t, st.value())) { for (auto a : x.attributes()) if (std::strcmp(a.name(), "name")) { if (auto* f = t.FindField(a.name())) Text(*f->value, o + f->offset, a.value(), c, root, a.name()); else Wrong("style " + std::string(st.value()) + ": no field " + a.name()); } } else Wrong("no style " + std::string(st.value()) + " for " + t.name); }
    for (auto a : n.attributes()) {
      if (own && !std::strcmp(a.name(), "style")) continue;
      if (c && o == reinterpret_cast<char*>(c) && !std::strcmp(a.name(), "enabled")) { Core::SetFlag(c, a.as_bool()); continue; }
      if (auto* f = t.FindField(a.name())) Text(*f->value, o + f->offset, a.value(), c, root, a.name()); else Wrong(t.name + " has no field " + a.name());
    }
    std::unordered_map<const Field*, std::size_t> seen;  // repeated elements fill a list
    for (auto k : n.children()) if (k.type() == pugi::node_element) {
      auto* f = t.FindField(k.name()); if (!f) { Wrong(t.name + " has no field " + k.name()); continue; }
      const ValueType* v = f->value; char* p = o + f->offset;
      if (v->kind == Kind::List) { std::size_t i = seen[f]++; if (!i) { std::size_t all = 0; for (auto x : n.children(k.name())) all += x ? 1 : 0; v->list->resize(p, all); } p = static_cast<char*>(v->list->at(p, i)); v = v->element; }
      if (v->kind == Kind::Record) Fill(v->type(), p, k, c, root); else Text(*v, p, k.text().get(), c, root, f->name.data());
    }
  }
  void Set(Object* o, const std::string& key, const char* text, Object* root) {          // <use ... Text.text="x"  Title.Text.text="y">
    auto dot = key.rfind('.'); std::string cls = key.substr(0, dot); const TypeInfo* t = TypeInfo::Find(cls);
    if (!t) { auto first = cls.find('.'); if (first != cls.npos) { o = o->FindBelow(cls.substr(0, first)).Get(); t = TypeInfo::Find(cls.substr(first + 1)); } }
    std::vector<Component*> v; if (o && t) Core::Collect(o, v, *t, WithHidden);
    const Field* f = v.empty() ? nullptr : v[0]->GetType().FindField(key.substr(dot + 1));
    if (f) Text(*f->value, reinterpret_cast<char*>(v[0]) + f->offset, text, v[0], root, f->name.data()); else Wrong("nothing to set: " + key);
  }
  void Flags(Object* o, const pugi::xml_node& n, Object* root) {
    for (auto a : n.attributes()) {
      std::string k = a.name(); Pose p = o->Local(); Vec3 r; bool ok = true;
      if (k == "name") o->name = a.value(); else if (k == "tag") o->tag = a.value(); else if (k == "layer") { Layer l; ok = FromText(a.value(), l); if (ok) o->SetLayer(l); } else if (k == "active") Core::SetFlag(o, a.as_bool());
      else if (k == "position") ok = Vec3::Parse(a.value(), p.position); else if (k == "scale") ok = Vec3::Parse(a.value(), p.scale);
      else if (k == "rotation") { ok = Vec3::Parse(a.value(), r); p.rotation = Quat::Degrees(r); }
      else if (k.find('.') != k.npos && !std::strcmp(n.name(), "use")) Set(o, k, a.value(), root); else if (k != "template") Wrong("an object has no attribute " + k);
      if (!ok) Wrong(k + ": cannot read \"" + a.value() + "\"");
      o->SetLocal(p);
    }
  }
  Object* Make(const pugi::xml_node& n, Object* parent, Object* root) {
    Object* o;
    if (!std::strcmp(n.name(), "use")) {                // a copy of another template, with changes
      auto t = Templates::Get(n.attribute("template").value()); if (!t) { Wrong(std::string("no template ") + n.attribute("template").value()); return nullptr; }
      o = Core::CopyTree(t.Get()); Core::Finish(t.Get(), true); Core::Finish(t.Get(), false);
    } else o = Core::NewObject();
    if (parent) { if (o->layer == Layer::Default) o->SetLayer(parent->layer); Core::ParentOf(o) = parent; Core::ChildrenOf(parent).push_back(o); }
    Fix(o, n, root ? root : o); return o;
  }
  void Fix(Object* o, const pugi::xml_node& n, Object* root) {
    Flags(o, n, root);
    for (auto k : n.children()) if (k.type() == pugi::node_element) {
      std::string e = k.name();
      if (e == "object") { Object* old = nullptr; if (!std::strcmp(n.name(), "use") || inUse_) old = o->Child(std::string_view(k.attribute("name").value())).Get(); if (old) { ++inUse_; Fix(old, k, root); --inUse_; } else Make(k, o, root); continue; }
      if (e == "use") { Make(k, o, root); continue; }
      auto* t = TypeInfo::Find(e); if (!t || !t->create || !t->Is(TypeOf<Component>())) { Wrong("no component class " + e); continue; }
      Component* c = nullptr; if (!std::strcmp(n.name(), "use") || inUse_) for (auto* x : o->Components()) if (&x->GetType() == t) c = x;
      if (!c) c = Core::Make(*t, o);
      Fill(*t, reinterpret_cast<char*>(c), k, c, root);
    }
  }
  int inUse_ = 0;
  static Object* At(Object* from, Object* root, std::string_view path) { if (!path.empty() && path[0] == '/') { from = root; path.remove_prefix(1); } return from->Child(path).Get(); }
  void Resolve() {
    for (auto& p : pending) {
      Object* own = Core::ObjectOf(p.from);
      if (p.value->kind == Kind::Reference) {
        auto& r = *reinterpret_cast<Ref<Entity>*>(p.field); const TypeInfo& t = p.value->type(); if (p.text.empty()) { r = nullptr; continue; }
        Object* o = At(own, p.root, p.text); Component* c = nullptr;
        if (&t == &TypeOf<Object>()) r = o; else if (o) { for (auto* x : o->Components()) if (!c && x->GetType().Is(t)) c = x; r = c; }
        if (!r) Wrong(std::string(p.what) + ": no " + t.name + " at \"" + p.text + "\" from " + own->Path());
        continue;
      }
      auto& calls = reinterpret_cast<BoundCalls*>(p.field)->calls; calls.clear();        // "path/Class.Method(argument); ..."
      for (std::size_t i = 0; i < p.text.size();) {
        auto end = p.text.find(';', i); if (end == p.text.npos) end = p.text.size(); std::string s = p.text.substr(i, end - i); i = end + 1; s.erase(0, s.find_first_not_of(' '));
        BoundCall b; auto open = s.find('('); if (open != s.npos) { b.argument = {true, s.substr(open + 1, s.rfind(')') - open - 1), 0}; s.resize(open); }
        Object* from = own; if (auto cut = s.rfind('/'); cut != s.npos) { from = At(own, p.root, cut ? s.substr(0, cut) : "/"); s.erase(0, cut + 1); }
        auto dot = s.rfind('.'); const TypeInfo* t = dot == s.npos ? nullptr : TypeInfo::Find(s.substr(0, dot));
        if (t) for (Object* o = from; o && !b.target; o = o->Parent().Get()) for (auto* c : o->Components()) if (c->GetType().Is(*t)) { b.target = c; b.method = c->GetType().FindMethod(s.substr(dot + 1)); break; }
        if (b.method) calls.push_back(b); else Wrong(std::string(p.what) + ": no method " + s + " on or above " + own->Path());
      }
    }
    pending.clear();
  }
};
std::unordered_map<std::string, Ref<Object>>& Cache() { static std::unordered_map<std::string, Ref<Object>> c; return c; }
}  // namespace

namespace Templates {
int Errors() { return errors; }
static std::vector<Ref<Object>> all;
void Clear() { for (auto& o : all) DestroyNow(o); all.clear(); Cache().clear(); }
Ref<Object> Read(const char* markup, std::string name) {
  pugi::xml_document d; Reader r; r.file = name; auto ok = d.load_string(markup);
  if (!ok) { r.Wrong(std::string(ok.description()) + " at " + std::to_string(ok.offset)); return {}; }
  Object* o = r.Make(d.document_element(), nullptr, nullptr); r.Resolve();
  if (o && o->name.empty()) o->name = name.substr(name.rfind('/') + 1);
  if (o) all.push_back(o);
  return o;
}
static std::unordered_map<std::string, std::pair<const TypeInfo*, void*>> known;
void* Data(std::string_view path, const TypeInfo& want) {
  auto [it, fresh] = known.try_emplace(std::string(path)); auto& [type, record] = it->second;
  if (fresh) {
    std::ifstream f(Folder() + "/data/" + std::string(path) + ".xml"); std::string s((std::istreambuf_iterator<char>(f)), {}); pugi::xml_document d; Reader r; r.file = path;
    if (f && d.load_string(s.c_str())) { type = TypeInfo::Find(d.document_element().name()); if (type && type->create) r.Fill(*type, static_cast<char*>(record = type->create()), d.document_element(), nullptr, nullptr); else r.Wrong(std::string("no record class ") + d.document_element().name()); }
  }
  return record && type->Is(want) ? record : nullptr;
}
Ref<Object> Get(std::string_view path) {
  std::string key(path); for (auto& c : key) c = char(std::tolower((unsigned char)c));
  auto& known = Cache()[key]; if (known) return known;
  std::ifstream f(Folder() + "/templates/" + key + ".xml"); if (!f) return {};
  std::string s((std::istreambuf_iterator<char>(f)), {}); auto o = Read(s.c_str(), std::string(path)); Cache()[key] = o; return o;
}
}
bool Core::ReadScene(const std::string& name, std::vector<Object*>& roots) {
  std::ifstream f(Folder() + "/scenes/" + name + ".xml"); if (!f) { LogError("no scene " + name); return false; }
  std::string s((std::istreambuf_iterator<char>(f)), {});
  pugi::xml_document d; Reader r; r.file = "scene " + name; auto ok = d.load_string(s.c_str()); if (!ok) r.Wrong(ok.description());
  for (auto n : d.document_element().children()) if (n.type() == pugi::node_element) if (auto* o = r.Make(n, nullptr, nullptr)) roots.push_back(o);
  r.Resolve(); return true;
}
void Core::ForgetData() { for (auto& [n, d] : Templates::known) if (d.second) d.first->destroy(d.second); Templates::known.clear(); }
REGISTER(Object, void)
}  // namespace engine
