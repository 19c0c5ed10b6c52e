// The home screen as a player uses it.
#include <gtest/gtest.h>

#include "app/common_utility.h"
#include "app/unity_android.h"
#include "assets/popup_cache.h"
#include "battle/sim/battle_save_data.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "net/records/player.h"
#include "park/room/decoration_manager.h"
#include "park/room/fade_color.h"
#include "park/room/my_hero_select.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/room/myroom_header.h"
#include "park/room/myroom_info.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "tools/bad_line.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace {
using Common::SpineManager;

class Room : public testing::Test {
 protected:
  // Sorted, so that a test can compare who is there without depending on the order of loading.
  static std::vector<int> Heroes() {
    std::vector<int> heroes;
    for (auto& unit : SpineManager::UnitList()) heroes.push_back(unit->UnitInfo.UnitId);
    std::ranges::sort(heroes);
    return heroes;
  }

  // Being tappable can come before the end of a transition, hence the extra half second. The name
  // is captured by value, so the condition holds its own copy.
  void WaitToTap(const std::string& name) {
    visit.WaitFor(name, {anyone, [this, name] { return visit.CanTap(name); }});
    visit.Wait(.5);
  }

  // The cells are searched after the figures have loaded. If no cell shows the hero, nothing is
  // tapped and this helper reports no failure; the test's own checks have to notice.
  void Choose(int slot, std::int64_t hero) {
    visit.Tap("Slot" + std::to_string(slot));
    visit.WaitFor("the figures", [] { return !Find<MyHeroSelect>()->IsLoading(); });
    visit.Wait(.1);
    for (auto& cell : FindAll<MyHeroListItem>())
      if (cell->GetUnitId() == hero) finger::Tap(cell->GetObject());
  }

  // The one who has liked every new player.
  void VisitFriend() {
    // The order is the path through the screens: the likes, a row of the list, the visit and its
    // confirmation. It has to start on the home screen, where the first button is.
    for (const char* button : {"LikeBtn", "Row(Clone)", "Visit/Btn", "OkBtn"}) visit.Tap(button);
    WaitToTap("VisitBackBtn");
  }

  Visit visit;
};

TEST_F(Room, DoubleTapsIntoAndOutOfTheEditorCountOnce) {
  const int backKeys = UnityAndroid::EscapeCallbackCount();
  // The second click calls the handler directly, with no wait after the tap. It therefore arrives
  // while the first is still being handled, even if the button can no longer be touched.
  auto tapTwice = [this](const std::string& name) {
    const Vec2 place = finger::Middle(visit.See(name));
    finger::Tap(place);
    visit.See(name)->Get<Button>()->clicked();
    visit.Wait(1.5);
  };
  tapTwice("EditBtn");
  // One callback more, not two: a doubled entry would leave a back key handler behind after the
  // editor is closed.
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeys + 1);
  EXPECT_TRUE(MyRoomSceneStateManager::InEditDecoTopMode());
  EXPECT_FALSE(visit.Sees("MissionBtn") || visit.Sees("SpineManager/201"));

  tapTwice("EditBackBtn");
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeys);
  EXPECT_EQ(SceneStateManager::State(), 1);
  EXPECT_TRUE(visit.CanTap("MissionBtn") && visit.CanTap("Group/Menu") && visit.Sees("SpineManager/201"));
  // With the editor's handler gone, the back key belongs to the home screen again and asks about
  // leaving for the title.
  visit.Back();
  EXPECT_TRUE(visit.Sees("BackTitle(Clone)"));
}

TEST_F(Room, HiddenButtonsComeBackWithATapButNotWithADrag) {
  visit.Tap("DisplayOffBtn");  // over after a frame, like the click of a touchpad; the next drag still works
  EXPECT_FALSE(visit.Sees("MissionBtn") || visit.Sees("Group/Menu"));
  // While the buttons are hidden the back key must do nothing. The check for BackTitle after the
  // drag covers this.
  visit.Back();
  // The finger goes from .7 to .3, to the left, and the camera ends at x = .8. The room moves but
  // the buttons stay hidden.
  visit.Drag({.7f, .05f}, {.3f, .05f});
  EXPECT_FLOAT_EQ(SpineManager::instance()->Camera->GetObject().Position().x, .8f);
  EXPECT_FALSE(visit.Sees("MissionBtn") || visit.Sees("BackTitle(Clone)"));
  visit.Tap(Vec2(.5f, .05f));
  // The buttons need a moment to come back before they can be tapped.
  visit.Wait(.6);
  EXPECT_TRUE(visit.CanTap("MissionBtn") && visit.CanTap("Group/Menu"));
}

TEST_F(Room, ChosenHeroesMoveInAndTheLastOneStays) {
  visit.Tap("EditBtn");
  visit.Tap("MyHeroBtn");
  // A new player already has 201 to 205 in these slots, so choosing the same hero again takes it
  // out. Slots 0 to 3 are emptied this way, but 205 is then the last one and stays.
  for (int slot = 0; slot < 5; ++slot) Choose(slot, 201 + slot);
  Choose(0, 701);
  // 701 is in slot 0 already. Choosing it for slot 1 moves it, which leaves slot 0 without a hero
  // and so without a dress button.
  Choose(1, 701);
  EXPECT_FALSE(visit.Sees("Slot0/DressBtn")) << "it has moved, not doubled";
  visit.Tap("ChangeBtn");
  WaitToTap("EditBackBtn");
  // The editor hides the figures, so 701 cannot be seen until it is left.
  EXPECT_FALSE(visit.Sees("SpineManager/701"));
  visit.Back();
  WaitToTap("EditBtn");
  EXPECT_TRUE(visit.Sees("SpineManager/701"));

  // The new start shows that the choice was saved and not just kept in memory: 205, who could not
  // be taken out, and 701.
  visit.Restart();
  visit.EnterRoom();
  EXPECT_EQ(Heroes(), (std::vector{205, 701}));
}

TEST_F(Room, AFriendsRoomIsLookedAtAndLikedOnceADay) {
  // Counted before the visit, to compare with the count inside the friend's room.
  const int chairs = DecorationManager::instance().GetOwnedItemNum(12001);
  VisitFriend();
  EXPECT_FALSE(visit.Sees("MissionBtn") || visit.Sees("Group/Menu"));
  EXPECT_TRUE(SpineManager::instance()->isFriendRoom);
  EXPECT_EQ(DecorationManager::instance().GetOwnedItemNum(12001), chairs) << "the friend's pieces do not count";

  const int likes = std::stoi(visit.Text("Likes/Num"));
  visit.Tap("LikeSendBtn");
  visit.WaitToSee("LikeRemuneration(Clone)");
  visit.Wait(.6);
  // The back key closes the reward first. Without that, the button for leaving the friend's room
  // stays covered.
  visit.Back();
  WaitToTap("VisitBackBtn");
  EXPECT_EQ(std::stoi(visit.Text("Likes/Num")), likes + 1);

  visit.Back();
  WaitToTap("EditBtn");
  // The scene's own mark has to be reset as well, or the player's room would be taken for a
  // friend's.
  EXPECT_FALSE(SceneInfoManager::GetSceneInfo<MyroomInfo>().friendRoom);
  WaitToTap("Group/Menu");
  VisitFriend();
  // The second visit falls on the same day, so the button is shown as off.
  EXPECT_TRUE(visit.Sees("LikeSendBtn/Off"));
}

TEST_F(Room, OpensWithoutAFigureAndAPictureThatCannotBeHad) {
  BadLine::WithholdBundle(visit, "spines/units/myroom/203_a001/spine");
  BadLine::WithholdBundle(visit, "images/decos/l");
  // The cache is emptied before the restart. Otherwise the two bundles could come from the disk
  // and their absence would not be felt.
  Utility::Cache::DeleteCacheAssets();
  visit.Restart();
  visit.EnterRoom();
  // Only 203 is missing. A figure that fails to load must not keep the others out or stop the room
  // from opening.
  EXPECT_EQ(Heroes(), (std::vector{201, 202, 204, 205}));
  visit.Tap("EditBtn");
  EXPECT_TRUE(visit.CanTap("StockRoomBtn"));
}

TEST_F(Room, ASavedBattleIsTakenUpAtTheNextStart) {
  BattleSaveData save;
  save.QuestID = 119001;
  ASSERT_TRUE(CommonUtility::SaveData("BattleSave", save));
  // The save is written before the restart because it is looked for on the way into the room. The
  // quest then becomes current with no tap from the player.
  visit.Restart();
  visit.EnterRoom();
  visit.WaitFor("the saved quest", [] { return QuestDataManager::instance().CurrentStageInst == 119001; });
}

TEST_F(Room, PiecesAreFoundByCategoryAndCountedByWhereTheyAre) {
  DecorationManager& pieces = DecorationManager::instance();
  // Every subtype has a bit. Furniture is 0x3E, bits 1 to 5; interior is 0x23C0, bits 6 to 9 and
  // 13. NEW has no subtypes of its own, so its mask is empty.
  EXPECT_EQ(pieces.GetDeocorationTypeMask(DecorationMainType::FURNITURE), 0x3Eu);
  EXPECT_EQ(pieces.GetDeocorationTypeMask(DecorationMainType::INTERIOR), 0x23C0u);
  EXPECT_EQ(pieces.GetDeocorationTypeMask(DecorationMainType::NEW), 0u);
  const auto chairs = pieces.GetDocrationListBySorting(
      ItemSortingOrder::DESCEND, pieces.GetDeocorationTypeMask(std::vector{DecorationSubType::CHAIR}));
  // With fewer than two chairs the order would prove nothing, and back() needs a list that is not
  // empty.
  ASSERT_GE(chairs.size(), 2u);
  EXPECT_EQ(chairs.back()->DecorationID, 12001u);

  // One more chair makes three owned, of which two are not installed. The third stands in the
  // room, and its row has status 2.
  visit.Ask("debug/recieve", {{"type", "4"}, {"id", "12001"}, {"amount", "1"}});
  EXPECT_EQ(pieces.GetOwnedItemNum(12001), 3);
  EXPECT_EQ(pieces.GetOwnedNoInstallationItemNum(12001), 2);
  const auto placed = pieces.GetUserDecorationID(12001, DecorationManager::UserDecorationType::PLACE);
  EXPECT_EQ(pieces.GetUserDecoration(placed)->status, 2);
  EXPECT_EQ(pieces.GetMaxCapacity(5), 0);
}

TEST_F(Room, TheBlinkAndTheSpareHeaderWorkWhenCalled) {
  Ref<Sprite> piece = Object::Create("Piece")->Add<Sprite>();
  Ref<Effect::FadeColor> blink = piece->GetObject().Add<Effect::FadeColor>();
  // Red has no green in it, so the green channel shows how far the blink has come: after 60 frames
  // it is near 0, at the far end of the swing.
  blink->color = {1, 0, 0};
  blink->loopType = Effect::FadeColor::LoopType::PINGPONG;
  blink->Play();
  finger::Frame(60);
  EXPECT_NEAR(piece->material->GetColour("_Color").g, 0, .05f);
  blink->Stop();
  // Stopping must also give back the plain colour, not leave the sprite at the shade it had
  // reached.
  finger::Frame(5);
  EXPECT_EQ(piece->material->GetColour("_Color"), Colour());

  Ref<MyroomHeader> header = Object::Create("Spare")->Add<MyroomHeader>();
  // No prefab fills these fields here, so each gets a text of its own. They must be set before
  // Draw, which is static and has to find the header by itself.
  for (auto* text : {&header->bpNum, &header->rankNum, &header->kisekiNum, &header->diaNum})
    *text = Object::Create("Text")->Add<Text>();
  header->rankGauge = Object::Create("Gauge")->Add<Image>();
  MyroomHeader::Draw();
  finger::Frame(2);
  EXPECT_EQ(header->bpNum->text, "40/40");
  EXPECT_GE(std::stoi(header->diaNum->text), 3000);
}
}  // namespace
