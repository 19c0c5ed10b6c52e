/*
 * Turns JSON text into Json values and back. Reading lets simdjson build its tree, which a
 * recursive copy turns into values that own their text. The accessors answer a value of the wrong
 * kind with a default or a shared empty object, while at() and add() replace such a value with an
 * empty object or list first. Writing recurses the same way and appends everything to one string.
 */
#include "server/json.h"
#include <simdjson.h>
#include <charconv>
#include <cmath>

namespace demo {
namespace {
Json from(simdjson::dom::element e) {
  using enum simdjson::dom::element_type;
  switch (e.type()) {
    case ARRAY: {
      Json::List list;
      for (auto item : simdjson::dom::array(e)) list.push_back(from(item));
      return list;
    }
    case OBJECT: {
      Json::Members members;
      for (auto [name, value] : simdjson::dom::object(e)) members.emplace_back(name, from(value));
      return members;
    }
    case INT64: return std::int64_t(e);
    case UINT64: return std::int64_t(std::uint64_t(e));
    case DOUBLE: return double(e);
    case STRING: return std::string_view(e);
    case BOOL: return bool(e);
    default: return {};
  }
}

void quote(std::string& out, std::string_view text) {
  out += '"';
  for (char c : text) {
    if (c == '"' || c == '\\') {
      out += '\\';
      out += c;
    } else if (c == '\n')
      out += "\\n";
    else if (static_cast<unsigned char>(c) < 32) {
      char code[8];
      std::snprintf(code, sizeof code, "\\u%04x", unsigned(c));
      out += code;
    } else
      out += c;
  }
  out += '"';
}
}  // namespace

std::string jsonText(std::string_view text) {
  std::string out;
  quote(out, text);
  return out;
}

bool isUtf8(std::string_view text) { return simdjson::validate_utf8(text.data(), text.size()); }

Json Json::parse(std::string_view text) {
  // The tree lives in the parser's buffers and lasts only until its next parse, so from() must
  // copy it before this returns. One parser per thread keeps threads out of each other's buffers.
  static thread_local simdjson::dom::parser parser;
  simdjson::dom::element root;
  if (parser.parse(text.data(), text.size()).get(root)) return {};
  return from(root);
}

std::int64_t Json::num(std::int64_t otherwise) const {
  if (auto n = std::get_if<std::int64_t>(&v_)) return *n;
  if (auto b = std::get_if<bool>(&v_)) return *b;
  // Cuts toward zero: 2.9 gives 2. The bound comes first because converting a double outside the
  // integer's range is undefined; NaN fails the comparison too.
  if (auto d = std::get_if<double>(&v_)) return std::abs(*d) < 9e18 ? std::int64_t(*d) : otherwise;
  // from_chars writes only on success, so "abc" leaves the default in place, while "12abc" gives
  // 12.
  if (auto t = std::get_if<std::string>(&v_)) std::from_chars(t->data(), t->data() + t->size(), otherwise);
  return otherwise;
}

double Json::real() const {
  auto d = std::get_if<double>(&v_);
  return d ? *d : double(num());
}

std::string Json::text() const {
  if (auto t = std::get_if<std::string>(&v_)) return *t;
  return null() || isList() || isObject() ? "" : dump();
}

const Json::List& Json::items() const& {
  static const List none;
  auto l = std::get_if<List>(&v_);
  return l ? *l : none;
}

const Json::Members& Json::members() const& {
  static const Members none;
  auto m = std::get_if<Members>(&v_);
  return m ? *m : none;
}

const Json& Json::operator[](std::string_view name) const {
  // One lasting null to refer to, so that lookups can be chained through absent members.
  static const Json none;
  for (auto& [n, value] : members())
    if (n == name) return value;
  return none;
}

Json& Json::at(std::string_view name) {
  if (!isObject()) v_ = Members{};
  auto& all = std::get<Members>(v_);
  for (auto& [n, value] : all)
    if (n == name) return value;
  // Adding may move the members: references from earlier calls on this object must not be kept
  // across it.
  return all.emplace_back(std::string(name), Json()).second;
}

void Json::add(Json item) {
  if (!isList()) v_ = List{};
  std::get<List>(v_).push_back(std::move(item));
}

std::string Json::dump() const {
  std::string out;
  dump(out);
  return out;
}

void Json::dump(std::string& out) const {
  if (auto t = std::get_if<std::string>(&v_))
    quote(out, *t);
  else if (auto n = std::get_if<std::int64_t>(&v_))
    out += std::to_string(*n);
  else if (auto b = std::get_if<bool>(&v_))
    out += *b ? "true" : "false";
  else if (auto d = std::get_if<double>(&v_)) {
    char b[32];
    // The shortest form that reads back as the same double: 1.0 is written as 1 and parses as an
    // integer.
    out.append(b, std::to_chars(b, b + sizeof b, *d).ptr);
  } else if (isList()) {
    out += '[';
    for (auto& item : items()) {
      if (&item != items().data()) out += ',';
      item.dump(out);
    }
    out += ']';
  } else if (isObject()) {
    out += '{';
    for (auto& member : members()) {
      if (&member != members().data()) out += ',';
      quote(out, member.first);
      out += ':';
      member.second.dump(out);
    }
    out += '}';
  } else
    out += "null";
}
}  // namespace demo
