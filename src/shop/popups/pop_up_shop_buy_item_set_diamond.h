#pragma once
#include "shop/popups/shop_order_popup.h"

// Popup ShopBuyItemSetDiamond: one set for diamonds, with the list of what it holds. A ShopBill stands beside it.
class PopUpShopBuyItemSetDiamond : public ShopOrderPopup {
 public:
  FIELDS(ItemNameText, descriptionText, rawTexTure, scrollRoot, deadlineText)

  void InitializeSetItemUI(const ShopData&);

  void OnckickBuyButton() { Order(); }

  // No animator, another state, or that part of the state has been played.
  static bool IsEnd(Ref<Animator>, std::string_view state, float endRatio);

 private:
  Task ListWhenOpened();
  void ShowCost() override;
  void onBuySuccessful(int count, std::int64_t added) override;
  void onBuyFailure() override;

  Ref<Text> ItemNameText, descriptionText, deadlineText;
  Ref<Image> rawTexTure;
  Ref<ScrollView> scrollRoot;
};
