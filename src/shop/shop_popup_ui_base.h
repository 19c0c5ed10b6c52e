#pragma once
#include "shop/shop_data.h"

namespace Deco {
class DecorationData;
}

// A popup about one product.
class ShopPopupUIBase : public Component {
 public:
  FIELDS()

  // Keeps a copy of the product.
  virtual void Initialize(const ShopData&);

  // For popups that lie in a panel of their own: closes that one too.
  virtual void OnCloseBtnClicked();

 protected:
  ShopData shopData;
};

// One that asks whether to buy it: picture, name, deadline and question.
class ShopBuyPopupBase : public ShopPopupUIBase {
 public:
  FIELDS(ItemImage, DeadlineText, DetailText01, DetailText02, ItemNameText)

  // The piece that is bought; set it before Initialize. Without one, the picture is that of the product's first thing.
  Ref<Deco::DecorationData> decorationData;

  void Initialize(const ShopData&) override;

 protected:
  // The question.
  virtual std::string getDetailTextString() const;

  // "3 → 5", or "3" when nothing is bought.
  virtual void setItemNum(Ref<Text>, int owned, int bought);

  Ref<Image> ItemImage;
  Ref<Text> DeadlineText;
  Ref<Text> DetailText01, DetailText02;  // the question: beside a deadline, and without one
  Ref<Text> ItemNameText;
};
