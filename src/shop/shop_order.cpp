#include "shop/shop_order.h"

#include "home/account/name_error.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/items.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "rewards/receive_prize_util.h"
#include "shop/shop_data_manager.h"
#include "ui/pop_up_manager.h"

namespace {
Ref<ReceivePrizeUtil> extras;

void NoteExtras(std::int64_t shop, const API::BuyDecorationResult& reply) {
  const auto* product = TableManager<DB::Shop>::Get(shop);
  if (extras) Destroy(extras);
  if (product)
    extras = ReceivePrizeUtil::Extras(reply, Utility::Const::ItemType(product->product_type), product->product_id);
}
}  // namespace

Task ShopOrder::Send(std::int64_t shop, int count, Callback<void(std::int64_t added)> bought, Callback<void()> failed) {
  const auto done = [shop, bought](std::optional<API::BuyDecorationResult> reply) {
    NoteExtras(shop, reply.value_or(API::BuyDecorationResult()));
    bought(reply ? reply->added_pk : 0);
  };
  bool refused = false;
  {
    const ErrorManager::LateRefusal refusal;
    co_await APIManager::Get<API::BuyDecorationResult>("shop/purchase", {anyone, done}, failed,
                                                       {{"shop_id", shop}, {"num", count}});
    refused = refusal.Code() != 0;
  }
  if (refused) co_await ExplainRefusal(shop);
}

Task ShopOrder::ExplainRefusal(std::int64_t shop) {
  constexpr int kRefused = 1;  // not 0: the page lists its products anew
  ShopDataManager& catalogue = ShopDataManager::instance();
  const ShopData* listed = catalogue.GetShopData(shop);
  const ShopData refused = listed ? *listed : ShopData();
  co_await APIManager::Get("shop/get");
  catalogue.ResetShopData();
  catalogue.SendShopCallback(ShopDataManager::ShopOperation::BUY_FAILURE, refused, kRefused);
  PopUpManager::ReplacePopUp<NameError>(PopUpManager::PopUpType::NameError)->DisabledPurchaseError();
}

Ref<ReceivePrizeUtil> ShopOrder::Extras() { return extras; }
