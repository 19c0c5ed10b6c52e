// JSON into records and back, through the same field tables that markup uses.
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <unordered_map>
#include <variant>
#include "engine/data/json_fill.h"

namespace engine::Json {
using simdjson::dom::element;
using simdjson::dom::element_type;

namespace {
// A text may hold another text that is JSON again, so several parsers can be at work at once. They are kept, as their
// buffers cost more than reading a short text does; those that have read a large one are not.
class Parser {
 public:
  Parser() : own_(Spare().empty() ? std::make_unique<simdjson::dom::parser>() : std::move(Spare().back())) {
    if (!Spare().empty()) Spare().pop_back();
  }

  Parser(const Parser&) = delete;

  ~Parser() {
    if (own_->capacity() <= 65536 && Spare().size() < 8) Spare().push_back(std::move(own_));
  }

  bool Read(std::string_view text, element& to) {
    return !own_->parse(text.data(), text.size(), !HasRoomBehind(text)).get(to);
  }

 private:
  // The library reads up to 64 bytes behind a text, which it copies for that. Where the memory page goes on, a large
  // one can do without.
  static bool HasRoomBehind([[maybe_unused]] std::string_view text) {
#if __has_feature(address_sanitizer)
    return false;
#else
    return text.size() > 65536 &&
           (reinterpret_cast<std::uintptr_t>(&text.back()) & 4095) < 4096 - simdjson::SIMDJSON_PADDING;
#endif
  }

  static std::vector<std::unique_ptr<simdjson::dom::parser>>& Spare() {
    static thread_local std::vector<std::unique_ptr<simdjson::dom::parser>> all;
    return all;
  }

  std::unique_ptr<simdjson::dom::parser> own_;
};

void ReplaceAll(std::string& s, std::string_view what, std::string_view by) {
  std::size_t at = s.find(what), from = 0;
  if (at == s.npos) return;
  std::string out;
  for (; at != s.npos; at = s.find(what, from)) {
    out.append(s, from, at - from).append(by);
    from = at + what.size();
  }
  s = out.append(s, from);
}

// Columns of the master tables hold JSON whose quotes have a backslash in front.
bool HasSpareBackslashes(std::string_view s) {
  auto quote = s.find('"');
  return quote != s.npos && quote > 0 && s[quote - 1] == '\\';
}

// All except those before an "n".
std::string DropBackslashes(std::string_view s) {
  std::string out;
  out.reserve(s.size());
  for (std::size_t i = 0; i < s.size(); ++i)
    if (s[i] != '\\' || (i + 1 < s.size() && s[i + 1] == 'n')) out += s[i];
  return out;
}

bool ReadText(Parser& parser, std::string_view text, element& to) {
  return HasSpareBackslashes(text) ? parser.Read(DropBackslashes(text), to) : parser.Read(text, to);
}

template <class T>
bool NumberIn(std::string_view s, T& v) {
  while (!s.empty() && (s[0] == ' ' || s[0] == '+')) s.remove_prefix(1);
  return std::from_chars(s.data(), s.data() + s.size(), v).ec == std::errc();
}

// To the nearest, halves to even; the ends of the range stand for what lies beyond.
std::int64_t Whole(double d) {
  if (std::isnan(d)) return 0;
  if (d >= 9223372036854775807.0) return std::numeric_limits<std::int64_t>::max();
  return d <= -9223372036854775808.0 ? std::numeric_limits<std::int64_t>::min() : std::llrint(d);
}

template <class T>
void AppendNumber(std::string& out, T v) {
  char b[40];
  out.append(b, std::to_chars(b, b + sizeof b, v).ptr);
}

// The shortest text that reads back the same; readers take no whole numbers above 64 bits.
template <class T>
void AppendReal(std::string& out, T v) {
  // "-0" would be one.
  char b[40];
  v += 0;
  out.append(b, (std::abs(v) < T(1e15) ? std::to_chars(b, b + sizeof b, v)
                                       : std::to_chars(b, b + sizeof b, v, std::chars_format::scientific))
                    .ptr);
}

std::string Decimal(double d) {
  char b[64];
  const double size = std::abs(d);
  auto end = size == 0 || (size >= 1e-7 && size < 1e21) ? std::to_chars(b, b + sizeof b, d, std::chars_format::fixed)
                                                        : std::to_chars(b, b + sizeof b, d);
  return {b, end.ptr};
}

std::int64_t Integer(const element& e) {
  switch (e.type()) {
    case element_type::INT64: return std::int64_t(e);
    // Above the signed range: an unsigned field wants these bits.
    case element_type::UINT64: return std::int64_t(std::uint64_t(e));
    case element_type::DOUBLE: return Whole(double(e));
    case element_type::BOOL: return bool(e);
    case element_type::STRING: {
      std::int64_t v = 0;
      std::uint64_t u;
      std::string_view s(e);
      if (!NumberIn(s, v) && NumberIn(s, u)) v = std::int64_t(u);
      return v;
    }
    default: return 0;
  }
}

double Real(const element& e) {
  if (e.type() == element_type::DOUBLE) return double(e);
  if (e.type() == element_type::UINT64) return double(std::uint64_t(e));
  // "inf" counts as no number.
  if (e.type() == element_type::STRING) {
    double v = 0;
    return NumberIn(std::string_view(e), v) && std::isfinite(v) ? v : 0;
  }
  return double(Integer(e));
}

std::string TextOf(const element& e) {
  switch (e.type()) {
    case element_type::STRING: return std::string(std::string_view(e));
    case element_type::NULL_VALUE: return {};
    case element_type::DOUBLE: return Decimal(double(e));
    default: return simdjson::to_string(e);  // numbers, flags; a list or an object stays JSON
  }
}

void StoreWhole(const ValueType& v, void* to, std::int64_t n) {
  if (v.size < 8) {  // the nearest that the field can hold
    const std::int64_t most = (std::int64_t(1) << (v.size * 8 - (v.isSigned ? 1 : 0))) - 1,
                       least = v.isSigned ? -most - 1 : 0;
    n = std::clamp(n, least, most);
  }
  std::memcpy(to, &n, v.size);
}

void Put(const ValueType& v, void* to, const element& from, Form form) {
  const auto type = from.type();
  switch (v.kind) {
    case Kind::Bool:
      *static_cast<bool*>(to) =
          type == element_type::STRING ? std::string_view(from) == "true" || Integer(from) : Integer(from) != 0;
      break;
    case Kind::Int:
    case Kind::Enum: StoreWhole(v, to, Integer(from)); break;
    case Kind::Float:
      if (v.size == 4)
        *static_cast<float*>(to) = float(
            std::clamp<double>(Real(from), -std::numeric_limits<float>::max(), std::numeric_limits<float>::max()));
      else
        *static_cast<double*>(to) = Real(from);
      break;
    case Kind::Text: {
      auto& text = *static_cast<std::string*>(to);
      if (type == element_type::STRING)
        text.assign(std::string_view(from));
      else
        text = TextOf(from);
      if (form == Form::Row) ReplaceAll(text, "\\\\n", "\n");
      break;
    }
    case Kind::Value: {
      const std::string_view text = type == element_type::STRING ? std::string_view(from) : std::string_view();
      if (!v.parse(text, to)) v.parse("", to);  // unreadable is none
      break;
    }
    case Kind::Record:
      if (type == element_type::OBJECT) Fill(simdjson::dom::object(from), v.type(), to, form);
      break;
    case Kind::Optional:
      v.list->resize(to, 0);
      if (type != element_type::NULL_VALUE) {
        v.list->resize(to, 1);
        Put(*v.element, v.list->at(to, 0), from, form);
      }
      break;
    case Kind::List:
      v.list->resize(to, 0);
      if (type == element_type::ARRAY) {
        simdjson::dom::array all(from);
        std::size_t i = 0, n = all.size();
        // As far as the library counts.
        if (n == 0xFFFFFF) {
          n = 0;
          for (auto e : all) {
            (void)e;
            ++n;
          }
        }
        v.list->resize(to, n);
        for (auto e : all) Put(*v.element, v.list->at(to, i++), e, Form::Plain);
      } else if (type == element_type::STRING) {  // a row holds its lists as texts
        Parser parser;
        element inner;
        if (parser.Read(DropBackslashes(std::string_view(from)), inner) && inner.is_array())
          Put(v, to, inner, Form::Plain);
      }
      break;
    default: break;  // references, pointers and calls do not come from outside
  }
}
}  // namespace

void Fill(const simdjson::dom::object& from, const TypeInfo& type, void* to, Form form) {
  // Members mostly come in declared order.
  const auto& fields = type.Fields();
  const std::size_t n = fields.size();
  std::size_t next = 0;
  for (auto [name, value] : from) {
    std::size_t i = next;
    if (i >= n || fields[i].name != name)
      for (i = 0; i < n && fields[i].name != name; ++i) {}
    if (i == n) continue;
    Put(*fields[i].value, static_cast<char*>(to) + fields[i].offset, value, form);
    next = i + 1;
  }
}

bool ReadAny(const ValueType& type, void* to, std::string_view text) {
  Parser parser;
  element e;
  if (!ReadText(parser, text, e)) return false;
  if (type.kind == Kind::Record && !e.is_object()) return false;
  if (type.kind == Kind::List && !e.is_array()) return false;
  Put(type, to, e, Form::Plain);
  return true;
}

bool ReadRecord(const TypeInfo& type, void* to, std::string_view text) {
  Parser parser;
  element e;
  if (!ReadText(parser, text, e) || !e.is_object()) return false;
  Fill(simdjson::dom::object(e), type, to, Form::Plain);
  return true;
}

// ---- writing --------------------------------------------------------------------------------------------------------
void Quote(std::string& out, std::string_view s) {
  out += '"';
  std::size_t from = 0;
  for (std::size_t i = 0; i < s.size(); ++i) {
    const unsigned char c = static_cast<unsigned char>(s[i]);
    if (c >= 32 && c != '"' && c != '\\') continue;
    out.append(s, from, i - from);
    from = i + 1;
    if (c == '\n')
      out += "\\n";
    else if (c >= 32) {
      out += '\\';
      out += char(c);
    } else {
      out += "\\u00";
      out += "0123456789abcdef"[c >> 4];
      out += "0123456789abcdef"[c & 15];
    }
  }
  out.append(s, from);
  out += '"';
}

static void AppendRecord(std::string& out, const TypeInfo&, const void* from);

static void Append(std::string& out, const ValueType& v, const void* from) {
  switch (v.kind) {
    case Kind::Bool: out += *static_cast<const bool*>(from) ? "true" : "false"; break;
    case Kind::Int:
    case Kind::Enum:
      if (v.isSigned)
        AppendNumber(out, IntValue(v, from));
      else
        AppendNumber(out, std::uint64_t(IntValue(v, from)));
      break;
    case Kind::Float: {
      const double d = v.size == 4 ? double(*static_cast<const float*>(from)) : *static_cast<const double*>(from);
      if (!std::isfinite(d))
        out += "null";
      else if (v.size == 4)
        AppendReal(out, float(d));
      else
        AppendReal(out, d);
      break;
    }
    case Kind::Text: Quote(out, *static_cast<const std::string*>(from)); break;
    case Kind::Value: Quote(out, v.print(from)); break;
    case Kind::Record: AppendRecord(out, v.type(), from); break;
    case Kind::Optional:
      if (v.list->size(from))
        Append(out, *v.element, v.list->at(const_cast<void*>(from), 0));
      else
        out += "null";
      break;
    case Kind::List:
      out += '[';
      for (std::size_t i = 0, n = v.list->size(from); i < n; ++i) {
        if (i) out += ',';
        Append(out, *v.element, v.list->at(const_cast<void*>(from), i));
      }
      out += ']';
      break;
    default: out += "null"; break;
  }
}

static void AppendRecord(std::string& out, const TypeInfo& type, const void* from) {
  char before = '{';
  for (auto& f : type.Fields()) {
    const void* field = static_cast<const char*>(from) + f.offset;
    const Kind kind = f.value->kind;
    if (kind == Kind::Reference || kind == Kind::Pointer || kind == Kind::Calls ||
        (kind == Kind::Optional && !f.value->list->size(field)))
      continue;
    out += before;
    before = ',';
    Quote(out, f.name);
    out += ':';
    Append(out, *f.value, field);
  }
  if (before == '{') out += '{';
  out += '}';
}

// Or nobody could read it again.
static std::string Readable(std::string out) { return simdjson::validate_utf8(out) ? out : CleanUtf8(out); }

std::string WriteAny(const ValueType& type, const void* from) {
  std::string out;
  Append(out, type, from);
  return Readable(std::move(out));
}

std::string WriteRecord(const TypeInfo& type, const void* from) {
  std::string out;
  AppendRecord(out, type, from);
  return Readable(std::move(out));
}

// ---- values ---------------------------------------------------------------------------------------------------------
// Never changes once it is built, so copies share it.
struct Value::Node {
  using Members = std::vector<std::pair<std::string, Value>>;
  std::variant<bool, std::int64_t, double, std::string, std::vector<Value>, Members> content;
  int uses = 1;
  std::unordered_map<std::string_view, const Value*> names;  // of large objects, from the first search on
};

struct ValueMaker {
  static Value Make(const element& e) {
    Value v;
    auto* n = e.is_null() ? nullptr : v.node_ = new Value::Node;
    switch (e.type()) {
      case element_type::OBJECT: {
        Value::Node::Members m;
        simdjson::dom::object all(e);
        m.reserve(all.size());
        for (auto [name, value] : all) m.emplace_back(std::string(name), Make(value));
        n->content = std::move(m);
        break;
      }
      case element_type::ARRAY: {
        std::vector<Value> l;
        simdjson::dom::array all(e);
        l.reserve(all.size());
        for (auto value : all) l.push_back(Make(value));
        n->content = std::move(l);
        break;
      }
      case element_type::STRING: n->content = std::string(std::string_view(e)); break;
      case element_type::INT64: n->content = std::int64_t(e); break;
      case element_type::UINT64: n->content = double(std::uint64_t(e)); break;
      case element_type::DOUBLE: n->content = double(e); break;
      case element_type::BOOL: n->content = bool(e); break;
      default: break;
    }
    return v;
  }
};

Value::Value() = default;

Value::Value(const Value& o) : node_(o.node_) {
  if (node_) ++node_->uses;
}

Value::Value(Value&& o) noexcept : node_(std::exchange(o.node_, nullptr)) {}

Value& Value::operator=(Value o) noexcept {
  std::swap(node_, o.node_);
  return *this;
}

Value::~Value() {
  if (node_ && --node_->uses == 0) delete node_;
}

template <class T, class N>
static const T* As(N* node) {
  return node ? std::get_if<T>(&node->content) : nullptr;
}

static const Value none;

bool Value::Null() const { return !node_; }

bool Value::IsObject() const { return As<Node::Members>(node_); }

bool Value::IsText() const { return As<std::string>(node_); }

bool Value::IsList() const { return As<std::vector<Value>>(node_); }

std::int64_t Value::Integer(std::int64_t otherwise) const {
  if (auto* i = As<std::int64_t>(node_)) return *i;
  if (auto* d = As<double>(node_)) return Whole(*d);
  if (auto* b = As<bool>(node_)) return *b;
  if (auto* s = As<std::string>(node_)) {
    std::int64_t v;
    if (NumberIn(*s, v)) return v;
  }
  return otherwise;
}

double Value::Number(double otherwise) const {
  if (auto* d = As<double>(node_)) return *d;
  if (auto* s = As<std::string>(node_)) {
    double v;
    return NumberIn(*s, v) && std::isfinite(v) ? v : otherwise;
  }
  return As<std::int64_t>(node_) || As<bool>(node_) ? double(Integer()) : otherwise;
}

bool Value::Flag() const {
  auto* s = As<std::string>(node_);
  return (s && *s == "true") || Integer() != 0;
}

std::string Value::Text() const {
  if (auto* s = As<std::string>(node_)) return *s;
  if (auto* i = As<std::int64_t>(node_)) return std::to_string(*i);
  if (auto* d = As<double>(node_)) return Decimal(*d);
  if (auto* b = As<bool>(node_)) return *b ? "true" : "false";
  return {};
}

const std::vector<std::pair<std::string, Value>>& Value::Members() const {
  static const Node::Members empty;
  auto* m = As<Node::Members>(node_);
  return m ? *m : empty;
}

const std::vector<Value>& Value::Items() const {
  static const std::vector<Value> empty;
  auto* l = As<std::vector<Value>>(node_);
  return l ? *l : empty;
}

const Value& Value::operator[](std::size_t i) const {
  auto& all = Items();
  return i < all.size() ? all[i] : none;
}

const Value& Value::At(std::string_view key) const {
  auto& all = Members();
  if (all.size() <= 16) {
    for (auto& [name, value] : all)
      if (name == key) return value;
    return none;
  }
  if (node_->names.empty())
    for (auto& [name, value] : all) node_->names.emplace(name, &value);
  auto it = node_->names.find(key);
  return it == node_->names.end() ? none : *it->second;
}

std::optional<Value> Parse(std::string_view text) {
  Parser parser;
  element e;
  if (!ReadText(parser, text, e)) return {};
  return ValueMaker::Make(e);
}
}  // namespace engine::Json
