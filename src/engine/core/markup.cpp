#include <algorithm>
#include <cstring>
#include "engine/core/resources.h"

namespace engine {
namespace {
// Far more than any screen has (616 objects, 14 levels); damaged files may go on for ever.
constexpr int deepest = 100, mostObjects = 5000, mostFiles = 20;  // files: that use each other

struct Extent {
  int objects = 1, levels = 1;
};

Extent ExtentOf(const Object& o) {
  Extent all;
  for (auto& child : o.Children()) {
    const Extent below = ExtentOf(*child);
    all.objects += below.objects;
    all.levels = std::max(all.levels, below.levels + 1);
  }
  return all;
}

bool IsElement(const pugi::xml_node& n) { return n.type() == pugi::node_element; }

std::string Quoted(std::string_view s) { return "\"" + std::string(s) + "\""; }

// Objects without a layer of their own have that of their parent.
void InheritLayer(Object& o, Layer from, Layer to) {
  if (o.layer != from || from == to) return;
  o.layer = to;
  for (auto& c : o.Children()) InheritLayer(*c, from, to);
}

bool Fits(const ValueType& type, const std::string& argument) {
  if (type.kind == Kind::Text) return true;
  alignas(double) char value[sizeof(double)];  // methods take texts, numbers, flags and members of enumerations
  return ReadValue(type, value, argument) || (type.kind == Kind::Enum && ReadValue(valueType<int>, value, argument));
}
}  // namespace

int MarkupReader::errors = 0;

MarkupReader::MarkupReader(std::string file, std::string text) : file_(std::move(file)), text_(std::move(text)) {
  const auto result = document_.load_buffer(text_.data(), text_.size(), pugi::parse_default, pugi::encoding_utf8);
  if (result) return;
  Wrong(result.offset, result.description());
  document_.reset();
}

void MarkupReader::Wrong(std::ptrdiff_t at, const std::string& message) {
  ++errors;
  const auto line =
      1 +
      std::count(text_.begin(), text_.begin() + std::clamp<std::ptrdiff_t>(at, 0, std::ptrdiff_t(text_.size())), '\n');
  Log::Error(file_ + ":" + std::to_string(line) + ": " + message);
}

void MarkupReader::Wrong(const pugi::xml_node& n, const std::string& message) { Wrong(n.offset_debug(), message); }

Object* MarkupReader::ReadTemplate(std::string name) {
  const pugi::xml_node top = document_.document_element();
  if (!top) return nullptr;
  static int open = 0;
  if (open == mostFiles) {
    Wrong(top, "too many templates that use each other");
    return nullptr;
  }
  ++open;
  Finally done([] { --open; });
  Object* o = Build(top, nullptr, 0);
  if (const char* other = top.attribute("name").value(); *other && name != other)
    Wrong(top, "the root is called " + Quoted(other) + ", its file " + Quoted(name));
  if (tooLarge_) {
    DestroyNow(o);
    return nullptr;
  }
  o->name = std::move(name);  // popups are found again by it
  FillAll();
  return o;
}

std::vector<Object*> MarkupReader::ReadScene() {
  for (auto n : document_.document_element().children())
    if (IsElement(n)) Build(n, nullptr, 0);
  FillAll();
  return tops_;
}

void* MarkupReader::ReadRecord(const TypeInfo*& type) {
  const pugi::xml_node top = document_.document_element();
  type = TypeInfo::Find(top.name());
  if (!type || !type->create || type->entity) {
    if (top) Wrong(top, Quoted(top.name()) + " is no record");
    return nullptr;
  }
  void* record = type->create();
  ReadFields(*type, static_cast<char*>(record), top, nullptr, 0);
  return record;
}

// ---- the tree -----------------------------------------------------------------------------------------------------
Object* MarkupReader::Build(const pugi::xml_node& n, Object* parent, int depth) {
  const std::string_view element = n.name();
  const bool copy = element == "use";
  if (!copy && element != "object") Wrong(n, "expected <object> or <use>, not <" + std::string(element) + ">");
  Object* o = copy ? CopyOf(n, depth) : Core::NewObject();
  if (parent) {
    InheritLayer(*o, Layer::Default, parent->layer);
    Core::Put(o, parent);
  } else
    tops_.push_back(o);
  Change(o, n, copy, depth);
  return o;
}

// A few templates that each use the next one twice would fill all memory.
Object* MarkupReader::CopyOf(const pugi::xml_node& n, int depth) {
  const Ref<Object> used = Templates::Get(n.attribute("template").value());
  const Extent extent = ExtentOf(*used);
  copied_ += extent.objects;
  if (copied_ <= mostObjects && depth + extent.levels <= deepest) return Core::CopyTree(used.Get());
  if (!std::exchange(tooLarge_, true)) Wrong(n, "too many objects");
  return Core::NewObject();
}

void MarkupReader::Change(Object* o, const pugi::xml_node& n, bool known, int depth) {
  if (depth > deepest) return Wrong(n, "too many objects below each other");
  const auto children = known ? o->Children() : std::vector<Ref<Object>>();
  const auto components = known ? o->Components() : std::vector<Component*>();
  ReadAttributes(o, n);
  for (auto part : n.children()) {
    if (!IsElement(part)) continue;
    const std::string_view element = part.name(), name = part.attribute("name").value();
    if (element == "use") {
      Build(part, o, depth + 1);
    } else if (element == "object") {
      const auto old = std::find_if(children.begin(), children.end(), [name](auto& c) { return c->name == name; });
      if (old != children.end())
        Change(old->Get(), part, true, depth + 1);
      else
        Build(part, o, depth + 1);
    } else if (const TypeInfo* type = TypeInfo::Find(element); type && type->create && type->Is(TypeOf<Component>())) {
      const auto old =
          std::find_if(components.begin(), components.end(), [type](auto* c) { return &c->GetType() == type; });
      values_.push_back({old != components.end() ? *old : Core::Attach(*type, o), part, nullptr, {}});
    } else
      Wrong(part, "there is no component class " + Quoted(element));
  }
}

void MarkupReader::ReadAttributes(Object* o, const pugi::xml_node& n) {
  Pose pose = o->Local();
  bool placed = false;
  for (auto a : n.attributes()) {
    const std::string_view key = a.name(), value = a.value();
    bool good = true;
    if (key == "name")
      o->name = value;
    else if (key == "tag")
      o->tag = value;
    else if (key == "active") {
      good = value == "true" || value == "false";
      Core::SetFlag(o, value != "false");
    } else if (key == "layer") {
      Layer layer;
      if ((good = FromText(value, layer))) InheritLayer(*o, o->layer, layer);
    } else if (key == "position")
      placed = good = Vec3::Parse(value, pose.position);
    else if (key == "scale")
      placed = good = Vec3::Parse(value, pose.scale);
    else if (key == "rotation") {
      Vec3 degrees;
      if ((placed = good = Vec3::Parse(value, degrees))) pose.rotation = Quat::Degrees(degrees);
    } else if (std::string_view(n.name()) != "use")
      Wrong(n, "an object has no attribute " + Quoted(key));
    else if (key.find('.') != key.npos)
      NoteShortForm(o, n, a);
    else if (key != "template")
      Wrong(n, "<use> has no attribute " + Quoted(key));
    if (!good) Wrong(n, std::string(key) + " cannot be " + Quoted(value));
  }
  if (placed) o->SetLocal(pose);
}

// Text.text="…" for the first Text in the copy, Title.Text.text="…" for the first one in its object "Title",
// All.Text.text="…" for every one.
void MarkupReader::NoteShortForm(Object* o, const pugi::xml_node& n, const pugi::xml_attribute& a) {
  const std::string_view key = a.name(), path = key.substr(0, key.rfind('.'));
  const TypeInfo* type = TypeInfo::Find(path);
  const bool all = path.starts_with("All.");
  if (const auto dot = path.find('.'); !type && dot != path.npos) {
    type = TypeInfo::Find(path.substr(dot + 1));
    if (!all) o = o->FindBelow(path.substr(0, dot)).Get();
  }
  std::vector<Component*> found;
  if (o && type) Core::Collect(*o, found, *type, WithHidden, !all);
  const Field* field = found.empty() ? nullptr : found[0]->GetType().FindField(key.substr(path.size() + 1));
  if (!field) return Wrong(n, "the template has no " + Quoted(key));
  if (!all) found.resize(1);
  for (auto* component : found) values_.push_back({component, n, field, a});
}

// ---- fields -------------------------------------------------------------------------------------------------------
void MarkupReader::FillAll() {
  for (auto& v : values_) {
    char* object = reinterpret_cast<char*>(v.component);
    if (v.field)
      ReadText(*v.field->value, object + v.field->offset, v.attribute.value(), v.component, v.node, v.field->name);
    else
      ReadFields(v.component->GetType(), object, v.node, v.component, 0);
  }
}

// of: the component to which the object belongs, or which it is; null for a shared record
void MarkupReader::ReadFields(const TypeInfo& type, char* object, const pugi::xml_node& n, Component* of, int depth) {
  if (depth > deepest) return Wrong(n, "too many records inside each other");
  const bool isComponent = of && object == reinterpret_cast<char*>(of);
  const auto set = [&](const pugi::xml_attribute& a, const std::string& whose) {
    if (const Field* f = type.FindField(a.name()))
      ReadText(*f->value, object + f->offset, a.value(), of, n, f->name);
    else
      Wrong(n, whose + " has no field " + Quoted(a.name()));
  };
  if (auto name = n.attribute("style"); name && isComponent) {
    const pugi::xml_node style = FindStyle(type, name.value());
    if (!style) Wrong(n, "there is no style " + Quoted(name.value()) + " for " + type.name);
    for (auto a : style.attributes())
      if (std::strcmp(a.name(), "name")) set(a, "the style's " + type.name);
  }
  for (auto a : n.attributes()) {
    const std::string_view key = a.name(), value = a.value();
    if (isComponent && key == "style") continue;
    if (isComponent && key == "enabled") {
      if (value != "true" && value != "false") Wrong(n, "enabled cannot be " + Quoted(value));
      Core::SetFlag(of, value != "false");
    } else
      set(a, type.name);
  }
  std::vector<std::pair<const Field*, std::size_t>> filled;  // lists: how many elements have been read
  for (auto part : n.children()) {
    if (!IsElement(part)) continue;
    const Field* f = type.FindField(part.name());
    if (!f) {
      Wrong(part, type.name + " has no field " + Quoted(part.name()));
      continue;
    }
    const ValueType* value = f->value;
    void* to = object + f->offset;
    if (value->kind == Kind::List) {
      auto it = std::find_if(filled.begin(), filled.end(), [f](auto& p) { return p.first == f; });
      if (it == filled.end()) {
        const auto same = n.children(part.name());
        value->list->resize(to, std::size_t(std::distance(same.begin(), same.end())));
        it = filled.insert(it, {f, 0});
      }
      to = value->list->at(to, it->second++);
      value = value->element;
    }
    if (value->kind == Kind::Record)
      ReadFields(value->type(), static_cast<char*>(to), part, of, depth + 1);
    else
      ReadText(*value, to, part.text().get(), of, part, f->name);
  }
}

void MarkupReader::ReadText(const ValueType& type, void* to, const char* text, Component* of, const pugi::xml_node& n,
                            std::string_view field) {
  switch (type.kind) {
    case Kind::Reference: return ReadReference(type, *static_cast<Ref<Entity>*>(to), text, of, n, field);
    case Kind::Calls: return ReadCalls(static_cast<EventBase*>(to)->bound.calls, text, of, n);
    case Kind::Optional:
      type.list->resize(to, *text ? 1 : 0);
      if (*text) ReadText(*type.element, type.list->at(to, 0), text, of, n, field);
      return;
    case Kind::List: {  // "a, b, c"
      std::vector<std::string> parts;
      for (std::string_view rest = text; !rest.empty();) parts.emplace_back(CutFirst(rest, ','));
      type.list->resize(to, parts.size());
      for (std::size_t i = 0; i < parts.size(); ++i)
        ReadText(*type.element, type.list->at(to, i), parts[i].c_str(), of, n, field);
      return;
    }
    case Kind::Record: return Wrong(n, std::string(field) + " is written as an element of its own");
    case Kind::Pointer: return Wrong(n, std::string(field) + " cannot be set in markup");
    default:
      if (!ReadValue(type, to, text)) Wrong(n, std::string(field) + " cannot be " + Quoted(text));
  }
}

// ---- references and calls -----------------------------------------------------------------------------------------
// A path from the component's object, or from the root of the file when it begins with "/".
Object* MarkupReader::At(Component* from, std::string_view path) const {
  const Object* o = &from->GetObject();
  if (path.starts_with('/')) {
    path.remove_prefix(1);
    while (o->Parent()) o = o->Parent().Get();
    const std::string_view first = path.substr(0, path.find('/'));
    for (auto* top : tops_)  // a scene has several top-level objects: the path begins with one
      if (tops_.size() > 1 && top->name == first) return top->Child(path.substr(first.size())).Get();
  }
  return o->Child(path).Get();
}

static Component* OfType(const Object& o, const TypeInfo& type) {
  for (auto* c : o.Components())
    if (c->GetType().Is(type)) return c;
  return nullptr;
}

void MarkupReader::ReadReference(const ValueType& type, Ref<Entity>& to, const std::string& path, Component* of,
                                 const pugi::xml_node& n, std::string_view field) {
  to = nullptr;
  if (path.empty()) return;
  const TypeInfo& wanted = type.type();
  if (Object* o = of ? At(of, path) : nullptr) {
    if (&wanted == &TypeOf<Object>())
      to = o;
    else
      to = OfType(*o, wanted);
  }
  if (!to)
    Wrong(n, std::string(field) + ": there is no " + wanted.name + " at " + Quoted(path) +
                 (of ? " from " + of->GetObject().Path() : ""));
}

// "path/Class.Method(argument); …": the nearest receiver on the object or above it.
void MarkupReader::ReadCalls(std::vector<BoundCall>& calls, std::string_view text, Component* of,
                             const pugi::xml_node& n) {
  calls.clear();
  while (!(text = Trim(text)).empty()) {
    const auto stop = text.find_first_of(";(");
    std::string_view call = Trim(text.substr(0, stop));
    BoundCall bound;
    if (stop == text.npos)
      text = {};
    else if (text[stop] == ';')
      text.remove_prefix(stop + 1);
    else {
      const auto close = text.find(')', stop);
      bound.argument = {true, std::string(text.substr(stop + 1, close - stop - 1)), 0};
      text = close == text.npos ? std::string_view() : Trim(text.substr(close + 1));
      if (text.starts_with(';'))
        text.remove_prefix(1);
      else if (close == text.npos || !text.empty())
        return Wrong(n, "a call is written Class.Method(argument); …");
    }
    Object* from = of ? &of->GetObject() : nullptr;
    if (const auto cut = call.rfind('/'); from && cut != call.npos) {
      from = At(of, cut ? call.substr(0, cut) : "/");
      call.remove_prefix(cut + 1);
    }
    const auto dot = call.rfind('.');
    const TypeInfo* type = dot == call.npos ? nullptr : TypeInfo::Find(call.substr(0, dot));
    Component* receiver = nullptr;
    for (Object* o = from; type && o && !receiver; o = o->Parent().Get()) receiver = OfType(*o, *type);
    bound.method = receiver ? receiver->GetType().FindMethod(call.substr(dot + 1)) : nullptr;
    if (!bound.method) {
      Wrong(n, "there is no " + Quoted(call) + " on or above " + (of ? of->GetObject().Path() : "a record"));
    } else if (bound.argument.given && !(bound.method->takes && Fits(*bound.method->takes, bound.argument.text))) {
      Wrong(n, std::string(call) + " does not take " + Quoted(bound.argument.text));
    } else {
      bound.target = receiver;
      calls.push_back(std::move(bound));
    }
  }
}
}  // namespace engine
