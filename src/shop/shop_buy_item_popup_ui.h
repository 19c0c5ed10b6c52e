#pragma once
#include "shop/shop_popup_ui_base.h"
#include "ui/quantity.h"

// Popup BuyItem: how many of a decoration shall be bought, what they cost and what will be left.
class ShopBuyItemPopupUI : public ShopBuyPopupBase {
 public:
  FIELDS(HoldNumText, KisekiCostImage, DiamondCostImage, CostNumText, KisekiGroup, KisekiHoldNumText, FreeDiamondGroup,
         FreeDiamondHoldNumText, PaidDiamondGroup, PaidDiamondHoldNumText, PurchaseNumText, MinusBtnGo, PlusBtnGo,
         BuyBtn, ShopBtn)
  using Bought = Callback<void(Ref<ShopBuyItemPopupUI>, std::int64_t ownedPiece)>;

  Bought OkCallBack;  // set it after Initialize, which clears it

  // Offers that piece. When it has been bought the record takes the row of the new piece, and `bought` runs.
  static void OpenFor(Ref<Deco::DecorationData>, Callback<void()> bought);

  // With a picture of the program.
  static Task LoadAndSetSprite(Ref<Image>, std::string path);

  void Initialize(const ShopData&) override;
  void OnMinusPurchaseNumBtnClicked();
  void OnPlusPurchaseNumBtnClicked();
  void OnBuyBtnClicked();

  // To the diamonds.
  void OnShopToBtn();

 private:
  void updateCostNumText();
  void ShowDiamonds(int cost);
  void ShowKiseki(int cost);
  static Task Buy(Ref<ShopBuyItemPopupUI>, std::int64_t shop, int count, Bought);

  Ref<Text> HoldNumText;
  Ref<Object> KisekiCostImage, DiamondCostImage;
  Ref<Text> CostNumText;
  Ref<Object> KisekiGroup, FreeDiamondGroup, PaidDiamondGroup;  // the balances, each with its text
  Ref<Text> KisekiHoldNumText, FreeDiamondHoldNumText, PaidDiamondHoldNumText;
  Ref<Text> PurchaseNumText;
  Ref<Button> MinusBtnGo, PlusBtnGo, BuyBtn, ShopBtn;
  Quantity quantity;
};
