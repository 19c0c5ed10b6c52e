// What the framework offers beside bundles: built-in resources as assets, and a page of information.
#include <stdexcept>

#include "assetfw/state.h"

namespace Brisklet {
static Ref<Asset> BuiltIn(const std::string& path) {
  if (Templates::Exists(path)) {
    Ref<TemplateAsset> asset = new TemplateAsset;
    asset->root = Templates::Read(("<use template=\"" + path + "\"/>").c_str(), path);
    return asset;
  }
  Shared<Picture> picture = Picture::Find(path);
  if (!picture) return {};
  Ref<PictureAsset> asset = new PictureAsset;
  asset->picture = picture;
  return asset;
}

static Task LoadBuiltIn(std::string path, Callback<void(std::string, Ref<Asset>)> succeeded, LoadFailed failed,
                        AssetType type) {
  co_await NextFrame();
  const Ref<Asset> asset = BuiltIn(path);
  if (!asset) co_return failed(path, AssetBundleLoadError::NotContained, NotContainedText(path), {});
  if (type.fits(*asset)) co_return succeeded(path, asset);
  Resources_Unload(asset);
  failed(path, AssetBundleLoadError::NullAssetFound,
         "loaded assetName:" + path + " type:" + type.name +
             " is null. maybe type does not matched. please check asset type and that bundle contains this asset.",
         {});
}

void Resources_LoadAsset(std::string path, Callback<void(std::string, Ref<Asset>)> succeeded, LoadFailed failed,
                         AssetType type) {
  Commit(LoadBuiltIn(std::move(path), std::move(succeeded), std::move(failed), type));
}

void Resources_Unload(Ref<Asset> asset) {
  if (asset) Destroy(*asset);
}

void Info_Show(Ref<Object> scrollView, std::string url, std::string viewName) {
  Ref<Object> content = scrollView->FindBelow("Content");
  if (!content) throw std::invalid_argument("the scroll view needs a \"Content\" object");
  Ref<WebView> view = Object::Create(std::move(viewName), content)->Add<WebView>();
  for (auto& [name, value] : GetHooks().httpRequestHeaderDelegate("GET", url, {}, "")) view->SetHeader(name, value);

  const Rect& rect = *scrollView->Get<Rect>();
  const Vec2 size = rect.Size();
  const Vec3 low = rect.ToScreen({-rect.at.pivot.x * size.x, -rect.at.pivot.y * size.y});
  const Vec3 high = rect.ToScreen({(1 - rect.at.pivot.x) * size.x, (1 - rect.at.pivot.y) * size.y});
  view->SetMargins(int(low.x), Screen::Size().y - int(high.y), Screen::Size().x - int(high.x), int(low.y));
  view->Load(std::move(url));
  view->SetVisible(true);
}
}  // namespace Brisklet
