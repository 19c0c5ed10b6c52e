#pragma once
// Records in files that know whether they are whole.
#include <optional>

#include "engine/data/files.h"

namespace engine {
// One line that names class, shape and check sum, then the content.
std::string SealText(const TypeInfo&, std::string_view content);

// None: damaged, another class or an older shape.
std::optional<std::string_view> UnsealText(const TypeInfo&, std::string_view sealed);

std::string SealAny(const TypeInfo&, const void*);
bool UnsealAny(const TypeInfo&, void* to, std::string_view);

template <class T>
std::string Seal(const T& v) {
  return SealAny(TypeOf<T>(), &v);
}

template <class T>
std::optional<T> Unseal(std::string_view text) {
  T v{};
  if (UnsealAny(TypeOf<T>(), &v, text)) return v;
  return {};
}

template <class T>
bool SaveRecord(const std::string& path, const T& v) {
  return WriteFile(path, Seal(v), FileAccess::Private);
}

// None; a damaged file, another class or an older shape is deleted.
template <class T>
std::optional<T> LoadRecord(const std::string& path) {
  auto text = ReadFile(path);
  if (!text) return {};
  auto v = Unseal<T>(*text);
  if (!v) {
    Log::Error(path + " is damaged or from another version, and is removed");
    RemoveFile(path);
  }
  return v;
}
}  // namespace engine
