#include "shop/popups/shop_order_popup.h"

#include <fmt/format.h>

#include "app/task_manager.h"
#include "assets/audio_manager.h"
#include "net/api_manager.h"
#include "net/records/replies.h"
#include "shop/shop_data_manager.h"
#include "ui/button_extention.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopOrderPopup, Component)

static void BindStep(Ref<Object> button, Callback<void()> step) {
  if (!button) return;
  button->Get<ButtonExtention>()->clicked.Set(step);
  button->Get<ButtonExtention>()->onLongPress.Set(step);
}

void ShopOrderPopup::Begin(const ShopData& product, Callback<void()> bought) {
  shopData = product;
  buyAction = bought;
  buyNum = 1;
  OkCallBack = {};
  BindStep(plusButton, {this, &ShopOrderPopup::OnClickPlus});
  BindStep(minusyButton, {this, &ShopOrderPopup::OnClickMinus});
}

void ShopOrderPopup::UpdatePurchaseNum() {
  ShowCost();
  if (!buyNumText) return;
  buyNumText->text = std::to_string(buyNum);
  UICommonUtility::ShowHideButton(minusyButton, buyNum > 1);
  UICommonUtility::ShowHideButton(plusButton, CanBuyOneMore());
}

bool ShopOrderPopup::CanBuyOneMore() const { return shopData.CanStillBuy(buyNum + 1) == BuyShopItemResult::SUCCESSFUL; }

void ShopOrderPopup::OnClickPlus() {
  if (!CanBuyOneMore()) return Log::Debug("--- return ---");
  Step(1);
}

void ShopOrderPopup::OnClickMinus() {
  if (buyNum > 1) Step(-1);
}

void ShopOrderPopup::Step(int by) {
  buyNum += by;
  UpdatePurchaseNum();
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0009_Tab");
}

void ShopOrderPopup::Order() {
  if (request.Running()) return;
  Log::Debug(fmt::format("shop {}, num {}", shopData.ShopDataID, buyNum));
  AudioManager::PlayOnRom("Sound_OnROM", "SE_00CMN_0005_Button");
  const auto done = [this, count = buyNum](std::optional<API::BuyDecorationResult> reply) {
    onBuySuccessful(count, reply ? reply->added_pk : 0);
  };
  request = TaskManager::StartCoroutine(
      APIManager::Get<API::BuyDecorationResult>("shop/purchase", {this, done}, {this, &ShopOrderPopup::onBuyFailure},
                                                {{"shop_id", shopData.ShopDataID}, {"num", buyNum}}));
}

void ShopOrderPopup::onBuySuccessful(int count, std::int64_t added) {
  ShopDataManager::instance().OnBuyShopItemSuccessful(shopData.ShopDataID, count);
  buyAction();
  OkCallBack(added);
}

void ShopOrderPopup::onBuyFailure() { ShopDataManager::instance().OnBuyShopItemFailure(shopData.ShopDataID, 0); }
