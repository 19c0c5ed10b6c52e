#pragma once
// The small popups of ShopPopupPanel.
#include "shop/shop_popup_ui_base.h"

// Diamonds, with the player's paid ones before and after.
class ShopBuyDiamondPopupUI : public ShopBuyPopupBase {
 public:
  FIELDS(InfoText, CompensationNumText, NoCompensationNumText)
  void Initialize(const ShopData&) override;
  void OnBuyBtnClicked();

 private:
  std::string getDetailTextString() const override;

  Ref<Text> InfoText, CompensationNumText, NoCompensationNumText;
};

// One that tells how a purchase has ended.
class ShopCountPopupUI : public ShopPopupUIBase {
 public:
  FIELDS()
  using ShopPopupUIBase::Initialize;

  // number: how many were bought, or the error.
  virtual void Initialize(const ShopData&, int number) = 0;
};

// One product has been bought.
class ShopBuyResultPopupUI : public ShopCountPopupUI {
 public:
  FIELDS(DetailText, HoldNumText)
  using ShopCountPopupUI::Initialize;
  void Initialize(const ShopData&, int count) override;

 private:
  Ref<Text> DetailText, HoldNumText;
};

// A set has been bought: its contents.
class ShopBuySetResultPopupUI : public ShopCountPopupUI {
 public:
  FIELDS(ItemInfoScrollRect, ItemInfoTemplate)
  using ShopCountPopupUI::Initialize;
  void Initialize(const ShopData&, int count) override;

 private:
  Ref<ScrollView> ItemInfoScrollRect;
  Ref<Object> ItemInfoTemplate;
};

// The purchase has not been made.
class ShopBuyCancelPopupUI : public ShopCountPopupUI {
 public:
  FIELDS(ErrorCodeText)
  using ShopCountPopupUI::Initialize;
  void Initialize(const ShopData&, int error) override;

 private:
  Ref<Text> ErrorCodeText;
};

// What the first thing of a product is.
class ShopDetailItemPopupUI : public ShopPopupUIBase {
 public:
  FIELDS(ItemImage, HoldNumText, ItemNameText, ItemInfoText)
  void Initialize(const ShopData&) override;

 private:
  Ref<Image> ItemImage;
  Ref<Text> HoldNumText, ItemNameText, ItemInfoText;
};

// The same with the kind and the size of a decoration.
class ShopDetailDecorationPopupUI : public ShopDetailItemPopupUI {
 public:
  FIELDS(DecoTypeText, DecoSizeText)
  void Initialize(const ShopData&) override;

 private:
  Ref<Text> DecoTypeText, DecoSizeText;
};

// What a set holds.
class ShopDetailItemSetPopupUI : public ShopPopupUIBase {
 public:
  FIELDS(ShopItemNameText, ShopItemInfoText, ItemImage, HoldNumText, ItemInfoScrollRect, ItemInfoTemplate)
  void Initialize(const ShopData&) override;

 private:
  Ref<Text> ShopItemNameText, ShopItemInfoText, HoldNumText;
  Ref<Image> ItemImage;
  Ref<ScrollView> ItemInfoScrollRect;
  Ref<Object> ItemInfoTemplate;
};
