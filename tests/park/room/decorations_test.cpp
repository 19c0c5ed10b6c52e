// Furniture: placed, moved, stored and bought by a player's finger, against the local server.
#include <gtest/gtest.h>
#include <random>

#include "app/unity_android.h"
#include "engine/core/log_watch.h"
#include "home/menu/menu_info.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "park/room/editor/decoration_popups.h"
#include "park/room/my_room_scene.h"
#include "park/room/my_room_scene_state_manager.h"
#include "park/stage/my_room_unit.h"
#include "shop/shop_data_manager.h"
#include "tools/decorator.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

namespace {
using Cell = Decorator::Cell;
using Common::SpineManager;
using Flags = MyRoomSceneStateManager;
using Room = Deco::DecorationManager;

// In a new player's room.
constexpr int kTable = 11001, kChair = 12001, kPoster = 24001, kPlanks = 31001;
// Row first, then column; a third value of false means the wall's grid instead of the floor's. The
// table covers its cell and the next in both directions, so from {7, 12} it takes rows 7 and 8 and
// columns 12 and 13.
constexpr Cell kTableCell{7, 12}, kChairCell{8, 11}, kFreeCell{8, 6};

// In its stock, and only on sale.
constexpr int kBalloons = 21003, kScreen = 23001, kWagon = 21001, kStarLamp = 14002, kCarpet = 31002;

// Furnishes a room through the editor by finger and checks each result against the pieces shown,
// the player's rows and, after a restart, what the server has kept. The constructor starts a
// player and opens the editor, so a test begins there, whereas Restart ends in the room with the
// editor closed. Most tests choose or take out a piece, give it a cell, and then confirm or
// cancel. Requests and animations follow a tap, so checks come after a wait.
class Decorations : public testing::Test {
 protected:
  explicit Decorations(Begin begin = Begin::New) : visit(begin) { hands.OpenEditor(); }

  // The number counts within the piece's own grid, so a floor cell and a wall cell can share one.
  // The piece must be in the room, as Piece gives an empty reference otherwise.
  static int CellOf(int decoration) { return Decorator::Piece(decoration)->gridInfo.triangleIndex; }

  static int Kiseki() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI); }

  // Each piece owned has a row of its own, whether it stands in the room or lies in the stock.
  static std::size_t Owned(int decoration) {
    return OwnRows<DB::UserDecoration>([=](auto& row) { return row.decoration_id == decoration; }).size();
  }

  // Hands out the row in the table itself, so that a test can change the price or limits the shop
  // will read.
  static DB::Shop& OfferOf(int decoration) {
    for (DB::Shop& shop : TableManager<DB::Shop>::GetData())
      if (shop.product_type == Room::DECOSHOP_TYPE && shop.product_id == decoration) return shop;
    throw std::runtime_error("not on sale");
  }

  // The shop fills the same window, so this also lists what is on sale.
  static std::vector<std::string> Listed() {
    std::vector<std::string> names;
    for (auto& cell : FindObject("StockRoom")->FindBelow("Content")->Children()) names.push_back(cell->name);
    return names;
  }

  bool CanPut() { return visit.See("PutBtn")->Get<Button>()->interactable; }

  // Without a tap, for cells that would first have to be scrolled to.
  void Press(const std::string& button) {
    // Calls the handler directly, which works even where a finger could not reach the button.
    visit.See(button)->Get<Button>()->clicked();
    visit.WaitFor("the server", [] { return !APIManager::IsRequesting(); });
    visit.Wait(1.5);
  }

  void Drag(Vec2 from, Vec2 to) {
    finger::Press(from);
    // The stop halfway makes this a movement in steps instead of one jump.
    finger::Move((from + to) * .5f);
    finger::Move(to);
    finger::Release(to);
  }

  void Back() {
    visit.Back();
    visit.Wait(1.5);
  }

  void Restart() {
    visit.Restart();
    visit.EnterRoom();
  }

  // Declared before hands, which is built with it and keeps working on it.
  Visit visit;
  Decorator hands{visit};
};

// The same tests for an advanced player, whose stock is large enough to fill lists and who already
// owns the themes.
class AllDecorations : public Decorations {
 protected:
  AllDecorations() : Decorations(Begin::Advanced) {}
};

TEST_F(Decorations, WhatWasPlacedMovedAndStoredIsSoAfterARestart) {
  hands.PickUp(kTable);
  const Vec2 grip = Decorator::PointOf(kTable);
  // The way is the distance between two cells, not a target point, because the finger holds the
  // table somewhere other than at its cell.
  Drag(grip, grip + (kFreeCell.Point() - kTableCell.Point()));
  hands.TapAndWait("PutBtn");
  hands.PickUp(kPoster);
  hands.PutOn({0, 11, false});
  hands.TakeOut(kScreen);
  hands.PutOn({5, 3});
  hands.Choose(kChair);
  hands.TapAndWait("AddStockBtn");
  EXPECT_EQ(visit.Text("Stock(Clone)/Message"), "切符もぎりのイスを\n倉庫に収納しますか？");
  hands.TapAndWait("OkBtn");
  EXPECT_FALSE(Decorator::Piece(kChair));

  // Only what the server has stored survives this, so the checks below do not rest on what the
  // room still remembers.
  Restart();
  EXPECT_EQ(CellOf(kTable), kFreeCell.Index());
  EXPECT_EQ(CellOf(kPoster), (Cell{0, 11, false}.Index()));
  EXPECT_EQ(CellOf(kScreen), (Cell{5, 3}.Index()));
  EXPECT_FALSE(Decorator::Piece(kChair));
}

TEST_F(Decorations, APieceIsRefusedWhereAnyOfItsCellsIsTakenOnItsOwnGrid) {
  hands.PickUp(kTable);
  // The chair stands on {8, 11}. A table on {7, 10} covers rows 7 and 8 and columns 10 and 11, so
  // it meets the chair with its far corner; on {8, 9} it ends at column 10 and fits.
  const std::pair<Cell, bool> places[] = {{{8, 11}, false}, {{8, 10}, false}, {{7, 11}, false}, {{7, 10}, false},
                                          {{8, 9}, true},   {{6, 11}, true},  {{9, 11}, true},  {{7, 13}, true}};
  for (const auto& [cell, free] : places) {
    // A tap on the table itself picks it up and drops it where it is: get it out of the way first.
    finger::Tap(Cell{5, 3}.Point());
    visit.Wait(.2);
    finger::Tap(cell.Point());
    visit.Wait(.2);
    EXPECT_EQ(CellOf(kTable), cell.Index());
    EXPECT_EQ(CanPut(), free) << cell.row << ", " << cell.column;
  }
  // The poster's number, read on the floor's grid, is a free cell for the chair: what hangs on the
  // wall must not block the floor.
  EXPECT_TRUE(Decorator::Piece(kChair)->CheckGridArea(CellOf(kPoster)));

  // Put down by force on a taken cell, it goes back.
  finger::Tap(Cell{7, 10}.Point());
  // Called directly, since the button is locked on a taken cell.
  Room::Installation();
  EXPECT_EQ(CellOf(kTable), kTableCell.Index());
}

TEST_F(Decorations, OffItsGridAPieceKeepsItsLastCell) {
  hands.PickUp(kTable);
  const Vec2 wall = Cell{1, 10, false}.Point();
  // Neither the wall nor a cell too close to the edge is accepted, and the table stays where it
  // was.
  finger::Tap(wall);
  finger::Tap(Cell{12, 11}.Point());  // two rows deep: it would hang over the edge
  EXPECT_EQ(CellOf(kTable), kTableCell.Index());

  const Vec2 grip = Decorator::PointOf(kTable);
  finger::Press(grip);
  finger::Move(grip + (kFreeCell.Point() - kTableCell.Point()));
  finger::Move(wall);
  // While the finger is off the grid the piece cannot be put down. On release it counts as
  // standing on the last cell that was valid, which here is the one passed on the way.
  EXPECT_FALSE(CanPut());
  finger::Release(wall);
  EXPECT_EQ(CellOf(kTable), kFreeCell.Index());
  EXPECT_TRUE(CanPut());
}

TEST_F(Decorations, TheBackKeyUndoesOneStepAtATime) {
  // Taken in the editor with nothing open. The steps below add entries for the back key, and each
  // must take its own away again.
  const int backKeys = UnityAndroid::EscapeCallbackCount();
  hands.PickUp(kChair);
  finger::Tap(kFreeCell.Point());
  Back();
  // The first step back only returns the chair to its cell; it stays chosen, as the button for
  // moving it shows.
  EXPECT_EQ(CellOf(kChair), kChairCell.Index());
  EXPECT_TRUE(visit.CanTap("MoveDecoBtn"));
  finger::Tap(Decorator::PointOf(kPoster));
  EXPECT_EQ(Room::instance()->selectedDecoration, Decorator::Piece(kPoster));
  Back();
  EXPECT_FALSE(Room::instance()->selectedDecoration);

  hands.TakeOut(kBalloons);
  Back();
  EXPECT_FALSE(Decorator::Piece(kBalloons));
  // A piece fresh from the stock disappears, and the stock room it came from opens again.
  EXPECT_TRUE(visit.CanTap("Main1"));
  Back();
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeys);
  Back();
  EXPECT_TRUE(visit.CanTap("EditBtn"));

  Restart();
  EXPECT_EQ(CellOf(kChair), kChairCell.Index());
  EXPECT_FALSE(Decorator::Piece(kBalloons));
}

TEST_F(Decorations, QuickTapsInTheStockRoomBringOnePiece) {
  const std::size_t before = Deco::Decoration::decorationList->size();
  hands.TapAndWait("StockRoomBtn");
  // Three clicks before the first piece has arrived, two on the same cell and one on another. Only
  // the first may count.
  for (const char* cell : {"Deco21003", "Deco21003", "Deco23001"})
    visit.See(cell)->Get<Button>("InstallationBtn")->clicked();
  visit.WaitFor("the piece", {anyone, [this] { return visit.CanTap("PutBtn"); }});
  visit.Wait(1);
  EXPECT_EQ(Deco::Decoration::decorationList->size(), before + 1);
  EXPECT_TRUE(Decorator::Piece(kBalloons));
}

TEST_F(Decorations, TidyingUpLeavesOnlyFloorAndWallpaper) {
  hands.TapAndWait("AllStockBtn");
  // Cancelling must leave the furniture where it is.
  hands.TapAndWait("AllStock(Clone)/CancelBtn");
  EXPECT_TRUE(Decorator::Piece(kTable));

  hands.PickUp(kChair);
  hands.PutOn(kFreeCell);  // it stays marked for saving, and must not come back by that
  hands.TapAndWait("AllStockBtn");
  hands.TapAndWait("OkBtn");
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  hands.LeaveEditor();
  Restart();
  // A room always needs a floor and a wallpaper, so these two are what remains.
  EXPECT_EQ(Deco::Decoration::decorationList->size(), 2u);
}

TEST_F(Decorations, PiecesThatTheServerDoesNotPutAwayComeBack) {
  const std::size_t pieces = Deco::Decoration::decorationList->size();
  for (const auto& [button, path] :
       {std::pair{"AddStockBtn", "decoration/update"}, {"AllStockBtn", "decoration/collect_all"}}) {
    // Compared as a string_view because two char pointers would be compared by address. Only the
    // button for a single piece needs one chosen first.
    if (std::string_view(button) == "AddStockBtn") hands.Choose(kChair);
    visit.Post("demo/fail", {{"path", path}, {"rc", "60100"}});
    hands.TapAndWait(button);
    visit.Tap("OkBtn");
    visit.Wait(1.5);
    Back();  // the refusal
    // The pieces are gone from the room before the refusal arrives, or at least must be back after
    // it, and the editor has to be usable again.
    EXPECT_EQ(Deco::Decoration::decorationList->size(), pieces) << path;
    EXPECT_TRUE(visit.CanTap("StockRoomBtn")) << path;
  }
  EXPECT_EQ(CellOf(kChair), kChairCell.Index());
}

TEST_F(Decorations, TheStockRoomCountsWhatIsLeftAndTellsOfIt) {
  hands.TapAndWait("StockRoomBtn");
  // The player owns two chairs and one stands in the room, so one is left. The only table is in
  // use, and its button is locked.
  EXPECT_EQ(visit.Text("Deco12001/Count"), "1");
  EXPECT_FALSE(visit.See("Deco11001/InstallationBtn")->Get<Button>()->interactable);
  hands.TapAndWait("Deco12001/InfoBtn");
  EXPECT_EQ(visit.Text("DetailsDecoration(Clone)/Count"), "所持数 2");
  hands.TapAndWait("DetailsDecoration(Clone)/CloseBtn");
  // The details lay over the stock room, which is still open and needs the blur behind it.
  EXPECT_EQ(FindTagged("UI_CameraBase")->GetBelow<Camera>()->blur, 1);

  hands.TapAndWait("Main1");
  EXPECT_EQ(Listed(), std::vector<std::string>{"Deco11001"});
  hands.TapAndWait("Sub1");
  EXPECT_EQ(Listed(), std::vector<std::string>{"Deco12001"});
  // Sub-tabs take the place of the main ones, so the way to another main tab leads through this
  // button.
  hands.TapAndWait("Tab/BackBtn");
  hands.TapAndWait("Main9");
  EXPECT_TRUE(visit.Sees("StockRoom/Empty"));
  EXPECT_FALSE(visit.Sees("Sub1"));
}

TEST_F(AllDecorations, TheFirstListHasTheTwelveNewest) {
  auto* oldest = OwnRow<DB::UserDecoration>([](auto& row) { return row.decoration_id == kPlanks; });
  auto* newest = OwnRow<DB::UserDecoration>([](auto& row) { return row.decoration_id == kWagon; });
  // The rows are changed in place. One day either way moves these two to the ends of the order:
  // the wagon must come first, and the planks must fall outside the twelve.
  oldest->created_at = oldest->created_at.AddDays(-1);
  newest->created_at = newest->created_at.AddDays(1);
  hands.TapAndWait("StockRoomBtn");
  ASSERT_EQ(Listed().size(), 12u);
  EXPECT_EQ(Listed().front(), "Deco21001");
  EXPECT_FALSE(visit.Sees("Deco31001"));
}

TEST_F(AllDecorations, AThemeIsSavedAtOnceAndTheOldOneGoesToTheStock) {
  // Asks the current scene each time instead of holding on to one floor.
  const auto floor = [] { return AppFw::SceneBase::Current<MyRoomScene>()->floorBackground->picture->name; };
  const std::string planks = floor();
  hands.TakeOut(kCarpet, {"Main3"});
  EXPECT_NE(floor(), planks);
  // That the planks can be taken out again shows that the exchange has put them into the stock. No
  // button confirms either change.
  hands.TakeOut(kPlanks, {"Main3"});
  EXPECT_EQ(floor(), planks);
  hands.TakeOut(kCarpet, {"Main3"});
  Restart();
  EXPECT_TRUE(Decorator::Piece(kCarpet));
  EXPECT_FALSE(Decorator::Piece(kPlanks));
}

TEST_F(AllDecorations, ATallWallPieceIsSetOutOnItsGridOnATallScreen) {
  const Vec2i usual = Screen::Size();
  Screen::Resize({960, 720});
  visit.Wait(.5);
  hands.TakeOut(39001, {"Main3", "Sub2"});
  // A cell of the wall's grid is expected even though the screen has another shape. A failed
  // EXPECT does not end the test, so the size is still restored below.
  EXPECT_EQ(CellOf(39001), (Cell{2, 10, false}.Index()));
  Screen::Resize(usual);
}

TEST_F(Decorations, APieceForAHigherParkRankSaysSoAndIsNeitherAskedForNorSetOut) {
  constexpr int kRankFourTable = 11002;
  hands.OpenShop();
  // Both ways of buying must stop at the message, without a pop-up and without a piece in the
  // room.
  for (const char* button : {"Deco11002/BuyBtn", "Deco11002/BuyPutBtn"}) {
    hands.TapAndWait(button);
    EXPECT_EQ(visit.Text("Toast(Clone)"), "遊園地RANK [D] 以上で購入できます");
    EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
    EXPECT_FALSE(Decorator::Piece(kRankFourTable));
  }
}

TEST_F(AllDecorations, APieceOnSaleIsPaidForWhenItIsPutDown) {
  // The game forgets that the player has them; the server only counts the park rank and the money.
  for (auto* row : OwnRows<DB::UserDecoration>())
    if (row->decoration_id == kWagon || row->decoration_id == kStarLamp) row->user_id = 0;
  // The room keeps its own list, which does not notice the changed rows until it is told to build
  // it again.
  Room::UpdateDecoList();
  const int before = Kiseki();

  hands.OpenShop();
  EXPECT_EQ(Listed(), (std::vector<std::string>{"Deco14002", "Deco21001"}));
  hands.TapAndWait("Deco21001/BuyPutBtn");
  hands.PutOn(kFreeCell);
  // Closing the purchase leaves the piece in the hand; the second cancel takes it out of the room.
  // Nothing has been paid by then.
  hands.TapAndWait("BuyItem(Clone)/CancelBtn");
  hands.TapAndWait("Installation/CancelBtn");
  EXPECT_FALSE(Decorator::Piece(kWagon));
  EXPECT_EQ(Kiseki(), before);

  Back();
  hands.OpenShop();
  hands.TapAndWait("Deco21001/BuyPutBtn");
  hands.PutOn(kFreeCell);
  hands.TapAndWait("PlusBtn");
  // One more piece has been added, so two are bought for 4400 together.
  EXPECT_EQ(visit.Text("Kiseki/Num"), std::to_string(before) + " → " + std::to_string(before - 4400));
  Ref<Button> buy = visit.See("BuyItem(Clone)/BuyBtn")->Get<Button>();
  // The second click follows before the server can answer, and it must not buy again: the cost
  // would be 8800 and four wagons would be owned.
  buy->clicked();
  buy->clicked();
  visit.WaitFor("the piece to stand", [] { return !Flags::InMoveDecoMode(); });
  visit.Wait(1);
  EXPECT_EQ(Kiseki(), before - 4400);
  // The wagon hidden at the start no longer counts as the player's, so these are the two just
  // bought. One stands in the room and the other is in the stock.
  EXPECT_EQ(Owned(kWagon), 2u);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  hands.LeaveEditor();
  Restart();
  EXPECT_EQ(CellOf(kWagon), kFreeCell.Index());
}

TEST_F(AllDecorations, AThemeOnSaleIsShownOnlyOnceItIsBought) {
  // The server sells each real theme once, and this player has them all.
  TableManager<DB::Decoration>::Get(kStarLamp)->m_category = int(Deco::DecorationData::EnumSubType::FLOOR);
  OwnRow<DB::UserDecoration>([](auto& row) { return row.decoration_id == kStarLamp; })->user_id = 0;
  Room::UpdateDecoList();
  hands.OpenShop();
  hands.TapAndWait("Deco14002/BuyPutBtn");
  // A theme has no cell to choose, so the purchase is asked for at once. Until it is paid for, the
  // old floor must stay.
  hands.TapAndWait("BuyItem(Clone)/CancelBtn");
  EXPECT_TRUE(Decorator::Piece(kPlanks));

  hands.TapAndWait("Deco14002/BuyPutBtn");
  hands.TapAndWait("BuyItem(Clone)/BuyBtn");
  hands.WaitForRest();
  EXPECT_FALSE(Decorator::Piece(kPlanks));
  EXPECT_TRUE(Decorator::Piece(kStarLamp)->decorationData->isPutInRoom());
  EXPECT_TRUE(visit.CanTap("StockRoomBtn"));
}

TEST_F(Decorations, WhatNoButtonCallsWorksWhenCalled) {
  hands.PickUp(kChair);
  Decorator::Piece(kChair)->MoveToPoint({kFreeCell.Point(), {}, {}, {}});
  Room::ReadyInstallationPurchase();
  visit.Wait(.5);
  hands.TapAndWait("InstallationPurchase/BuyPutBtn");
  // For a piece in the room, x_coordinate holds the number of its cell, not a distance.
  EXPECT_EQ(Decorator::Piece(kChair)->decorationData->userDecoration->x_coordinate, kFreeCell.Index());

  Ref<Object> picture = Object::Create("Picture");
  picture->Add<SpawnGameObject>()->path = std::to_string(kWagon);
  // The picture is loaded in its own time, and the Image may exist before it has one, so both are
  // waited for.
  visit.WaitFor("its picture",
                {picture, [picture] { return picture->Get<Image>() && picture->Get<Image>()->picture; }});
}

TEST_F(Decorations, TheShopShowsMarksLimitsAndWhatThePlayerCannotPay) {
  DB::Shop& lamp = OfferOf(kStarLamp);
  lamp.o_icon_type = 102;
  lamp.prchase_limit = 0;
  lamp.park_rank = 0;
  lamp.closed_at = DateTime::Of(2099, 1, 2, 3, 4, 5);
  lamp.purchase_type = int(PurchaseType::DIAMOND);
  // One more than free and paid diamonds together, so the price is just out of reach; the wagon
  // gets the same treatment in kiseki.
  lamp.price = Utility::ItemManager::GetDaiamondNums().total() + 1;
  OfferOf(kWagon).price = Kiseki() + 1;
  OfferOf(kWagon).park_rank = 0;
  // The offers were changed behind the shop's back, so it has to read them again.
  ShopDataManager::instance().ResetShopData();
  hands.OpenShop();
  EXPECT_EQ(visit.Text("Deco14002/Balloon"), "ダイヤ100個お得!");
  // The list gives the deadline to the minute, the purchase window to the second.
  EXPECT_EQ(visit.Text("Deco14002/Limit"), "2099/01/02 03:04まで");
  EXPECT_FALSE(visit.Sees("Deco14002/Remaining"));
  EXPECT_EQ(visit.Text("Deco21001/Remaining"), "あと5回");

  Press("Deco14002/BuyBtn");
  EXPECT_EQ(visit.Text("Deadline"), "購入期限　2099/01/02 03:04:05まで");
  EXPECT_EQ(visit.Text("Free/Num").find("→"), std::string::npos) << "nothing is taken";
  // Without enough diamonds the way to the shop replaces the button for buying. Without enough
  // kiseki, further down, the button merely cannot be tapped.
  EXPECT_TRUE(visit.CanTap("BuyItem(Clone)/ShopBtn"));
  EXPECT_FALSE(visit.Sees("BuyItem(Clone)/BuyBtn"));
  Back();

  Press("Deco21001/BuyBtn");
  EXPECT_FALSE(visit.Sees("Deadline"));
  EXPECT_EQ(visit.Text("Kiseki/Num"), std::to_string(Kiseki()));
  EXPECT_FALSE(visit.CanTap("BuyItem(Clone)/BuyBtn"));
}

TEST_F(Decorations, TheShopButtonLeadsToTheMenusDecorations) {
  visit.See("DecoShopBtn")->Get<Button>()->clicked();
  // The click itself fills in the menu's information, before the new scene has come up.
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<MenuInfo>().shop, MenuInfo::Shop::Decoration);
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<MenuInfo>().returnBtn, MenuInfo::ReturnBtn::MY_ROOM);
  visit.WaitForScene("MenuTopScene");
  Room::UpdateDecoList();  // the shop calls it without a room
}

TEST_F(Decorations, AFriendsRoomHasTheFriendsPiecesOnTheirCells) {
  hands.PickUp(kChair);
  hands.PutOn(kFreeCell);
  hands.LeaveEditor();
  for (const char* button : {"LikeBtn", "Row(Clone)", "Visit/Btn", "OkBtn"}) visit.Tap(button);
  // The player's own room has the same scene name, so the button for going back is what tells the
  // visit apart.
  visit.WaitFor("the visit", {anyone, [this] { return visit.CanTap("VisitBackBtn"); }});
  visit.WaitForScene("MyRoomScene");
  // More than a floor and a wallpaper, so there is furniture for the loop to check.
  EXPECT_GT(Deco::Decoration::decorationList->size(), 2u);
  for (auto& piece : *Deco::Decoration::decorationList) {
    EXPECT_NE(piece->decorationData->userDecoration->user_id, APIManager::UserId());
    EXPECT_EQ(piece->gridInfo.triangleIndex, piece->decorationData->userDecoration->x_coordinate);
  }
}

TEST_F(Decorations, HastyFingersLeaveTheRoomAsTheServerHasIt) {
  const auto errors = Log::ErrorCount();
  // Listed by the piece owned, not by the kind, since the player can set out two chairs of one
  // kind.
  const auto places = [] {
    std::map<std::int64_t, int> cells;
    for (auto& [owned, piece] : Room::instance()->currentDecoList) cells[owned] = piece->gridInfo.triangleIndex;
    return cells;
  };
  // PutBtn is named twice and so is drawn twice as often, 2 times in 9. That lets more moves be
  // finished instead of cancelled.
  const char* const buttons[] = {"MoveDecoBtn",
                                 "PutBtn",
                                 "PutBtn",
                                 "Installation/CancelBtn",
                                 "AddStockBtn",
                                 "OkBtn",
                                 "StockRoomBtn",
                                 "Deco21003/InstallationBtn",
                                 "Deco12001/InstallationBtn"};
  // A fixed seed, so that a failure can be brought about again.
  std::mt19937 dice(7);
  const auto roll = [&dice](std::size_t sides) { return int(dice() % sides); };
  // Rows 6 to 12 and columns 8 to 14: mostly floor around the table and the chair, where pieces
  // get in each other's way.
  const auto anywhere = [&roll] { return Cell{6 + roll(7), 8 + roll(7)}.Point(); };
  for (int step = 0; step < 600; ++step) {
    const char* button = buttons[roll(std::size(buttons))];
    if (visit.CanTap(button))
      finger::Tap(visit.See(button));
    else if (roll(12) == 0 && Flags::InEditDecoMode())
      finger::Key(SDLK_ESCAPE);
    else if (roll(3) == 0 && !visit.Sees("StockRoom") && Flags::InMoveDecoMode())
      Drag(anywhere(), anywhere());
    else if (roll(3) == 0 && !visit.Sees("StockRoom"))
      finger::Tap(anywhere());
    // A wait of changing length, so that taps also fall into running requests and animations.
    finger::Frame(roll(12));
  }
  // From the deepest state a few steps back must reach the room. The limit keeps an editor that
  // cannot be left from holding the test forever.
  for (int step = 0; step < 6 && !visit.CanTap("EditBtn"); ++step) Back();
  ASSERT_TRUE(visit.CanTap("EditBtn"));
  // Saves may still be on their way, and a restart before they end would compare too early.
  hands.WaitForRest();
  // No piece may overlap another at the end. Themes stand on no cell and are left out.
  for (auto& [owned, piece] : Room::instance()->currentDecoList)
    EXPECT_TRUE(piece->decorationData->isThema() || piece->CheckGridArea(piece->gridInfo.triangleIndex));
  EXPECT_EQ(Log::ErrorCount(), errors);

  const auto shown = places();
  Restart();
  EXPECT_EQ(places(), shown);
}

TEST_F(Decorations, NobodyComesBackFromTheEditorInsideAPiece) {
  Ref<Object> hero = SpineManager::UnitList()[0]->GetObject();
  const Vec3 table = Decorator::Piece(kTable)->Child("UnderLine")->Position();
  // Puts the hero where the table stands. On leaving the editor the hero has to be moved clear of
  // it.
  hero->SetPosition(table);
  visit.See("EditBackBtn")->Get<Button>()->clicked();
  visit.WaitFor("the room", [] { return !Flags::InEditDecoTopMode(); });
  EXPECT_GT(Distance(hero->Position(), table), .6f);
}

TEST_F(Decorations, APieceWithoutAPictureLooksLikeTheFirstTable) {
  Ref<Deco::DecorationData> record = Decorator::Piece(kTable)->decorationData;
  // A copy, so that the new number does not change the table's own record.
  DB::Decoration unknown = *record->decotation;
  unknown.id = 98765;
  DB::UserDecoration owned;
  Deco::DecorationData piece(&owned, &unknown, nullptr);
  // The room now refers to objects that live only in this test, which is why the piece has to be
  // cancelled before the test ends.
  Room::PutMyRoomDeco(Ref<Deco::DecorationData>(&piece));
  visit.WaitFor("the piece", [] { return bool(Decorator::Piece(98765)); }, 120);
  const auto picture = [](int id) { return Decorator::Piece(id)->GetObject().GetBelow<Sprite>()->picture; };
  // Same width as the table's picture, which stands in for the one that 98765 does not have.
  EXPECT_EQ(picture(98765)->size.x, picture(kTable)->size.x);
  Decorator::Piece(98765)->Cancel();
}
}  // namespace
