#pragma once
#include "shop/shop_data.h"

// The lower half of a popup that sells for diamonds or kiseki, bound once in "Prefabs/Shop/Bill": the price, the
// balances that it touches, and the button that buys or leads to more diamonds.
class ShopBill : public Component {
 public:
  FIELDS(priceNumText, consumeDiaIcon, consumeKisekiIcon, freeDiamondHoldNumText, paidDiamondHoldNumText,
         kisekiHoldNumText, warningText, buyButton, shopButton)

  // highlights: the balance afterwards is blue, and one that stays is written once.
  void Show(const ShopData&, int buyNum, bool highlights, Callback<void()> buy);

  // Closes all popups and shows the diamond tab.
  void OnClickGoToShop();

 private:
  void ShowFreeFirst(std::int64_t cost, bool highlights);
  void ShowPaidOnly(std::int64_t cost);
  void ShowKiseki(std::int64_t cost);

  Ref<Text> priceNumText;
  Ref<Object> consumeDiaIcon, consumeKisekiIcon;
  Ref<Text> freeDiamondHoldNumText, paidDiamondHoldNumText, kisekiHoldNumText;  // each in a row of its own
  Ref<Text> warningText;                                                        // why it cannot be bought
  Ref<Object> buyButton, shopButton;
};
