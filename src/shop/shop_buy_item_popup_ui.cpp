#include "shop/shop_buy_item_popup_ui.h"

#include "app/task_manager.h"
#include "app/unity_android.h"
#include "home/shell/header_controller.h"
#include "net/item_manager.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "park/room/deco_decoration_manager.h"
#include "shop/popups/shop_bill.h"
#include "shop/shop_data_manager.h"
#include "shop/shop_order.h"
#include "shop/shop_view.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopBuyItemPopupUI, ShopBuyPopupBase)

using ShopView::Change;
using ShopView::ShowCount;

namespace {
bool CostsDiamonds(const ShopData& product) {
  return product.Type != ShopType::TRADE_SHOP &&
         (product.ItemCost == PurchaseType::DIAMOND || product.ItemCost == PurchaseType::COMPENSATION_DIAMOND);
}

bool CostsKiseki(const ShopData& product) {
  return product.Type == ShopType::TRADE_SHOP || product.ItemCost == PurchaseType::KISEKI;
}
}  // namespace

void ShopBuyItemPopupUI::OpenFor(Ref<Deco::DecorationData> record, Callback<void()> bought) {
  const ShopData* product =
      record->shop ? ShopDataManager::instance().GetShopData(ShopType::DECORATION_SHOP, record->shop->id) : nullptr;
  if (!product) {
    UnityAndroid::ShowToast("この商品は現在販売していません");
    return;
  }
  auto popup = PopUpManager::OpenPopUp<ShopBuyItemPopupUI>(PopUpManager::PopUpType::BuyItem);
  popup->decorationData = record;
  popup->Initialize(*product);
  popup->OkCallBack = {record, [record, bought](Ref<ShopBuyItemPopupUI>, std::int64_t owned) {
    DB::UserDecoration* row = TableManager<DB::UserDecoration>::Get(owned);
    if (!row) return Log::Error("no user_decoration " + std::to_string(owned));
    record->userDecoration = row;
    bought();
  }};
}

Task ShopBuyItemPopupUI::LoadAndSetSprite(Ref<Image> image, std::string path) {
  co_await UICommonUtility::LoadAndSetSprite(image, std::move(path));
}

void ShopBuyItemPopupUI::Initialize(const ShopData& product) {
  ShopBuyPopupBase::Initialize(product);
  const auto allowed = [this](int count) { return shopData.CanStillBuy(count) == BuyShopItemResult::SUCCESSFUL; };
  quantity.Begin({this, allowed}, {this, &ShopBuyItemPopupUI::updateCostNumText});
  ItemImage->GetObject().SetActive(true);
  HoldNumText->text = ShopView::OwnedText(product);

  for (auto& part : {DiamondCostImage, FreeDiamondGroup, PaidDiamondGroup}) part->SetActive(CostsDiamonds(product));
  for (auto& part : {KisekiCostImage, KisekiGroup}) part->SetActive(CostsKiseki(product));

  MinusBtnGo->clicked.Set({this, &ShopBuyItemPopupUI::OnMinusPurchaseNumBtnClicked});
  PlusBtnGo->clicked.Set({this, &ShopBuyItemPopupUI::OnPlusPurchaseNumBtnClicked});
  BuyBtn->clicked.Set({this, &ShopBuyItemPopupUI::OnBuyBtnClicked});
  ShopBtn->clicked.Set({this, &ShopBuyItemPopupUI::OnShopToBtn});
  updateCostNumText();
  OkCallBack = {};
}

void ShopBuyItemPopupUI::updateCostNumText() {
  const int cost = int(shopData.ItemCostNum) * quantity.Count();
  CostNumText->text = std::to_string(cost);

  BuyBtn->GetObject().SetActive(true);
  UICommonUtility::ShowHideButton(BuyBtn->GetObject(), true);
  ShopBtn->GetObject().SetActive(false);
  if (CostsDiamonds(shopData)) ShowDiamonds(cost);
  if (CostsKiseki(shopData)) ShowKiseki(cost);
  quantity.Show(PurchaseNumText, MinusBtnGo->GetObject(), PlusBtnGo->GetObject());
}

void ShopBuyItemPopupUI::ShowDiamonds(int cost) {
  const bool isShort = shopData.CanBuy(quantity.Count()) == BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  BuyBtn->GetObject().SetActive(!isShort);
  ShopBtn->GetObject().SetActive(isShort);
  ShopBill::ShowDiamonds(shopData.ItemCost, cost, FreeDiamondHoldNumText, PaidDiamondHoldNumText);
}

void ShopBuyItemPopupUI::ShowKiseki(int cost) {
  const bool isShort = shopData.Type != ShopType::TRADE_SHOP &&
                       shopData.CanBuy(quantity.Count()) == BuyShopItemResult::ITEM_COST_NOT_ENOUGH_ERROR;
  const int held = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  UICommonUtility::ShowHideButton(BuyBtn->GetObject(), !isShort);
  ShowCount(KisekiHoldNumText, isShort ? std::to_string(held) : Change(held, held - cost), isShort);
}

void ShopBuyItemPopupUI::OnMinusPurchaseNumBtnClicked() { quantity.Lower(); }

void ShopBuyItemPopupUI::OnPlusPurchaseNumBtnClicked() { quantity.Raise(); }

void ShopBuyItemPopupUI::OnShopToBtn() {
  Ref<HeaderController> header = HeaderController::instance();
  header->GetObject().SetActive(true);
  header->OnclickShop("");
}

void ShopBuyItemPopupUI::OnBuyBtnClicked() {
  if (!UICommonUtility::IsButtonOn(BuyBtn->GetObject())) return;
  BuyBtn->clicked.Clear();
  // A level of popups that is merely hidden would still count as open, and keep the back key.
  if (Ref<PopUpBase> level = GetObject().GetAbove<PopUpBase>())
    level->ClosePopUp();
  else if (Ref<AppFw::PanelBase> panel = GetObject().GetAbove<AppFw::PanelBase>())
    panel->Hide();
  TaskManager::StartCoroutine(Buy(this, shopData.ShopDataID, quantity.Count(), OkCallBack));
}

Task ShopBuyItemPopupUI::Buy(Ref<ShopBuyItemPopupUI> popup, std::int64_t shop, int count, Bought bought) {
  const auto onBuySuccessful = [=](std::int64_t added) {
    ShopDataManager::instance().OnBuyShopItemSuccessful(shop, count);
    Deco::DecorationManager::UpdateDecoList();
    bought(popup, added);
  };
  const auto onBuyFailure = [shop] { ShopDataManager::instance().OnBuyShopItemFailure(shop, 0); };
  co_await ShopOrder::Send(shop, count, {anyone, onBuySuccessful}, {anyone, onBuyFailure});
}
