// The present box, as a player uses it.
#include "app/unity_android.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "rewards/in_the_room.h"
#include "rewards/presents/present_box.h"
#include "rewards/presents/present_box_sort_filter.h"
#include "rewards/presents/present_receipt_views.h"
#include "rewards/preset_box_sort_and_filter.h"
#include "tools/finger.h"
#include "ui/infinite_scroll.h"
#include "ui/pop_up_manager.h"

namespace {
using Utility::Const::ItemType;

// Opens the present box before each test and waits until its receive button can be tapped. The
// tests then act by taps or directly on Box, and compare the open popups, the back-key entries and
// the rows. Waiting counts the rows of one kind with status 1 straight from the table, so it also
// sees presents that the filter hides.
class Presents : public InTheRoom {
 protected:
  Presents() {
    player.Tap("PresentBtn");
    player.WaitFor("the box", {anyone, [this] { return player.CanTap("ReceiveBtn"); }});
  }

  static int Waiting(ItemType kind) {
    return int(OwnRows<DB::UserPresentBox>([kind](auto& row) {
      return row.status == 1 && ItemType(row.present_type) == kind;
    }).size());
  }

  static PresentBox& Box() { return *Find<PresentBox>(); }
};

TEST_F(Presents, ReceivingAllTakesOnlyTheKindsThatAreShown) {
  const int diamonds = Utility::ItemManager::GetNum(ItemType::DIA), items = Waiting(ItemType::ITEM);
  // Item is tapped twice, which chooses it and drops it again; diamonds and cards remain, as 1,5.
  for (auto button : {"FilterBtn", "Kinds/Diamond", "Kinds/Card", "Kinds/Item", "Kinds/Item", "ApplyBtn"})
    player.Tap(button);
  EXPECT_EQ(Find<PresentBoxSortFilter>()->GetSortType(), "1,5");

  // What is cancelled is not applied at the next change of tabs.
  player.Tap("FilterBtn");
  player.Tap("Kinds/All");
  player.Back();
  player.Tap("WaitingTab");
  EXPECT_EQ(Find<PresentBoxSortFilter>()->GetSortType(), "1,5");

  player.Tap("AllBtn");
  player.Tap("ReceivesResultMultiple(Clone)/CloseBtn");
  EXPECT_GT(Utility::ItemManager::GetNum(ItemType::DIA), diamonds);
  EXPECT_EQ(Waiting(ItemType::DIA) + Waiting(ItemType::CARD), 0);
  EXPECT_EQ(Waiting(ItemType::ITEM), items);
  // The count goes by the filter, so it is 0 although items are still in the box.
  EXPECT_EQ(player.Text("PresentBox(Clone)/Count/Num"), "0/500");
  EXPECT_TRUE(player.Sees("PresentBox(Clone)/NoMatch")) << "the items still wait";
}

TEST_F(Presents, NeitherTheBackKeyNorASecondTapDisturbsARequest) {
  const std::size_t before = Box().presentBox.size();
  Box().ReceivePresent(*Box().presentBox[0]);
  // This call comes while the first request is under way and has to be dropped: in the end the box
  // holds one present less, and two popups are open.
  Box().ReceivePresent(*Box().presentBox[1]);
  // Without a request under way, the key press below would prove nothing.
  ASSERT_TRUE(APIManager::IsRequesting());
  finger::Key(SDLK_ESCAPE);
  player.Wait(1);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 2);
  EXPECT_EQ(Box().presentBox.size(), before - 1);
}

TEST_F(Presents, AThousandRowsNeedAHandfulOfCellsWhichFindTheirWayBack) {
  // The id also serves as the amount and as the time of creation, so 1999 is the newest row and
  // has to come first in the list.
  for (int id = 1000; id < 2000; ++id)
    Has("user_present_box",
        fmt::format(R"({{"id":{0},"user_id":{1},"status":1,"present_type":2,"present_amount":{0},"created_at":"{2}"}})",
                    id, APIManager::UserId(), In(id)));
  Box().Set();
  player.Wait(.1);
  Ref<LayoutScroll> list = Box().GetObject().GetBelow<LayoutScroll>();
  EXPECT_LT(list->GetObject().ChildCount(), 12);
  // Goes to the bottom and back to the top. The few cells are shared among the rows, so the first
  // cell must end up with the first row again, at y 0.
  for (float place : {0.f, 1.f}) {
    list->View()->SetPosition({0, place});
    player.Wait(.1);
  }
  EXPECT_EQ(list->Get<Text>("0/Name")->text, "キセキ×1999");
  EXPECT_EQ(list->Get<Rect>("0")->pos.y, 0);
}

TEST_F(Presents, APlainReceiptGivesTheBoxBack) {
  const int backKeyEntries = UnityAndroid::EscapeCallbackCount();
  const auto presents = Box().presentBox;
  Ref<PopUpBase> level = PopUpManager::instance()->popUpBase[0];
  // The receipt opens in the box's own level, so that level first gives up its back-key entry and
  // its place in the popup count. Closing the receipt has to restore both, which is why the
  // entries were counted before this step.
  level->ReleaseBackKey();
  PopUpManager::SubPopCount();
  level->OpenToResources("Prefabs/Presents/ReceiveManyPresents", {}, {})
      ->Get<ReceiveManyPresentsUI>()
      ->SetData(presents);
  EXPECT_EQ(std::size_t(player.See("ReceiveManyPresents(Clone)/List/View/Content")->ChildCount()), presents.size());
  player.Tap("ReceiveManyPresents(Clone)/BackBtn");
  EXPECT_TRUE(player.CanTap("ReceiveBtn"));
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeyEntries);
}

TEST_F(Presents, TheSortPopupsPageGivesTheChosenBits) {
  auto page =
      Copy(Templates::Get("Prefabs/Presents/PresetBoxSort"), Box().GetObject())->Get<PresetBoxSortAndFilterUI>();
  std::int64_t chosen = 0;
  page->Initialize({anyone, [&](std::int64_t bits) { chosen = bits; }});
  // Choosing both periods also lights their AllBtn. They set bits 0 and 1, and the types 02 and 04
  // set bits 3 and 5.
  for (auto button : {"Period/Btn01", "Period/Btn02", "Type/Btn02", "Type/Btn04"}) player.Tap(button);
  EXPECT_TRUE(player.Sees("Period/AllBtn/On"));
  page->OnOkBtnClicked();
  // The mask keeps the six lowest bits, so higher ones do not matter here.
  EXPECT_EQ(chosen & 0b111111, 0b101011);
}
}  // namespace
