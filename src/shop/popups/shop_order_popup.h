#pragma once
#include "shop/shop_data.h"
#include "ui/quantity.h"

// A popup that buys with something that the player has: it chooses how many, and sends one request for one tap.
// It stays open; the shop's screen puts the result in its place.
class ShopOrderPopup : public Component {
 public:
  FIELDS(buyNumText, plusButton, minusyButton)

  void OnClickPlus();
  void OnClickMinus();

  // After the purchase, with the key of the row that it has added. Set it after the initialisation, which clears it.
  Callback<void(std::int64_t added)> OkCallBack;

 protected:
  // Starts over with one of that product. `bought` runs after the purchase.
  void Begin(const ShopData&, Callback<void()> bought);

  // Shows the number, and what follows from it.
  void UpdatePurchaseNum();

  virtual void ShowCost() = 0;

  // Sends the request, unless one is on its way.
  void Order();

  virtual void onBuySuccessful(int count, std::int64_t added);
  virtual void onBuyFailure();

  ShopData shopData;
  Quantity quantity;

 private:
  void OnStepped();

  Ref<Text> buyNumText;  // these three are absent where only one can be bought
  Ref<Object> plusButton, minusyButton;
  Callback<void()> buyAction;
  TaskHandle request;
};
