#pragma once
// JSON as the server's replies need it: built in one expression, members in their order. Reading never fails.
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace demo {
// Any JSON value; an object keeps the order of its members.
class Json {
 public:
  using Member = std::pair<std::string, Json>;
  using List = std::vector<Json>;
  using Members = std::vector<Member>;

  // Null.
  Json() = default;

  Json(bool v) : v_(v) {}

  Json(std::integral auto v) : v_(std::int64_t(v)) {}

  Json(double v) : v_(v) {}

  Json(const char* v) : v_(std::string(v)) {}

  Json(std::string_view v) : v_(std::string(v)) {}

  Json(std::string v) : v_(std::move(v)) {}

  // {{"name", value}, …}.
  Json(std::initializer_list<Member> members) : v_(Members(members)) {}

  Json(List items) : v_(std::move(items)) {}

  Json(Members members) : v_(std::move(members)) {}

  template <class T>
  Json(const std::vector<T>& items) : v_(List(items.begin(), items.end())) {}

  static Json list() { return List{}; }

  static Json object() {
    Json j;
    j.v_ = Members{};
    return j;
  }

  // Null when it is no JSON.
  static Json parse(std::string_view text);

  bool null() const { return v_.index() == 0; }

  bool isObject() const { return std::holds_alternative<Members>(v_); }

  bool isText() const { return std::holds_alternative<std::string>(v_); }

  bool isList() const { return std::holds_alternative<List>(v_); }

  // Also of a text that holds a number.
  std::int64_t num(std::int64_t otherwise = 0) const;

  double real() const;

  // Of a number: its decimal form.
  std::string text() const;

  const List& items() const&;
  const Members& members() const&;

  // By value, so that for (… : Json::parse(text).items()) works.
  List items() && { return items(); }

  Members members() && { return members(); }

  // Null when absent.
  const Json& operator[](std::string_view name) const;

  // Made when absent.
  Json& at(std::string_view name);

  // To a list; null becomes one.
  void add(Json item);

  std::string dump() const;
  void dump(std::string& out) const;

 private:
  std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> v_;
};

// As a JSON text, with its quotes.
std::string jsonText(std::string_view text);

// Anything else makes a text that no reader takes back.
bool isUtf8(std::string_view text);
}  // namespace demo
