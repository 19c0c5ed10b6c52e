// Grids, cells and drawing order, without a server.
#include <gtest/gtest.h>

#include "net/records/park.h"
#include "net/records/player.h"
#include "park/room/deco_decoration.h"
#include "park/stage/action_lottery.h"
#include "park/stage/isometric_depth_sorting.h"
#include "park/stage/my_room_utility.h"
#include "park/stage/spine_manager.h"
#include "support/folder_test.h"

namespace {
using Common::SpineManager;

// Checks how the stage turns screen points into cells, and depth into drawing order. Each test on
// the fixture starts from a fresh copy of the stage, which has to exist before On can ask the
// SpineManager's camera for a point. Piece builds a decoration around a row from Master and enters
// it in the list that decorations share; a frame has to run before its drawing order can be read.
// The last two tests need no stage, as they call plain conversions and a lottery.
class StageFloor : public FolderTest {
 protected:
  StageFloor() {
    Screen::Open({1280, 960}, true);
    Copy(Templates::Get("Park/Stage"));
    Loop::Step(1 / 60.);
  }

  Ref<Deco::Decoration> Piece(DB::Decoration master, Vec3 place = {}, int triangleIndex = 0) {
    Ref<Object> object = Object::Create("Piece");
    object->SetPosition(place);
    object->Add<Sprite>();
    Ref<Deco::Decoration> piece = object->Add<Deco::Decoration>();
    // A list keeps its elements in place as it grows, so the pointer handed over here stays good
    // when a later piece adds its own row; a vector could move them. The pieces of one test share
    // the one owned row.
    piece->decorationData = new Deco::DecorationData(&owned, &masters.emplace_back(master), nullptr);
    piece->gridInfo.triangleIndex = triangleIndex;
    if (!std::ranges::count(*Deco::Decoration::decorationList, piece))
      Deco::Decoration::decorationList->push_back(piece);
    return piece;
  }

  static DB::Decoration Master(int type, int width = 1, int height = 1, int category = 11) {
    DB::Decoration master;
    master.type = type;
    master.width = width;
    master.height = height;
    master.m_category = category;
    return master;
  }

  // A point of the screen on that cell of the floor; `into` 0 is its front left corner, 1 the one across.
  static Vec2 On(int row, int column, float into = .3f) {
    // A cell has six triangle entries and a row has twenty cells: row 10, column 18 is cell 218
    // and begins at entry 1308.
    const Vec3 corner = SpineManager::GetGridInfo(6 * (row * 20 + column), true).posi;
    return Vec2(SpineManager::instance()->Camera->ToScreen(corner + Vec3{.208f, 0, .4f} * into));
  }

  DB::UserDecoration owned;
  std::list<DB::Decoration> masters;
};

TEST_F(StageFloor, EachCellOwnsSixEntriesThatBeginAtItsCorner) {
  Ref<GridCreater> grid = Object::Create("Grid")->Add<GridCreater>();
  grid->grid_x = 2;
  grid->grid_y = 1;
  grid->angle = 142;
  grid->height = .4f;
  grid->Create();
  const Mesh& mesh = *grid->Get<MeshRenderer>()->mesh;
  // Two cells need three points in front, 0 to 2, and three behind, 3 to 5. The second cell
  // repeats the first with each point moved on by one.
  EXPECT_EQ(mesh.triangles, (std::vector<std::uint16_t>{0, 3, 1, 4, 1, 3, 1, 4, 2, 5, 2, 4}));
  // Point 3 stands behind point 0, shifted by the slant: .4 / tan(142°) is about -.512.
  EXPECT_LT(Distance(mesh.points[3], Vec3{-.512f, 0, .4f}), .001f);
  EXPECT_EQ(mesh.uv.back(), Vec2(2.04f, 1.04f));
}

TEST_F(StageFloor, BothHalvesOfACellPickItWhileTheGridIsOn) {
  EXPECT_FALSE(SpineManager::GetGridPosision(On(0, 7), {}, {}).onGrid);
  SpineManager::SwitchFloorGrid(true);
  // The two points lie in different triangles of the cell, yet both must give 42, the first entry
  // of cell 7, and not 45.
  for (float into : {0.f, .7f}) EXPECT_EQ(SpineManager::GetGridPosision(On(0, 7, into), {}, {}).triangleIndex, 42);
}

TEST_F(StageFloor, APieceOfThreeRowsNeverHangsOverTheEdge) {
  SpineManager::SwitchFloorGrid(true);
  Ref<Deco::Decoration> bed = Piece(Master(1, 2, 3));
  // Two columns from 18 end at 19 and three rows from 10 end at 12, the last that fit. Starting
  // one row or one column further, the piece is refused.
  EXPECT_TRUE(SpineManager::GetGridPosision(On(10, 18), {}, bed).onGrid);
  EXPECT_FALSE(SpineManager::GetGridPosision(On(11, 5), {}, bed).onGrid);
  EXPECT_FALSE(SpineManager::GetGridPosision(On(10, 19), {}, bed).onGrid);
}

TEST_F(StageFloor, WhatStandsFurtherBackIsDrawnFirst) {
  // 1434 is 6 × 239, the last cell of row 11; 1440 below is the first cell of row 12.
  Ref<Deco::Decoration> front = Piece(Master(1), {0, 0, -2}, 1434), left = Piece(Master(1), {-1, 0, 0});
  Ref<Deco::Decoration> right = Piece(Master(1), {3, 0, 0}), poster = Piece(Master(2), {0, 0, 2});
  Ref<Deco::Decoration> byTheWall = Piece(Master(1), {0, 0, 1}, 1440), carpet = Piece(Master(1, 1, 1, 31), {0, 0, 9});
  Loop::Step(1 / 60.);
  std::vector<int> orders;
  for (auto& piece : {poster, byTheWall, right, left, front}) orders.push_back(piece->Get<Sprite>()->order);
  // Left and right are equally deep, and the one with the larger x is drawn first. The poster and
  // the piece on row 12 get negative orders, below the other three.
  EXPECT_EQ(orders, (std::vector{-10, -1, 2, 3, 4}));
  EXPECT_EQ(carpet->sortingOrderValue, -1000);

  SpineManager::StopSequencer();
  // At z 5 it is behind the piece by the wall, but with the sequencer stopped it keeps its old
  // order.
  front->GetObject().SetPosition({0, 0, 5});
  Loop::Step(1 / 60.);
  EXPECT_EQ(front->Get<Sprite>()->order, 4);
}

TEST_F(StageFloor, FootprintsAreOrderedAnewWhenOneMoves) {
  using Kind = utility::IsometricSortingtRenderer;
  Ref<utility::IsometricDepthSorting> sorter = Object::Create("Sorter")->Add<utility::IsometricDepthSorting>();
  Ref<Sprite> a = Object::Create("A")->Add<Sprite>(), b = Object::Create("B")->Add<Sprite>();
  Ref<Sprite> cup = Object::Create("Cup")->Add<Sprite>();
  sorter->Add(0, 1, 1, 1, b->GetObject(), Kind::ALL);
  sorter->Add(0, 0, 1, 1, a->GetObject(), Kind::SPRITE);
  sorter->AddToChild(b->GetObject(), cup->GetObject(), 1, Kind::ALL, 0);
  Loop::Step(1 / 60.);
  // b lies one step behind a and is drawn before it; the cup comes right after its parent b.
  EXPECT_EQ((std::vector{a->order, cup->order, b->order}), (std::vector{3, 2, 1}));

  // The cup has no footprint of its own, so it cannot be moved by itself; it stays just above b
  // when a goes to the back.
  EXPECT_FALSE(sorter->UpdatePosition(0, 0, cup->GetObject()));
  EXPECT_TRUE(sorter->UpdatePosition(0, 2, a->GetObject()));
  Loop::Step(1 / 60.);
  EXPECT_EQ((std::vector{cup->order, b->order, a->order}), (std::vector{3, 2, 1}));
}

TEST(RoomCells, APlaceLeadsBackToItsCell) {
  using namespace MyRoomUtility;
  for (int row = 0; row <= 13; ++row)
    for (int column : {0, 7, 19}) {
      // Heights are tried on row 13 alone: 0 for column 0, and 3 for columns 7 and 19.
      const int height = row == 13 ? column % 4 : 0;
      EXPECT_EQ(Transform3DToGrid(TransformGridTo3D(row, column, height)), (MapIndex{row, column, height})) << row;
    }
  EXPECT_EQ(Transform3DToGrid({0, 0, 5}), (MapIndex{12, 9, 0}));
  // This place is beyond row 12, so it belongs to row 13 and is one cell up.
  EXPECT_EQ(Transform3DToGrid({0, 0, 6}), (MapIndex{13, 8, 1}));
}

TEST(ActionLottery, RollsFallToTheActionsInTheirOrder) {
  using enum Common::ActionState;
  auto lottery = Common::ActionLottery::Regular();
  // Each action owns a stretch of rolls: 999 still belongs to Wait, and Walk begins at 1000.
  const std::pair<int, Common::ActionState> cases[] = {{1, Wait},    {999, Wait},        {1000, Walk},
                                                       {2999, Walk}, {6000, Decomotion}, {11999, SearchMiniAdvPartner}};
  for (auto [roll, action] : cases) EXPECT_EQ(lottery.At(roll), action) << roll;
  lottery.Remove(Decomotion);
  EXPECT_EQ(lottery.Total(), 9000);
  // A removed action gives up its stretch and the later ones move down, so 6000 now meets another
  // action.
  EXPECT_EQ(lottery.At(6000), SearchMiniTalkPartner);
}
}  // namespace
