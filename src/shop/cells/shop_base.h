#pragma once
#include "shop/shop_data.h"
class ShopCellParts;

// The cell of one product in a tab of the shop. It shows the product as it was when it was initialised.
class ShopBase : public Component {
 public:
  FIELDS()

  // Starts to buy a product of the store; false when that is refused.
  using StartPurchase = Callback<bool(const std::string& productID)>;

  // The last two are for products that cost real money.
  virtual void Initialize(const ShopData&, StartPurchase purchaseCallback = {}, const Product* product = nullptr);

  // The details of what it grants.
  void OnClickInfoButton();

  bool IsSoldOut() const { return shopData.IsSoldOut(); }

  // It can be bought any number of times.
  bool IsNoneMasterButLimit() const { return !shopData.Left(); }

  // Sold out by the player's purchases as the data store has them now, however old the cell is.
  bool IsSoldOutCheck() const;

  const ShopData& Shown() const { return shopData; }

 protected:
  void SetFrameFlag();
  void SetSalePriceNumColor();
  void SetDiatext();

  // "×10" beside the picture, when one purchase brings several.
  void ShowAmount();

  void GoodDealIconSetting();

  // The warning when no more of it can be held, else what is left of a limit.
  void SetBuyPossibleIcon(int remaining);

  // The stamp, or else the badge.
  void ShowSoldOut(bool isSoldOut);

  // Covers the cell while the park's rank is too low.
  void RankLimit();

  void SetBlackImageEnable(bool on);

  // It takes taps only while it is on and the cell is not covered. Off, it says "bought" or "buy".
  void ShowButton(Ref<Object> button, bool on, bool isBought, Callback<void()> tapped);

  ShopData shopData;
  Ref<ShopCellParts> parts;
  bool isLimitParkRank = false;
};
