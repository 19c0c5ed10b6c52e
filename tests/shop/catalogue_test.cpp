// What is on sale, what it holds, and whether the player may buy it.
#include "shop/shop_data_manager.h"
#include "support/rows.h"

namespace {
using enum BuyShopItemResult;

class Catalogue : public RowsTest {
 protected:
  Catalogue() {
    // The account is one hour old, which is the age that expire_time is measured against below.
    // The 299 kiseki are the balance for the price tests.
    Has("user", fmt::format(R"({{"id":3,"kiseki":299,"created_at":"{}"}})", In(-kHour)));
    Has("item", R"({"id":7,"name":"あめ","amount_limit":100})");
  }

  // A new product of the item tab with these further fields; null when it is not on sale.
  ShopData* Offer(const std::string& fields) {
    // The fields go in as bare JSON members, without braces or a trailing comma. Ids count from 1
    // in each test, so a row written beforehand can already name shop_id 1 or 2.
    Has("shop", fmt::format(R"({{"id":{},"shop_type":2,{}}})", ++last, fields));
    // The manager is one shared instance and has to take in the new row before the lookup. Treat a
    // pointer from an earlier Offer as ended here; no test uses one after a later call.
    shop().ResetShopData();
    return shop().GetShopData(last);
  }

  static ShopDataManager& shop() { return ShopDataManager::instance(); }

  int last = 0;
};

TEST_F(Catalogue, BothEndsOfAPeriodCount) {
  EXPECT_TRUE(Offer(fmt::format(R"("opened_at":"{0}","closed_at":"{0}")", In(0))));
  EXPECT_FALSE(Offer(fmt::format(R"("opened_at":"{}")", In(1))));
  EXPECT_FALSE(Offer(fmt::format(R"("closed_at":"{}")", In(-1))));
  // The account is 3600 seconds old, so 3600 is still within the period and 3599 is over.
  EXPECT_TRUE(Offer(R"("expire_time":3600)"));
  EXPECT_FALSE(Offer(R"("expire_time":3599)"));
}

TEST_F(Catalogue, TheLargestOrderNumberStandsFirst) {
  Offer(R"("order_num":5)");
  Offer(R"("order_num":9)");
  // The 5 was added first, so the order of insertion would fail here.
  EXPECT_EQ(shop().GetShopDataList(ShopType::ITEM_SHOP).at(0)->orderNum, 9);
  EXPECT_FALSE(shop().GetShopData(ShopType::TRADE_SHOP, last));
}

TEST_F(Catalogue, LimitsCountThePlayersOwnPurchases) {
  // Product 1 has three purchases in all, but one is the player's own. The last row is for product
  // 2, which is offered further down.
  Has("user_shop_history", R"({"id":1,"user_id":4,"shop_id":1,"count":2})",
      R"({"id":2,"user_id":3,"shop_id":1,"count":1})", R"({"id":3,"user_id":3,"shop_id":2,"day_count":5})");
  const ShopData* total = Offer(R"("prchase_limit":2,"prchase_limit_day":9)");
  // One bought and two wanted make 3 of 2; with one wanted it is 2 of 2.
  EXPECT_EQ(total->CanBuy(2), LIMIT_ERROR);
  EXPECT_EQ(total->CanBuy(1), SUCCESSFUL);

  int told = 0;
  shop().RegisterShopCallback({anyone, [&](auto, const ShopData&, int count) { told = count; }});
  // No history row is written here: the manager itself has to add the purchase to its count, so
  // the next one is refused.
  shop().OnBuyShopItemSuccessful(last, 1);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(total->CanBuy(1), LIMIT_ERROR);

  const ShopData* daily = Offer(R"("prchase_limit_day":3)");
  // Three less five would be -2, but what is left does not go below 0.
  EXPECT_EQ(daily->LimitValue, 0);
  EXPECT_EQ(daily->CanBuy(3), SUCCESSFUL) << "periods are tested against their maximum";
  EXPECT_EQ(daily->CanBuy(4), LIMIT_ERROR);
  EXPECT_EQ(daily->CanStillBuy(1), LIMIT_ERROR) << "five were bought today";
}

TEST_F(Catalogue, PriceAndRoomDecide) {
  Has("user_item", R"({"id":1,"user_id":3,"item_id":7,"amount":90})");
  Has("card", R"({"id":50})", R"({"id":51})");
  // The player's row has the id 51 but holds card 50, so mistaking the row's id for the card's
  // would turn both results round.
  Has("user_card", R"({"id":51,"user_id":3,"card_id":50})", R"({"id":2,"user_id":4,"card_id":51})");
  EXPECT_EQ(Offer(R"("purchase_type":3,"price":300)")->CanBuy(1), ITEM_COST_NOT_ENOUGH_ERROR);
  EXPECT_EQ(Offer(R"("purchase_type":3,"price":299)")->CanBuy(1), SUCCESSFUL);
  // A price far above the balance passes, as this purchase type is not paid from kiseki.
  EXPECT_EQ(Offer(R"("purchase_type":1,"price":9800)")->CanBuy(1), SUCCESSFUL);

  const ShopData* sweets = Offer(R"("product_type":3,"product_id":7,"product_amount":5)");
  // 90 held and 2×5 make exactly the limit of 100; 3×5 would make 105.
  EXPECT_EQ(sweets->CanBuy(2), SUCCESSFUL);
  EXPECT_EQ(sweets->CanBuy(3), OVER_MAX_CAPACITY_ERROR);
  EXPECT_EQ(Offer(R"("product_type":5,"product_id":50,"product_amount":1)")->CanBuy(1), OVER_MAX_CAPACITY_ERROR);
  EXPECT_EQ(Offer(R"("product_type":5,"product_id":51,"product_amount":1)")->CanBuy(1), SUCCESSFUL);
}

TEST_F(Catalogue, ASetMultipliesItsPartsAndItsServiceIsExtendedOnlyInTheLastDays) {
  Has("set_product", R"({"id":9,"name":"パス"})");
  Has("set_product_list", R"({"id":1,"set_id":9,"product_type":1,"product_id":8,"product_amount":10})",
      R"({"id":2,"set_id":9,"product_type":6,"product_id":4,"product_amount":1})");
  // A copy, because the next Offer resets the catalogue. Two sets of ten make 20, and the part of
  // type 1 reports no ObjectID although its row names 8.
  const auto two = Offer(R"("product_type":7,"product_id":9,"product_amount":2)")->TargetObject.ObjectDataList;
  EXPECT_EQ(two.at(0).Num, 20);
  EXPECT_EQ(two.at(0).ObjectID, 0u);
  EXPECT_EQ(two.at(1).ObjectID, 4u);

  const ShopData* pass = Offer(R"("product_type":7,"product_id":9,"product_amount":1)");
  // Six days left are too many to extend the service, five are few enough.
  Has("user_daily_service", fmt::format(R"({{"id":1,"user_id":3,"expire_date":"{}"}})", In(6 * kDay)));
  EXPECT_EQ(pass->CanBuy(1), EXIST_ENABLE_DAILY_SERVICE_ERROR);
  Has("user_daily_service", fmt::format(R"({{"id":1,"expire_date":"{}"}})", In(5 * kDay)));
  EXPECT_EQ(pass->CanBuy(1), SUCCESSFUL);
}
}  // namespace
