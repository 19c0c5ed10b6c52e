// The present box: full, filtered, emptied, and its history.
#include "cards/sort/sort_filter_pop_up.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Open("PresentBtn", "Box");
  // Seen before anything is received; the same tab is opened again once the box has been emptied.
  walk.Open("HistoryTab", "NoHistory");
  walk.Tap("WaitingTab");
  walk.Look("ReceiveBtn", "One");
  walk.Tap("FilterBtn");
  walk.Tap("Kinds/Diamond");
  walk.Open("Kinds/Card", "Filter");
  walk.Open("ApplyBtn", "Filtered");
  // The filter is taken off before AllBtn is used, so that the pictures All and Empty speak of the
  // whole box.
  walk.Tap("FilterBtn");
  walk.Tap("Kinds/All");
  walk.Tap("ApplyBtn");
  walk.Look("AllBtn", "All");
  walk.Wait(1);
  walk.Save("Empty");
  walk.Open("HistoryTab", "History");
  walk.Back();
  walk.Wait(1);
  walk.Save("Room");
  // No button leads here: the popup is opened by a call, over the room.
  PopUpManager::OpenPopUp<SortFilterPopUp>(PopUpManager::PopUpType::Sort)->Open(SortFilterPopUp::Type::PresentBox);
  walk.Wait(.7);
  walk.Save("SortPopup");
}

const Chapter presents("presents", Begin::New, Play);
}  // namespace
