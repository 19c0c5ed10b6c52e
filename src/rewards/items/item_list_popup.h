#pragma once
#include "app/engine.h"
#include "net/records/names.h"
class BaseScrollControllerLayout;

namespace Utility {
// DB::Item::tab_id.
ENUM(ItemTab, CONSUME = 1, PARK, ENHANCE, OTHERS)

// DB::Item::transition_target: where the use button leads; 0 for nowhere. NONE stays and gives battle points back.
ENUM(ItemTransitionTarget, PARK_TOP = 1, SCOUT_TOP, SHOP, NONE)
}  // namespace Utility

// Popup ItemList: the player's park tickets, to be used on the spot.
class ItemListPopUp : public Component {
 public:
  MEMBER_ENUM(ListType, Item, Ticket)
  FIELDS(titleItem, titleTicket, noItem, noTicket, layout)

  // `used` runs after each use of a ticket.
  void SetItemList(ListType, Callback<void()> used = {});

  // After a use.
  void ResetItemList();

  std::vector<DB::Item*> itemList;

 private:
  void Fill();

  Ref<Object> titleItem, titleTicket, noItem, noTicket;
  Ref<BaseScrollControllerLayout> layout;
  Callback<void()> action;
  ListType listType = ListType::Item;
};
