#pragma once
#include <memory>

#include "app/engine.h"
#include "engine/data/record_markup.h"

// The part of CommonUtility that makes and copies things: XML files, plain pictures, components, objects by name.
namespace CommonUtility {
// Writes a record as XML. False: the old file is still there.
template <class T>
bool Save(const std::string& filePath, const T& record) {
  return WriteFile(filePath, WriteRecordMarkup(TypeOf<T>(), &record));
}

// None: missing, or damaged and now deleted.
template <class T>
std::optional<T> Load(const std::string& filePath) {
  T record{};
  auto text = ReadFile(filePath);
  if (text && ReadRecordMarkup(TypeOf<T>(), &record, filePath, std::move(*text))) return record;
  RemoveFile(filePath);
  return std::nullopt;
}

// All in one colour.
Shared<Texture> InitTexture2D(int width, int height, Colour colour);
Shared<Picture> InitSprite(int width, int height, Colour colour);

// Gives `to` the fields of `from`. None when the two are not of the same class.
template <class T>
Ref<T> GetCopyOf(Ref<T> to, Ref<T> from) {
  if (&to->GetType() != &from->GetType()) return {};
  CopyFields(to->GetType(), to.Get(), from.Get());
  return to;
}

// Adds a component that is like `model`.
template <class T>
Ref<T> AddComponent(Ref<Object> object, Ref<T> model) {
  return GetCopyOf(object->Add<T>(), model);
}

// A new record of the registered class with that name; none, with a log line, when there is no such record.
std::shared_ptr<void> NewTypeByName(std::string_view name);

// A copy of a template with its rectangle on its anchors.
Ref<Object> LoadPrefabAsImage(const std::string& path, Ref<Object> parent);

// The same a frame later, and as large as the parent if that is wanted.
TaskOf<Ref<Object>> LoadPrefabAsImageAsync_(std::string path, Ref<Object> parent, bool isSetToParentSize);

// What the names of bundles for this platform end in.
inline std::string GetBundleTypeByDevice() { return "_Android"; }
}  // namespace CommonUtility
