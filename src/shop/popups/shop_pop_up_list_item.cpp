#include "shop/popups/shop_pop_up_list_item.h"

#include "shop/shop_view.h"

REGISTER(ShopPopUpListItem, Component)

void ShopPopUpListItem::SetListItem(const ShopData& data, int index) {
  ShopItemNameText->text = ShopView::ContentsLine(data.TargetObject.ObjectDataList.at(index));
}

void ShopPopUpListItem::SetText(std::string text) {
  ShopItemNameText->text = std::move(text);
  ShopItemNameText->wrap = true;
  Anchors::Parse("top-left", ShopItemNameText->Get<Rect>()->at);
}

Vec2 ShopPopUpListItem::DrawnSize() const {
  return ShopItemNameText->Preferred(ShopItemNameText->wrap ? ShopItemNameText->Get<Rect>()->Size().x : 0);
}

float ShopPopUpListItem::GetWidth() const { return DrawnSize().x; }

float ShopPopUpListItem::GetHeight() const { return DrawnSize().y; }

void ShopPopUpListItem::SetWidth(float width) {
  ShopItemNameText->Get<Rect>()->size.x = width;
  Get<Rect>()->size.x = width;
}

void ShopPopUpListItem::SetHeight(float height) {
  ShopItemNameText->Get<Rect>()->size.y = height;
  Get<Rect>()->size.y = height;
}
