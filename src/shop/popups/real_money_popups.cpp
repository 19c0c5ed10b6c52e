#include "shop/popups/real_money_popups.h"

#include <fmt/format.h>

#include "shop/popups/shop_payment.h"
#include "shop/shop_view.h"
#include "ui/change_text.h"

REGISTER(PopUpShopBuyDiamond, Component)
REGISTER(PopUpShopBuyItemSet, Component)
REGISTER(PopUpShopBuyDailyService, PopUpShopDetailsDailyService)

void PopUpShopBuyDiamond::Initialize(const ShopData& product, Callback<bool()> action) {
  ItemNameText->text = product.ItemName;
  descriptionText->text = product.ItemInfo;
  ShopView::LoadSetPicture(product, rawTexTure);
  Get<ShopPayment>()->Offer(product, action, [](int balance, int added) {
    return added == 0 ? std::to_string(balance) : fmt::format("{} → <color=#00a0e9>{}", balance, balance + added);
  });
}

void PopUpShopBuyItemSet::Initialize(const ShopData& product, Callback<bool()> action) {
  ItemNameText->text = product.ItemName;
  descriptionText->text = product.ItemInfo;
  ShopView::LoadSetPicture(product, rawTexTure);
  ShopView::ListContents(scrollRoot, product, scrollParts);
  Get<ShopPayment>()->Offer(product, action, [](int balance, int added) {
    return added == 0 ? ShopView::Change(balance, balance) : ChangeText(balance, balance + added);
  });
}

void PopUpShopBuyDailyService::Initialize(const ShopData& product, Callback<bool()> action) {
  PopUpShopDetailsDailyService::Initialize(product);
  Get<ShopPayment>()->Offer(product, action, [](int balance, int added) {
    return added == 0 ? std::to_string(balance)
                      : fmt::format("{} →  <color=#00a0e9>{}</color>", balance, balance + added);
  });
}
