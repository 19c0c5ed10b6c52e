// The scouts: every page of the scout screen, and every kind of draw from the tap to the result.
#include "app/time_info.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "scout/draw/scout_act_scene.h"
#include "scout/result/scout_result_popup_panel.h"
#include "scout/scout_act_info.h"
#include "tools/scout_visit.h"
#include "walk.h"

namespace {
// Goes through the scouts without ever calling Confirm, so no draw changes what the later pages
// show.
void Pages(Walk& walk) {
  ScoutVisit scouts(walk);
  scouts.Enter();
  walk.Save("Beginner");
  scouts.Choose(2001);
  walk.Save("Premier");
  walk.Open("DetailBtn", "Details");
  walk.Look("RatesTab", "Rates");
  walk.Open("CardsBtn", "Cards");
  walk.Tap("BloomBtn");
  walk.Look("DressBtn", "Costume");
  scouts.TapOption(0);
  walk.Save("Question");
  // The question has to go before the next option can be tapped.
  walk.Tap("Check/CancelBtn");
  scouts.TapOption(3);
  walk.Save("Tickets");
  walk.Look("UseBtn", "Ticket");
  scouts.Choose(6001);
  walk.Save("Box");
  walk.Look("ContentBtn", "Contents");
  scouts.Choose(3011);
  walk.Save("Coins");
  scouts.Choose(5001);
  scouts.TapOption(0);
  walk.Open("Cell(Clone)/Card", "Choice");
  walk.Open("ChooseBtn", "Chosen");
}

void TenCards(Walk& walk) {
  ScoutVisit scouts(walk);
  scouts.Enter();
  scouts.TapOption(0);  // a beginner's ten hold one of the rarest
  scouts.Confirm();
  walk.WaitToSee("Scout/Call");
  walk.Save("Station");
  // This tap sends the scene on from the station, and the strips must follow at once to catch the
  // ride and the gate.
  walk.Tap(Vec2{.5f, .5f});
  walk.Strip("Ride", 9, .42);
  walk.Strip("Gate", 6, .6);
  scouts.WaitForCards();
  walk.Strip("Card", 9, .24);
  // Taps once for each prize before the first SSR, which leaves that card as the one being shown.
  // If the third prize is the first SSR, there are two taps; with none in the result, there is one
  // for every prize. The short wait keeps the taps apart.
  for (const Scout::Prize& prize : ScoutActInfo::Current().Result) {
    if (Scout::GetRare(prize) == Scout::SSR) break;
    walk.Tap(Vec2{.5f, .5f});
    walk.Wait(.1);
  }
  walk.Strip("Rarest", 9, .42);
  walk.Wait(1);
  walk.Save("Rarest");
  walk.Tap("SkipBtn");
  walk.Wait(.9);
  walk.Save("Result");
  scouts.CloseReceipts();
}

void OneCardAndCoins(Walk& walk) {
  ScoutVisit scouts(walk);
  scouts.Enter();
  scouts.Choose(2001);
  scouts.TapOption(1);
  scouts.Confirm();
  walk.WaitToSee("Scout/Call");
  // Two taps, each after a pause, carry the scene from the station to the gate; one long wait
  // would not replace them.
  for (int tap = 0; tap < 2; ++tap) {
    walk.Wait(.6);
    walk.Tap(Vec2{.5f, .5f});
  }
  walk.Strip("Gate", 9, .4);
  scouts.SkipToResult();
  walk.Save("Result");
  walk.Tap("Panel/OkBtn");
  // The next scout can only be chosen once the scout screen is back.
  walk.WaitForScene("ScoutTopScene");

  scouts.Choose(3010);
  scouts.TapOption(0);
  walk.Save("CoinQuestion");
  scouts.Confirm();
  walk.Strip("Machine", 9, .45);
  scouts.SkipToResult();
  walk.Save("CoinResult");
}

void SelectionAndBox(Walk& walk) {
  ScoutVisit scouts(walk);
  // Takes over when the question is already open, and ends on the scout screen, ready for the next
  // Choose.
  const auto draw = [&](const std::string& name) {
    scouts.Confirm();
    scouts.SkipToResult();
    walk.Save(name);
    scouts.CloseReceipts();
    // The result closes by one of two buttons, so the walk looks which can be tapped. The receipts
    // are closed first, since they lie over the result.
    walk.Tap(walk.CanTap("OkOnlyBtn") ? "OkOnlyBtn" : "Panel/OkBtn");
    walk.WaitForScene("ScoutTopScene");
  };
  scouts.Enter();
  scouts.Choose(5001);
  scouts.TapOption(0);
  // This scout asks for a card of one's choice, which has to be settled before `draw` can confirm.
  for (const char* button : {"Cell(Clone)/Card", "ChooseBtn"}) walk.Tap(button);
  draw("Selection");
  scouts.Choose(6001);
  scouts.TapOption(0);
  draw("Box");
}

void WithoutMoney(Walk& walk) {
  ScoutVisit scouts(walk);
  scouts.Enter();
  scouts.Choose(4001);
  walk.Save("Summer");
  scouts.TapOption(2);  // for paid diamonds
  walk.Save("Short");
  // The window that tells of too few diamonds leads to the shop, which belongs to the menu scene.
  walk.Tap("Short/ShopBtn");
  walk.Arrive("MenuTopScene");
}

// A promoted ticket, and tickets that run out in days and in seconds.
void RunningOut(Walk& walk) {
  const DateTime now = TimeInfo::NowData();
  // Changes only the rows loaded on this device. The promotion runs from a day ago to a day ahead,
  // so the present falls inside it at any hour; it is set before Enter, so that the screen is
  // built with it.
  DB::GachaConsume* promoted = TableManager<DB::GachaConsume>::Get(20014);
  promoted->promotion_type = 1;
  promoted->promotion_open_at = now.AddDays(-1);
  promoted->promotion_close_at = now.AddDays(1);
  ScoutVisit scouts(walk);
  scouts.Enter();
  scouts.Choose(2001);
  walk.Save("Promotion");
  TableManager<DB::Item>::Get(4301)->expire_day = now.AddDays(12);
  // Reads the clock anew: the way to this page has taken time since `now`, and that would come off
  // the 3000 seconds, which are 50 minutes.
  TableManager<DB::Item>::Get(4201)->expire_day = TimeInfo::NowData() + TimeSpan::OfSeconds(3000);
  scouts.TapOption(3);
  walk.Save("Tickets");
}

// Shows these prizes once more, without the server.
void ShowResultOf(Walk& walk, std::vector<Scout::Prize> prizes) {
  // The prizes must be in place before Initialize starts the show over with them. The scene of a
  // draw has to be there already, so the caller makes a real draw first.
  ScoutActInfo::Current().Result = std::move(prizes);
  Find<ScoutActScene>()->Initialize();
  walk.WaitFor("the show", {anyone, [&walk] { return walk.CanTap("SkipBtn"); }});
  ScoutVisit(walk).SkipToResult();
}

// Cards that are new, have grown, or have turned into feathers; and the small windows of the result.
void Results(Walk& walk) {
  ScoutVisit scouts(walk);
  scouts.Enter();
  scouts.Choose(2001);
  scouts.TapOption(1);
  scouts.Confirm();
  scouts.SkipToResult();
  // An id alone is a new card, a second number makes it a grown one, and a third turns it into
  // feathers, as the single shows below have it. These ten hold three new, five grown and two
  // feathers.
  ShowResultOf(walk, {{2001030},
                      {2001031, 1},
                      {2001001, 4},
                      {2001002, 3},
                      {2001003, 4, 10},
                      {2001010, 2},
                      {2001012},
                      {2001020, 4, 1},
                      {2001022, 4},
                      {2001025}});
  walk.Save("Ten");
  ShowResultOf(walk, {{2001030, 4}});
  walk.Save("Grown");
  ShowResultOf(walk, {{2001030, 4, 10}});
  walk.Save("Feathers");
  ShowResultOf(walk, {{2001030}});
  walk.Save("New");
  walk.Look("AgainBtn", "Again");

  // Looks among hidden objects too, since the panel need not be showing. Its windows are then
  // opened by call, whatever the prizes were.
  Ref<ScoutResultPopupPanel> views = Find<ScoutResultPopupPanel>(WithHidden);
  views->OpenCostumeSingle();
  walk.Wait(.6);
  walk.Save("Costume");
  // Closed before the bonus opens, so that the two windows do not overlap in the picture.
  walk.Tap("Costume/CloseBtn");
  views->OpenBonus();
  walk.Wait(.6);
  walk.Save("Bonus");
}

const Chapter pages("scout", Begin::Rich, Pages);
const Chapter ten("scout-ten", Begin::Rich, TenCards);
const Chapter one("scout-one", Begin::Advanced, OneCardAndCoins);
const Chapter box("scout-box", Begin::Rich, SelectionAndBox);
const Chapter tickets("scout-tickets", Begin::Rich, RunningOut);
const Chapter results("scout-results", Begin::Rich, Results);
// Begin::New matters: with a full purse, option 2 would not lead to the Short window.
const Chapter poor("scout-poor", Begin::New, WithoutMoney);
}  // namespace
