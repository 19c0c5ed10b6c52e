// The present box: full, filtered, emptied, and its history.
#include "walk.h"

namespace {
void Play(Walk& walk) {
  walk.Open("PresentBtn", "Box");
  walk.Open("HistoryTab", "NoHistory");
  walk.Tap("WaitingTab");
  walk.Look("ReceiveBtn", "One");
  walk.Tap("FilterBtn");
  walk.Tap("Kinds/Diamond");
  walk.Open("Kinds/Card", "Filter");
  walk.Open("ApplyBtn", "Filtered");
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
}

const Chapter presents("presents", Begin::New, Play);
}  // namespace
