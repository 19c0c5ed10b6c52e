#include "app/common_objects.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace CommonUtility {
Shared<Texture> InitTexture2D(int width, int height, Colour colour) {
  auto byte = [](float part) { return std::uint8_t(std::lrint(std::clamp(part, 0.f, 1.f) * 255)); };
  const Vec2i size{std::max(width, 1), std::max(height, 1)};
  const std::array<std::uint8_t, 4> texel{byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
  const std::vector texels(std::size_t(size.x) * std::size_t(size.y), texel);
  Shared<Texture> texture = new Texture;
  texture->Set(size, texels.data());
  return texture;
}

Shared<Picture> InitSprite(int width, int height, Colour colour) {
  return Picture::From(InitTexture2D(width, height, colour));
}

std::shared_ptr<void> NewTypeByName(std::string_view name) {
  const TypeInfo* type = TypeInfo::Find(name);
  if (type && type->create && !type->entity) return {type->create(), type->destroy};
  Log::Error("no record is named " + std::string(name));
  return {};
}

static Ref<Object> Switched(Ref<Object> copy, bool on) {
  if (copy) copy->SetActive(on);
  return copy;
}

Ref<Object> LoadPrefab(const std::string& path) {
  const Ref<Object> original = LoadAsset<Object>(path);
  return original ? Copy(original) : original;
}

Ref<Object> LoadPrefab(Ref<Object> original, Vec3 position, Quat rotation) {
  const Ref<Object> copy = Copy(original);
  copy->SetWorld({position, rotation, copy->World().scale});
  return copy;
}

Ref<Object> LoadPrefab(const std::string& path, Vec3 position, Quat rotation) {
  return LoadPrefab(Templates::Get(path), position, rotation);
}

Ref<Object> LoadPrefab(Ref<Object> original, Ref<Object> parent) { return Copy(original, parent, Keep::Nothing); }

Ref<Object> LoadPrefab(const std::string& path, Ref<Object> parent) { return LoadPrefab(Templates::Get(path), parent); }

TaskOf<Ref<Object>> LoadPrefabAsync_(std::string path, Ref<Object> parent) {
  co_await NextFrame();
  co_return parent ? LoadPrefab(path, parent) : parent;
}

TaskOf<Ref<Object>> LoadPrefabAsync_(std::string path, bool setToActive) {
  co_await NextFrame();
  co_return Switched(LoadPrefab(path), setToActive);
}

TaskOf<Ref<Object>> LoadPrefabAsync_2(std::string path, Ref<Object> parent) {
  const Ref<TemplateAsset> asset = co_await LoadScriptObjectAsync<TemplateAsset>(std::move(path));
  co_return asset&& parent ? LoadPrefab(asset->root, parent) : Ref<Object>();
}

TaskOf<Ref<Object>> LoadPrefabAsync_2(std::string path, bool setToActive) {
  co_return Switched(co_await AssetBundleManager::LoadObject(std::move(path)), setToActive);
}

void LoadTextAsset(std::string path, Callback<void(Ref<TextAsset>)> done) {
  AssetBundleManager::GetObject<TextAsset>(std::move(path), std::move(done));
}

Ref<Object> LoadPrefabAsImage(const std::string& path, Ref<Object> parent) {
  Ref<Object> copy = Copy(Templates::Get(path), parent, Keep::Local);
  copy->GetOrAdd<Rect>()->pos = {};
  return copy;
}

TaskOf<Ref<Object>> LoadPrefabAsImageAsync_(std::string path, Ref<Object> parent, bool isSetToParentSize) {
  co_await NextFrame();
  if (!parent) co_return Ref<Object>();
  Ref<Object> copy = LoadPrefabAsImage(path, parent);
  if (isSetToParentSize) copy->Get<Rect>()->size = parent->Get<Rect>()->Size();
  co_return copy;
}
}  // namespace CommonUtility
