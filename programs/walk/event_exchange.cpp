// The exchange of the event area: a trader's menu, goods, a trade of each kind, the draw, and the gifts.
#include "events/exchange/exchange_list.h"
#include "tools/event_area_visit.h"
#include "walk.h"

namespace {
// Supplies the player with two event items and then trades with them in the event area. Play opens
// one offer just to look, completes another, and goes on to the draw, the bonus guest and the
// story that the reward leads to. The steps share one visit, so the order must stay.
void Give(Walk& walk, const char* item, const char* amount) {
  walk.Ask("debug/recieve", {{"type", "3"}, {"id", item}, {"amount", amount}});
}

// Of that row of the list, from 0.
void OpenTrade(Walk& walk, std::size_t row, const std::string& picture) {
  // Calls the row's own handler, so the row need not be scrolled into view; the list must hold
  // that many rows.
  FindAll<EventArea::EventAreaExchangePopupList>().at(row)->OnReceiveButton();
  walk.Wait(.8);
  walk.Save(picture);
}

void Play(Walk& walk) {
  Give(walk, "5101", "200");
  Give(walk, "5102", "200");
  EventAreaVisit::Enter(walk);
  EventAreaVisit::TapTrader(walk);
  walk.Wait(.6);
  walk.Save("Menu");
  walk.Open("ExchangeBtn", "Goods");
  walk.Look("InfoBtn", "Details");

  OpenTrade(walk, 2, "Trade");
  walk.Back();
  walk.Wait(.6);
  OpenTrade(walk, 0, "TradeCard");
  // Held to raise the count above one, so that the trade brings limit breaks along with the card's
  // costume.
  walk.Hold("Count/PlusBtn", 1.5);
  walk.Look("DecideBtn", "Traded");
  walk.Wait(.6);
  // One trade brings two windows in a row: closing the first brings up the second, after a pause.
  for (const char* receipt : {"Costume", "LimitBreaks"}) {
    walk.Save(receipt);
    walk.Back();
    walk.Wait(1.3);
  }
  walk.Drag({.5f, .2f}, {.5f, .55f});
  walk.Wait(1);
  walk.Save("SoldOut");
  walk.Open("Tabs/4", "Away");
  walk.Tap("ExchangePopup(Clone)/CloseBtn");

  walk.Open("LotteryBtn", "Draw");
  walk.Tap("DrawBtn");
  walk.Wait(1);
  // The draw ends back in the area, where the guest can be tapped.
  walk.WaitForScene("EventAreaScene");
  EventAreaVisit::TapBonusGuest(walk);
  walk.Wait(1);
  walk.Save("Bonus");
  walk.Tap("BonusReceive(Clone)/CloseBtn");
  walk.Wait(2.5);
  walk.Save("Reward");
  walk.Back();
  walk.Wait(1.5);
  walk.Save("Story");
  walk.Tap("EventAreaReceivesResultSingle(Clone)/StoryBtn");
  walk.Arrive("StoryScene");
}

const Chapter exchange("event-exchange", Begin::New, Play);
}  // namespace
