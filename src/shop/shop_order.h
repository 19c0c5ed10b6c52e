#pragma once
#include "app/engine.h"
class ReceivePrizeUtil;

namespace ShopOrder {
// The one road to the server for what is paid with something that the player has. bought: gets the key of the row that
// the purchase has added, 0 for none. failed: there was no connection; it runs again when a retry fails.
// A refusal is explained.
Task Send(std::int64_t shop, int count, Callback<void(std::int64_t added)> bought, Callback<void()> failed);

// The player has read an old price list: the offer has ended meanwhile, or was bought often enough on another device.
// Ends in a sentence to the player and in a fresh catalogue.
Task ExplainRefusal(std::int64_t shop);

// What the last purchase has brought besides the product, to be shown after its result.
Ref<ReceivePrizeUtil> Extras();
}  // namespace ShopOrder
