#include "shop/purchaser.h"

#include <fmt/format.h>
#include <algorithm>

#include "net/api_manager.h"
#include "shop/shop_data_manager.h"

REGISTER(Purchase::Purchaser, Component)

namespace Purchase {
namespace {
// The account that has paid. The store hands back what PurchaseButtonClick gave it; the server looks at it too.
std::string PayerOf(const Product& product) {
  const auto receipt = Json::Parse(product.receipt);
  const auto payload = receipt ? Json::Parse(receipt->At("Payload").Text()) : std::nullopt;
  return payload ? payload->At("player").Text() : "";
}
}  // namespace

Ref<Purchaser> Purchaser::Instance() {
  if (!_Instance) Object::Create("IAP")->Add<Purchaser>();
  return _Instance;
}

void Purchaser::OnCreate() {
  if (_Instance) return Destroy(*this);
  _Instance = this;
  GetObject().Persist();
  Phone::Shop().opened.Add({this, &Purchaser::OnOpened});
  Phone::Shop().delivered.Add({this, &Purchaser::ProcessPurchase});
  Phone::Shop().failed.Add({this, &Purchaser::OnPurchaseFailed});
}

// ---- the connection ----
std::vector<ShopData> Purchaser::StoreProducts() {
  std::vector<ShopData> products;
  for (const ShopData* product : ShopDataManager::instance().GetShopDataList(ShopType::DIAMOND_SHOP))
    products.push_back(*product);
  for (const ShopData* product : ShopDataManager::instance().GetShopDataList(ShopType::SPECIAL_SHOP))
    if (!product->purchasCode.empty()) products.push_back(*product);
  return products;
}

void Purchaser::ResumeOpenPurchases() {
  const bool isUpToDate =
      _Instance && !_Instance->hasUncheckedPurchase && _Instance->connectedFor == APIManager::userId();
  if (!isUpToDate) Instance()->EntryPurchase(StoreProducts());
}

void Purchaser::EntryPurchase(std::vector<ShopData> products, Callback<void(bool)> done) {
  listShopData = std::move(products);
  purchaseCallback = done;
  connectedFor = APIManager::userId();
  connection = Connection::None;
  m_PurchaseInProgress = false;
  hasUncheckedPurchase = false;
  OnPurchaseEnd = {};
  OnPurchaseCancel = {};
  InitializePurchasing(listShopData);
}

void Purchaser::InitializePurchasing(const std::vector<ShopData>& products) {
  if (IsInitialized()) return;
  Log::Debug(fmt::format(" --- 追加アイテム数 --- = {}", products.size()));
  std::vector<std::string> ids;
  for (const ShopData& product : products) {
    if (product.purchasCode.empty())
      Log::Error(" --- 商品が登録されていない --- ");
    else
      ids.push_back(product.purchasCode);
  }
  connection = Connection::Opening;
  Phone::Shop().Open(std::move(ids));
}

void Purchaser::OnOpened(bool opened) { opened ? OnInitialized() : OnInitializeFailed(); }

void Purchaser::OnInitialized() {
  connection = Connection::Open;
  purchaseCallback(true);
  for (const Product& product : Phone::Shop().Products())
    if (product.available)
      Log::Debug(fmt::format("{} - {} - {} - {} - {} - {}", product.title, product.description, product.currency,
                             product.price, product.priceText, product.transaction));
  RestorePurchases();
  connected();
}

void Purchaser::OnInitializeFailed() {
  connection = Connection::None;
  m_PurchaseInProgress = false;
  Log::Debug("OnInitializeFailed InitializationFailureReason:PurchasingUnavailable");
}

std::vector<Product> Purchaser::GetProducts() {
  if (connection == Connection::None) InitializePurchasing(listShopData);
  return IsInitialized() ? Phone::Shop().Products() : std::vector<Product>();
}

void Purchaser::RestorePurchases() const {
  Log::Debug(IsInitialized() ? "RestorePurchases FAIL. Not supported on this platform. Current = Android"
                             : "RestorePurchases FAIL. Not initialized.");
}

// ---- one purchase ----
bool Purchaser::PurchaseButtonClick(const std::string& productID) {
  if (m_PurchaseInProgress) {
    Log::Debug("Please wait, purchase in progress");
    return false;
  }
  if (!IsInitialized()) {
    Log::Error("Purchasing is not initialized");
    return false;
  }
  if (std::ranges::count(Phone::Shop().Products(), productID, &Product::id) == 0) {
    Log::Error("No product has id " + productID);
    return false;
  }
  m_PurchaseInProgress = Phone::Shop().Buy(productID, APIManager::userId());
  return m_PurchaseInProgress;
}

void Purchaser::OnPurchaseFailed(const std::string& productID) {
  m_PurchaseInProgress = false;
  Log::Debug(fmt::format("OnPurchaseFailed: FAIL. Product: '{}', PurchaseFailureReason: Unknown", productID));
  OnPurchaseCancel(errorCode_Cansel);
}

void Purchaser::ProcessPurchase(const Product& product) {
  m_PurchaseInProgress = false;
  Log::Debug(fmt::format("Purchase: {}, transaction {}", product.id, product.transaction));  // never the receipt
  const std::string payer = PayerOf(product);
  if (!payer.empty() && payer != APIManager::userId()) return;
  if (takenTransactions.insert(product.transaction).second) StartTask(ConfirmationReceipt(product));
}

Task Purchaser::ConfirmationReceipt(Product product) {
  Log::Debug(" ------- 購入完了 ConfirmationReceipt ------- ");
  Answer<> granted;
  co_await APIManager::Get("purchacing/verification", granted, {}, {{"receipt", product.receipt}});
  if (!granted.Given()) {
    // Each failure leads to the title: a receipt that the server never takes must not keep the player out for good.
    const bool failedBefore = !failedTransactions.insert(product.transaction).second;
    if (failedBefore) co_return;
    takenTransactions.erase(product.transaction);
    hasUncheckedPurchase = true;
    co_return;
  }
  Phone::Shop().Confirm(product.transaction);
  ReportRevenue(product);
  OnPurchaseEnd(product);
}

void Purchaser::ReportRevenue(const Product& product) const {
  Phone::Track(Config::Text("event_purchase", "p7k2qd"), product.price, product.currency, product.transaction);
  const auto sold = std::ranges::find(listShopData, product.id, &ShopData::purchasCode);
  if (sold != listShopData.end() && !sold->adjustToken.empty()) Phone::Track(sold->adjustToken);
}
}  // namespace Purchase
