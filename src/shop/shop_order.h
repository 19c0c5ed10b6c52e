#pragma once
#include "app/engine.h"
class ReceivePrizeUtil;

namespace ShopOrder {
// The one road to the server for what is paid with something that the player has. bought: gets the key of the row that
// the purchase has added, 0 for none. failed: there was no connection; it runs again when a retry fails.
// An offer that has ended meanwhile, or was bought often enough on another device, ends in a sentence to the player
// and in a fresh catalogue.
Task Send(std::int64_t shop, int count, Callback<void(std::int64_t added)> bought, Callback<void()> failed);

// What the last purchase has brought besides the product, to be shown after its result.
Ref<ReceivePrizeUtil> Extras();
}  // namespace ShopOrder
