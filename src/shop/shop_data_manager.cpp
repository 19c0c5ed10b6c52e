#include "shop/shop_data_manager.h"

#include <algorithm>

#include "app/time_info.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/items.h"
#include "net/records/park.h"

namespace {
using ObjectData = ObjectInfo::ObjectData;

// None for a number that is no kind of product.
std::optional<ObjectType> ObjectTypeOf(int productType) {
  switch (ProductType(productType)) {
    case ProductType::DIAMOND: return ObjectType::DIAMOND;
    case ProductType::KISEKI: return ObjectType::KISEKI;
    case ProductType::ITEM: return ObjectType::ITEM;
    case ProductType::DECORATION: return ObjectType::DECORATION;
    case ProductType::HERO_CARD: return ObjectType::HERO_CARD;
    case ProductType::PERIOD_SERVICE: return ObjectType::PERIOD_SERVICE;
    case ProductType::SET_ITEM: return ObjectType::SET_ITEM;
    case ProductType::COMPENSATION_DIAMOND: return ObjectType::COMPENSATION_DIAMOND;
    default: return {};
  }
}

ObjectData Single(ObjectType type, int id, int amount) {
  return {.Type = type, .ObjectID = std::uint32_t(id), .Num = amount};
}

ObjectData DailyGift(const DB::DailyService& service) {
  ObjectType type = ObjectTypeOf(service.product_type).value_or(ObjectType::DIAMOND);
  if (type == ObjectType::PERIOD_SERVICE || type == ObjectType::SET_ITEM) type = ObjectType::DIAMOND;
  return Single(type, service.product_id, service.product_amount);
}

ObjectData PartOfSet(const DB::SetProductList& part, int sets) {
  ObjectData object{.Num = part.product_amount * sets};
  const auto type = ObjectTypeOf(part.product_type);
  if (!type) return object;
  object.Type = *type;
  object.Product_Type = ProductType(part.product_type);
  object.productType = part.product_type;
  if (*type >= ObjectType::ITEM && *type <= ObjectType::PERIOD_SERVICE) object.ObjectID = part.product_id;
  return object;
}

// Takes name and description from the row that is sold; null when master data lack it.
template <class Row>
const Row* Describe(ShopData& product, const DB::Shop& shop) {
  const Row* row = TableManager<Row>::Get(shop.product_id);
  if (!row) {
    Log::Error("shop " + std::to_string(shop.id) + ": no " + TypeOf<Row>().name + " " +
               std::to_string(shop.product_id));
    return nullptr;
  }
  product.ItemName = row->name;
  product.ItemInfo = row->detail;
  return row;
}

void FillContents(ShopData& product, const DB::Shop& shop) {
  const auto type = ObjectTypeOf(shop.product_type);
  if (!type) return;
  auto& contents = product.TargetObject.ObjectDataList;
  switch (*type) {
    case ObjectType::DIAMOND:
    case ObjectType::COMPENSATION_DIAMOND:
    case ObjectType::KISEKI:
      product.ItemName = product.ItemInfo = *type == ObjectType::KISEKI ? "キセキ" : "ダイヤ";
      contents.push_back(Single(*type, 0, shop.product_amount));
      return;
    case ObjectType::PERIOD_SERVICE:
      if (auto* service = Describe<DB::DailyService>(product, shop)) contents.push_back(DailyGift(*service));
      return;
    case ObjectType::SET_ITEM:
      if (auto* set = Describe<DB::SetProduct>(product, shop)) product.ItemImageID = set->image_id;
      for (auto& part : TableManager<DB::SetProductList>::GetData())
        if (part.set_id == shop.product_id) contents.push_back(PartOfSet(part, shop.product_amount));
      return;
    case ObjectType::ITEM: Describe<DB::Item>(product, shop); break;
    case ObjectType::DECORATION: Describe<DB::Decoration>(product, shop); break;
    case ObjectType::HERO_CARD: Describe<DB::Card>(product, shop); break;
  }
  contents.push_back(Single(*type, shop.product_id, shop.product_amount));
}

void FillLimit(ShopData& product, const DB::Shop& shop) {
  product.PrchaseLimit = shop.prchase_limit;
  product.PurchaseLimitDay = shop.prchase_limit_day;
  product.PurchaseLimitWeek = shop.purchase_limit_week;
  product.PurchaseLimitMonth = shop.purchase_limit_month;
  product.CountLimit();
}

BestDealType DealOf(int iconType) {
  switch (iconType) {
    case 2: return BestDealType::SALE;
    case 3: return BestDealType::PICK_UP;
    case 4: return BestDealType::BEST_DEAL;
    default: return iconType > 99 ? BestDealType::DIAMOND_BEST_DEAL : BestDealType::NONE;
  }
}

ShopData MakeProduct(const DB::Shop& shop) {
  ShopData product;
  product.ShopDataID = std::uint32_t(shop.id);
  product.Type = ShopType(shop.shop_type);
  product.productType = shop.product_type;
  product.Priority = std::uint8_t(shop.o_icon_type);
  product.DealType = DealOf(shop.o_icon_type);
  product.Messge = shop.msg;
  product.FremSetFlag = shop.frame_set_flg;
  product.orderNum = shop.order_num;
  product.ItemCost = PurchaseType(shop.purchase_type);
  product.ItemCostNum = std::uint32_t(shop.price);
  product.StartTime = shop.opened_at;
  product.EndTime = shop.closed_at;
  product.expireTime = shop.expire_time;
  product.ParkRank = shop.park_rank;
  product.purchasCode = shop.android_id;
  product.adjustToken = shop.adjust_token;
  FillContents(product, shop);
  FillLimit(product, shop);
  return product;
}

bool IsOnSale(const DB::Shop& shop, DateTime now, DateTime accountCreated) {
  if (now < shop.opened_at || (shop.closed_at && shop.closed_at < now)) return false;
  return shop.expire_time < 1 || now <= accountCreated + TimeSpan::OfSeconds(shop.expire_time);
}
}  // namespace

void ShopDataManager::init() { ShopDictionaryAdd(); }

void ShopDataManager::ResetShopData() { init(); }

void ShopDataManager::ShopDictionaryAdd() {
  ShopDataDict.clear();
  for (ShopType tab : AllOf<ShopType>())
    if (tab != ShopType::INVALID) ShopDataDict[tab] = {};
  createShopData();
}

void ShopDataManager::createShopData() {
  const DateTime now = TimeInfo::NowData();
  const auto* player = OwnUser();
  for (const DB::Shop& shop : TableManager<DB::Shop>::GetData()) {
    if (!IsOnSale(shop, now, player ? player->created_at : DateTime())) continue;
    if (auto tab = ShopDataDict.find(ShopType(shop.shop_type)); tab != ShopDataDict.end())
      tab->second[shop.id] = MakeProduct(shop);
    else
      Log::Error("shop " + std::to_string(shop.id) + ": no tab " + std::to_string(shop.shop_type));
  }
}

ShopData* ShopDataManager::GetShopData(ShopType type, std::int64_t shop) {
  ShopData* product = GetShopData(shop);
  return product && product->Type == type ? product : nullptr;
}

ShopData* ShopDataManager::GetShopData(std::int64_t shop) {
  for (auto& [type, products] : ShopDataDict)
    if (auto found = products.find(shop); found != products.end()) return &found->second;
  return nullptr;
}

std::vector<ShopData*> ShopDataManager::SetItemListData(ShopType type) {
  std::vector<ShopData*> list;
  if (auto tab = ShopDataDict.find(type); tab != ShopDataDict.end())
    for (auto& [id, product] : tab->second) list.push_back(&product);
  return list;
}

std::vector<ShopData*> ShopDataManager::GetShopDataList(ShopType type) {
  std::vector<ShopData*> list = SetItemListData(type);
  std::stable_sort(list.begin(), list.end(), [](auto* a, auto* b) { return a->orderNum > b->orderNum; });
  return list;
}

void ShopDataManager::RegisterShopCallback(Listener listener) { callback.Add(listener); }

void ShopDataManager::UnRegisterShopCallback(Listener listener) { callback.Remove(listener); }

void ShopDataManager::SendShopCallback(ShopOperation operation, ShopData product, int value) {
  callback(operation, product, value);
}

void ShopDataManager::OnBuyShopItemSuccessful(std::int64_t shop, int count) {
  ShopData* product = GetShopData(shop);
  if (!product) return;
  if (product->LimitType != ItemLimitType::NONE) product->LimitValue -= count;
  SendShopCallback(ShopOperation::BUY_SUCCESSFUL, *product, count);
}

void ShopDataManager::OnBuyShopDiamond(std::int64_t shop, int count) {
  if (ShopData* product = GetShopData(shop)) SendShopCallback(ShopOperation::BUY_SUCCESSFUL, *product, count);
}

void ShopDataManager::OnBuyShopItemFailure(std::int64_t shop, int error) {
  if (ShopData* product = GetShopData(shop)) SendShopCallback(ShopOperation::BUY_FAILURE, *product, error);
}
