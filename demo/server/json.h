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
class Json {
 public:
  using Member = std::pair<std::string, Json>;
  using List = std::vector<Json>;
  using Members = std::vector<Member>;

  Json() = default;                                          // null
  Json(bool v) : v_(v) {}
  Json(std::integral auto v) : v_(std::int64_t(v)) {}
  Json(double v) : v_(v) {}
  Json(const char* v) : v_(std::string(v)) {}
  Json(std::string_view v) : v_(std::string(v)) {}
  Json(std::string v) : v_(std::move(v)) {}
  Json(std::initializer_list<Member> members) : v_(Members(members)) {}        // {{"name", value}, …}
  Json(List items) : v_(std::move(items)) {}
  Json(Members members) : v_(std::move(members)) {}
  template <class T> Json(const std::vector<T>& items) : v_(List(items.begin(), items.end())) {}
  static Json list() { return List{}; }
  static Json object() { Json j; j.v_ = Members{}; return j; }
  static Json parse(std::string_view text);                  // null when it is no JSON

  bool null() const { return v_.index() == 0; }
  bool isObject() const { return std::holds_alternative<Members>(v_); }
  bool isText() const { return std::holds_alternative<std::string>(v_); }
  bool isList() const { return std::holds_alternative<List>(v_); }
  std::int64_t num(std::int64_t otherwise = 0) const;        // also of a text that holds a number
  double real() const;
  std::string text() const;                                  // of a number: its decimal form
  const List& items() const&;
  const Members& members() const&;
  List items() && { return items(); }                        // by value, so that for (… : Json::parse(text).items()) works
  Members members() && { return members(); }
  const Json& operator[](std::string_view name) const;       // null when absent
  Json& at(std::string_view name);                           // made when absent
  void add(Json item);                                       // to a list; null becomes one
  std::string dump() const;
  void dump(std::string& out) const;

 private:
  std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Members> v_;
};

std::string jsonText(std::string_view text);                   // as a JSON text, with its quotes
bool isUtf8(std::string_view text);                            // anything else makes a text that no reader takes back
}  // namespace demo
