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

  // What a price leaves of the free and the paid diamonds. Free ones are spent first, unless only paid ones count; a
  // balance that is not enough stands there alone, in red.
  static void ShowDiamonds(PurchaseType currency, std::int64_t cost, Ref<Text> freeText, Ref<Text> paidText,
                           bool highlights = false);

 private:
  void ShowKiseki(std::int64_t cost);

  Ref<Text> priceNumText;
  Ref<Object> consumeDiaIcon, consumeKisekiIcon;
  Ref<Text> freeDiamondHoldNumText, paidDiamondHoldNumText, kisekiHoldNumText;  // each in a row of its own
  Ref<Text> warningText;                                                        // why it cannot be bought
  Ref<Object> buyButton, shopButton;
};
