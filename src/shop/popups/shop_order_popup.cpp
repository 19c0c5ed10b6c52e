#include "shop/popups/shop_order_popup.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "shop/shop_data_manager.h"
#include "shop/shop_order.h"
#include "ui/button_extention.h"

REGISTER(ShopOrderPopup, Component)

static void BindStep(Ref<Object> button, Callback<void()> step) {
  if (!button) return;
  button->Get<ButtonExtention>()->clicked.Set(step);
  button->Get<ButtonExtention>()->onLongPress.Set(step);
}

void ShopOrderPopup::Begin(const ShopData& product, Callback<void()> bought) {
  shopData = product;
  buyAction = bought;
  const auto allowed = [this](int count) { return shopData.CanStillBuy(count) == BuyShopItemResult::SUCCESSFUL; };
  quantity.Begin({this, allowed}, {this, &ShopOrderPopup::OnStepped});
  OkCallBack = {};
  BindStep(plusButton, {this, &ShopOrderPopup::OnClickPlus});
  BindStep(minusyButton, {this, &ShopOrderPopup::OnClickMinus});
}

void ShopOrderPopup::UpdatePurchaseNum() {
  ShowCost();
  if (buyNumText) quantity.Show(buyNumText, minusyButton, plusButton);
}

void ShopOrderPopup::OnClickPlus() {
  if (!quantity.Raise()) Log::Debug("--- return ---");
}

void ShopOrderPopup::OnClickMinus() { quantity.Lower(); }

void ShopOrderPopup::OnStepped() {
  UpdatePurchaseNum();
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0009_Tab");
}

void ShopOrderPopup::Order() {
  if (request.Running()) return;
  Log::Debug(fmt::format("shop {}, num {}", shopData.ShopDataID, quantity.Count()));
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  const auto bought = [this, count = quantity.Count()](std::int64_t added) { onBuySuccessful(count, added); };
  request = TaskManager::StartCoroutine(
      ShopOrder::Send(shopData.ShopDataID, quantity.Count(), {this, bought}, {this, &ShopOrderPopup::onBuyFailure}));
}

void ShopOrderPopup::onBuySuccessful(int count, std::int64_t added) {
  ShopDataManager::instance().OnBuyShopItemSuccessful(shopData.ShopDataID, count);
  buyAction();
  OkCallBack(added);
}

void ShopOrderPopup::onBuyFailure() { ShopDataManager::instance().OnBuyShopItemFailure(shopData.ShopDataID, 0); }
