// The areas of the teams: scenery, attractions, guests, and what the tutorial shows of them.
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "park/area/attractions/attraction_controller.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_scene.h"
#include "park/area/popups/boost_pop_up.h"
#include "park/area/requests/request_pop_up.h"
#include "tools/area_visit.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
using namespace AreaVisit;

// Visits the areas and saves what can be seen and opened there. The chapters enter through the
// helpers of AreaVisit, which also move the time, call guests and start boosts, and then work by
// taps on the menus. Scenery goes through several teams, while the others stay with the
// attractions of an area. Steps build on the ones before: guests are called before the area is
// entered, and a boost has to run before it can be shortened. TutorialForms calls the tutorial's
// own methods where the others tap.
constexpr int kNoon = 10, kNight = 20;

void Scenery(Walk& walk) {
  CallGuests(walk);
  for (const int hour : {kNoon, kNight}) {
    // The hour is changed before the restart, so that the areas are entered by a game that started
    // at that hour.
    SkipToHour(walk, hour);
    walk.Restart();
    walk.EnterRoom();
    // Six teams at two hours give twelve pictures, from 2Noon to 7Noon and then from 2Night to
    // 7Night.
    for (int team = 2; team <= 7; ++team) {
      Enter(walk, TeamInfo::GetTeamType(team));
      walk.Wait(4);
      walk.Save(std::to_string(team) + (hour == kNoon ? "Noon" : "Night"));
    }
  }
}

// Waits for a new level, and taps it away.
void SeeLevel(Walk& walk, const std::string& name) {
  walk.WaitToSee("LevelTap");
  // The strip comes before the pause because it is to catch the motion; the single picture is
  // taken once that has settled.
  walk.Strip(name + "Motion", 6, .17);
  walk.Wait(.4);
  walk.Save(name);
  walk.Tap("LevelTap");
  walk.Wait(1);
}

// Needs a boost that is already running on the main attraction, so callers use StartBoost first.
void Shorten(Walk& walk) {
  TapAttraction(walk, kMainAttraction);
  walk.Tap("ShortBtn");
  walk.Tap("OkBtn");
}

void MainAttraction(Walk& walk) {
  SkipToHour(walk, kNoon);
  walk.Restart();
  walk.EnterRoom();
  Enter(walk);
  walk.Save("Idle");
  walk.Look("AreaInfoBtn", "AreaInfo");
  TapAttraction(walk, kMainAttraction);
  walk.Save("Menu");
  walk.Look("MainMenu/LevelUpBtn", "AreaTooLow");
  // The menu does not stay open after a look at one of its forms, so the attraction is tapped
  // again before each further step.
  TapAttraction(walk, kMainAttraction);
  walk.Open("BoostBtn", "Ticket");
  walk.Tap("UseBtn");
  walk.Wait(1);
  TapAttraction(walk, kMainAttraction);
  walk.Save("Boosting");
  walk.Look("MainMenu/InfoBtn", "Details");
  TapAttraction(walk, kMainAttraction);
  walk.Open("ShortBtn", "Shorten");
  walk.Open("OkBtn", "Result");
  // The second boost is started from the result of the first. It is not shortened but left to run
  // out, which the skip of 600 brings about.
  walk.Tap("BoostBtn01");
  walk.Tap("UseBtn");
  walk.Wait(1);
  Skip(walk, 600);
  walk.Save("Finished");
  TapAttraction(walk, kMainAttraction);
  walk.Tap("CloseBtn01");
  walk.Wait(.5);

  // The third boost brings level 2, a story and the important guest.
  StartBoost(walk);
  Shorten(walk);
  SeeLevel(walk, "AreaLevel");
  // Closes by code whatever the new level has opened, so that nothing covers the guest in the next
  // picture.
  PopUpManager::CloseAllPopUp();
  walk.Wait(1);
  walk.Save("ImportantGuest");
  walk.Look("ImportantGuestTouch", "ImportantRequest");
  walk.Look("AreaInfoBtn", "AreaInfoGrown");
  TapAttraction(walk, kMainAttraction);
  // The same button led to the refusal AreaTooLow earlier; now that the area has grown a level, it
  // opens the real form.
  walk.Open("MainMenu/LevelUpBtn", "LevelUp");
  walk.Tap("AttractionLvUp(Clone)/LevelUpBtn");
  SeeLevel(walk, "AttractionLevel");
}

void Stalls(Walk& walk) {
  // CallGuests is evaluated first and returns the team whose area is entered, so the guests are
  // already called when the scene opens.
  Enter(walk, CallGuests(walk));
  walk.Open("GuestTouch", "Request");
  walk.Tap("ReportBtn/On");
  walk.Wait(1.5);
  walk.Save("Thanks");
  walk.Tap("RequestResult(Clone)/CloseBtn");
  walk.Wait(.5);

  TapAttraction(walk, kSecondStall);
  walk.Save("Menu");
  walk.Look("TimeMenu/InfoBtn", "Details");
  TapAttraction(walk, kSecondStall);
  walk.Open("TimeMenu/LevelUpBtn", "LevelUp");
  walk.Tap("AttractionLvUp(Clone)/LevelUpBtn");
  SeeLevel(walk, "Level");
  TapAttraction(walk, kFirstStall);
  walk.Open("TimeMenu/FillBtn", "Fill");
  walk.Open("ReduceTimeAttraction(Clone)/FillBtn", "Filled");
  walk.Back();
  // Lets time go by so that there is stock to collect and a short cut to take, both in one
  // picture.
  Skip(walk, 450);
  walk.Wait(4);
  walk.Save("StockAndShortCut");
  TakeShortCut(walk);  // its balloon may float before that of the stock
  walk.Wait(6);
  walk.Look("TimeAttractionA/Stock", "Collected");
  walk.Open("AreaListBtn", "AreaList");
  walk.Tap("Lawn/Area601");
  // The old and the new area are the same scene, so without this pause Arrive could be met by the
  // area that is being left.
  walk.Wait(1);
  walk.Arrive("CommonAreaScene");
}

void ShortCut(Walk& walk) {
  Enter(walk);
  TakeShortCut(walk);
  // Follows the short cut at once, since a pause would miss the beginning of the flight.
  walk.Strip("Flight", 9, .5);
}

// What a player without means sees. The rows are changed on the device only.
void Lacking(Walk& walk) {
  const Ref<CommonAreaScene> scene = Enter(walk, CallGuests(walk));
  // Has to come before the rows are emptied: the boost is paid for while there are still means,
  // and only a running boost offers ShortBtn.
  StartBoost(walk);
  for (auto* item : OwnRows<DB::UserItem>()) item->amount = 0;
  TableManager<DB::Model::UserDiamond>::Clear();
  walk.Look("GuestTouch", "Request");
  TapAttraction(walk, kMainAttraction);
  walk.Look("ShortBtn", "Shorten");
  TapAttraction(walk, kFirstStall);
  walk.Look("TimeMenu/FillBtn", "Fill");
  TapAttraction(walk, kFirstStall);
  walk.Look("TimeMenu/LevelUpBtn", "LevelUp");

  for (auto* ride : OwnRows<DB::UserAttraction>()) ride->status = 1;
  for (auto* stall : OwnRows<DB::UserTimeAttraction>()) {
    // Every stall of the player gets the top level of the current one and no fills for today, so
    // its menu has neither a level nor a fill left to offer.
    stall->level = scene->CurrentTimeAttraction().MaxLevel;
    stall->today_stock_charge_count = 0;
  }
  // The rows were changed without the scene knowing, so it is refreshed before the menus are
  // opened again.
  scene->Refresh();
  TapAttraction(walk, kMainAttraction);
  walk.Save("NoTickets");
  TapAttraction(walk, kFirstStall);
  walk.Save("TopLevelAndNoFills");
}

// A campaign that doubles what attractions give, known to the device only.
void Campaign(Walk& walk) {
  Enter(walk, TeamType::VIZADOZU);
  // The closing date lies far ahead, so the campaign is still open at whatever hour the clock
  // stands.
  const std::vector<std::string> rows{
      R"({"id":1,"scene_id":5,"effect_type":3,"rate":200,"close_at":"2999-01-01 00:00:00"})"};
  // Wraps the list under the key boost. It has to be in place before the boost starts, or the
  // pictures of the mark and the result would show an ordinary one.
  DBManager::Instance().StartTask(DBManager::SetList("{\"boost\":" + Json::Write(rows) + "}", false));
  StartBoost(walk);
  walk.Save("Mark");
  Shorten(walk);
  walk.Wait(1);
  walk.Save("Result");
}

// The forms that the tutorial calls for, in its order.
void TutorialForms(Walk& walk) {
  const Ref<CommonAreaScene> scene = Enter(walk);
  // The forms are opened by direct calls and not by walk.Open, so the pause and the picture are
  // made here.
  auto look = [&walk](const char* name) {
    walk.Wait(.6);
    walk.Save(name);
  };
  scene->TutorialClickGuest(true);
  look("Request");
  // The popup exists only since the guest was clicked, so it is looked up here and not kept from
  // before.
  Find<Common::RequestPopUp>()->TutorialOnClickReportButton();
  look("Thanks");
  walk.Back();
  walk.Wait(.5);
  walk.See(kSecondStall)->Get<Common::TimeAttractionController>()->TutorialShowBalloon();
  look("Stock");
  walk.Back();
  walk.Wait(.5);

  scene->menu->TutorialShowMainAttraction(walk.See(kMainAttraction)->GetAbove<Animator>(), true);
  walk.Wait(.5);
  // The ticket starts the boost and the diamonds then shorten it, so the two halves cannot change
  // places.
  scene->menu->MainAttraction->TutorialOnClickBoost(Common::BoostPopUp::kWithTicket);
  look("Ticket");
  Find<Common::BoostPopUp>()->TutorialOnClickBoostButton(Common::BoostPopUp::kWithTicket);
  walk.Wait(.5);
  scene->menu->MainAttraction->TutorialOnClickBoost(Common::BoostPopUp::kWithDiamonds);
  look("Shorten");
  Find<Common::BoostPopUp>()->TutorialOnClickBoostButton(Common::BoostPopUp::kWithDiamonds);
  walk.Wait(2);
  // The shortened boost brings a new level, and its display has to be tapped away before the
  // result can be seen.
  walk.Tap("LevelTap");
  look("Result");
  Clock::scale = 1;
}

const Chapter scenery("area-scenery", Begin::Advanced, Scenery);
const Chapter mainAttraction("area-main", Begin::Rich, MainAttraction);
const Chapter stalls("area-stalls", Begin::Advanced, Stalls);
const Chapter shortCut("area-short-cut", Begin::Rich, ShortCut);
const Chapter lacking("area-lacking", Begin::Rich, Lacking);
const Chapter campaign("area-campaign", Begin::Rich, Campaign);
const Chapter tutorialForms("area-tutorial", Begin::New, TutorialForms);
}  // namespace
