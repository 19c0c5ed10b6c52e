#pragma once
#include "shop/shop_data.h"

// What every confirmation of a purchase with real money has, bound once in "Prefabs/Shop/Payment": the question with
// the price, the player's diamonds, and the button that takes one tap.
class ShopPayment : public Component {
 public:
  FIELDS(buyButton, CompensationNumText, NoCompensationNumText, DetailText01, DetailText02)

  // How a popup writes a balance and what the product adds to it.
  using BalanceText = std::string (*)(int balance, int added);

  // action: starts the purchase in the store; false when that is refused.
  void Offer(const ShopData&, Callback<bool()> action, BalanceText);

 private:
  void OnConfirm();

  Ref<Button> buyButton;
  Ref<Text> CompensationNumText, NoCompensationNumText;  // paid and free diamonds
  Ref<Text> DetailText01;                                // the question
  Ref<Object> DetailText02;                              // in its place: "LimitedPeriodText" and the question, "Text"
  ShopData shopData;
  Callback<bool()> buyAction;
  bool isPurchase = false;
};
