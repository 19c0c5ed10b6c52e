#pragma once
// JSON, as a tree of values or read into records.
#include <optional>

#include "engine/core.h"

namespace engine {
namespace Json {
class Value {                                                // reading never fails: absent or of another kind gives the default
 public:
  bool Null() const, IsObject() const, IsList() const, IsText() const;
  std::int64_t Integer(std::int64_t otherwise = 0) const; double Number(double otherwise = 0) const; bool Flag() const;
  std::string Text() const;                                  // of a number: its decimal form
  const Value& At(std::string_view key) const; const Value& operator[](std::size_t) const;
  const std::vector<std::pair<std::string, Value>>& Members() const;         // in the text's order
  const std::vector<Value>& Items() const;
  Value(); Value(const Value&); Value(Value&&) noexcept; Value& operator=(Value) noexcept; ~Value();
 private:
  friend struct ValueMaker;
  struct Node; Node* node_ = nullptr;
};
void Quote(std::string& out, std::string_view text);        // appends a JSON string with its quotes
std::optional<Value> Parse(std::string_view);
bool ReadAny(const ValueType&, void* to, std::string_view);
std::string WriteAny(const ValueType&, const void*);
bool ReadRecord(const TypeInfo&, void* to, std::string_view);         // the same for a class that is only known by its table
std::string WriteRecord(const TypeInfo&, const void*);
template <class T> bool Into(T& to, std::string_view text) { return ReadAny(valueType<T>, &to, text); }            // overwrites what the text names, keeps the rest
template <class T> std::optional<T> Read(std::string_view text) { T v{}; if (Into(v, text)) return v; return {}; }   // none: not a JSON object
template <class T> std::vector<T> ReadList(std::string_view text) { std::vector<T> v; Into(v, text); return v; }      // records, numbers or texts; empty when it is no array
template <class T> std::string Write(const T& v) { return WriteAny(valueType<T>, &v); }
}
}  // namespace engine
