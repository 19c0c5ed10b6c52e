// The screen of items, and the park's tickets with their use.
#include "rewards/item_use_popup.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
// Uses an item from the second row, then goes Back so that no popup covers the tabs at the side.
void Screen(Walk& walk) {
  walk.Tap("Group/Menu");
  walk.WaitForScene("MenuTopScene");
  walk.Tap("Buttons/ItemBtn");
  walk.Arrive("ItemListScene");
  walk.Open("Content/1/UseBtn", "BpRecovery");
  walk.Open("BpRecovery(Clone)/OkBtn", "Recovered");
  walk.Back();
  for (const std::string tab : {"Park", "Enhance", "Other"}) walk.Open("Side/" + tab, tab);
}

// Opens the list by a call, so it does not depend on a button of the present scene.
void Tickets(Walk& walk) {
  PopUpManager::OpenPopUp<ItemListPopUp>(PopUpManager::PopUpType::ItemList)
      ->SetItemList(ItemListPopUp::ListType::Ticket);
  walk.Wait(1);
  walk.Save("Tickets");
  for (const std::string row : {"0", "1", "2"}) {
    const std::string button = "ItemList(Clone)/List/View/Content/" + row + "/UseBtn";
    // Only a row whose button shows its On state can be used; the others are passed over, so the
    // chapter does not get stuck on a ticket that is not usable.
    if (!walk.Sees(button + "/On")) continue;
    walk.Open(button, "Question");
    walk.Look("ItemUse(Clone)/UseBtn", "Used");
  }
  walk.Back();
}

void Play(Walk& walk) {
  Screen(walk);
  Tickets(walk);
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::ConfirmationBoost);
  walk.Wait(1);
  walk.Save("ConfirmationBoost");
}

const Chapter items("items", Begin::Rich, Play);
}  // namespace
