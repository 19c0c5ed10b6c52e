// The list of items, and the use of the park's tickets.
#include <algorithm>

#include "app/app_scene_manager.h"
#include "app/unity_android.h"
#include "net/client_api.h"
#include "net/records/items.h"
#include "rewards/in_the_room.h"
#include "rewards/item_use_popup.h"
#include "rewards/items/item_list_panel.h"
#include "ui/pop_up_manager.h"

namespace {
using Items = InTheRoom;

// Checks that the item list follows the rows in the tables, and that using a ticket withstands
// impatient input. The first test changes an item's expiry and builds the list again after each
// change. The second follows one ticket from the list through the question to the result and back,
// and compares the state read at the start with the one at the end.
TEST_F(Items, TheScreenLeavesOutWhatHasExpiredAndSaysHowLongTheRestLasts) {
  AppSceneManager::ChangeScene("ItemListScene");
  player.WaitForScene("ItemListScene");
  Ref<ItemListPanel> panel = Find<ItemListPanel>();
  for (auto [seconds, text] :
       {std::pair(53 * 3600, "残り2日"), std::pair(19800, "残り5時間"), std::pair(20, "残り0分")}) {
    // Smaller units are dropped: 53 hours are 2 days and 5 hours but show as 2 days, and 19800
    // seconds are five and a half hours but show as 5.
    Has("item", fmt::format(R"({{"id":1201,"expire_day":"{}"}})", In(seconds)));
    panel->InitializeItemList();
    player.Wait(.1);
    std::string shown;
    for (auto& label : player.See("Content/0/Remaining")->AllBelow<Text>())
      if (label->Enabled()) shown += label->text;
    EXPECT_EQ(shown, text);
  }
  Has("item", fmt::format(R"({{"id":1201,"expire_day":"{}"}})", In(-1)),
      fmt::format(R"({{"id":4202,"tab_id":1,"expire_day":"{}"}})", In(-1)));
  panel->InitializeItemList();
  EXPECT_EQ(std::ranges::count(panel->itemList, 1201, &DB::Item::id), 0);
  EXPECT_EQ(panel->itemList.back()->id, 4202) << "the conversion item stays";
}

TEST_F(Items, ATicketIsSpentOnceAndItsListAndTheBackKeyAreInOrderAfterwards) {
  const int backKeyEntries = UnityAndroid::EscapeCallbackCount();
  const auto time = Utility::ClientAPI::GetTimeStatus();
  const bool noon = time == Utility::Const::TimeStatus::NOON;
  // The ticket has to change the present time, so noon takes 1402 in row 1, and any other time
  // 1401 in row 0.
  const int ticket = noon ? 1402 : 1401, held = Held(ticket);
  const std::string row = std::string("ItemList(Clone)/List/View/Content/") + (noon ? "1" : "0");
  int uses = 0;
  PopUpManager::OpenPopUp<ItemListPopUp>(PopUpManager::PopUpType::ItemList)
      ->SetItemList(ItemListPopUp::ListType::Ticket, {anyone, [&] { ++uses; }});
  player.Tap(row + "/UseBtn");
  player.Back();
  player.Tap(row + "/UseBtn");
  Find<PopUp::ItemUsePopup>()->OnClickUse();
  // A second click right after the first must not spend another ticket; the callback and the held
  // number both have to show one use.
  Find<PopUp::ItemUsePopup>()->OnClickUse();
  player.Tap("ItemUseResult01(Clone)/CloseBtn");

  EXPECT_EQ(uses, 1);
  EXPECT_NE(Utility::ClientAPI::GetTimeStatus(), time);
  EXPECT_EQ(player.Text(row + "/Held/Num"), std::to_string(held - 1));
  EXPECT_TRUE(player.Sees(row + "/UseBtn/Off"));
  player.Back();
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeyEntries);
}
}  // namespace
