#pragma once
#include "shop/popups/shop_order_popup.h"

// One set, with the list of what it holds. Popup ShopBuyItemSet sells it for real money and has a ShopPayment beside
// it; popup ShopBuyItemSetDiamond sells it for diamonds and has a ShopBill.
class PopUpShopBuyItemSet : public ShopOrderPopup {
 public:
  FIELDS(ItemNameText, descriptionText, rawTexTure, scrollRoot, scrollParts, deadlineText)

  // For real money. action: starts the purchase in the store; false when that is refused.
  void Initialize(const ShopData&, Callback<bool()> action);

  // For diamonds.
  void InitializeSetItemUI(const ShopData&);

  void OnckickBuyButton() { Order(); }

  // No animator, another state, or that part of the state has been played.
  static bool IsEnd(Ref<Animator>, std::string_view state, float endRatio);

 private:
  void Describe();
  Task ListWhenOpened();
  void ShowCost() override;
  void onBuySuccessful(int count, std::int64_t added) override;
  void onBuyFailure() override;

  Ref<Text> ItemNameText, descriptionText;
  Ref<Text> deadlineText;  // for diamonds only
  Ref<Image> rawTexTure;
  Ref<ScrollView> scrollRoot;
  std::vector<Ref<Object>> scrollParts;  // copied to the top of the list
};
