// The mission page, and the notice of cleared missions.
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/in_the_room.h"
#include "rewards/mission_notice.h"
#include "rewards/missions/mission_panel.h"
#include "ui/pop_up_manager.h"

namespace {
using Status = MissionInfo::Status;

// Follows missions from being cleared to being paid, and the notices that report them. Own gives
// pointers to the player's rows, so a test can set a status in place and then have the page or the
// notice look at it. Shown finds the panel anew at each call, and its answer changes with the tab
// and the banner. The notice depends on time, popups and the footer, so its test counts seconds
// between interruptions.
class Missions : public InTheRoom {
 protected:
  static std::vector<DB::UserMission*> Own(MissionInfo::Type type) {
    return OwnRows<DB::UserMission>(
        [type](auto& own) { return TableManager<DB::Mission>::Get(own.mission_id)->mission_type == int(type); });
  }

  void OpenPage() {
    player.Tap("MissionBtn");
    player.WaitForScene("MissionScene");
  }

  static MissionInfo& Shown() { return Find<MissionPanel>()->Shown(); }
};

TEST_F(Missions, AClearedMissionIsAnnouncedAndPaysAlsoAfterARefusal) {
  const Pairs attraction{{"attraction_id", std::to_string(OwnRows<DB::UserAttraction>().at(0)->attraction_id)}};
  player.Ask("attraction/boost_start", attraction);
  player.Ask("attraction/boost_end", attraction);
  EXPECT_TRUE(player.Text("Report/Name").starts_with("アトラクションを1回ブースト"));
  OpenPage();
  EXPECT_EQ(player.Text("Side/Event/Badge"), "1");
  player.Tap("Side/Event");

  // Makes the server refuse the receipt with this code. After Back the mission must still be
  // completed and unpaid, so that AllBtn can collect it.
  player.Post("demo/fail", {{"path", "mission/receive"}, {"rc", "60100"}});
  player.Tap("ReceiveBtn");
  player.Wait(1);
  player.Back();  // gives the request up
  player.Wait(1);
  ASSERT_EQ(Shown().GetCompletedNum(), 1);

  // Copied, because receiving changes the list: its first mission is waiting now, and afterwards a
  // received one stands at its back.
  const auto prize = *Shown().MissionList[0].Prize;
  const int before = Utility::ItemManager::GetNum(prize.Type, prize.PK);
  player.Tap("AllBtn");
  player.Tap("ReceivesResultSingle(Clone)/CloseBtn");
  EXPECT_EQ(Utility::ItemManager::GetNum(prize.Type, prize.PK), before + prize.Num);
  EXPECT_EQ(Shown().MissionList.back().Status, Status::RECEIVED);
  EXPECT_FALSE(player.Sees("Side/Event/Badge"));
}

TEST_F(Missions, AfterTheBeginnersMissionsComeThoseOfEventsOrTheDailyOnes) {
  OpenPage();
  player.Tap("Side/Event");
  EXPECT_EQ(Shown().TypeID, MissionInfo::Type::BEGINNER);
  for (auto* own : Own(MissionInfo::Type::BEGINNER)) own->status = int(Status::RECEIVED);
  Find<MissionPanel>()->SetBannerList(MissionInfo::Tab::EVENT);
  EXPECT_EQ(Shown().EventID, 3001);
  player.Wait(.5);
  player.Tap("Banner(Clone)");  // the shown one
  EXPECT_EQ(Shown().EventID, 3001);
  // The banners are clones with the same name, so the second is renamed to be tapped by itself.
  player.See("Banners/Row")->Child(1)->name = "Second";
  player.Tap("Second");
  EXPECT_EQ(Shown().EventID, 4001);

  player.Back();
  player.WaitForScene("MyRoomScene");
  for (auto* own : Own(MissionInfo::Type::BEGINNER)) own->status = int(Status::RECEIVED);
  // With both events over as well, the tab falls back to the daily missions.
  Has("event", R"({"id":3001,"open_end_date":"2020-02-01 00:00:00"})",
      R"({"id":4001,"open_end_date":"2020-02-01 00:00:00"})");
  OpenPage();
  Find<MissionPanel>()->SetBannerList(MissionInfo::Tab::EVENT);
  EXPECT_EQ(Shown().TypeID, MissionInfo::Type::DAILY);
  EXPECT_TRUE(player.Sees("Side/Event/Closed"));
}

TEST_F(Missions, NoticesWaitForTheirTurnUntilAPopupIsLeftAndForAFooter) {
  const auto daily = Own(MissionInfo::Type::DAILY);
  std::vector<std::string> cleared;
  for (int i : {0, 1, 2}) {
    // The middle one has been received already, so three ids leave two notices to show.
    daily.at(i)->status = int(i == 1 ? Status::RECEIVED : Status::COMPLETED);
    cleared.push_back(std::to_string(daily[i]->id));
  }
  HeaderController::HideFooter();
  MissionNotice::CheckMission(cleared);
  player.Wait(1);
  EXPECT_FALSE(player.Sees("Report"));
  PopUpManager::OpenPopUp(PopUpManager::PopUpType::NameError);
  HeaderController::ShowFooter();
  player.Wait(1);
  EXPECT_FALSE(player.Sees("Report"));

  // The footer is back but held, which keeps the notice away just as hiding it did; assigning an
  // empty Hold further down lets go of it.
  Hold act = HeaderController::HoldFooter();
  PopUpManager::CloseAllPopUp();
  player.Wait(1);
  EXPECT_FALSE(player.Sees("Report"));

  act = {};
  player.Wait(1);
  const std::string first = player.Text("Report/Name");
  const auto interrupt = [this] {
    PopUpManager::OpenPopUp(PopUpManager::PopUpType::NameError);
    player.Wait(.5);
    EXPECT_FALSE(player.Sees("Report"));
    PopUpManager::CloseAllPopUp();
    player.Wait(.8);
  };
  interrupt();
  interrupt();
  EXPECT_FALSE(player.Sees("Report")) << "it waits until the player has come to rest";
  // Each interruption starts the wait again: .8 seconds after the last popup was too soon, and 2.5
  // seconds are enough.
  player.Wait(1.7);
  EXPECT_TRUE(player.Sees("Report"));
  interrupt();
  player.Wait(2.4);
  EXPECT_EQ(player.Text("Report/Name"), first) << "it has hardly been seen";
  // The first notice was back by 3.2 seconds after the last popup, and this time it counts as
  // read. The second one follows within .8 seconds, without the long wait of a notice that was cut
  // short.
  interrupt();
  EXPECT_TRUE(player.Sees("Report"));
  EXPECT_NE(player.Text("Report/Name"), first) << "there was time to read it";
  // Nothing may follow the second notice, as the mission already received gets none.
  player.Wait(5);
  EXPECT_FALSE(player.Sees("Report"));
}
}  // namespace
