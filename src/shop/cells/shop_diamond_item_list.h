#pragma once
#include "shop/cells/shop_base.h"

// The cell of a product that costs real money. Its button leads through the date of birth, the monthly cap and the
// server's check to the confirmation.
class ShopDiamondItemList : public ShopBase {
 public:
  FIELDS(BuyBtnGo, diamondImage)

  void Initialize(const ShopData&, StartPurchase, const Product*) override;

  // Yen a month for somebody born on "2008-6-15"; 0 when that is no date.
  static int GetPurchaseLimit(const std::string& dateBirth);

 private:
  void ShowPeriod();
  void ShowRunningService();
  void OnBuy();
  void OnChecked(bool isEnabled);
  void OpenConfirmation();

  Ref<Object> BuyBtnGo;
  Ref<Image> diamondImage;
  StartPurchase purchaseCallback;
  std::string productID;
  TaskHandle check;
};
