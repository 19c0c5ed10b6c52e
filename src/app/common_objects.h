#pragma once
#include <memory>

#include "app/engine.h"
#include "assets/asset_bundle_manager.h"
#include "engine/data/record_markup.h"

// The part of CommonUtility that makes and copies things: XML files, plain pictures, components, templates, assets.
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

template <class T>
Ref<T> GetOrAddComponent(Ref<Object> object) {
  return object->GetOrAdd<T>();
}

// What players read for a member of an enumeration: its Label, else its name.
template <class Enumeration>
std::string GetDescription(Enumeration value) {
  if constexpr (requires { Label(value); })
    return Label(value);
  else
    return ToText(value);
}

// ---- what ships with the program ------------------------------------------------------------------------------------
// A template (Object) or a Picture; none when there is no such file.
template <class T>
auto LoadAsset(const std::string& path) {
  if constexpr (std::is_same_v<T, Object>)
    return Templates::Exists(path) ? Templates::Get(path) : Ref<Object>();
  else
    return T::Find(path);
}

// The same a frame later.
template <class T>
TaskOf<decltype(LoadAsset<T>(""))> LoadAssetAsync_(std::string path) {
  co_await NextFrame();
  co_return LoadAsset<T>(path);
}

// A copy of a template, as its file has it; none when there is no such file.
Ref<Object> LoadPrefab(const std::string& path);

// At a place in the world.
Ref<Object> LoadPrefab(Ref<Object> original, Vec3 position, Quat rotation);
Ref<Object> LoadPrefab(const std::string& path, Vec3 position, Quat rotation);

// At the parent's origin, neither turned nor scaled.
Ref<Object> LoadPrefab(Ref<Object> original, Ref<Object> parent);
Ref<Object> LoadPrefab(const std::string& path, Ref<Object> parent);

template <class T>
Ref<T> LoadPrefab(const std::string& path, Ref<Object> parent) {
  return LoadPrefab(path, parent)->Get<T>();
}

template <class T>
Ref<T> LoadPrefab(Ref<Object> original, bool isActivated, Ref<Object> parent) {
  const Ref<Object> copy = LoadPrefab(original, parent);
  copy->SetActive(isActivated);
  return copy->Get<T>();
}

// A frame later. None when the parent has gone meanwhile.
TaskOf<Ref<Object>> LoadPrefabAsync_(std::string path, Ref<Object> parent);

// A frame later and without a parent, switched on or off.
TaskOf<Ref<Object>> LoadPrefabAsync_(std::string path, bool setToActive);

// A copy of a template with its rectangle on its anchors.
Ref<Object> LoadPrefabAsImage(const std::string& path, Ref<Object> parent);

// The same a frame later, and as large as the parent if that is wanted.
TaskOf<Ref<Object>> LoadPrefabAsImageAsync_(std::string path, Ref<Object> parent, bool isSetToParentSize);

// ---- what comes in bundles; none when the load fails ----------------------------------------------------------------
TaskOf<Ref<Object>> LoadPrefabAsync_2(std::string path, Ref<Object> parent);
TaskOf<Ref<Object>> LoadPrefabAsync_2(std::string path, bool setToActive);

template <class T>
TaskOf<Ref<T>> LoadScriptObjectAsync(std::string path) {
  co_return Ref<T>(dynamic_cast<T*>((co_await AssetBundleManager::LoadAny(std::move(path))).Get()));
}

// This one stays silent then.
void LoadTextAsset(std::string path, Callback<void(Ref<TextAsset>)> done);

// What the names of bundles for this platform end in.
inline std::string GetBundleTypeByDevice() { return "_Android"; }
}  // namespace CommonUtility
