// Stand-ins for what the menu opens, until the shop is written.
#include "shop/purchaser.h"
#include "shop/shop_panel.h"
#include "shop/shop_popups.h"

Ref<Purchase::Purchaser> Purchase::Purchaser::Instance() { return {}; }

void Purchase::Purchaser::EntryPurchase(std::vector<ShopData*>, Callback<void(bool)>) {}

REGISTER(ShopPanel, AppFw::PanelBase)

Task ShopPanel::DoAwake() { co_await NextFrame(); }

Task ShopPanel::OnBusiness() { co_await NextFrame(); }

void ShopPanel::onSideMenuBtnClicked(ShopType) {}

void ShopPanel::OnDiamondShopBtnClicked() {}

void ShopPanel::OnItemShopBtnClicked() {}

void ShopPanel::OnDecorationShopBtnClicked() {}

void ShopPanel::OnTradeShopBtnClicked() {}

void ShopPanel::OnSpecialShopBtnClicked() {}

REGISTER(PopUpShopDetailItem, Component)

void PopUpShopDetailItem::Initialize(const DB::Item&) {}

void PopUpShopDetailItem::Initialize(const DB::Dress&) {}
REGISTER(PopUpShopDetailsDecoration, Component)

void PopUpShopDetailsDecoration::Initialize(const DB::Decoration&) {}
