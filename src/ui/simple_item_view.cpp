#include "ui/simple_item_view.h"

#include "assets/asset_bundle_manager.h"

REGISTER(SimpleItemView, Component)

void SimpleItemView::Initialize(std::int64_t itemId, std::string number, std::string change) {
  Show(-1, itemId, number, change);
}

void SimpleItemView::Initialize(Utility::Const::ItemType type, std::int64_t id, std::string number) {
  Show(int(type), id, number, {});
}

void SimpleItemView::Show(int type, std::int64_t id, std::string number, std::string change) {
  if (type != type_ || id != id_) {
    if (type == -1)
      AssetBundleManager::GetItemSTexture(id, _itemRawImage);
    else
      AssetBundleManager::GetItemTextureForID(Utility::Const::ItemType(type), id, Utility::Const::Size::S,
                                              _itemRawImage);
  }
  type_ = type;
  id_ = id;
  if (_itemNumText) _itemNumText->text = number;
  if (_changeItemNumText) _changeItemNumText->text = change;
  SetActive(true);
}

void SimpleItemView::SetActive(bool active) {
  if (active == active_) return;
  active_ = active;
  GetObject().SetActive(active);
}
