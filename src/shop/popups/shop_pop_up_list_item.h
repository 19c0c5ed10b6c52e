#pragma once
#include "shop/shop_data.h"

// One line in the list of what a product holds.
class ShopPopUpListItem : public Component {
 public:
  FIELDS(ShopItemNameText)

  // "・ダイヤ×50" for the thing at that index.
  void SetListItem(const ShopData&, int index);

  void SetDailyService(const ShopData& data, int index) { SetListItem(data, index); }

  // Any words, wrapped, from the top left.
  void SetText(std::string text);

  // Of the words as they are drawn.
  float GetWidth() const;
  float GetHeight() const;

  // Of both the text and the row.
  void SetWidth(float width);
  void SetHeight(float height);

 private:
  Vec2 DrawnSize() const;

  Ref<Text> ShopItemNameText;
};
