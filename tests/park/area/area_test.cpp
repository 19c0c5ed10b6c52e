// A team's area, played against the local server.
#include <gtest/gtest.h>

#include "app/time_info.h"
#include "net/error_pop_up_manager.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "park/area/attractions/attraction_controller.h"
#include "park/area/attractions/attraction_menu.h"
#include "park/area/common_area_scene.h"
#include "park/area/dev_json_manager.h"
#include "park/area/popups/reduce_time_attraction_popup.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/area_visit.h"
#include "tools/bad_line.h"
#include "tools/finger.h"
#include "ui/pop_up_manager.h"

namespace {
using namespace AreaVisit;
using Common::SpineManager;
using Utility::Const::ItemType;
using Utility::ItemManager::GetNum;

// Plays a team's area through its buttons, with a Visit that drives the game and talks to the
// local server. Tests usually enter the area, tap or move the time on, wait until something shows,
// and then compare the screen with the stored rows. Refuse and Dismiss go together: the first
// arranges an error for the next request to a path, the second waits for its popup and closes it.
// Anything meant to shape the entry, such as guests or changed rows, has to be arranged before
// Enter.
class Area : public testing::Test {
 protected:
  // The next request to that path is refused.
  void Refuse(const std::string& path) { visit.Post("demo/fail", {{"path", path}, {"rc", "60100"}}); }

  // Closes the popup of that refusal, without a retry.
  void Dismiss() {
    visit.WaitFor("the refusal", {anyone, [] { return ErrorPopUpManager::IsOpenPopup(); }});
    visit.Wait(.5);
    visit.Back();
    visit.Wait(1);
    ASSERT_FALSE(ErrorPopUpManager::IsOpenPopup());
  }

  // Faster than any finger.
  void PressTwice(const std::string& name) {
    // Both clicks fall into the same frame, before anything the first one started can move on by a
    // step of the loop.
    const Ref<Button> button = visit.See(name)->Get<Button>();
    button->clicked();
    button->clicked();
  }

  // Made anew for each test, so no test sees what another has spent or collected.
  Visit visit{Begin::Rich};
};

TEST_F(Area, AFinishedBoostIsCollectedOnceHoweverOftenItIsTapped) {
  const auto scene = Enter(visit);
  StartBoost(visit);
  Skip(visit, 600);
  const int kiseki = GetNum(ItemType::KISEKI);
  const auto ride = visit.See(kMainAttraction)->Get<Common::AttractionController>();
  // The server holds its reply back, so the second click comes while the first request is still
  // under way.
  visit.Post("demo/fail", {{"path", "attraction/boost_done"}, {"wait", "200"}});
  ride->OnClick();
  Loop::Step(1 / 60.);
  ride->OnClick();
  visit.WaitToSee("BoostResult(Clone)");
  // Leaves time for a late error popup or menu from the second tap to appear.
  visit.Wait(2);
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_FALSE(visit.Sees("MainMenu"));
  EXPECT_EQ(GetNum(ItemType::KISEKI), kiseki + 50);
  EXPECT_EQ(visit.Text("Gains/Exp/Num"), std::to_string(scene->AreaInfo().GetAreaExp()));
  EXPECT_EQ(scene->AttractionInfo().GetState(), MainAttractionState::Default);
}

TEST_F(Area, ABoostSaysThatThePresentBoxHasWhatFoundNoRoom) {
  // Such an amount leaves no room for more of that item, so what the boost brings must go to the
  // present box.
  visit.Ask("debug/recieve", {{"type", "3"}, {"id", "3001"}, {"amount", "9999"}});
  Enter(visit);
  StartBoost(visit);
  Skip(visit, 600);
  TapAttraction(visit, kMainAttraction);
  visit.WaitToSee("BoostResult(Clone)");
  EXPECT_TRUE(visit.Sees("BoostResult(Clone)/PresentBox"));
}

TEST_F(Area, AnAttractionWithoutItsPictureWaitsUnderItsCover) {
  // Must come before Enter, which loads the picture.
  BadLine::WithholdBundle(visit, "images/park/mainattraction");
  Enter(visit);
  EXPECT_EQ(visit.See(kMainAttraction)->Get<Image>()->picture, Picture::Find("stage/covered"));
  TapAttraction(visit, kMainAttraction);
  EXPECT_TRUE(visit.Sees("MainMenu"));
}

TEST_F(Area, AtItsTopLevelAnAttractionInvitesToABoostAlone) {
  const auto scene = Enter(visit);
  for (auto* area : OwnRows<DB::UserArea>()) area->exp = 9999;
  // One level below the top, with plenty of area experience, the sign for a level-up shows; one
  // level later only the boost is left to offer.
  for (auto* ride : OwnRows<DB::UserAttraction>()) ride->level = scene->AttractionInfo().MaxLevel - 1;
  scene->Refresh();
  visit.Wait(.5);
  EXPECT_TRUE(visit.Sees("Accessories/MainAttraction/LevelUp"));
  for (auto* ride : OwnRows<DB::UserAttraction>()) ++ride->level;
  scene->Refresh();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("Accessories/MainAttraction/LevelUp"));
  EXPECT_TRUE(visit.Sees("Accessories/MainAttraction/Boostable"));
}

TEST_F(Area, ShorteningCanBeTriedAgainAndSurvivesTheBoostsEndInMidRequest) {
  Enter(visit);
  StartBoost(visit);
  TapAttraction(visit, kMainAttraction);
  visit.Tap("ShortBtn");
  Refuse("attraction/boost_end");
  visit.Tap("OkBtn");
  Dismiss();

  // The request is sent first and then the clock passes the end of the boost, so the reply finds a
  // boost that is already over.
  visit.See("OkBtn")->Get<Button>()->clicked();
  TimeInfo::SetServerTime(TimeUtil::GetUnixTime(TimeInfo::NowData()) + 600);
  visit.WaitToSee("BoostResult(Clone)");
  visit.Wait(1);
  // Only the result may be open: the popup for shortening has to close, and the result must not
  // come twice.
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
}

TEST_F(Area, TheOfferToShortenClosesWhenTheBoostIsOver) {
  Enter(visit);
  StartBoost(visit);
  TapAttraction(visit, kMainAttraction);
  visit.Tap("ShortBtn");
  Skip(visit, 600);
  visit.Wait(.5);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
  EXPECT_TRUE(visit.Sees("Complete"));
}

TEST_F(Area, AFillIsPaidOnce) {
  Enter(visit);
  const int diamonds = GetNum(ItemType::DIA);
  TapAttraction(visit, kFirstStall);
  visit.Tap("TimeMenu/FillBtn");
  visit.Wait(.5);
  PressTwice("ReduceTimeAttraction(Clone)/FillBtn");
  visit.WaitToSee("ReceivesResultMultipleEvent(Clone)");
  visit.Wait(1);
  // Two presses in one frame cost 30 diamonds once, and the number in the head of the screen must
  // agree with the stored one.
  EXPECT_EQ(GetNum(ItemType::DIA), diamonds - 30);
  EXPECT_EQ(visit.Text("Group/Diamond/Num"), std::to_string(diamonds - 30));
}

TEST_F(Area, StockShowsByItselfAndCanBeCollectedAfterARefusal) {
  const auto scene = Enter(visit);
  EXPECT_FALSE(visit.Sees("TimeAttractionA/Stock"));
  // 450 seconds are enough for one piece of stock, and its badge appears without a tap or a new
  // entry.
  Skip(visit, 450);
  EXPECT_EQ(visit.Text("TimeAttractionA/Stock/Badge"), "1");
  Refuse("time_attraction/recieve");
  visit.Tap("TimeAttractionA/Stock");
  Dismiss();
  // After the refusal the same stock must still be there to tap, and this second try empties it.
  visit.Tap("TimeAttractionA/Stock");
  visit.WaitToSee("ReceivesResultSingle(Clone)");
  EXPECT_EQ(scene->TimeAttractionInfo()[0].GetStockNum(), 0);
}

TEST(AdvancedArea, StockThatComesWhileALevelIsBoughtMustBeCollectedFirst) {
  Visit visit{Begin::Advanced};
  Enter(visit);
  TapAttraction(visit, kFirstStall);
  visit.Tap("TimeMenu/LevelUpBtn");
  visit.Wait(1);
  // Stock arrives while the level-up popup is already open, so what the popup knew when it opened
  // is out of date.
  Skip(visit, 7200);
  visit.Tap("AttractionLvUp(Clone)/LevelUpBtn");
  // The player gets a note and the popup closes; no request runs into an error.
  visit.WaitToSee("Notes/Busy");
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_FALSE(visit.Sees("AttractionLvUp(Clone)/LevelUpBtn"));
}

TEST_F(Area, OneMenuIsOpenAtATimeAndGivesWayToBackKeyAndPopups) {
  const auto scene = Enter(visit);
  TapAttraction(visit, kMainAttraction);
  TapAttraction(visit, kFirstStall);
  TapAttraction(visit, kSecondStall);
  EXPECT_FALSE(visit.Sees("MainMenu"));
  // Of three taps in a row the last one counts: the menu belongs to the second stall, index 1 in
  // the list.
  EXPECT_EQ(visit.Text("TimeMenu/Head/NameText"), scene->TimeAttractionInfo()[1].GetName());
  EXPECT_TRUE(visit.CanTap("TimeMenu/InfoBtn"));
  // Units can't be touched while a menu is open, and closing it must lift that again.
  EXPECT_TRUE(*SpineManager::IsDontTouch);
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("TimeMenu"));
  EXPECT_FALSE(*SpineManager::IsDontTouch);

  TapAttraction(visit, kMainAttraction);
  visit.Tap("AreaInfoBtn");
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("MainMenu"));
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
  EXPECT_TRUE(scene);
}

TEST_F(Area, ARequestIsReportedOnceAndItsGuestLeaves) {
  // CallGuests returns the team whose area has a guest waiting, so that is the area to enter.
  const auto scene = Enter(visit, CallGuests(visit));
  visit.Tap("GuestTouch");
  visit.WaitToSee("ReportBtn/On");
  PressTwice("ReportBtn/On");
  visit.WaitToSee("RequestResult(Clone)");
  visit.Wait(2);
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
  EXPECT_GT(scene->AreaInfo().GetAreaExp(), 0);
  EXPECT_EQ(visit.Text("Gains/Next"), std::to_string(scene->AreaInfo().GetNextAreaExp()));
  EXPECT_FALSE(visit.Sees("GuestTouch"));
}

TEST_F(Area, AGuestWhoWaitsTakesNoWalkMeanwhile) {
  const TeamType team = CallGuests(visit);
  for (const auto* request : OwnRows<DB::UserWork>()) {
    const DB::Work& work = *TableManager<DB::Work>::Get(request->work_id);
    for (auto* rate : TableManager<DB::GuestRate>::GetList())
      if (rate->area_id == work.area_id) {
        // Every rate of that area now names the waiting guest, at a high rate by day and night, so
        // any walker drawn there would be the same guest.
        rate->guest_id = work.guest_id;
        rate->noon_rate = rate->night_rate = 10000;
      }
  }
  const auto scene = Enter(visit, team);
  // One more than the team's own units: the guest stands there once, as the one who waits, and not
  // again as a walker.
  EXPECT_EQ(SpineManager::UnitList().size(), scene->GetAreaUnitList().size() + 1);
}

TEST_F(Area, AGuestWhoseThanksWereLostOnTheWayHasLeftAllTheSame) {
  const TeamType team = CallGuests(visit);
  Enter(visit, team);
  visit.Tap("GuestTouch");
  // Here the server does its part and only the reply is lost, so the game learns of the success
  // when the area is entered again.
  BadLine::Arrange(visit, "work/report", BadLine::Mishap::ReplyLost);
  visit.Tap("ReportBtn/On");
  BadLine::GiveUp(visit);
  visit.EnterRoom();
  Enter(visit, team);
  EXPECT_FALSE(visit.Sees("GuestTouch"));
}

TEST_F(Area, TheShortCutBringsStockAndARefusedOneFreesTheStalls) {
  auto scene = Enter(visit);
  Refuse("petit_hero/receive");
  TakeShortCut(visit);
  Dismiss();
  // If the refusal left this flag set, the stalls would stay blocked.
  EXPECT_FALSE(scene->IsShortCutAnimation);

  // Noted by a clock that ran ahead.
  Prefs().Set("WorkTimer_201", "2999-01-01 00:00:00");
  scene = Enter(visit);
  visit.Tap("Icons/Gift");
  visit.Wait(2);
  // The stock is held back while the animation runs and shows only at its end, when the flag is
  // cleared too.
  EXPECT_FALSE(visit.Sees("TimeAttractionA/Stock"));
  visit.WaitToSee("TimeAttractionA/Stock");
  EXPECT_FALSE(scene->IsShortCutAnimation);
  // The time noted in the future has been replaced. Comparing text is enough, because the year
  // comes first.
  EXPECT_LT(Prefs().Text("WorkTimer_201"), "2999");
}

TEST_F(Area, ADoubleTapOnTheClockOpensNoRideBehindIt) {
  Enter(visit);
  visit.WaitToSee("Icons/Gift");
  // The units stand still at a fixed spot, so their walks can't decide what the taps hit.
  for (auto& unit : SpineManager::UnitList()) {
    unit->Stop();
    unit->GetObject().SetPosition({0, 0, -1.3f});
  }
  visit.Wait(.1);
  const Vec2 clock = finger::Middle(visit.See("Icons/Gift"));
  for (int tap = 0; tap < 2; ++tap) {
    finger::Tap(clock);
    visit.Wait(.5);
  }
  visit.Wait(1);
  EXPECT_FALSE(visit.Sees("BoostBtn"));
  // Now the same spot opens the menu, which proves that the ride was there to be hit all along.
  finger::Tap(clock);
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("BoostBtn"));
}

TEST_F(Area, InTheTutorialItIsNoonWithOneGuestAndStockToCollect) {
  CallGuests(visit);
  SkipToHour(visit, 20);
  Ref<Object> guide = Object::Create("Tutorial");
  // Enter changes the scene, and the guide has to outlive that for the tutorial to be running
  // inside the area.
  guide->Persist();
  guide->Add<TutorialManager>();
  const auto scene = Enter(visit);
  // Noon is shown although the clock was moved to 20.
  EXPECT_TRUE(visit.Sees("BgBackCanvas/Noon"));
  EXPECT_EQ(SpineManager::UnitList().size(), scene->GetAreaUnitList().size() + 1);
  EXPECT_TRUE(*SpineManager::IsDontTouch);
  EXPECT_FALSE(visit.See("AreaListBtn")->Get<Button>()->interactable);
  EXPECT_FALSE(visit.Sees("TimeAttractionA/Stock"));
  EXPECT_EQ(visit.Text("TimeAttractionB/Stock/Badge"), "1");
  for (const std::string path :
       {"Main/TimeAttractionB/Cmn_SampleTimeAttractionBL", "Accessories/MainAttraction/BoostTime"})
    EXPECT_TRUE(scene->GuestTouchObject->Parent()->Child("Attraction/Team2(Clone)/" + path)) << path;
}

TEST_F(Area, AnAreaLeavesTheOpeningOfTheWheelToTheMap) {
  // The rank last noted is 3. The new experience lifts the park to the level at which the wheel
  // opens, but entering an area must leave the note alone, or the map would find nothing new to
  // show.
  Prefs().Set("PreParkRank", 3);
  Enter(visit);
  for (auto* area : OwnRows<DB::UserArea>()) area->exp = 900;
  ASSERT_GE(Utility::ClientAPI::GetParkRank(), Utility::Const::FERRIS_WHEEL_OPEN_LEVEL);
  Enter(visit, TeamType::ZOR);
  EXPECT_EQ(visit.See("FerrisWheelMain/Adjustment")->Get<Animator>()->State().name, "Turn");
  EXPECT_EQ(Prefs().Integer("PreParkRank"), 3);
}

TEST_F(Area, TheFormsThatNoButtonReachesWork) {
  const auto scene = Enter(visit);
  API::StockResult stock;
  stock.recieved_time_attraction_stock_item_id_arr = {
      int(TableManager<DB::TimeAttractionStockItemTable>::GetData()[0].id)};
  const Ref<Object> list = Copy(Templates::Get("Park/Area/ReceivePopup"), scene->Child("Canvas"));
  list->Get<Common::ReceivePopup>()->Show(0, stock);
  EXPECT_TRUE(visit.Text("ReceivePopup(Clone)/List/View/Content").starts_with("・"));

  // The component is added here rather than copied with the template, so its field must be set by
  // hand before use.
  list->Add<Common::ErrorBoost>()->attractionMenu = scene->menu->MainAttraction;
  list->Get<Common::ErrorBoost>()->OnclickResultConfirm();
  visit.WaitToSee("BoostResult(Clone)");
  EXPECT_FALSE(list->Active());
  // Nothing was earned, so the result has no item rows and shows zeros.
  EXPECT_EQ(visit.See("Gains/Items/Row")->ChildCount(), 0);
  EXPECT_EQ(visit.Text("Gains/Gained/Num"), "0");
  EXPECT_EQ(visit.Text("Gains/Exp/Num"), "0");

  const auto note = list->Add<Common::ResultPopUp>();
  note->name = list->Get<Text>("Message");
  note->attractionMenu = scene->menu->MainAttraction;
  note->Show(Common::Dev_JsonManager::LoadAttraction().value());
  EXPECT_EQ(note->name->text, "ほしくずコースターLv.1");
  // Boosting again from the note leads to the menu that offers the boost items.
  note->ReBoost();
  visit.WaitToSee("UseBtn");
}

TEST_F(Area, WhatAnAreaEarnsWhileItWaitsForTheParksRankIsNotCalledNothing) {
  const auto scene = Enter(visit);
  // The other areas drop to zero to keep the park's rank low, so area 201 can't go beyond level 5.
  for (auto* area : OwnRows<DB::UserArea>()) area->exp = area->area_id == 201 ? 394 : 0;  // the end of level 5
  // Saved after the change, so that the jump to 394 isn't taken for a gain.
  scene->AreaInfo().SavePreData();
  const Ref<Object> list = Copy(Templates::Get("Park/Area/ReceivePopup"), scene->Child("Canvas"));
  list->Add<Common::ErrorBoost>()->attractionMenu = scene->menu->MainAttraction;
  list->Get<Common::ErrorBoost>()->OnclickResultConfirm();
  visit.WaitToSee("BoostResult(Clone)");
  visit.Wait(1);
  // The text says that the experience is added at the next rank-up; the plain 0 of the test before
  // would be wrong here.
  EXPECT_EQ(visit.Text("Gains/Exp/Num"), "RANKアップで加算");
  EXPECT_EQ(visit.Text("Gains/Next"), "RANK E");
}
}  // namespace
