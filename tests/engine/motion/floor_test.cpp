/*
 * Tests everything that treats the park as a floor seen from above: which object lies under a
 * point or along a line, which boxes touch, and how walkers find their way. Points on the floor
 * are pairs of x and z, while heights only decide what is on top. The fixture's helpers place
 * boxes, obstacles and a walkable outline, and the queries then look at whatever is enabled at
 * that moment. The last test lets all the parts of walking work together for 3600 frames.
 */
#include <gtest/gtest.h>
#include "engine/motion.h"
#include "support/frames.h"
using namespace engine;

namespace {
struct OnTheFloor : testing::Test {
  void TearDown() override { Loop::Reset(); }

  Ref<Object> Put(const char* name, Vec3 at) {
    auto o = Object::Create(name);
    o->SetPosition(at);
    return o;
  }

  Ref<FloorBox> Box(const char* name, Vec3 at, Vec3 size, bool trigger = false) {
    auto box = Put(name, at)->Add<FloorBox>();
    box->size = size;
    box->trigger = trigger;
    return box;
  }

  Ref<Obstacle> Block(Vec3 at, Vec3 size) {
    auto o = Put("Obstacle", at)->Add<Obstacle>();
    o->size = size;
    return o;
  }

  void Ground(const char* outline) {
    ASSERT_TRUE(Outline::Parse(outline, Object::Create("Ground")->Add<WalkArea>()->outline));
  }

  // Puts the hits into one string in the order found, so a single comparison checks names and
  // order. A hit on a mesh adds the number of its triangle; boxes report a negative one.
  std::string Under(Vec2 p, LayerMask layers = {}) {
    std::string names;
    for (auto& hit : Floor::Under(p, layers))
      names += hit.object->name + (hit.triangle < 0 ? "" : std::to_string(hit.triangle)) + " ";
    return names;
  }
};

TEST_F(OnTheFloor, APointFindsTheHighestFirst) {
  auto hero = Box("Hero", {0, 0, 0}, {1.5f, 1.5f, 2.5f}, true);
  // The box is raised by its centre and reaches from .55 to 2.05 in height, so it lies above the
  // flat bench. In x it ends at .75, which leaves the point at .9 to the bench alone.
  hero->centre = {0, 1.3f, .7f};
  auto flat = Box("Bench", {0, 0, .5f}, {2, 1, 0});  // lies on the floor: its y points up the screen
  flat->GetObject().SetLocalRotation({90, 0, 0});
  flat->GetObject().layer = Layer::Decoration;
  auto grid = Put("Grid", {-4, 0, -4});
  grid->layer = Layer::Grid;
  grid->Add<FloorMesh>()->mesh = new Mesh;
  *grid->Get<FloorMesh>()->mesh = [] {
    Mesh m;
    m.points = {{0, 0, 0}, {1, 0, 0}, {0, 0, 1}, {1, 0, 1}};
    // The square is split along the line x + z = 1. The point at -3.9 is .1 and .1 from the corner
    // and falls into triangle 0; the one at -3.2 is .8 and .8 from it and falls into triangle 1.
    m.triangles = {0, 2, 1, 3, 1, 2};
    return m;
  }();
  EXPECT_EQ(Under({0, .5f}), "Hero Bench ");
  EXPECT_EQ(Under({.9f, .5f}), "Bench ");
  EXPECT_EQ(Under({0, .5f}, Layer::Decoration), "Bench ");
  EXPECT_EQ(Under({-3.9f, -3.9f}), "Grid0 ");
  EXPECT_EQ(Under({-3.2f, -3.2f}, {Layer::Grid, Layer::Unit}), "Grid1 ");
  hero->SetEnabled(false);
  grid->SetActive(false);
  EXPECT_EQ(Under({0, .5f}), "Bench ");
  EXPECT_EQ(Under({-3.9f, -3.9f}), "");
}

// The boxes stand at different heights, which do not matter here. Near begins at x = 1.5, so a
// line of length 3 meets it and one of length 1 falls short. A way of no length has no direction
// and finds nothing.
TEST_F(OnTheFloor, ALineFindsTheNearestButNotWhatHoldsItsStart) {
  Box("Here", {0, 3, 0}, {1, 1, 1});
  Box("Near", {2, 9, 0}, {1, 1, 1});
  Box("Far", {4, 0, 0}, {1, 1, 1});
  auto along = [](Vec2 way, float length) {
    auto hit = Floor::Along({}, way, length);
    return hit.object ? hit.object->name : "";
  };
  EXPECT_EQ(along({1, 0}, 3), "Near");
  EXPECT_EQ(along({9, .1f}, 3), "Near");
  EXPECT_EQ(along({1, 0}, 1), "");
  EXPECT_EQ(along({-1, 0}, 3), "");
  EXPECT_EQ(along({0, 0}, 3), "");
}

TEST_F(OnTheFloor, BoxesTellWhenTheyTouchATrigger) {
  std::string heard;
  auto a = Box("A", {0, 0, 0}, {1, 1, 1}, true), b = Box("B", {1, 5, 0}, {1, 1, 1});
  for (auto& box : {a, b}) {
    // Copied into the callbacks, which are called long after this loop has ended.
    auto name = box->GetObject().name;
    box->entered.Add(
        {anyone, [&heard, name](Ref<FloorBox> other) { heard += name + "+" + other->GetObject().name + " "; }});
    box->stayed.Add({anyone, [&heard, name](Ref<FloorBox>) { heard += name + " "; }});
    box->exited.Add(
        {anyone, [&heard, name](Ref<FloorBox> other) { heard += name + "-" + other->GetObject().name + " "; }});
  }
  StepFrames(3);
  EXPECT_EQ(heard, "");  // edges that touch do not count
  // Now they overlap by .1. Only A is a trigger, yet both are told, and the frame of entering does
  // not count as staying.
  b->GetObject().SetPosition({.9f, 5, 0});
  Loop::Step(.02);
  EXPECT_EQ(heard, "A+B B+A ");
  Loop::Step(.02);
  EXPECT_EQ(heard, "A+B B+A A B ");
  heard.clear();
  b->SetEnabled(false);
  Loop::Step(.02);
  EXPECT_EQ(heard, "A-B B-A ");
  b->SetEnabled(true);
  Loop::Step(.02);
  heard.clear();
  // Unlike disabling, destroying the object tells nobody that the touch has ended.
  DestroyNow(b->GetObject());
  Loop::Step(.02);
  EXPECT_EQ(heard, "");
}

TEST_F(OnTheFloor, AWayLeadsRoundObstaclesOrSaysThatItCannot) {
  Ground("-5 -5, 5 -5, 5 5, -5 5");
  auto block = Block({3, 0, 3}, {1, 1, 1});
  Path way;
  EXPECT_EQ(Floor::FindPath({0, 0}, {4, -4}, .4f, way), PathStatus::complete);
  // The way leaves out its start, so a straight one is just the goal.
  ASSERT_EQ(way.size(), 1u);
  EXPECT_EQ(way[0], Vec2(4, -4));
  EXPECT_EQ(Floor::FindPath({0, 0}, {5.3f, 0}, .4f, way), PathStatus::complete);  // a little beside the floor
  EXPECT_EQ(Floor::FindPath({0, 0}, {9, 0}, .4f, way), PathStatus::invalid);
  // The block fills z from 2.5 to 3.5 between the two points, so the way needs at least one bend.
  EXPECT_EQ(Floor::FindPath({3, 1}, {3, 4.5f}, .4f, way), PathStatus::complete);
  EXPECT_GT(way.size(), 1u);
  block->size = {10, 1, .4f};  // a wall across
  block->GetObject().SetPosition({0, 0, 1});
  EXPECT_EQ(Floor::FindPath({0, 0}, {0, 3}, .4f, way), PathStatus::partial);
  // A partial way still leads somewhere: it ends on this side of the wall at z = 1.
  EXPECT_LT(way.back().y, 1);
  // Obstacles are taken as they are at each call, so the wall is gone for the next one.
  block->SetEnabled(false);
  EXPECT_EQ(Floor::FindPath({0, 0}, {0, 3}, .4f, way), PathStatus::complete);
}

// A crowded room for a minute: everybody wanders, nobody enters an obstacle, most arrive.
TEST_F(OnTheFloor, TwelveWalkersLiveTogether) {
  Ground("0 0, 14.4 0, 14.4 8, 0 8");
  auto any = [](float low, float high) { return Random::LookFloat(low, high); };
  std::vector<Ref<Obstacle>> blocks;
  // Four sizes take turns, .85 or 1.5 wide and .37 or .64 deep.
  for (int i = 0; i < 30; ++i)
    blocks.push_back(
        Block({any(0, 14.4f), 0, any(0, 8)}, {.65f * float(1 + i % 2) + .2f, 1, .27f * float(1 + i / 2 % 2) + .1f}));

  struct Life {
    Ref<Walker> walker;
    // Frames left to reach the goal; 0 means that the walker has none.
    int left = 0;
  };

  std::vector<Life> lives;
  Path way;
  for (int i = 0; i < 12; ++i) {
    Vec2 at;
    // Rolls until a way from the point to itself ends within .01 of it, which means that the point
    // is free to stand on. It asks for a radius of .4, the larger of the two used below.
    do at = {any(0, 14.4f), any(0, 8)};
    while (Floor::FindPath(at, at, .4f, way) != PathStatus::complete || Distance(way.back(), at) > .01f);
    auto w = Put("Walker", {at.x, .5f, at.y})->Add<Walker>();
    w->radius = i % 2 ? .23f : .4f;
    w->priority = 90 + i;
    lives.push_back({w});
  }
  int arrived = 0, gaveUp = 0, inside = 0;
  for (int frame = 0; frame < 3600; ++frame) {
    for (auto& l : lives) {
      const Vec3 at = l.walker->GetObject().Position();
      EXPECT_EQ(at.y, .5f);
      // Arrival is checked before the countdown and clears it, so a walker that gets there in its
      // last frame is not counted as giving up as well.
      if (l.left && l.walker->Remaining() <= l.walker->stoppingDistance) {
        ++arrived;
        l.left = 0;
      }
      if (l.left && --l.left == 0) ++gaveUp;
      // A walker without a goal tries a random one close by. If no way is found it stays idle and
      // tries again in the next frame; a partial way is good enough. It then has 500 frames to
      // arrive.
      if (!l.left && Floor::FindPath({at.x, at.z}, {at.x + any(-5, 5), at.z + any(-2, 2)}, l.walker->radius, way) !=
                         PathStatus::invalid) {
        l.walker->SetPath(way);
        l.left = 500;
      }
      // A margin of .25 is taken off each side, so along a width of 1.5 only the middle 1.0 counts
      // as inside.
      for (auto& b : blocks) {
        const Vec3 c = b->GetObject().Position();
        // Deeper than the grid is exact.
        inside += std::abs(at.x - c.x) < b->size.x / 2 - .25f && std::abs(at.z - c.z) < b->size.z / 2 - .25f;
      }
    }
    StepFrames();
  }
  EXPECT_EQ(inside, 0);
  EXPECT_GT(arrived, 100);
  EXPECT_LT(gaveUp, arrived / 10);
}
}  // namespace
