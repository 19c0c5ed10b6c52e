#pragma once
#include "shop/shop_data.h"
#include "ui/popup_ui_base.h"
class ShopPopupUIBase;
class ShopCountPopupUI;

// A second set of shop popups, all in one panel of a scene ("Prefabs/Shop/Panel/ShopPopupPanel") and opened by
// ShopDataItemUI cells. No screen uses it. Its diamonds are ordered without the store, which the server refuses.
class ShopPopupPanel : public PopupUIBase {
 public:
  FIELDS(AgeVeritificationPopupUI, DetailItemPopupUI, DetailDecoPopupUI, DetailItemSetPopupUI, HistoryPopupUI,
         BuyDiamondPopupUI, BuyDiamondResultUI, BuyItemPopupUI, BuyItemResultUI, BuyDecorationPopupUI,
         BuyDecorationResultUI, TradeItemPopupUI, TradeItemResultUI, BuySetResultPopupUI, BuyCancelPopupUI)

  void OpenAgeVerificationPopupUI() { openShopPopupUIBase(AgeVeritificationPopupUI, {}); }

  void OpenShopHistoryPopup() { openShopPopupUIBase(HistoryPopupUI, {}); }

  void OpenDetailItemPopup(const ShopData& data) { openShopPopupUIBase(DetailItemPopupUI, data); }

  void OpenDetailDecorationPopup(const ShopData& data) { openShopPopupUIBase(DetailDecoPopupUI, data); }

  void OpenDetailItemSetPopup(const ShopData& data) { openShopPopupUIBase(DetailItemSetPopupUI, data); }

  void OpenBuyDiamondPopup(const ShopData& data) { openShopPopupUIBase(BuyDiamondPopupUI, data); }

  void OpenBuyItemPopup(const ShopData& data) { openShopPopupUIBase(BuyItemPopupUI, data); }

  void OpenBuyDecorationPopup(const ShopData& data) { openShopPopupUIBase(BuyDecorationPopupUI, data); }

  void OpenTradeItemPopup(const ShopData& data) { openShopPopupUIBase(TradeItemPopupUI, data); }

  void OpenBuyDiamondResultPopup(const ShopData& data) { OpenWith(BuyDiamondResultUI, data, 1); }

  void OpenBuyItemResultPopup(const ShopData& data, int count) { OpenWith(BuyItemResultUI, data, count); }

  void OpenBuyDecorationResultPopup(const ShopData& data, int count) { OpenWith(BuyDecorationResultUI, data, count); }

  void OpenTradeItemResultPopup(const ShopData& data, int count) { OpenWith(TradeItemResultUI, data, count); }

  void OpenBuyItemSetResultPopup(const ShopData& data, int count) { OpenWith(BuySetResultPopupUI, data, count); }

  void OpenBuyCancelPopup(const ShopData& data, int error) { OpenWith(BuyCancelPopupUI, data, error); }

 private:
  // Shows the panel with that popup alone.
  void openShopPopupUIBase(Ref<ShopPopupUIBase>, const ShopData&);

  void OpenWith(Ref<ShopCountPopupUI>, const ShopData&, int number);

  Ref<ShopPopupUIBase> AgeVeritificationPopupUI, HistoryPopupUI;
  Ref<ShopPopupUIBase> DetailItemPopupUI, DetailDecoPopupUI, DetailItemSetPopupUI;
  Ref<ShopPopupUIBase> BuyDiamondPopupUI, BuyItemPopupUI, BuyDecorationPopupUI, TradeItemPopupUI;
  Ref<ShopCountPopupUI> BuyDiamondResultUI, BuyItemResultUI, BuyDecorationResultUI, TradeItemResultUI;
  Ref<ShopCountPopupUI> BuySetResultPopupUI, BuyCancelPopupUI;
};
