#pragma once
#include "net/item_manager.h"
#include "support/rows.h"
#include "tools/visit.h"

// A rich player who stands in the room, with the local server.
class InTheRoom : public testing::Test {
 protected:
  static int Held(std::int64_t item) { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item); }

  const bool screenOpen = Screen::Open({1280, 720}, true);
  Visit player{Begin::Rich};
};
