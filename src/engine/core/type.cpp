// The run-time tables: enumerations, classes by name, single values as text.
#include "engine/core/type.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <unordered_map>
#include "engine/core/internal.h"

namespace engine {
std::string_view Trim(std::string_view s) {
  const auto from = s.find_first_not_of(" \t\r\n");
  return from == s.npos ? std::string_view() : s.substr(from, s.find_last_not_of(" \t\r\n") - from + 1);
}

std::string Lower(std::string_view s) {
  std::string lower(s);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = char(c + 32);
  return lower;
}

std::string_view CutFirst(std::string_view& rest, char separator) {
  const auto at = rest.find(separator);
  const std::string_view first = rest.substr(0, at);
  rest = at == rest.npos ? std::string_view() : rest.substr(at + 1);
  return Trim(first);
}

// ---- enumerations -------------------------------------------------------------------------------------------------
struct EnumInfo {
  std::string names;  // all of them, each with a 0 behind it
  std::unordered_map<std::string_view, long> values;
  std::unordered_map<long, const char*> texts;  // the first member of that value
  std::vector<long> members;                    // in declared order
};

// The text of the declaration: "S, M = 5, L, XL = 0x10, Biggest = XL".
const EnumInfo& EnumTable(const char* declaration) {
  auto* e = new EnumInfo;
  std::string_view rest = declaration;
  e->names.reserve(rest.size() + 1);  // the views into it must stay
  for (long next = 0; !Trim(rest).empty(); ++next) {
    std::string_view value = CutFirst(rest, ',');
    const std::string_view name = CutFirst(value, '=');
    if (value = Trim(value); !value.empty()) {
      char* end = nullptr;
      const std::string number(value);
      if (auto earlier = e->values.find(value); earlier != e->values.end())
        next = earlier->second;
      else if (next = std::strtol(number.c_str(), &end, 0); *end)
        Log::Error("ENUM understands numbers and earlier members, not \"" + number + "\"");
    }
    const std::size_t at = e->names.size();
    e->names.append(name).push_back('\0');
    e->values.emplace(std::string_view(e->names.data() + at, name.size()), next);
    e->texts.emplace(next, e->names.data() + at);
    e->members.push_back(next);
  }
  return *e;
}

const std::vector<long>& EnumMembers(const EnumInfo& e) { return e.members; }

const char* EnumName(const EnumInfo& e, long value) {
  auto it = e.texts.find(value);
  return it == e.texts.end() ? "" : it->second;
}

bool EnumValue(const EnumInfo& e, std::string_view name, long& value) {
  auto it = e.values.find(name);
  if (it == e.values.end()) return false;
  value = it->second;
  return true;
}

// ---- classes by name ----------------------------------------------------------------------------------------------
static std::vector<const TypeInfo& (*)()>& Registry() {
  static std::vector<const TypeInfo& (*)()> all;
  return all;
}

Registered::Registered(const TypeInfo& (*type)()) { Registry().push_back(type); }

// "… [T = FerrisWheel::LvUpResultPopup]" to "FerrisWheel.LvUpResultPopup"; unnamed namespaces don't count.
static std::string FullName(const char* pretty) {
  std::string s = pretty;
  s = s.substr(s.find("T = ") + 4);
  s.pop_back();
  constexpr std::string_view unnamed = "(anonymous namespace)::";
  for (std::size_t i; (i = s.find(unnamed)) != s.npos;) s.erase(i, unnamed.size());
  for (std::size_t i; (i = s.find("::")) != s.npos;) s.replace(i, 2, ".");
  return s;
}

std::string SimpleName(const char* pretty) {
  const std::string s = FullName(pretty);
  return s.substr(s.rfind('.') + 1);
}

const TypeInfo& MakeType(const TypeData& data, const Method* methods) {
  auto* t = new TypeInfo(data);
  t->name = FullName(data.pretty);
  t->base = data.baseType ? &data.baseType() : nullptr;
  t->methods = methods;
  return *t;
}

const TypeInfo* TypeInfo::Find(std::string_view name) {
  static std::unordered_map<std::string_view, const TypeInfo*> byName;  // null: several classes have it
  static std::size_t known = 0;
  for (; known < Registry().size(); ++known) {
    const TypeInfo& t = Registry()[known]();
    const std::string_view full = t.name, simple = full.substr(full.rfind('.') + 1);
    // A full name wins over a short one.
    if (auto [it, fresh] = byName.emplace(full, &t); !fresh)
      it->second = it->second && it->second->name != full ? &t : nullptr;
    if (simple != full)
      if (auto [it, fresh] = byName.emplace(simple, &t); !fresh && it->second && it->second->name != simple)
        it->second = nullptr;
  }
  auto it = byName.find(name);
  return it == byName.end() ? nullptr : it->second;
}

void FieldSink::Put(const char* names, const RawField* raw, std::size_t n) {
  std::string_view rest = names;
  const std::size_t inherited = out.size();
  std::vector<Field> own(n);
  for (std::size_t i = 0; i < n; ++i)
    own[i] = {CutFirst(rest, ','), std::uint32_t(static_cast<char*>(raw[i].address) - object), raw[i].value};
  if (inherited)
    std::erase_if(out, [&](const Field& old) {
      return std::any_of(own.begin(), own.end(), [&](const Field& f) { return f.name == old.name; });
    });
  out.insert(out.end(), own.begin(), own.end());
}

const std::vector<Field>& TypeInfo::Fields() const {
  if (!built_ && create) {  // offsets are read off an object made for it
    built_ = true;
    void* o = create();
    FieldSink sink{static_cast<char*>(o), fields_};
    visit(o, sink);
    destroy(o);
  }
  return fields_;
}

const Field* TypeInfo::FindField(std::string_view name) const {
  for (auto& f : Fields())
    if (f.name == name) return &f;
  return nullptr;
}

const Method* TypeInfo::FindMethod(std::string_view name) const {
  for (auto* t = this; t; t = t->base)
    for (auto* m = t->methods; m->name; ++m)
      if (name == m->name) return m;
  return nullptr;
}

// ---- single values ------------------------------------------------------------------------------------------------
// Independent of the system's language, which may write 1,5.
bool ReadNumber(std::string_view& s, double& value) {
  std::string_view rest = s.substr(std::min(s.find_first_not_of(" \t\r\n"), s.size()));
  if (!rest.empty() && rest[0] == '+') rest.remove_prefix(1);
  double v = 0;
  const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), v);
  if (error != std::errc() || !std::isfinite(v)) return false;
  value = v;
  s = rest.substr(std::size_t(end - rest.data()));
  return true;
}

static bool ReadInteger(const ValueType& type, void* to, std::string_view s) {
  const bool minus = !s.empty() && s[0] == '-';
  if (!s.empty() && (minus || s[0] == '+')) s.remove_prefix(1);
  const bool hex = s.starts_with("0x") || s.starts_with("0X");
  if (hex) s.remove_prefix(2);
  std::uint64_t size = 0;
  const auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), size, hex ? 16 : 10);
  if (error != std::errc() || end != s.data() + s.size()) return false;
  const int bits = 8 * type.size;
  const std::uint64_t most =
      type.isSigned ? (std::uint64_t(1) << (bits - 1)) - !minus : ~std::uint64_t(0) >> (64 - bits);
  if (size > most || (minus && size && !type.isSigned)) return false;
  const std::uint64_t value = minus ? 0 - size : size;
  std::memcpy(to, &value, type.size);
  return true;
}

bool ReadValue(const ValueType& type, void* to, const std::string& text) {
  switch (type.kind) {
    case Kind::Text: *static_cast<std::string*>(to) = text; return true;
    case Kind::Bool: {
      const std::string_view s = Trim(text);
      if (s != "true" && s != "false") return false;
      *static_cast<bool*>(to) = s == "true";
      return true;
    }
    case Kind::Int: return ReadInteger(type, to, Trim(text));
    case Kind::Enum: {
      long value = 0;
      std::string_view rest = text;
      do {  // a set of flags is "A|B"
        long member = 0;
        if (!EnumValue(type.enumeration(), Trim(CutFirst(rest, '|')), member)) return false;
        value |= member;
      } while (!rest.empty());
      std::memcpy(to, &value, type.size);
      return true;
    }
    case Kind::Float: {
      std::string_view s = text;
      double value = 0;
      if (!ReadNumber(s, value) || !Trim(s).empty()) return false;
      if (type.size == sizeof(float))
        *static_cast<float*>(to) = float(value);
      else
        *static_cast<double*>(to) = value;
      return true;
    }
    case Kind::Value: return type.parse(text, to);
    default: return false;
  }
}

std::int64_t IntValue(const ValueType& type, const void* p) {
  std::uint64_t bits = 0;
  std::memcpy(&bits, p, type.size);
  const int above = 64 - 8 * type.size;
  return type.isSigned ? std::int64_t(bits << above) >> above : std::int64_t(bits);
}

template <class T>
static std::string PrintFloat(T value) {
  char text[40];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

std::string PrintValue(const ValueType& type, const void* p) {
  switch (type.kind) {
    case Kind::Text: return *static_cast<const std::string*>(p);
    case Kind::Bool: return *static_cast<const bool*>(p) ? "true" : "false";
    case Kind::Int:
      return type.isSigned ? std::to_string(IntValue(type, p)) : std::to_string(std::uint64_t(IntValue(type, p)));
    case Kind::Enum: return EnumName(type.enumeration(), long(IntValue(type, p)));
    case Kind::Float:
      return type.size == sizeof(float) ? PrintFloat(*static_cast<const float*>(p))
                                        : PrintFloat(*static_cast<const double*>(p));
    case Kind::Value: return type.print(p);
    default: return {};
  }
}

void CopyFields(const TypeInfo& type, void* to, const void* from) {
  for (auto& f : type.Fields())
    f.value->copy(static_cast<char*>(to) + f.offset, static_cast<const char*>(from) + f.offset);
}

void CopyRefs(void* to, const void* from) {
  *static_cast<std::vector<Ref<Entity>>*>(to) = *static_cast<const std::vector<Ref<Entity>>*>(from);
}

const ListAccess refList = listAccess<std::vector<Ref<Entity>>>;

// ---- calls by name ------------------------------------------------------------------------------------------------
double NumberOf(const Argument& a) {
  std::string_view text = a.text;
  double value = a.number;
  if (text.empty()) return value;
  if (text == "true" || text == "false") return text == "true";
  return ReadNumber(text, value) ? value : 0;
}

void StartNamed(Entity* component, Task&& task, const char* name) {
  static_cast<Component*>(component)->StartTask(std::move(task), name);
}
}  // namespace engine
