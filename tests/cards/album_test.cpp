/*
 * Walks through the album as a player would and checks what its lists show. The fixture opens the
 * screen, changes to the album and taps one of its books, waiting after both because scenes and
 * lists need time; a test that reads the screen calls Open first. Entries are counted on the
 * list's grid. Sorting is checked apart from the screen, on rows in memory.
 */
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "cards/album/album_list.h"
#include "net/own_rows.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"
#include "ui/recycle_grid_layout_group.h"

namespace {
class Album : public testing::Test {
 protected:
  Album() { Screen::Open({1280, 720}, true); }

  void Open(const std::string& book) {
    AppSceneManager::ChangeScene("AlbumScene");
    visit.WaitForScene("AlbumScene");
    visit.Tap(book);
    visit.Wait(1);
  }

  int Entries() { return visit.See("AlbumList")->GetBelow<RecycleGridLayoutGroup>()->listItemCount(); }

  Visit visit;
};
}  // namespace

TEST_F(Album, OwnedCardsStandInPairsAndOnlyWhatIsCollectedOpens) {
  Open("CardListBtn");
  const int all = Entries();
  visit.Tap("Cards/Possession");
  visit.Tap("Cards/Possession");  // too soon
  // An owned card fills two neighbouring entries, so five cards would make ten. Had the second tap
  // counted, the filter would be off again and the whole book listed.
  EXPECT_EQ(Entries(), 2 * std::ssize(OwnRows<DB::UserCard>()));
  EXPECT_LT(Entries(), all);

  visit.Tap("Content/1");  // not bloomed yet
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  visit.Tap("Content/0");
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
}

TEST_F(Album, ALongTitleGetsALongerPlate) {
  const auto width = [this](const char* part) { return visit.See(part)->Get<Rect>()->size.x; };
  Open("CardListBtn");
  const float longPlate = width("Title/MenuBase");
  EXPECT_GE(width("Title/Main"), visit.See("Title/Main")->Get<Text>()->Preferred().x);
  visit.Back();
  visit.Wait(1);
  EXPECT_LT(width("Title/MenuBase"), longPlate);
}

TEST_F(Album, RowsWithoutAHeroComeLastInBothOrders) {
  DB::Dress lost, first, second, later;
  first.id = 1;
  second.id = 2;
  first.hero_id = second.hero_id = 201;
  later.hero_id = 702;
  auto sorted = [&](bool ascending) {
    std::vector rows{&lost, &second, &later, &first};
    AlbumList::Sort(rows, ascending, &DB::Dress::hero_id, [](const DB::Dress& dress) { return dress.id; });
    return rows;
  };
  // Turning the order round reverses the heroes and also the ids within hero 201, but the row
  // without a hero stays last, so one list is not simply the other backwards.
  EXPECT_EQ(sorted(true), (std::vector{&first, &second, &later, &lost}));
  EXPECT_EQ(sorted(false), (std::vector{&later, &second, &first, &lost}));
}

TEST_F(Album, ReadingAStoryGivesItsPicture) {
  Open("StillListBtn");
  EXPECT_TRUE(visit.Sees("Stills/Empty"));
  visit.Ask("story/read_story", {{"type", "1"}, {"story_id", "100001"}});
  // Leaving the album and coming back makes it build its list from the new rows.
  AppSceneManager::ChangeScene("MenuTopScene");
  visit.WaitForScene("MenuTopScene");
  Open("StillListBtn");
  EXPECT_EQ(Entries(), 1);
  EXPECT_FALSE(visit.Sees("Stills/Empty"));
}
