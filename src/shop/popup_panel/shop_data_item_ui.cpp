#include "shop/popup_panel/shop_data_item_ui.h"

#include <fmt/format.h>
#include <algorithm>

#include "shop/cells/shop_cell_parts.h"
#include "shop/popup_panel/shop_popup_panel.h"
#include "shop/screen/shop_panel.h"
#include "shop/shop_view.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopDataItemUI, Component, OnBuyBtnClicked, OnTradeBtnClicked, OnItemSetInfoBtnClicked)

void ShopDataItemUI::Initialize(Ref<ShopPanel> screen, const ShopData& product) {
  shopPanel = screen;
  shopData = product;
  parts = Get<ShopCellParts>();
  ShowPictureAndName();
  parts->ShowEnd(shopData.EndTime);
  parts->ShowCurrency(shopData.ItemCost);
  parts->ShowPrice(shopData.ItemCostNum, shopData.DealType != BestDealType::NONE);
  const ObjectType kind = shopData.First().Type;
  const bool hasDetails = kind == ObjectType::ITEM || kind == ObjectType::DECORATION;
  parts->InfoBtnGo->SetActive(shopData.IsSet() || (shopData.Type == ShopType::TRADE_SHOP && hasDetails));
  ShowAvailability();
  ShowBadge();
}

void ShopDataItemUI::ShowPictureAndName() {
  const bool isDiamonds = shopData.Type == ShopType::DIAMOND_SHOP;
  const bool hasCard = std::ranges::count(shopData.TargetObject.ObjectDataList, ObjectType::HERO_CARD,
                                          &ObjectInfo::ObjectData::Type) > 0;
  CardImage->SetActive(hasCard);
  ShopView::Show(ItemImage, !hasCard);
  if (isDiamonds || shopData.IsSet())
    ShopView::LoadSetPicture(shopData, ItemImage);
  else
    ShopView::LoadThingPicture(shopData, ItemImage);

  parts->HideNames();
  if (isDiamonds)
    ShopView::ShowText(parts->ItemName10Text, fmt::format("ダイヤX{}", shopData.First().Num));
  else if (hasCard && !shopData.IsSet())
    parts->ShowCardName(shopData.First().ObjectID);
  else
    parts->ShowName(shopData.ItemName);
}

void ShopDataItemUI::ShowAvailability() {
  const bool isFull = shopData.CanBuy(1) == BuyShopItemResult::OVER_MAX_CAPACITY_ERROR;
  parts->WarningGo->SetActive(isFull);
  parts->RemainingGo->SetActive(false);
  if (!isFull && shopData.LimitType != ItemLimitType::NONE && !isSoldOut()) parts->ShowRemaining(shopData.LimitValue);

  const bool isTrade = shopData.Type == ShopType::TRADE_SHOP;
  TradeBtnGo->SetActive(isTrade);
  BuyBtnGo->SetActive(!isTrade);
  UICommonUtility::ShowHideButton(isTrade ? TradeBtnGo : BuyBtnGo, CanBuyOne());
}

void ShopDataItemUI::ShowBadge() {
  parts->SoldOutGo->SetActive(isSoldOut());
  switch (isSoldOut() ? BestDealType::NONE : shopData.DealType) {
    case BestDealType::NONE: return parts->HideBadges();
    case BestDealType::SALE: return parts->ShowSale();
    case BestDealType::PICK_UP: return parts->ShowPickup();
    case BestDealType::DIAMOND_BEST_DEAL:
      return parts->SetProductTypeAccessoriesText(fmt::format("ダイヤ{}個お得!", shopData.First().Num));
    case BestDealType::BEST_DEAL: return parts->SetProductTypeAccessoriesText("超お得なセット！");
  }
}

void ShopDataItemUI::OnBuyBtnClicked() {
  if (!CanBuyOne()) return;
  const Ref<ShopPopupPanel> popups = shopPanel->ShopPopupPanel;
  switch (shopData.Type) {
    case ShopType::DIAMOND_SHOP: return popups->OpenBuyDiamondPopup(shopData);
    case ShopType::ITEM_SHOP: return popups->OpenBuyItemPopup(shopData);
    case ShopType::DECORATION_SHOP: return popups->OpenBuyDecorationPopup(shopData);
    case ShopType::SPECIAL_SHOP:
      if (shopData.ItemCost == PurchaseType::REAL_MONEY) return popups->OpenBuyDiamondPopup(shopData);
      return popups->OpenBuyItemPopup(shopData);
    default: return;
  }
}

void ShopDataItemUI::OnTradeBtnClicked() {
  if (CanBuyOne()) shopPanel->ShopPopupPanel->OpenTradeItemPopup(shopData);
}

void ShopDataItemUI::OnItemSetInfoBtnClicked() {
  const Ref<ShopPopupPanel> popups = shopPanel->ShopPopupPanel;
  if (shopData.IsSet())
    popups->OpenDetailItemSetPopup(shopData);
  else if (shopData.First().Type == ObjectType::ITEM)
    popups->OpenDetailItemPopup(shopData);
  else if (shopData.First().Type == ObjectType::DECORATION)
    popups->OpenDetailDecorationPopup(shopData);
}
