// What goes with the room's map, to which no button leads: its placement, the warehouse, the simple character.
#include <gtest/gtest.h>

#include "app/common_utility.h"
#include "battle/sim/battle_save_data.h"
#include "net/own_rows.h"
#include "park/room/editor/edit_panel.h"
#include "park/room/map/my_room_edit_move_state.h"
#include "park/room/map/ware_house_ui.h"
#include "park/room/my_room_map_controller.h"
#include "park/stage/common_area_unit.h"
#include "tools/decorator.h"
#include "tools/visit.h"

namespace {
using Cell = Decorator::Cell;
using Common::CommonAreaUnit;
using Common::SpineManager;
using Flow = WareHouseUI::decoFlowType;
using State = Common::AnimationState;

// The members are built in the order in which they stand, so visit must come before hands, which
// is handed a reference to it.
class RoomMap : public testing::Test {
 protected:
  static Ref<MyRoomMapController> Map() { return MyRoomMapController::instance(); }

  // The row found is dereferenced without a check, so the player must own a piece of this
  // decoration.
  static DB::UserDecoration& RowOf(int decoration) {
    return *OwnRow<DB::UserDecoration>([=](auto& row) { return row.decoration_id == decoration; });
  }

  // Hands a new piece to the map, standing on the cell.
  static Ref<Object> Edit(int decoration, Cell cell) {
    // The piece is as small as a piece can be made here: a body with a sprite and a floor box of 1
    // by 1 by 1, and a quad with a mesh of its own.
    Ref<Object> piece = Copy(Templates::Read(R"(<object name="Piece" layer="Decoration">
        <object name="Body"><Sprite/><object name="Box"><FloorBox size="1, 1, 1"/></object></object>
        <object name="Quad"><MeshRenderer/></object></object>)",
                                             "Piece"));
    piece->SetActive(true);
    // The call below is given no cell. The position is what tells the map where the piece stands,
    // so it has to be set first.
    piece->SetPosition(SpineManager::GetGridInfo(cell.Index(), cell.floor).posi);
    Map()->EditDecorationPosition(piece, RowOf(decoration).id,
                                  *DecorationManager::instance().GetDecorationData(decoration));
    return piece;
  }

  Ref<WareHouseUI> OpenWareHouse() {
    Ref<WareHouseUI> house =
        Copy(Templates::Get("Prefabs/MyRoom/WareHouse"), FindObject("Overlay"))->Get<WareHouseUI>();
    // The tests tap right after this call, so the window gets time to open and fill.
    visit.Wait(1);
    return house;
  }

  // The parent is turned by 90 degrees about x, which lays the figure's local x and y into the
  // plane of the floor. A place of {-2, -1} thus starts the unit at x = -2.
  static Ref<CommonAreaUnit> MakeUnit(int hero, Vec2 place) {
    Ref<Object> flat = Object::Create("Flat");
    flat->SetLocalRotation({90, 0, 0});
    Ref<Object> figure = Object::Create("Unit", flat);
    figure->SetLocalPosition({place.x, place.y, 0});
    // Hero 201 becomes "201_A001". The name and the animator are in place before the unit is added
    // and told who it is.
    figure->Add<Figure>()->hero = std::to_string(hero) + "_A001";
    figure->Add<Animator>();
    Ref<CommonAreaUnit> unit = figure->Add<CommonAreaUnit>();
    CommonAreaUnitInfo info;
    info.UnitId = hero;
    unit->SetUnitInfo(info, SpineManager::instance());
    return unit;
  }

  Visit visit;
  Decorator hands{visit};
};

// Map 0 is 13 cells by 50. A block of 2 by 3 at 11, 47 ends exactly on the last cell, since 11 + 2
// = 13 and 47 + 3 = 50. One step further either way, 14 or 51, it sticks out. Index 13 is accepted
// on map 6 but not on map 7.
TEST_F(RoomMap, ABlockMustLieOnItsMapAndHoldNothing) {
  EXPECT_FALSE(Map()->CanPlaceDecoration({12, 0, 0}, 2, 3, true));
  EXPECT_TRUE(Map()->CanPlaceDecoration({11, 47, 0}, 2, 3, true));
  EXPECT_FALSE(Map()->CanPlaceDecoration({11, 48, 0}, 2, 3, true));
  EXPECT_TRUE(Map()->CanPlaceDecoration({13, 49, 6}, 1, 1, false));
  EXPECT_FALSE(Map()->CanPlaceDecoration({13, 0, 7}, 1, 1, false));
  // This block hangs over both edges of the map and has a single cell on it, 12, 49. That is the
  // last cell of the block that fitted above, so one shared cell is enough to refuse it.
  Map()->WriteObjectStatus({12, 49, 0}, 2, 2, true, true);
  EXPECT_FALSE(Map()->CanPlaceDecoration({11, 47, 0}, 2, 3, true));
}

TEST_F(RoomMap, APieceFollowsTheFingerAndIsSavedInTheFormThatTheRoomReads) {
  hands.OpenEditor();
  Ref<Object> balloons = Edit(21003, {6, 6});
  // The finger goes down a little inside the piece, not on its corner, so that it takes hold of
  // the body.
  const Vec2 grip = Decorator::OnScreen(balloons->Position() + Vec3{.1f, 0, .1f});
  finger::Press(grip);
  // The goal is .2 into the cell while the grip was .1 into the piece. The piece must still end up
  // on cell 8, 5 itself.
  const Vec2 goal = Decorator::OnScreen(SpineManager::GetGridInfo(Cell{8, 5}.Index(), true).posi + Vec3{.2f, 0, .2f});
  finger::Move(goal);
  finger::Release(goal);
  // A tap away from the piece closes the edit. The state, the map and the saved row are looked at
  // after that.
  finger::Tap(Cell{4, 9}.Point());
  visit.Wait(1);
  EXPECT_EQ(Map()->MyRoomEditFSM->CurrentStateEnum, MyRoomEditStateEnum::IDLE);
  EXPECT_EQ(Map()->GetDecorationGoPosition(balloons), (MapIndex{8, 5, 0}));
  // The x coordinate of the row holds the index of the whole cell, not a column. It is the same
  // number that GetGridInfo takes.
  EXPECT_EQ(RowOf(21003).x_coordinate, (Cell{8, 5}.Index()));

  Edit(24001, {1, 3, false});
  // The edit of the wall piece is still open here. Beginning another one has to save the first,
  // which the row of 24001 shows below.
  Map()->EditDecorationPosition(balloons, RowOf(21003).id, *DecorationManager::instance().GetDecorationData(21003));
  Find<EditPanel>()->OnBackToWareHouseBtnClicked();
  visit.Wait(1);
  EXPECT_EQ(RowOf(24001).x_coordinate, (Cell{1, 3, false}.Index()));
  // The reference turns false once its object is gone: the piece has left the room, and its row
  // says that it is in stock.
  EXPECT_FALSE(balloons);
  EXPECT_EQ(RowOf(21003).status, int(Deco::DecorationData::EnumState::STOCK));

  // A new floor piece on the wall is given up.
  Ref<Object> screen = Edit(23001, {1, 3, false});
  finger::Frame(2);
  EXPECT_FALSE(screen);
}

TEST_F(RoomMap, TheWareHouseListsWhatItsTabsSay) {
  Ref<WareHouseUI> house = OpenWareHouse();
  // The list is read anew at each call, so the same lambda serves after a change of tab.
  const auto ids = [house] {
    std::vector<std::uint32_t> listed;
    for (auto* piece : house->listDecorationData) listed.push_back(piece->DecorationID);
    return listed;
  };
  Ref<Object> cells = house->Child("Catalogue/List/View/Content");
  // Hidden buttons count too. The same number after a tab has been opened and left shows that no
  // button was lost or left behind.
  const std::size_t objects = FindAll<Button>(WithHidden).size();
  EXPECT_GT(cells->ChildCount(), 20);
  EXPECT_FALSE(visit.Sees("Catalogue/BackBtn"));

  visit.Tap("Large/New");
  EXPECT_EQ(cells->ChildCount(), 0);
  // The order is set before the tab is tapped, because the tap builds the list. Descending puts
  // 11002 before 11001.
  house->sortingType = ItemSortingOrder::DESCEND;
  visit.Tap("Large/Furniture");
  EXPECT_EQ(ids(), (std::vector<std::uint32_t>{11002, 11001}));
  EXPECT_TRUE(visit.Sees("Furniture/Desk/On"));
  visit.Tap("Catalogue/BackBtn");
  EXPECT_EQ(FindAll<Button>(WithHidden).size(), objects);

  // The filter starts with bit 0 set. After the taps on New and Chair that bit must be gone and
  // bit 2 set, so 001 ends as 100.
  house->SelectedSortingFilter = 0b001;
  house->Child("Sorting")->SetActive(true);
  for (const char* mark : {"Marks/New", "Marks/Chair"}) visit.Tap(mark);
  visit.Tap("Sorting/CloseBtn");
  EXPECT_EQ(house->SelectedSortingFilter, 0b100u);
}

TEST_F(RoomMap, TheWareHouseOpensItsWindowsInItsOwnPlace) {
  Ref<WareHouseUI> house = OpenWareHouse();
  hands.TapAndWait("Content/Cell(Clone)");
  EXPECT_EQ(visit.Text("Detail/Name"), "まるい紙とじテーブル");
  hands.TapAndWait("Detail/CloseBtn");
  // The later steps need the window free again, so the test ends here if the detail still covers
  // it.
  ASSERT_TRUE(visit.CanTap("Large/New"));

  // The handlers are called directly. What counts is that their windows open over the warehouse
  // and can be closed again, by a button or by the back key.
  house->OnClickWareButton();
  hands.TapAndWait("Main1");
  hands.TapAndWait("Popup/StockRoom/CloseBtn");
  house->OnClickMyHero();
  hands.TapAndWait("Slot1");
  visit.Back();
  visit.Wait(1);

  // The question whether to resume needs a saved battle. Cancelling must delete the save, so
  // loading it afterwards yields nothing.
  CommonUtility::SaveData("BattleSave", BattleSaveData());
  house->ShowResumeBattleUI();
  hands.TapAndWait("Popup/ResumeBattle/CancelBtn");
  EXPECT_FALSE(CommonUtility::LoadData<BattleSaveData>("BattleSave"));
  EXPECT_TRUE(visit.CanTap("EditBtn"));
}

TEST_F(RoomMap, TheSimpleCharacterLivesTalksAndCanBeCarried) {
  Ref<CommonAreaUnit> one = MakeUnit(201, {-2, -1}), other = MakeUnit(202, {-1, -1});
  // The unit starts at x = -2 and picks its own way, so it gets plenty of time to pass -1.
  visit.WaitFor("a walk", {one, [one] { return one->GetObject().Position().x > -1; }}, 900);

  // The partner and the lines have to be there before the state changes, since the state sets the
  // unit off to its partner. ReceiveText is spoken by the partner, so the balloon is looked for
  // under the other unit.
  one->partnerUnit = other;
  one->miniAdvInfos.resize(1);
  one->miniAdvInfos[0].ReceiveText = "やあ";
  one->AnimationState = State::GoMiniAdvPartner;
  visit.WaitFor("the line", {other, [other] { return bool(other->Child("Balloon_Canvas(Clone)")); }});
  EXPECT_EQ(other->GetObject().GetBelow<Text>()->text, "やあ");
  visit.WaitFor("its end", {one, [one] { return one->AnimationState != State::MiniAdv; }}, 3);
  // A chat has no script. The unit must reach its partner, enter MiniTalk and leave it again by
  // itself.
  one->AnimationState = State::GoMiniTalkPartner;
  visit.WaitFor("a chat", {one, [one] { return one->AnimationState == State::MiniTalk; }});
  visit.WaitFor("its end", {one, [one] { return one->AnimationState != State::MiniTalk; }});

  // The block covers 8 to 9 by 5 to 6. In the first round the unit is dropped on it and must
  // return to where it was; in the second it is dropped at 8, 9, which is free, and must stay
  // there.
  Map()->WriteObjectStatus({8, 5, 0}, 2, 2, true, true);
  for (const bool taken : {true, false}) {
    const Vec3 from = one->GetObject().Position(), to = MyRoomMapController::PlaceOf({8, taken ? 5 : 9, 0});
    // Nothing is pressed, so the steps of a carry are called by hand: take hold, follow the finger
    // to its new place, let go.
    one->Hold();
    finger::Move(Decorator::OnScreen(to));
    one->Hold();
    one->HoldUp();
    EXPECT_LT(Distance(one->GetObject().Position(), taken ? from : to), .05f);
  }
}
}  // namespace
