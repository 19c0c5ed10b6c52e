#include "shop/shop_order.h"

#include "home/account/name_error.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/replies.h"
#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

namespace {
// The player has read an old price list.
Task ExplainRefusal(std::int64_t shop, int code) {
  ShopDataManager& catalogue = ShopDataManager::instance();
  const ShopData* listed = catalogue.GetShopData(shop);
  const ShopData refused = listed ? *listed : ShopData();
  co_await APIManager::Get("shop/get");
  catalogue.ResetShopData();
  catalogue.SendShopCallback(ShopDataManager::ShopOperation::BUY_FAILURE, refused, code);
  PopUpManager::ReplacePopUp<NameError>(PopUpManager::PopUpType::NameError)->DisabledPurchaseError();
}
}  // namespace

Task ShopOrder::Send(std::int64_t shop, int count, Callback<void(std::int64_t added)> bought, Callback<void()> failed) {
  const auto done = [bought](std::optional<API::BuyDecorationResult> reply) { bought(reply ? reply->added_pk : 0); };
  int refusedWith = 0;
  {
    const ErrorManager::LateRefusal refusal;
    co_await APIManager::Get<API::BuyDecorationResult>("shop/purchase", {anyone, done}, failed,
                                                       {{"shop_id", shop}, {"num", count}});
    refusedWith = refusal.Code();
  }
  if (refusedWith != 0) co_await ExplainRefusal(shop, refusedWith);
}
