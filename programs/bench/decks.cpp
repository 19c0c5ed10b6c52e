// The list of all cards for a slot must be turned round within one frame.
#include "bench.h"
#include "decks/change_card_popup_ui.h"

namespace {
void Time(Meter& meter) {
  meter.Tap("Group/Hero");
  meter.WaitForScene("HeroScene");
  meter.Tap("DeckBtn");
  meter.Wait(2);
  meter.Tap("Slot(Clone)");
  meter.Wait(1);
  meter.Once("sort", {anyone, [] { Find<ChangeCardPopupUI>()->OnSortingOrderBtnClicked(); }});
  meter.Frames(2);
}

const TimedScene decks("decks", Begin::Advanced, Time);
}  // namespace
