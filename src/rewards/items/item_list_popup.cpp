#include "rewards/items/item_list_popup.h"

#include "net/records/items.h"
#include "net/table_manager.h"
#include "rewards/items/park_tickets.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"

REGISTER(ItemListPopUp, Component)

void ItemListPopUp::SetItemList(ListType type, Callback<void()> used) {
  listType = type;
  action = used;
  titleItem->SetActive(type == ListType::Item);
  titleTicket->SetActive(type == ListType::Ticket);
  Fill();
  RewardView::ShowListWhenOpened(layout);
}

void ItemListPopUp::ResetItemList() {
  Ref<ScrollView> view = layout->Get<LayoutScroll>()->View();
  const Vec2 place = view->Position();
  Fill();
  view->SetPosition(place);
  if (listType == ListType::Ticket) action();
}

void ItemListPopUp::Fill() {
  const bool tickets = listType == ListType::Ticket;
  itemList = TableManager<DB::Item>::GetList();
  std::erase_if(itemList, [tickets](const DB::Item* item) {
    const bool listed =
        tickets ? item->type == ParkTickets::kItemType : Utility::ItemTab(item->tab_id) == Utility::ItemTab::CONSUME;
    return !listed || Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item->id) < 1;
  });
  noItem->SetActive(itemList.empty() && !tickets);
  noTicket->SetActive(itemList.empty() && tickets);
  RewardView::FillList(layout, int(itemList.size()));
}
