#pragma once
#include "net/item_manager.h"
class CommonAreaScene;

namespace API {
struct StockResult;
}

// What the stock of a time attraction has given.
namespace StockReceipt {
std::vector<Utility::BaseItemData> Things(const API::StockResult&);

// Says that the stock of the area's present time attraction was received; its name may stand in the team's colour.
std::string Sentence(const CommonAreaScene&, bool coloured);
}  // namespace StockReceipt
