#pragma once
// JSON, as a tree of values or read into records.
#include <optional>

#include "engine/core.h"

namespace engine {
namespace Json {
// Reading never fails: absent or of another kind gives the default.
class Value {
 public:
  bool Null() const, IsObject() const, IsList() const, IsText() const;
  std::int64_t Integer(std::int64_t otherwise = 0) const;
  double Number(double otherwise = 0) const;
  bool Flag() const;

  // Of a number: its decimal form.
  std::string Text() const;

  const Value& At(std::string_view key) const;
  const Value& operator[](std::size_t) const;

  // In the text's order.
  const std::vector<std::pair<std::string, Value>>& Members() const;

  const std::vector<Value>& Items() const;
  Value();
  Value(const Value&);
  Value(Value&&) noexcept;
  Value& operator=(Value) noexcept;
  ~Value();

 private:
  friend struct ValueMaker;
  struct Node;
  Node* node_ = nullptr;
};

// Appends a JSON string with its quotes.
void Quote(std::string& out, std::string_view text);

std::optional<Value> Parse(std::string_view);
bool ReadAny(const ValueType&, void* to, std::string_view);
std::string WriteAny(const ValueType&, const void*);

// The same for a class that is only known by its table.
bool ReadRecord(const TypeInfo&, void* to, std::string_view);

std::string WriteRecord(const TypeInfo&, const void*);

// Overwrites what the text names, keeps the rest.
template <class T>
bool Into(T& to, std::string_view text) {
  return ReadAny(valueType<T>, &to, text);
}

// None: not a JSON object.
template <class T>
std::optional<T> Read(std::string_view text) {
  T v{};
  if (Into(v, text)) return v;
  return {};
}

// Records, numbers or texts; empty when it is no array.
template <class T>
std::vector<T> ReadList(std::string_view text) {
  std::vector<T> v;
  Into(v, text);
  return v;
}

template <class T>
std::string Write(const T& v) {
  return WriteAny(valueType<T>, &v);
}
}  // namespace Json
}  // namespace engine
