// Where things are: anchors, canvases with and without a camera, groups.
#include <gtest/gtest.h>
#include "engine/ui.h"

using namespace engine;

namespace {
class Rects : public testing::Test {
 protected:
  void SetUp() override { Screen::Open({1280, 720}, true); }

  void TearDown() override { Loop::Reset(); }

  Ref<Object> Make(const char* markup) { return Copy(Templates::Read(markup, "Test")); }
};

// Compares x and y only; z is left out. Plain Vec2 values can be given as well.
void ExpectNear(Vec3 a, Vec3 b, const char* what) {
  EXPECT_LT(Distance(Vec2(a), Vec2(b)), .05f) << what << ": " << a.Print() << " instead of " << b.Print();
}
}  // namespace

TEST_F(Rects, AnchorsDecideSizeAndPlaceFromThePivotAbove) {
  struct Case {
    const char* at;
    // The expected results: place is the pivot in the parent's space, whole the size after
    // anchoring.
    Vec2 pos, size, place, whole;
  };

  // Where the anchors span the parent, size is added to that span: \"fill\" gives 400 - 40 by 200
  // - 20. Where they meet in a point, size is the whole size. The last case spans the left half
  // and the upper half, so 200 × 100 with its pivot at the parent's corner.
  const Case cases[] = {
      // in a parent of 400 × 200 with its pivot at the top left
      {"center", {0, 0}, {100, 50}, {200, -100}, {100, 50}},
      {"top-left", {10, -10}, {100, 50}, {10, -10}, {100, 50}},
      {"bottom-right", {-5, 5}, {30, 30}, {395, -195}, {30, 30}},
      {"fill", {0, 0}, {-40, -20}, {200, -100}, {360, 180}},
      {"fill-top", {0, -8}, {0, 60}, {200, -8}, {400, 60}},
      {"0, .5, .5, 1, 0, 1", {0, 0}, {0, 0}, {0, 0}, {200, 100}},
  };
  auto parent =
      Make(
          R"(<object name="Test"><Rect/><Canvas/><object name="Parent"><Rect at="0, 1, 0, 1, 0, 1" size="400, 200"/></object></object>)")
          ->Child("Parent");
  for (auto& c : cases) {
    auto r = Object::Create(c.at, parent)->Add<Rect>();
    ASSERT_TRUE(Anchors::Parse(c.at, r->at));
    r->pos = c.pos;
    r->size = c.size;
    ExpectNear(r->GetObject().LocalPosition(), c.place, c.at);
    ExpectNear(r->Size(), c.whole, c.at);
    r->GetObject().SetLocalPosition({7, 9, 0});  // the same value seen from the other side
    ExpectNear(r->GetObject().LocalPosition(), {7, 9, 0}, c.at);
    // The move is written back into pos. For \"center\", going from (200, -100) to (7, 9) makes
    // pos (-193, 109).
    ExpectNear(r->pos, c.pos + Vec2(7, 9) - c.place, c.at);
  }
}

TEST_F(Rects, ACanvasFillsItsViewAndPointsComeBack) {
  for (const char* camera :
       {R"(<Camera size="3.6"/>)", R"(<Camera size="1.5"/>)", R"(<Camera perspective="true" fieldOfView="40"/>)", ""})
    for (Vec2i screen : {Vec2i{1280, 960}, Vec2i{1280, 720}, Vec2i{1600, 720}}) {
      Screen::Resize(screen);
      const std::string eye =
          *camera ? std::string(R"(<object name="Eye" position="3, -2, 5" rotation="0, 0, 10">)") + camera + "</object>"
                  : "";
      auto top = Make(("<object name=\"Test\">" + eye + R"(<object name="Canvas"><Rect/><Canvas )" +
                       (*camera ? "camera=\"/Eye\"" : "") + R"(/><CanvasScaler/>
        <object name="Corner"><Rect at="top-right" pos="-10, -20" size="100, 40"/></object>
        <object name="Turned" rotation="0, 0, 30" scale="2, 2, 1"><Rect pos="-50, 30" size="100, 40"/></object></object></object>)")
                          .c_str());
      SCOPED_TRACE(std::string(camera) + " " + std::to_string(screen.x) + "x" + std::to_string(screen.y));
      // Pixels for one canvas unit. The scaler keeps the canvas 1280 wide, so 1600 × 720 gives
      // 1.25 and a height of 576.
      const float unit = float(screen.x) / 1280;
      auto corner = top->Get<Rect>("Canvas/Corner"), turned = top->Get<Rect>("Canvas/Turned"),
           canvas = top->Get<Rect>("Canvas");
      ExpectNear(canvas->Size(), Vec2(1280, float(screen.y) / unit), "size of the canvas");
      ExpectNear(corner->ToScreen({0, 0}), Vec2(float(screen.x) - 10 * unit, float(screen.y) - 20 * unit), "corner");
      // The last point lies outside the rectangle; converting must work there too.
      for (Vec2 p : {Vec2(0, 0), Vec2(-30, 12), Vec2(100, 50)})
        ExpectNear(turned->ToLocal(turned->ToScreen(p)), p, "there and back");
      const auto corners = canvas->Corners();
      auto view = top->Get<Camera>("Eye");
      // Without a camera the corners are already in pixels, so they are compared as they are.
      ExpectNear(view ? view->ToScreen(corners[2]) : corners[2], Vec2(screen), "upper right of the world");
      // Gone at once, before the next round builds objects of the same names.
      DestroyNow(top);
    }
}

TEST_F(Rects, GroupsPlaceWhatIsActiveAndFittersFollow) {
  auto list =
      Make(
          R"(<object name="Test"><Rect/><Canvas/><object name="List"><Rect at="top-left" size="300, 0"/><Column gap="10" pad="5, 20, 5, 30" stretch="true"/><Fitter height="true"/>
    <object name="A"><Rect size="50, 40"/></object><object name="Hidden" active="false"><Rect size="50, 400"/></object><object name="B"><Rect size="50, 60"/></object>
    <object name="Cells"><Rect size="0, 1"/><Grid cell="80, 30" gap="10, 5"/><Fitter height="true"/>
      <object><Rect/></object><object><Rect/></object><object><Rect/></object><object name="Last"><Rect/></object></object></object></object>)")
          ->Child("List");
  Loop::Step(1 / 60.);
  // Stretched to the width of 300 less 5 on either side. The height stays its own.
  EXPECT_EQ(list->Get<Rect>("A")->Size(), Vec2(290, 40));
  // Three cells need 80 + 10 + 80 + 10 + 80 = 260 of the 290; a fourth would need 350. Two rows
  // make 30 + 5 + 30 = 65.
  EXPECT_EQ(list->Get<Rect>("Cells")->Size(), Vec2(290, 65)) << "three cells in a row, so two rows";
  // Hidden adds neither its height nor a gap.
  EXPECT_EQ(list->Get<Rect>()->Size().y, 20 + 40 + 10 + 60 + 10 + 65 + 30);
  // The list's own position cancels out, leaving how far the middle of B is below the top edge:
  // padding, A, gap and half of B.
  EXPECT_EQ(Vec2(list->LocalPosition() - list->Child("B")->LocalPosition()).y - list->LocalPosition().y,
            20 + 40 + 10 + 30);
  Destroy(list->Child("A"));
  Object::Create("New", list)->Add<Rect>()->size = {1, 100};
  // A must no longer count and New must count already, without a frame in between: 295 in all.
  list->Get<Rect>()->LayoutNow();  // in the same step
  EXPECT_EQ(list->Get<Rect>()->Size().y, 20 + 60 + 10 + 65 + 10 + 100 + 30);
}
