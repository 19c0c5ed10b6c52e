// ShopPanel: its life, the change of tabs, the purse, and the lists.
#include <algorithm>

#include "assets/resource_manager.h"
#include "home/shell/header_controller.h"
#include "home/web/support_popups.h"
#include "net/item_manager.h"
#include "shop/cells/shop_base.h"
#include "shop/purchaser.h"
#include "shop/screen/shop_panel.h"
#include "shop/shop_view.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopPanel, AppFw::PanelBase, OnDiamondShopBtnClicked, OnItemShopBtnClicked, OnDecorationShopBtnClicked,
         OnTradeShopBtnClicked, OnSpecialShopBtnClicked, InitializeSpecialTabBtn, onDecoFlowTypeBtnClicked,
         OnShopServiceTermBtnClicked, OnShopImportantNotationBtnClicked)

void ShopPanel::OnCreate() {
  PanelBase::OnCreate();
  Purchase::Purchaser::Instance()->connected.Add({this, &ShopPanel::OnStoreConnected});
}

Task ShopPanel::DoAwake() { co_await NextFrame(); }

Task ShopPanel::OnBusiness() { co_await NextFrame(); }

void ShopPanel::DoStart() {
  // Once, also when the page was left before its last start.
  ShopDataManager::instance().UnRegisterShopCallback({this, &ShopPanel::onReceiveShopCallback});
  ShopDataManager::instance().RegisterShopCallback({this, &ShopPanel::onReceiveShopCallback});
  StopTasks("FollowTime");
  StartTask(FollowTime(), "FollowTime");
}

void ShopPanel::OnDisable() {
  ShopDataManager::instance().UnRegisterShopCallback({this, &ShopPanel::onReceiveShopCallback});
  isFirstView = true;
  isOutAnimationPlaying = false;
}

void ShopPanel::OnShopServiceTermBtnClicked() {
  PopUpManager::OpenPopUp<PopUpSupportInformation>(PopUpManager::PopUpType::Information)->Initialize();
}

void ShopPanel::OnShopImportantNotationBtnClicked() {
  PopUpManager::OpenPopUp<ImportantNotation>(PopUpManager::PopUpType::ImportantNotation)
      ->Initialize(Utility::URLManager::UrlType::Fund);
}

// ---- the change of tabs ----
void ShopPanel::SwitchTab(ShopType type) {
  if (isOutAnimationPlaying) return;
  if (std::exchange(isFirstView, false))
    StartInAnm(type);
  else
    StartTask(LeaveFor(type));
}

Task ShopPanel::LeaveFor(ShopType type) {
  isOutAnimationPlaying = true;
  ShopAnimation->Play("Out", 0, 0);
  co_await NextFrame();
  co_await Until([this] { return ShopAnimation->State().time >= 1; });
  isOutAnimationPlaying = false;
  StartInAnm(type);
}

void ShopPanel::StartInAnm(ShopType type) {
  ShopAnimation->Play("In", 0, 0);
  const ShopType link = std::exchange(ShopDataManager::instance().directLinkShopType, ShopType::INVALID);
  ShopDataManager::instance().ResetShopData();
  onSideMenuBtnClicked(link != ShopType::INVALID ? link : type);
}

void ShopPanel::onSideMenuBtnClicked(ShopType type) {
  HeaderController::SetSubTiele(type == ShopType::TRADE_SHOP ? "交換するアイテムを選択してください"
                                                             : "購入する商品を選択してください");
  currentShopType = type;
  initializeUI();
}

void ShopPanel::initializeUI() {
  ListenToStore();
  ShopHeaderSetting();
  for (auto& part : {OtherShopGo, DecoShopGo, SpecialShopGo, HoldTradeItemGo, HeaderGo}) part->SetActive(false);
  for (auto& button : SideMenuBtnList) UICommonUtility::ShowHideButton(button, false);
  specialShopExclamationMarkCheck();
  VelkwinWingTextVisible(currentShopType == ShopType::TRADE_SHOP);
  switch (currentShopType) {
    case ShopType::DIAMOND_SHOP: return initializeDiamondShop();
    case ShopType::ITEM_SHOP: return initializeItemShop();
    case ShopType::DECORATION_SHOP: return initializeDecorationShop();
    case ShopType::TRADE_SHOP: return initializeTradeShop();
    case ShopType::SPECIAL_SHOP: return initializeSpecialShop();
    case ShopType::INVALID: return;
  }
}

void ShopPanel::OpenTab(ShopType type, Ref<Object> container) {
  container->SetActive(true);
  (type == ShopType::TRADE_SHOP ? HoldTradeItemGo : HeaderGo)->SetActive(true);
  UICommonUtility::ShowHideButton(SideMenuBtnList[type == ShopType::SPECIAL_SHOP ? 0 : int(type)], true);
  shopDataList.clear();
  for (const ShopData* product : ShopDataManager::instance().GetShopDataList(type)) shopDataList.push_back(*product);
}

void ShopPanel::initializeDiamondShop() {
  OpenTab(ShopType::DIAMOND_SHOP, OtherShopGo);
  initializeShopItem(ShopType::DIAMOND_SHOP, OtherShopScrollRect, shopDataList, noItemText);
}

void ShopPanel::initializeItemShop() {
  OpenTab(ShopType::ITEM_SHOP, OtherShopGo);
  std::erase_if(shopDataList, [](const ShopData& product) { return bool(product.EndTime); });
  initializeShopItem(ShopType::ITEM_SHOP, OtherShopScrollRect, shopDataList, noItemText);
}

void ShopPanel::initializeTradeShop() {
  OpenTab(ShopType::TRADE_SHOP, OtherShopGo);
  initializeShopItem(ShopType::TRADE_SHOP, OtherShopScrollRect, shopDataList, noItemText);
}

// Until then these tabs had nothing to list for real money.
void ShopPanel::OnStoreConnected() {
  if (!GetObject().ActiveInTree()) return;
  if (currentShopType == ShopType::DIAMOND_SHOP) initializeDiamondShop();
  if (currentShopType == ShopType::SPECIAL_SHOP) ShowSpecialOffers();
}

// ---- the purse ----
void ShopPanel::ShopHeaderSetting() {
  const auto diamonds = Utility::ItemManager::GetDaiamondNums();
  DiamondNumText->text = std::to_string(diamonds.paid);
  FreeDiamondNumText->text = std::to_string(diamonds.free);
}

void ShopPanel::VelkwinWingTextVisible(bool visible) {
  const std::int64_t blue = visible ? Utility::ItemManager::VelkwinBlueID() : 0;
  WingBlue->SetActive(blue != 0);
  NoWingBlue->SetActive(visible && blue == 0);
  WingWhite->SetActive(visible);
  WhiteWingNumText->text = visible ? std::to_string(BalanceOf(PurchaseType::VELKWIN_WHITE)) : "";
  BlueWingDeadlineText->text = "";
  if (blue == 0) return;
  BlueWingNumText->text = std::to_string(BalanceOf(PurchaseType::VELKWIN_BLUE));
  if (const auto wing = Utility::ItemManager::GetItem(Utility::Const::ItemType::ITEM, blue); wing && wing->LimitAt)
    BlueWingDeadlineText->text = "(" + wing->LimitAt.Format("yyyy/MM/dd H:mm") + "まで)";
}

// ---- the lists ----
Ref<Object> ShopPanel::GetShopTypeObject(ShopType type) {
  switch (type) {
    case ShopType::DIAMOND_SHOP:
    case ShopType::SPECIAL_SHOP: return ResourceManager::GetResource<Object>("prefabs/Shop/DiamondItem");
    case ShopType::ITEM_SHOP: return ResourceManager::GetResource<Object>("prefabs/Shop/ItemItem");
    case ShopType::DECORATION_SHOP: return ResourceManager::GetResource<Object>("prefabs/Shop/DecorationItem");
    case ShopType::TRADE_SHOP: return ResourceManager::GetResource<Object>("prefabs/Shop/TradeItem");
    default: return {};
  }
}

Ref<Object> ShopPanel::PrefabInstantiate(Ref<Object> original, Ref<Object> parent) {
  if (!original || !parent) return {};
  const Ref<Object> copy = Copy(original, parent, Keep::Nothing);
  copy->name = original->name;
  copy->SetActive(true);
  return copy;
}

void ShopPanel::initializeShopItem(ShopType kind, Ref<ScrollView> list, const std::vector<ShopData>& products,
                                   Ref<Object> notice) {
  for (auto& old : {DecoShopScrollRect, OtherShopScrollRect, SpecialShopScrollRect}) ShopView::Clear(old);
  const Ref<Object> cell = GetShopTypeObject(kind);
  if (!cell) return Log::Error(" --- Load Error --- ");
  if (kind == ShopType::DIAMOND_SHOP)
    PayningMoneyItemsSetting(products, list, cell);
  else
    GameInMoneyPurchaseItemsSetting(products, list, cell);
  notice->SetActive(list->content->GetObject().ChildCount() == 0);
  ShopView::ScrollToTop(list);
}

// Cells are named after their products.
static Ref<ShopBase> AddCell(const ShopData& product, Ref<ScrollView> list, Ref<Object> cell) {
  const Ref<Object> copy = ShopPanel::PrefabInstantiate(cell, list->content->GetObject());
  copy->name = "Product" + std::to_string(product.ShopDataID);
  return copy->Get<ShopBase>();
}

void ShopPanel::PayningMoneyItemsSetting(const std::vector<ShopData>& products, Ref<ScrollView> list,
                                         Ref<Object> cell) {
  const std::vector<Product> inStore = Purchase::Purchaser::Instance()->GetProducts();
  for (const ShopData& product : products) {
    const auto sold = std::ranges::find(inStore, product.purchasCode, &Product::id);
    if (sold != inStore.end())
      AddCell(product, list, cell)->Initialize(product, {this, &ShopPanel::StartPurchase}, &*sold);
  }
}

void ShopPanel::GameInMoneyPurchaseItemsSetting(const std::vector<ShopData>& products, Ref<ScrollView> list,
                                                Ref<Object> cell) {
  for (const ShopData& product : products) AddCell(product, list, cell)->Initialize(product);
}
