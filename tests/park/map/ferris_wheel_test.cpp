// The ferris wheel: turning it, and pouring kiseki.
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "net/client_api.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "park/area/ferris_wheel/ferris_wheel_panel.h"
#include "park/area/ferris_wheel/ferris_wheel_scene.h"
#include "park/area/ferris_wheel/lv_up_result_popup.h"
#include "tools/visit.h"

namespace {
namespace ClientAPI = Utility::ClientAPI;

// Plays the ferris wheel scene through its buttons and compares what the screen shows with what
// the client holds after the server's reply. Tests set up kiseki and points first, then call
// Enter, then pour. A press pours while it is held and is settled by one request afterwards, so
// amounts are compared only once WaitForReply is through.
class Wheel : public testing::Test {
 protected:
  void Enter() {
    AppSceneManager::ChangeScene<FerrisWheelScene>();
    visit.WaitForScene("FerrisWheelScene");
    // The scene is there before its gondolas can be used, so its name alone is not enough to wait
    // for.
    visit.WaitFor("the gondolas", [] { return Find<FerrisWheelPanel>()->canStart; });
    visit.Wait(.3);
  }

  void Pour(double seconds) {
    visit.Hold("Pour/On", seconds);
    WaitForReply();
  }

  void WaitForReply() {
    visit.WaitFor("the reply", [] { return !APIManager::IsRequesting(); });
    visit.Wait(.5);
  }

  static int Kiseki() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI); }

  // The rest goes into the gondolas of others.
  void KeepKiseki(int kept) {
    // The player must own at least the amount to be kept, or the value sent would be negative.
    const int spent = Kiseki() - kept;
    visit.Ask("gondola/inject_item", {{"unit_id", "702"}, {"value", std::to_string(spent)}});
  }

  bool Shows(int hero) { return visit.Text("Kiseki/Name") == ClientAPI::GetUnitNameFrome(hero); }

  Visit visit;
};

TEST_F(Wheel, TurnsRoundTheEndsOfItsListAndOpensWhereItWasLeft) {
  // A remembered hero who is not in the list must lead to the first gondola, 201.
  Prefs().Set(FerrisWheelPanel::GONDORA_UNIT_ID, 999);  // nobody
  Enter();
  EXPECT_TRUE(Shows(201));
  // Day and night have their own arrows, and only one pair is on the screen. Left of the first
  // gondola comes the last, 808.
  visit.Tap(visit.Sees("NoonArrows") ? "NoonArrows/LeftBtn" : "NightArrows/LeftBtn");
  EXPECT_FALSE(visit.Sees("Pour/On"));
  visit.Wait(.5);
  EXPECT_TRUE(Shows(808));
  EXPECT_EQ(FindAll<FerrisWheel::FerrisWheelScrollViewCell>().at(3)->unitID, 808);
  visit.Back();
  visit.WaitForScene("AreaMapScene");
  Enter();
  EXPECT_TRUE(Shows(808));
}

TEST_F(Wheel, APressPaysWhatItPoursAndTellsOfItsLevels) {
  Enter();
  const int before = Kiseki();
  // A touch this short must cost nothing.
  Pour(.05);
  EXPECT_EQ(Kiseki(), before);
  Pour(.8);
  const int poured = ClientAPI::GeTGondoraKisekiPoint(201);
  EXPECT_GT(poured, 0);
  EXPECT_EQ(Kiseki(), before - poured);
  // Level 1 asks for 200 points, and .8 seconds stay below that, so no result may open yet.
  EXPECT_EQ(visit.Text("Kiseki/Gauge"), std::to_string(poured) + "/200");
  EXPECT_FALSE(visit.Sees("LvUpResult(Clone)"));

  // This press runs through several levels, yet one result covers them: from 1 straight to the
  // level reached.
  Pour(5);
  const int level = ClientAPI::GeTGondoraLV(201);
  EXPECT_GT(level, 2);
  EXPECT_EQ(visit.Text("Level/Before"), "1");
  EXPECT_EQ(visit.Text("Level/After"), std::to_string(level));
}

TEST_F(Wheel, KisekiThatIsOneShortGainsNoLevel) {
  // The first level costs 200, so 199 are poured to the last one without reaching it.
  KeepKiseki(199);
  Enter();
  Pour(5);
  EXPECT_EQ(ClientAPI::GeTGondoraKisekiPoint(201), 199);
  EXPECT_FALSE(visit.Sees("LvUpResult(Clone)"));
  EXPECT_TRUE(visit.Sees("NoKiseki"));
  EXPECT_FALSE(visit.Sees("Pour/On"));
}

TEST_F(Wheel, TheLastLevelEndsThePress) {
  const int last = ClientAPI::GetGondoraNeedPointForLvUp(ClientAPI::GeTGondoraMaxLevel() - 1);
  // The kiseki come first because the injection after them is paid from them. It stops 50 short of
  // the last level, and the press must then end exactly on that total, however long the finger
  // stays.
  visit.Ask("debug/recieve", {{"type", std::to_string(int(Utility::Const::ItemType::KISEKI))}, {"amount", "90000"}});
  visit.Ask("gondola/inject_item", {{"unit_id", "201"}, {"value", std::to_string(last - 50)}});
  Enter();
  Pour(3);
  EXPECT_EQ(ClientAPI::GeTGondoraKisekiPoint(201), last);
  EXPECT_EQ(visit.Text("Next/Num"), "MAX");
  EXPECT_TRUE(visit.Sees("MaxLevel"));
  EXPECT_FALSE(visit.Sees("Pour/On"));
}

TEST_F(Wheel, ARefusedPressIsTakenBack) {
  Enter();
  const int before = Kiseki();
  visit.Post("demo/fail", {{"path", "gondola/inject_item"}, {"rc", "60100"}});
  // Pour would wait for the reply at once, but here the refusal has to be closed in between.
  visit.Hold("Pour/On", 3);
  visit.Tap("CancelBtn");
  WaitForReply();
  EXPECT_EQ(Kiseki(), before);
  EXPECT_EQ(visit.Text("Kiseki/Gauge"), "0/200");
  EXPECT_TRUE(visit.CanTap("Pour/On"));
}

TEST_F(Wheel, WithoutGondolasItStandsEmpty) {
  TableManager<DB::UserGondola>::Clear();
  // Both steps are needed: the rows already loaded are cleared, and the request that would bring
  // them back fails. Enter is not used because it has no step for closing the refusal.
  visit.Post("demo/fail", {{"path", "gondola/get_list"}, {"rc", "60100"}});
  AppSceneManager::ChangeScene<FerrisWheelScene>();
  visit.Tap("CancelBtn");
  visit.Wait(1);
  EXPECT_EQ(visit.Text("Kiseki/Name"), "ゴンドラがありません");
  EXPECT_FALSE(visit.Sees("Pour/On"));
  EXPECT_FALSE(visit.Sees("Gondolas"));
}

TEST_F(Wheel, TheResultAlsoShowsAsAPanelOfTheScreen) {
  Enter();
  Ref<Object> panel = Copy(Templates::Read(R"(
    <object name="Panel" active="false"><Rect at="fill"/><Animator controller="ui"/>
      <FerrisWheel.FerrisWheelPopupPanel LvUpResult="LvUpResult"/>
      <use template="Prefabs/Popup/LvUpResult" active="false"><FerrisWheel.AddKisekiResultUpPopUp/></use>
    </object>)",
                                           "Panel"),
                           visit.See("Panel/Ride"));
  panel->Get<FerrisWheel::FerrisWheelPopupPanel>()->ShowLvUpResult({301, 2, 4, "", 70});
  visit.Wait(1);
  EXPECT_EQ(visit.Text("Name/Team3"), ClientAPI::GetUnitNameFrome(301));
  EXPECT_FALSE(visit.Sees("Name/Team2"));
  // Hiding the result must also switch off the panel around it, or an empty panel would stay over
  // the screen.
  panel->GetBelow<FerrisWheel::AddKisekiResultUpPopUp>()->Hide();
  visit.Wait(1);
  EXPECT_FALSE(panel->Active());
}
}  // namespace
