#include "ui/showing.h"

#include "app/texts.h"
#include "assets/asset_bundle_manager.h"

bool NameHas(Ref<Object> object, std::string_view word) { return Contains(object->name, word); }

void ShowOnly(const std::vector<Ref<Object>>& objects, int index) {
  for (int i = 0; i < std::ssize(objects); ++i)
    if (objects[i]) objects[i]->SetActive(i == index);
}

void ShowOnly(const std::vector<Ref<Object>>& objects, Ref<Object> shown) {
  for (const Ref<Object>& object : objects) object->SetActive(object == shown);
}

Ref<Object> ShowOnlyChild(Ref<Object> parent, int index) {
  if (!parent) return {};
  for (int i = 0; i < parent->ChildCount(); ++i) parent->Child(i)->SetActive(i == index);
  return index >= 0 && index < parent->ChildCount() ? parent->Child(index) : Ref<Object>();
}

void ShowWhenLoaded(Ref<Image> image, const std::string& path) {
  image->SetEnabled(false);
  AssetBundleManager::GetTexture(path, image, {image, [image] { image->SetEnabled(true); }});
}

Task UntilShown(Ref<Object> object) {
  co_await Until([object] { return object->ActiveInTree(); });
}

Task UntilHidden(Ref<Object> object) {
  co_await Until([object] { return !object || !object->ActiveInTree(); });
}
