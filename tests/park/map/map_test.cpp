// The park's map and the list of areas, as a player uses them.
#include <gtest/gtest.h>

#include "app/time_info.h"
#include "app/unity_android.h"
#include "events/event_utility.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/park.h"
#include "net/records/player.h"
#include "park/area/common_area_info.h"
#include "park/area/map/area_buttons.h"
#include "park/area/map/area_list_ui.h"
#include "scenario/mini_tutorial.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace {
// Walks from the room to the park's map and checks what the player finds there: marks, the wheel's
// state, the act for a new rank and the ways out. What the device remembers is put into Prefs
// before Enter, since the map compares it with the server's state on arrival. EnterGrown prepares
// a rise in rank, and CloseAct then taps the act away and leaves time for the wheel to open.
class ParkMap : public testing::Test {
 protected:
  void Enter() {
    visit.Tap("Group/Park");
    visit.WaitForScene("AreaMapScene");
    // The scene counts as entered while its cover still lies over the map, and taps would not get
    // through to the islands.
    visit.WaitFor("the map", {anyone, [this] { return !visit.Sees("Canvas/Cover"); }});
    visit.Wait(.5);
  }

  // The device last saw park rank 3; meanwhile every area has got that much experience.
  void EnterGrown(const char* exp) {
    for (const char* key : {"CurrentRank", "PreParkRank"}) Prefs().Set(key, 3);
    // A guide that is still due would hold the player on the map and get in the way of the act.
    Prefs().Set(MiniTutorialFerrisWheel::KEY_NAME, MiniTutorialFerrisWheel::DONE);
    visit.Ask("debug/area_exp", {{"exp", exp}});
    Enter();
  }

  void CloseAct() {
    // The act ignores taps at first. After the tap, 4 seconds are enough for the wheel's opening
    // to end.
    visit.Wait(2.2);
    visit.Tap("ScreenBtn");
    visit.Wait(4);
  }

  bool CanLeave() { return HeaderController::instance()->backButton->interactable && visit.CanTap("Group/Menu"); }

  std::string Wheel() { return std::string(visit.See("FerrisWheel/Look")->Get<Animator>()->State().name); }

  // Experience for each area, as text for the request. Starting from rank 3, 100 leads to rank 4
  // and 160 passes over it to rank 5.
  static constexpr const char *kRank4 = "100", *kRank5 = "160";
  Visit visit;
};

TEST_F(ParkMap, ANewParkHasRequestsAnEventAndALockedWheel) {
  Enter();
  EXPECT_FALSE(visit.Sees("RankUpAct"));
  EXPECT_EQ(visit.Text("Area601/LvText"), "Lv.1");
  EXPECT_TRUE(visit.Sees("Area601/Cmn_AttentionIcon01_AreaMap"));
  EXPECT_EQ(Wheel(), "Close");
  visit.Tap("Island/FerrisWheel");
  visit.Wait(.5);
  EXPECT_EQ(visit.Text("ConditionList"), "・遊園地RANK D 以上");
  EXPECT_EQ(Scenes::Active(), "AreaMapScene");
  visit.Back();

  visit.Tap("Island/Event");
  EXPECT_EQ(EventUtility::GetEventId(), 4001);
}

TEST_F(ParkMap, TheHelpOpensAtTheFirstVisitAndALostRequestStillGivesAMap) {
  Prefs().Set("MiniTutorialParkScene", -1);
  visit.Post("demo/fail", {{"path", "work/pickup"}, {"rc", "60100"}});
  // Enter is not used because it has no step for closing the refusal.
  visit.Tap("Group/Park");
  visit.Tap("CancelBtn");
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("MiniTutorial(Clone)"));
  EXPECT_EQ(Prefs().Integer("MiniTutorialParkScene"), 1);
  EXPECT_EQ(visit.Text("Area601/LvText"), "Lv.1");
  EXPECT_FALSE(visit.Sees("Canvas/Cover"));
}

TEST_F(ParkMap, ARequestThatHasRunOutMarksOnlyTheList) {
  Enter();
  // The time is set to now, so these requests have run out by the time the marks are made.
  for (DB::UserWork* request : OwnRows<DB::UserWork>())
    if (TableManager<DB::Work>::Get(request->work_id)->area_id == 401) request->expire_date = TimeInfo::NowData();
  std::vector<Ref<Object>> marks;
  for (int i = 0; i < 6; ++i) {
    marks.push_back(Object::Create("Mark"));
    marks.back()->SetActive(false);
  }
  // Mark 2 follows area 401: off when only running requests count, on again when all do. Mark 1
  // shows that the others are untouched.
  AreaButtons::MarkRequests(marks, AreaButtons::Requests::Running);
  EXPECT_TRUE(marks[1]->Active());
  EXPECT_FALSE(marks[2]->Active());
  AreaButtons::MarkRequests(marks, AreaButtons::Requests::All);
  EXPECT_TRUE(marks[2]->Active());
}

TEST_F(ParkMap, RankFourHoldsThePlayerUntilTheWheelHasOpened) {
  EnterGrown(kRank4);
  EXPECT_EQ(visit.Text("Words/Detail"), "エリアLｖの上限がアップしました！\n観覧車が開放されました！");
  visit.Tap("ScreenBtn");  // too early
  visit.Wait(2.2);
  visit.Tap("ScreenBtn");
  // One second after the tap the wheel is still closed, after two it is opening, and after four
  // the player is free.
  visit.Wait(1);
  EXPECT_FALSE(CanLeave());
  EXPECT_EQ(Wheel(), "Close");
  visit.Wait(1);
  EXPECT_EQ(Wheel(), "In");
  visit.Wait(2);
  EXPECT_TRUE(CanLeave());
  visit.Tap("Island/FerrisWheel");
  visit.WaitForScene("FerrisWheelScene");
}

TEST_F(ParkMap, TheActFreesTheScreenWhenTheWheelWasOpenAlready) {
  Prefs().Set("FerrisWheelStatus", 2);
  EnterGrown(kRank4);
  // No opening plays this time, so closing the act must itself release the buttons.
  CloseAct();
  EXPECT_TRUE(CanLeave());
  EXPECT_TRUE(visit.See("Island/Area201")->Get<Button>()->interactable);
}

TEST_F(ParkMap, TheBackKeyDoesNotSkipTheOpeningOfTheWheel) {
  EnterGrown(kRank4);
  // The key must do nothing here: the act still has to be there for the tap in CloseAct, and the
  // wheel still opens.
  visit.Back();
  CloseAct();
  EXPECT_EQ(Wheel(), "Open");
  EXPECT_TRUE(CanLeave());
  visit.Back();
  visit.WaitForScene("MyRoomScene");
}

TEST_F(ParkMap, AGuideWhoIsStillDueHoldsThePlayerOnTheMap) {
  Prefs().Set(MiniTutorialFerrisWheel::KEY_NAME, MiniTutorialFerrisWheel::DUE);
  Enter();
  ASSERT_TRUE(visit.Sees("TAdv"));
  visit.Back();
  visit.Wait(2);
  EXPECT_EQ(Scenes::Active(), "AreaMapScene");
}

TEST_F(ParkMap, APassedOverRankAndAClipThatNeverEndsHoldNobody) {
  EnterGrown(kRank5);
  EXPECT_EQ(Wheel(), "Open");
  // At speed 0 the clip never reaches its end, so the act must accept the tap after a while
  // without it.
  visit.See("Panel/Map")->Get<Animator>()->speed = 0;
  visit.Wait(5);
  visit.Tap("ScreenBtn");
  EXPECT_FALSE(visit.Sees("ScreenBtn"));
}

TEST_F(ParkMap, TheMapLeadsIntoAnAreaAndItsListIntoAnother) {
  Enter();
  visit.Tap("Island/Area601");
  visit.WaitForScene("CommonAreaScene");
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<CommonAreaInfo>().TeamID, TeamType::DOLVINE);

  Ref<AreaListUI> list = Find<AreaListUI>();
  const int backKeyEntries = UnityAndroid::EscapeCallbackCount();
  // Showing the list twice may register only one entry for the back key; a second would stay
  // behind after the list has closed.
  list->Show();
  list->Show();
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("List/Window"));
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeyEntries);

  for (int tap = 0; tap < 2; ++tap) finger::Tap(visit.See("AreaListBtn"));
  visit.Wait(.5);
  EXPECT_EQ(visit.Text("Lawn/Area701/LvText"), "Lv.1");
  visit.Tap("Lawn/Area701");
  // Both areas use a scene of the same name, so waiting for the name alone would succeed at once.
  // The old list going away proves that the first scene has left.
  visit.WaitFor("the scene to go", {anyone, [list] { return !list; }});
  visit.WaitForScene("CommonAreaScene");
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<CommonAreaInfo>().TeamID, TeamType::MARROWIN);
}
}  // namespace
