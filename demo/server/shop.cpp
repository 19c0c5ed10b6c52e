// The shop, and the receipts of the store.
#include "server/receipt.h"

namespace demo {
// Sells the rows of the master table "shop" and hands out their goods. A purchase in the game
// passes needSale, then pays, then goes to hand; a store receipt skips needSale and reaches hand
// once its transaction is noted in "_receipt". Both ways raise the counters in "user_shop_history"
// that needSale holds against the limits.
enum { Store = 1, ForDiamonds = 2, ForKiseki = 3, ForBlue = 4, ForWhite = 5, ForPaidDiamonds = 99 };

static void needSale(Call& c, const Table::Row& product, std::int64_t count) {
  // A sale includes its opening second and excludes its closing one; a closing time or age of 0
  // sets no bound. With an account made at 1000 and an "expire_time" of 600, the product is
  // refused from 1601 on.
  auto now = c.world.now(), ends = seconds(product.text("closed_at")), age = product.num("expire_time");
  if (seconds(product.text("opened_at")) > now || (ends && ends <= now)) throw Refuse{410, "not on sale"};
  if (age && seconds(c.row("user").text("created_at")) + age < now) throw Refuse{410, "for new players only"};
  if (c.parkRank() < product.num("park_rank")) throw Refuse{409, "the park's rank is too low"};
  auto own = c.rows("user_shop_history").find("shop_id", product.id());

  struct Limit {
    const char *column, *field;
  };

  // A limit of 0 means none. The new pieces count too: with a limit of 5 and 3 bought, 2 more pass
  // and 3 more are refused.
  for (auto [column, field] : std::initializer_list<Limit>{{"prchase_limit", "count"},
                                                           {"prchase_limit_day", "day_count"},
                                                           {"purchase_limit_week", "week_count"},
                                                           {"purchase_limit_month", "month_count"}})
    if (auto most = product.num(column); most && (own ? own->num(field) : 0) + count > most)
      throw Refuse{409, "bought often enough"};
  if (!c.fits(int(product.num("product_type")), product.num("product_id"), product.num("product_amount") * count))
    throw Refuse{409, "no room for more"};
}

// Neither checks nor charges, so the caller must have done both. It must follow needSale, which
// would otherwise count these pieces twice.
static Call::Gain hand(Call& c, Receipt& receipt, const Table::Row& product, std::int64_t count) {
  auto& own = c.rows("user_shop_history").get("shop_id", product.id());
  for (auto field : {"count", "day_count", "week_count", "month_count"}) own.plus(field, count);
  return receipt.take(product.num("product_type"), product.num("product_id"), product.num("product_amount") * count);
}

static On get("shop/get",
              [](Call& c) { c.send({"user_shop_history", "user_daily_service", "user_total_monthly_payment"}); });
static On check("shop/check", [](Call& c) {
  int enabled = 1;
  // The same rules as for a real purchase, with the refusal turned into a 0 instead of an error.
  try {
    needSale(c, c.master["shop"].at(c.num("shop_id")), c.num("num", 1, 999, 1));
  } catch (const Refuse&) {
    enabled = 0;
  }
  c.api = {{"enabled", enabled}};
});
static On buy("shop/purchase", [](Call& c) {
  auto product = c.master["shop"].at(c.num("shop_id"));
  auto count = c.num("num", 1, 999, 1), price = product.num("price") * count;
  needSale(c, product, count);
  // Products of the store end in the default, before anything is counted or handed out.
  switch (product.num("purchase_type")) {
    case ForDiamonds: c.pay(Diamonds, 0, price); break;
    case ForPaidDiamonds: c.pay(PaidDiamonds, 0, price); break;
    case ForKiseki: c.pay(Kiseki, 0, price); break;
    case ForBlue: c.pay(Item, BlueItem, price); break;
    case ForWhite: c.pay(Item, WhiteItem, price); break;
    default: throw Refuse{400, "sold by the store"};
  }
  Receipt receipt(c);
  auto gain = hand(c, receipt, product, count);
  c.api = receipt.result();
  // Set after the assignment above, which replaces the whole reply.
  c.api.at("added_pk") = product.num("product_type") == Decoration ? gain.row : 0;
  c.send({"user_shop_history"});
});

// A receipt of the store pays out once for ever.
// {"Store":"demo","TransactionID":t,"Payload":"{\"product\":\"ID\",\"player\":100000003}"}
static On verify("purchacing/verification", [](Call& c) {
  // The payload is JSON kept as text inside JSON, hence the second parse.
  auto receipt = Json::parse(c.text("receipt", 4000)), payload = Json::parse(receipt["Payload"].text());
  auto transaction = receipt["TransactionID"].text(), name = payload["product"].text();
  // The state file would cut such a number off, and never find it again.
  if (transaction.find('\0') != transaction.npos) throw Refuse{400, "transaction"};
  if (receipt["Store"].text() != "demo" || transaction.empty() || payload["player"].num() != c.me)
    throw Refuse{400, "receipt"};
  // Ahead of the return below, so that a repeated receipt is still answered with these tables,
  // though it brings no goods.
  c.send({"user_shop_history", "user_daily_service", "user_total_monthly_payment", "user_diamond"});
  if (!c.whose("_receipt", "transaction", transaction).empty()) return;
  for (auto product : c.master["shop"].where("purchase_type", Store)) {
    if (product.text("android_id") != name) continue;
    c.rows("_receipt").add({{"transaction", transaction}, {"shop_id", product.id()}, {"at", c.date()}});
    Receipt receipt(c);
    hand(c, receipt, product, 1);  // whatever the limits say: it is paid
    auto month = c.date().substr(0, 7);
    // One row for each month holds the sum: payments of 500 and 300 in the same month make 800.
    Row* payments = nullptr;
    for (auto& row : c.rows("user_total_monthly_payment"))
      if (row.text("month") == month) payments = &row;
    (payments ? *payments : c.rows("user_total_monthly_payment").add({{"month", month}}))
        .plus("total_payment", product.num("price"));
    return;
  }
  // No "_receipt" row was added on this way, so the transaction is not used up.
  throw Refuse{404, "no such product"};
});
}  // namespace demo
