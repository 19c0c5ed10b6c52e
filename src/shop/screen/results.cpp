// ShopPanel: what follows a purchase. One with real money is reported when the player confirms it, before the store has
// charged anything: its result waits for the purchaser's word about that very product.
#include <fmt/format.h>

#include "app/task_manager.h"
#include "home/account/name_error.h"
#include "home/shell/header_controller.h"
#include "rewards/receive_prize_util.h"
#include "shop/popups/result_popups.h"
#include "shop/purchaser.h"
#include "shop/screen/shop_panel.h"
#include "shop/shop_order.h"
#include "ui/pop_up_manager.h"

using Type = PopUpManager::PopUpType;

// ---- the store ----
void ShopPanel::ListenToStore() {
  const Ref<Purchase::Purchaser> purchaser = Purchase::Purchaser::Instance();
  purchaser->OnPurchaseEnd = {this, &ShopPanel::OnPurchaseEnd};
  purchaser->OnPurchaseCancel = {this, &ShopPanel::callback_OnCancel};
}

bool ShopPanel::StartPurchase(const std::string& productID) {
  if (Purchase::Purchaser::Instance()->PurchaseButtonClick(productID)) return true;
  resultTask.Stop();
  waiting.reset();
  PopUpManager::OpenPopUp<NameError>(Type::NameError)->PurchaseRefusedError();
  return false;
}

void ShopPanel::OnPurchaseEnd(const Product& product) {
  Log::Debug("OnPurchaseEnd");
  if (waiting && waiting->productID == product.id) {
    waiting->isEnd = true;
    return;
  }
  ShopDataManager::instance().ResetShopData();
  Refresh();
}

void ShopPanel::callback_OnCancel(int error) {
  if (waiting) waiting->isCancel = true;
  if (error == 0 || error == Purchase::Purchaser::errorCode_Cansel)
    PopUpManager::ReplacePopUp<NameError>(Type::NameError)->PurchaseCancelError();
}

// ---- results ----
void ShopPanel::onReceiveShopCallback(ShopDataManager::ShopOperation operation, const ShopData& product, int count) {
  if (operation == ShopDataManager::ShopOperation::BUY_FAILURE) {
    if (count != 0) Refresh();  // refused by the server: the catalogue is a new one
    return;
  }
  resultTask.Stop();
  waiting.reset();
  resultTask = TaskManager::StartCoroutine(onBuySuccessful(product, count));
}

Task ShopPanel::onBuySuccessful(ShopData product, int count) {
  const bool costsMoney = product.Type == ShopType::DIAMOND_SHOP ||
                          (product.Type == ShopType::SPECIAL_SHOP && product.ItemCost == PurchaseType::REAL_MONEY);
  if (costsMoney)
    co_await coroutine_DiamondResult(product, count);
  else if (product.Type == ShopType::TRADE_SHOP)
    ShowTradeResult(product, count);
  else if (product.Type == ShopType::INVALID)
    Log::Error(fmt::format(" --- 存在しないタイプ --- = {}", ToText(product.Type)));
  else
    ShowBuyResult(product, count);
  Refresh();
}

Task ShopPanel::coroutine_DiamondResult(ShopData product, int count) {
  waiting = Waiting{product.purchasCode};
  co_await Until([this] { return waiting->isEnd || waiting->isCancel; });
  if (!std::exchange(waiting, std::nullopt)->isEnd) co_return;
  ShopDataManager::instance().ResetShopData();
  ShowBuyResult(product, count);
}

void ShopPanel::ShowBuyResult(const ShopData& product, int count) {
  if (product.IsSet() && product.Type != ShopType::DECORATION_SHOP)
    PopUpManager::ReplacePopUp<PopUpShopBuySetItemResult>(Type::ShopBuySetItemResult)->Initialize(product, count);
  else
    PopUpManager::ReplacePopUp<PopUpShopBuyResult>(Type::ShopBuyResult)->Initialize(product, count);
}

void ShopPanel::ShowTradeResult(const ShopData& product, int count) {
  const Ref<ReceivePrizeUtil> extras = ShopOrder::Extras();
  PopUpManager::ReplacePopUp<PopUpShopBuyResult>(Type::ShopTradeResult, {extras, [extras] {
    extras->OpenPopups();
  }})->TradeInitialize(product, count);
}

void ShopPanel::Refresh() {
  HeaderController::SetUserInfoUI();
  const Ref<ScrollView> list = currentShopType == ShopType::DECORATION_SHOP ? DecoShopScrollRect
                               : currentShopType == ShopType::SPECIAL_SHOP  ? SpecialShopScrollRect
                                                                            : OtherShopScrollRect;
  const Vec2 place = list->Position();
  initializeUI();
  list->SetPosition(place);
}
