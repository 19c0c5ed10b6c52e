/*
 * Paints known shapes, pictures and texts into a 640 x 360 screen and reads the finished pixels
 * back, to check cameras, text layout, masks, edges, partial redrawing, drawing order and blur. A
 * drawing test makes a camera with Eye, hands its painting to NewPage, calls DrawFrame, which runs
 * that painting, and then builds a Shot, which copies what the latest frame left. Because of that
 * order, a Shot must come after the frame it judges. The layout tests need no frame: they call
 * LayOut and look at the letters, lines and carets it returns.
 */
#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <functional>
#include "engine/data/files.h"
#include "engine/draw/frame.h"
#include "engine/draw/scene_drawer.h"
#include "engine/draw/style.h"
#include "engine/draw/text_layout.h"
#include "support/temporary_folder.h"
using namespace engine;

// Draws what the test says, in pixels from the bottom left.
class Page : public Renderer {
 public:
  FIELDS()
  std::function<void(Painter&)> draw;

  // NewPage adds the component first and sets its function afterwards, so a page may exist without
  // one. Calling an empty std::function would throw.
  void Draw(Painter& p) override {
    if (draw) draw(p);
  }
};
REGISTER(Page, Renderer)

// The pixels of the last frame.
struct Shot {
  Vec2i size;
  std::vector<std::uint8_t> rgba;

  // Copies the pixels at the moment of construction. A Shot held in a variable therefore keeps its
  // frame while later ones are drawn, which is how two frames are compared.
  Shot() : size(FramePicture().size) { FrameSurface().Read(FramePicture(), rgba); }

  // Rows follow each other from the bottom, four bytes to a pixel: at a width of 640, At(20, 10)
  // starts at byte (10 * 640 + 20) * 4 = 25680. The result runs from 0 to 255, while colours given
  // to the painter as numbers run from 0 to 1. Positions outside the picture are not caught.
  Colour At(int x, int y) const {
    auto* p = &rgba[std::size_t(y * size.x + x) * 4];
    return {float(p[0]), float(p[1]), float(p[2]), float(p[3])};
  }
};

// Compares each channel by itself and leaves alpha out. The default of 2 steps in 255 absorbs
// rounding.
bool Close(Colour a, Colour b, float by = 2) {
  return std::fabs(a.r - b.r) <= by && std::fabs(a.g - b.g) <= by && std::fabs(a.b - b.b) <= by;
}

struct Drawing : testing::Test {
  void SetUp() override { Screen::Open({640, 360}, true); }

  void TearDown() override { Loop::Reset(); }

  // A camera for which one world unit is one pixel, with the corner of its picture at 0, 0.
  Ref<Camera> Eye() {
    // The size is half the height of what the camera sees: 180 units for 360 pixels makes one unit
    // one pixel. Standing at 320, 180 brings the corner to 0, 0, and z = -10 puts pages at z = 0
    // and beyond in front of it. The screen size is read here once, so a later resize would spoil
    // the scale.
    auto camera = Object::Create("Eye")->Add<Camera>();
    camera->size = float(Screen::Size().y) / 2;
    camera->GetObject().SetLocalPosition({float(Screen::Size().x) / 2, float(Screen::Size().y) / 2, -10});
    return camera;
  }

  // The tests pass functions that refer to their own local variables. Changing such a variable
  // before the next DrawFrame changes the picture, and the variables must live as long as frames
  // are drawn.
  Ref<Page> NewPage(std::function<void(Painter&)> draw) {
    Ref<Page> page = Object::Create("Page")->Add<Page>();
    page->draw = std::move(draw);
    return page;
  }
};

TEST_F(Drawing, PointsGoFromTheWorldToTheScreenAndBackForEveryCameraAndShape) {
  for (Vec2i size : {Vec2i{1024, 768}, Vec2i{1280, 720}, Vec2i{1600, 720}})
    for (bool perspective : {false, true}) {
      Screen::Resize(size);
      auto camera = Object::Create("Camera")->Add<Camera>();
      camera->perspective = perspective;
      // High up and tilted 70 degrees downwards, so that the floor is seen at a slant and an error
      // in any axis shows.
      camera->GetObject().SetLocal({{1, 12, -3}, Quat::Degrees({70, 10, 0}), {1, 1, 1}});
      for (Vec3 p : {Vec3{0, 0, 0}, Vec3{1.5f, 0, -2}, Vec3{-2, 3, 1}}) {
        // The third number of the screen point has to go along to ToWorld: two numbers alone would
        // name a whole ray and not one point.
        const Vec3 screen = camera->ToScreen(p), back = camera->ToWorld(screen), drawn = ViewOf(*camera).ToPixels(p);
        EXPECT_LT(Distance(p, back), .001f);
        EXPECT_LT(Distance(Vec2(screen), Vec2(drawn)), .05f);  // what is drawn there is also found there
        // ToFloor answers with a place on the plane y = 0, given as x and z, so it can bring back
        // just the points that lie there: 1.5, 0, -2 becomes 1.5, -2.
        if (p.y == 0) EXPECT_LT(Distance(camera->ToFloor(Vec2(screen)), Vec2(p.x, p.z)), .001f);
      }
    }
  // Seen from above the floor's +z points up the screen, and 100 pixels are one unit.
  Screen::Resize({1280, 720});
  // Looking straight down, the middle of the picture, 640, 360, is the world's origin. One unit to
  // the right and one along +z is then 640 + 100, 360 + 100.
  auto above = Object::Create("Above")->Add<Camera>();
  above->GetObject().SetLocal({{0, 10, 0}, Quat::Degrees({90, 0, 0}), {1, 1, 1}});
  EXPECT_LT(Distance(Vec2(above->ToScreen({1, 0, 1})), Vec2(740, 460)), .01f);
}

TEST_F(Drawing, TagsColourAndSizeWhateverTheyEncloseAndTheRestIsText) {
  // Characters are UTF-16 units left after the valid tags are taken out, with line breaks and
  // spaces among them. Letters are what gets placed to be drawn, so "1 < 2 > 0" has 9 characters
  // but 5 letters. A tag that is unknown or has a bad value stays in the text and counts in full.
  struct {
    const char* text;
    int characters;
    int lines;
    std::size_t letters;
  } cases[] = {
      {"abc", 3, 1, 3},
      {"<COLOR=#f00>a</color>b<br>c", 4, 2, 3},          // a line break counts, tags do not
      {"a<size=200%>b<color=@pink>c</size>d", 4, 1, 4},  // crossing and unclosed
      {"1 < 2 > 0", 9, 1, 5},
      {"<b>x</b>", 8, 1, 8},
      {"<color=#zz>x", 12, 1, 12},
      {"𠮷野家", 4, 1, 3},  // the first one is two UTF-16 units
      {"a\xff", 2, 1, 2},
      {"", 0, 1, 0},
  };

  for (auto& c : cases) {
    TextRequest request;
    request.text = c.text;
    const TextLayout t = LayOut(request);
    EXPECT_EQ(t.characters, c.characters) << c.text;
    EXPECT_EQ(t.lines, c.lines) << c.text;
    EXPECT_EQ(t.letters.size(), c.letters) << c.text;
  }
  TextRequest request;
  // The two tags cross on purpose. The letter b is 48 high, c is 48 and red, d is back at 24 but
  // still red, and e is plain again; closing one tag must not close the other.
  request.text = "a<size=200%>b<color=#f00>c</size>d</color>e";
  const auto letters = LayOut(request).letters;
  EXPECT_EQ(letters[1].size, 48);
  EXPECT_TRUE(letters[2].ownColour && letters[2].size == 48 && letters[3].ownColour && letters[3].size == 24);
  EXPECT_FALSE(letters[4].ownColour);
  request.markup = false;
  // Comparing with the number of bytes works because this text is plain ASCII, one unit to a byte.
  EXPECT_EQ(LayOut(request).characters, int(request.text.size()));

  // A carriage return takes no place, also not in what tags count.
  const auto afterReturn = LayOut({.text = "a\r\n<color=#f00>b</color>c"}).letters;
  // Neither the return nor the line feed gives a letter, so the letters are a, b and c. If the
  // return were counted for the tags but not for the letters, the colour would slip from b to c.
  EXPECT_TRUE(afterReturn[1].ownColour);
  EXPECT_FALSE(afterReturn[2].ownColour);
}

TEST_F(Drawing, AParagraphEndsWithAWholePhraseAndNeverWithALoneLetter) {
  // Eleven letters of 24 fit into the width of 276. The first text has 13, so filling the line
  // would leave just "す。" below; instead the break comes after "あしたも園で", with 6 letters above and
  // 7 below.
  const struct {
    const char* text;
    int lines;
    int onLastLine;
  } cases[] = {
      {"あしたも園でお待ちします。", 2, 7},
      {"<size=24>あしたも</size>園でお待ちします。", 2, 7},
      {"あしたも園でお待ちします。\nあしたも園でお待ちします。", 4, 7},
      {"あしたも園でお待ちしています。", 2, 5},
      {"あしたも園でお待ちし\nね。", 2, 2},  // the writer's own break
      {"夜の観覧車、下から見るのが好き。", 2, 10},
      {"夜は小声なの。…むずかしいのっ！", 2, 8},          // no line begins with the dots
      {"夜の観覧車、下から見るのが大好きです。", 2, 10},  // what follows the comma is longer than a line
      {"あ、下から見るのが大好きです。", 2, 6},           // the first line would be nearly empty
  };

  for (auto& c : cases) {
    const TextLayout layout = LayOut({.text = c.text, .size = 24, .width = 11.5f * 24});
    // Letters of one line share the same height exactly, so a plain comparison finds them. It
    // needs at least one letter, as an empty layout has no last one.
    const auto isOnLastLine = [&](const Letter& letter) { return letter.at.y == layout.letters.back().at.y; };
    EXPECT_EQ(layout.lines, c.lines) << c.text;
    EXPECT_EQ(std::ranges::count_if(layout.letters, isOnLastLine), c.onLastLine) << c.text;
  }
}

TEST_F(Drawing, LinesBreakBetweenPhrasesWhereThatNeedsNoFurtherLine) {
  // Fifteen letters fit. The first text has 22, and breaking after 13 leaves 9, which still makes
  // two lines. The last has 30, exactly two full lines: breaking after 13 would leave 17 and force
  // a third, so there the phrase is split.
  const struct {
    const char* text;
    int lines;
    int onFirstLine;
  } cases[] = {
      {"夜の観覧車、下から見るのは大好きだ。下からな", 2, 13},  // not "大好／きだ"
      {"高い所\n夜の観覧車、下から見るのは大好きだ。下からな", 3, 3},
      {"夜の観覧車、下から見るのは大好きなんだ。さて、ええと、そうだ", 2, 15},  // there is no room for it
  };

  for (auto& c : cases) {
    const TextLayout layout = LayOut({.text = c.text, .size = 24, .width = 15.5f * 24});
    const auto isOnFirstLine = [&](const Letter& letter) { return letter.at.y == layout.letters.front().at.y; };
    EXPECT_EQ(layout.lines, c.lines) << c.text;
    EXPECT_EQ(std::ranges::count_if(layout.letters, isOnFirstLine), c.onFirstLine) << c.text;
  }

  const float narrow = 9.5f * 24;
  const TextLayout prayer = LayOut({.text = "今日も全員、笑って帰れますように、と。", .size = 24, .width = narrow});
  // Nine letters fit into 228. If "帰れますように、" came down whole to join "と。", that line would hold 10
  // letters and be 240 wide.
  EXPECT_LE(prayer.size.x, narrow) << "the lone letter at its end takes no long phrase along";
}

TEST_F(Drawing, JapaneseLinesNeverBeginWithAStopOrASmallLetter) {
  TextRequest request;
  request.text = "今日もショーの準備はばっちり！「キセキ」を集めて、パークを大きくしよう。もっとずっとたのしいですよ。";
  request.align = Align::left;
  request.carets = true;
  // The same words as above in UTF-16, where each character is one unit, so that one index serves
  // both the text and its carets. The two strings must be changed together.
  const std::u16string text =
      u"今日もショーの準備はばっちり！「キセキ」を集めて、パークを大きくしよう。もっとずっとたのしいですよ。";
  // The odd step moves the breaks to other places in the sentence, from 120 up to 494.
  for (float width = 120; width < 500; width += 17) {
    request.width = width;
    const TextLayout t = LayOut(request);
    EXPECT_LE(t.size.x, width + .01f);
    // Heights grow upwards, so a caret lower than the one before means that character i begins a
    // new line and character i - 1 ended the old one.
    for (std::size_t i = 1; i < text.size(); ++i)
      if (t.carets[i].y < t.carets[i - 1].y) {
        EXPECT_EQ(std::u16string(u"。、」！っョー").find(text[i]), std::u16string::npos)
            << "width " << width << " character " << i;
        EXPECT_NE(text[i - 1], u'「');
      }
  }
}

TEST_F(Drawing, MasksGreyAndWipeShowWhatTheyPromise) {
  Eye();
  Material grey, wipe;
  // The grey material stays as it is for the whole test, while the wipe gets a new range before
  // each frame. The page refers to both, so a value set before DrawFrame is what that frame uses.
  grey.Set("_Bypass", 1.f);
  Shared<Texture> rule = new Texture;  // lighter from left to right
  std::vector<std::uint8_t> ramp;
  for (int x = 0; x < 64; ++x)
    ramp.insert(ramp.end(), {std::uint8_t(x * 4), std::uint8_t(x * 4), std::uint8_t(x * 4), 255});
  rule->Set({64, 1}, ramp.data());
  wipe.Set("_MaskTex", rule);
  NewPage([&](Painter& p) {
    p.Fill({{0, 0}, {640, 360}}, "#4080c0");
    p.Fill({{20, 20}, {80, 80}}, "#ff5fa2", &grey);
    // Masks and clips are set on copies of the painter. The original stays unrestricted for the
    // next shape.
    Painter masked = p;
    ASSERT_TRUE(masked.Mask(*Picture::Find("box:cell.mask"), {{200, 20}, {100, 100}}, false));
    masked.Fill({{150, 0}, {200, 200}}, "#ff0000");
    // The last argument turns the mask round: paint lands where the picture is clear, and also
    // outside its box.
    Painter holed = p;
    ASSERT_TRUE(holed.Mask(*Picture::Find("box:cell.mask"), {{400, 40}, {60, 60}}, true));
    holed.Fill({{380, 20}, {100, 100}}, "#000000");
    Painter clipped = p;
    ASSERT_TRUE(clipped.Clip({{500, 20}, {50, 50}}));
    // The two boxes do not meet, so nothing could be drawn and Clip says so. It is tried on a
    // temporary copy, since the fill after it still needs the first clip.
    EXPECT_FALSE(Painter(clipped).Clip({{600, 20}, {20, 20}}));
    clipped.Fill({{490, 0}, {100, 100}}, "#00ff00");
    p.Draw(*Picture::Find("box:cell.mask"), Box{{20, 200}, {600, 100}}, &wipe);
    p.Fill({{20, 310}, {600, 40}}, "#000000", &wipe);
  });
  // At half range the pixels of the rule darker than about 128 show. Position 60 is 40 of 600
  // along the picture and falls on pixel 4 of the ramp, value 16; position 580 falls on pixel 59,
  // value 236, and stays hidden.
  wipe.Set("_Range", .5f);
  DrawFrame();
  const Shot shot;
  const Colour ground = shot.At(320, 180), dull = shot.At(60, 60);
  // Equal channels alone would also fit black, hence the lower bound for red.
  EXPECT_TRUE(Close(dull, {dull.r, dull.r, dull.r}) && dull.r > 100) << "grey";
  EXPECT_TRUE(Close(shot.At(250, 70), {255, 0, 0})) << "inside the mask";
  EXPECT_TRUE(Close(shot.At(190, 70), ground) && Close(shot.At(201, 21), ground)) << "outside, and in its round corner";
  // The middle of the hole is free. Both 390, 30, outside the mask's box, and 401, 41, inside the
  // box but beyond its round corner, are painted.
  EXPECT_TRUE(Close(shot.At(430, 70), ground) && Close(shot.At(390, 30), {0, 0, 0}) &&
              Close(shot.At(401, 41), {0, 0, 0}))
      << "a hole is the other way round";
  EXPECT_TRUE(Close(shot.At(501, 21), {0, 255, 0}) && Close(shot.At(498, 30), ground) &&
              Close(shot.At(551, 30), ground))
      << "clip";
  EXPECT_TRUE(Close(shot.At(60, 250), {255, 255, 255}) && Close(shot.At(580, 250), ground))
      << "half way only the dark side of the rule is there";
  EXPECT_TRUE(Close(shot.At(60, 330), {0, 0, 0}) && Close(shot.At(580, 330), ground)) << "and so for a plain curtain";
  // The ends of the range must be complete: at 0 the dark side may not show through, and at 1 the
  // light side may not be missing.
  wipe.Set("_Range", 0.f);
  DrawFrame();
  EXPECT_TRUE(Close(Shot().At(60, 250), ground) && Close(Shot().At(580, 250), ground));
  wipe.Set("_Range", 1.f);
  DrawFrame();
  EXPECT_TRUE(Close(Shot().At(60, 250), {255, 255, 255}) && Close(Shot().At(580, 250), {255, 255, 255}));
}

TEST_F(Drawing, LeaningPicturesHaveSoftEdgesAndLeaveNoGapBesideEachOther) {
  Eye();
  auto page = NewPage([](Painter& p) {
    p.Fill({{0, 0}, {100, 100}}, "#ffffff");
    p.Draw(*Picture::Find("box:card.mask"), Box{{100, 0}, {200, 100}}, nullptr);  // white, in nine pieces
  });
  page->GetObject().SetLocal({{200, 60, 0}, Quat::Degrees({0, 0, 10}), {1, 1, 1}});
  DrawFrame();
  const Shot leaning;
  const float slope = std::tan(10 * 3.14159265f / 180);
  // Adds up the brightness of a column from the bottom to row 139, which lies within the white
  // shape. A half covered pixel counts as half, so the sum tells the edge's height in fractions of
  // a pixel.
  const auto depth = [&](int x) {  // how far the lower edge reaches down
    float sum = 0;
    for (int y = 0; y < 140; ++y) sum += leaning.At(x, y).r / 255;
    return sum;
  };
  // An edge leaning by 10 degrees rises .176 of a pixel per column. With hard edges the sums of
  // neighbours would differ by 0 or 1, and both miss .176 by more than the .12 allowed.
  for (int x = 210; x < 290; ++x) EXPECT_NEAR(depth(x) - depth(x + 1), slope, .12f) << "a step at " << x;
  // Walks parallel to the lower edge, 50 pixels above it, across the seam between the fill and the
  // picture and on through the picture's own pieces. A gap would let the black ground darken a
  // pixel.
  for (int x = 200; x < 480; ++x)
    EXPECT_TRUE(Close(leaning.At(x, 110 + int(float(x - 200) * slope)), {255, 255, 255})) << "a gap at " << x;

  // Without the turn the edges lie on whole pixels, and the softening must vanish: 200, 60 is
  // fully white and its neighbours to the left and below stay black.
  page->GetObject().SetLocal({{200, 60, 0}, {}, {1, 1, 1}});
  DrawFrame();
  const Shot upright;
  EXPECT_TRUE(Close(upright.At(200, 60), {255, 255, 255}) && Close(upright.At(199, 60), {0, 0, 0}) &&
              Close(upright.At(200, 59), {0, 0, 0}))
      << "nothing is drawn beside an upright one";
}

TEST_F(Drawing, LeaningLettersFadeAtTheirEdges) {
  Eye();
  TextRequest request;
  request.text = "ー";
  request.size = 200;
  const TextLayout dash = LayOut(request);
  TextPaint white;
  white.colour = "#ffffff";
  white.align = Align::left;
  auto page = NewPage([&](Painter& p) { Draw(p, dash, {{0, 0}, {200, 200}}, white); });
  page->GetObject().SetLocal({{200, 60, 0}, Quat::Degrees({0, 0, 3}), {1, 1, 1}});
  DrawFrame();
  const Shot shot;
  // Climbs the column at 300 until the white is nearly full. The limit is tested first, so the
  // search ends at row 300 when there is no dash.
  int inside = 0;  // a row in the middle of the dash
  while (inside < 300 && shot.At(300, inside).r < 250) ++inside;
  ASSERT_LT(inside, 300);
  // At 3 degrees the edge moves by about 1.6 pixels over the 30 columns to either side, so six
  // rows further up is inside the dash for all columns measured.
  inside += 6;
  const auto depth = [&](int x) {  // how far it reaches below that row
    float sum = 0;
    for (int y = 0; y < inside; ++y) sum += shot.At(x, y).r / 255;
    return sum;
  };
  for (int x = 270; x < 330; ++x) EXPECT_NEAR(depth(x), depth(x + 1), .2f) << "a step at " << x;
}

TEST_F(Drawing, LeavingOutWhatIsHiddenChangesNoPixel) {
  Eye();
  const Shared<Picture> ground = Picture::Find("bg/menu"), panel = Picture::Find("box:panel");
  float opacity = 1;
  NewPage([&](Painter& p) {
    p.Draw(*ground, Box{{0, 0}, {640, 360}}, nullptr);
    // Edges at fractions of a pixel leave a rim that is only partly covered. The ground below such
    // a rim must still be drawn, or it would come out too dark.
    p.Fill({{10.4f, 5.6f}, {330.3f, 300}}, Colour(0, .5f, 1, opacity));
    p.Draw(*panel, Box{{180.5f, 20.3f}, {440, 330.4f}}, nullptr, Colour(1, 1, 1, opacity));
  });
  DrawFrame();
  const Shot spared;
  // Has to be taken now, since LastFrame tells of the latest frame and another one follows.
  const int drawsWhenSpared = LastFrame().draws;
  opacity = 254 / 255.f;  // looks the same and hides nothing
  DrawFrame({.anew = true});
  const Shot whole;
  EXPECT_GT(drawsWhenSpared, LastFrame().draws) << "the ground goes round the panel, in strips";
  // The slightly lower opacity may shift a channel by about one step, so 3 are allowed.
  for (int y = 0; y < 360; ++y)
    for (int x = 0; x < 640; ++x) ASSERT_TRUE(Close(spared.At(x, y), whole.At(x, y), 3)) << x << ", " << y;
}

TEST_F(Drawing, AFrameThatDrawsOnlyChangesLooksLikeOneDrawnWhole) {
  Eye();
  const char* pictures[] = {"icons/gem", "icons/heart", "box:btn.pink", "box:panel", "bg/menu"};

  struct Thing {
    Shared<Picture> picture;
    Box box;
    Colour colour;
  };

  std::vector<Thing> things;
  // A fixed seed makes each run take the same steps, so a failing step can be repeated. The shift
  // leaves 24 bits, which fit an int without becoming negative; below must not be 0.
  auto random = [seed = 7u](int below) mutable {
    seed = seed * 1664525 + 1013904223;
    return int(seed >> 8) % below;
  };
  // Values in braces are worked out from left to right, so the random numbers are used in the same
  // order by each compiler.
  auto thing = [&] {
    return Thing{Picture::Find(pictures[random(5)]),
                 {{float(random(600)), float(random(320))}, {float(20 + random(200)), float(20 + random(90))}},
                 Colour(1, 1, 1, random(2) ? 1.f : .5f)};
  };
  for (int i = 0; i < 25; ++i) things.push_back(thing());
  NewPage([&](Painter& p) {
    for (auto& t : things) p.Draw(*t.picture, t.box, nullptr, t.colour);
  });
  DrawFrame();
  long drawn = 0;
  for (int step = 0; step < 60; ++step) {
    // Chosen before the switch, and therefore used up even in a step that changes nothing.
    const std::size_t i = std::size_t(random(int(things.size())));
    switch (random(5)) {
      case 0: things.erase(things.begin() + long(i)); break;
      case 1: things.insert(things.begin() + long(i), thing()); break;
      case 2: std::swap(things[i], things[std::size_t(random(int(things.size())))]); break;
      case 3: things[i].box.at.x += 3.5f; break;
      default: break;  // a frame in which nothing changes
    }
    DrawFrame();
    // Counted before the surface is told to forget, so that the full redraw for comparison stays
    // out of the sum.
    drawn += LastFrame().pixels;
    const Shot part;
    // After this the frame has nothing to build on and is drawn whole. The comparison that follows
    // allows no difference at all.
    FrameSurface().Forget();
    DrawFrame();
    const Shot whole;
    ASSERT_EQ(part.rgba, whole.rgba) << "step " << step;
  }
  // Drawing all of each frame would come to 60 x 230400 pixels. Staying below half of it, 6912000,
  // shows that parts were really kept.
  EXPECT_LT(drawn, 60l * 640 * 360 / 2);
}

TEST_F(Drawing, WithoutAGraphicsCardSmallMovementsWaitAndLargeOnesDoNot) {
  Eye();
  float x = 100;
  std::string colour = "#ffffff";
  NewPage([&](Painter& p) { p.Fill({{x, 100}, {50, 50}}, colour.c_str()); });
  DrawFrame();
  if (!Gpu::Software()) GTEST_SKIP() << "there is a graphics card";
  // Gives the number of calls until DrawFrame says that it has drawn: 1 means at once. It gives up
  // at 100, so a frame that keeps waiting cannot hang the test.
  auto frames = [](FrameWish wish) {
    int n = 1;
    while (n < 100 && !DrawFrame(wish)) ++n;
    return n;
  };
  x += .6f;
  EXPECT_GT(frames({.patient = true}), 10);
  x += 3;
  EXPECT_EQ(frames({.patient = true}), 1);
  x += 3;
  // With idle at 2 even this large movement is put off for two calls, and the third one draws.
  EXPECT_EQ(frames({.patient = true, .idle = 2}), 3);
  colour = "#ff0000";
  EXPECT_EQ(frames({.patient = true}), 1);
  EXPECT_TRUE(Close(Shot().At(120, 120), {255, 0, 0}));
}

TEST_F(Drawing, CamerasDrawByDepthAndRenderersByLayerOrderAndDistance) {
  auto camera = Eye();
  // Each page covers the whole screen in one colour, so a single pixel tells which was drawn last.
  // The greater z is, the further the page is from the camera.
  auto place = [&](const char* colour, SortingLayer layer, int order, float z, Layer on = Layer::Default) {
    auto page = NewPage([colour](Painter& p) { p.Fill({{0, 0}, {640, 360}}, colour); });
    page->sortingLayer = layer;
    page->order = order;
    page->GetObject().SetLocalPosition({0, 0, z});
    page->GetObject().layer = on;
    return page;
  };
  auto seen = [] {
    DrawFrame();
    return Shot().At(300, 200);
  };
  auto red = place("#ff0000", SortingLayer::Default, 0, 1);
  place("#00ff00", SortingLayer::Default, 0, 5);
  EXPECT_TRUE(Close(seen(), {255, 0, 0})) << "the nearer one";
  place("#0000ff", SortingLayer::Default, 1, 9);
  // Nearest and with the highest order, yet it stays below, because its sorting layer is compared
  // first.
  place("#00ffff", SortingLayer::UIBack, 9, 0);
  EXPECT_TRUE(Close(seen(), {0, 0, 255})) << "order before distance, layer before order";
  // The camera now sees the Unit layer alone, which is empty until the red page is moved there.
  camera->layers = LayerMask{Layer::Unit};
  EXPECT_TRUE(Close(seen(), {0, 0, 0}));
  red->GetObject().layer = Layer::Unit;
  EXPECT_TRUE(Close(seen(), {255, 0, 0}));

  auto later = Eye();
  later->depth = 1;
  later->layers = LayerMask{Layer::Grid};
  place("#ffff00", SortingLayer::UIBack, -5, 0, Layer::Grid);
  EXPECT_TRUE(Close(seen(), {255, 255, 0})) << "a camera with more depth draws over the others";
  // Drawing into a target takes this camera's yellow off the screen, and the red from the first
  // camera is back. The pane below finds the target's picture under the same name.
  later->target = Target::Find("Aside 64x64");
  EXPECT_TRUE(Close(seen(), {255, 0, 0}));
  auto pane = NewPage([](Painter& p) { p.Draw(*Texture::Find("Aside 64x64"), {{0, 0}, {640, 360}}, nullptr); });
  pane->GetObject().layer = Layer::Unit;
  pane->order = 2;
  EXPECT_TRUE(Close(seen(), {255, 255, 0})) << "and its picture can be shown";
}

TEST_F(Drawing, ABlurSoftensWhatLiesBelowAndLeavesWhatComesAfterSharp) {
  auto camera = Eye();
  camera->layers = LayerMask{Layer::Default};
  auto page = NewPage([](Painter& p) { p.Fill({{0, 0}, {320, 360}}, "#ffffff"); });
  // The blur belongs to the lower camera. The popup has a layer and a camera of its own with more
  // depth, so it is drawn after the blur.
  auto over = Eye();
  over->depth = 1;
  over->layers = LayerMask{Layer::Popup};
  auto popup = NewPage([](Painter& p) { p.Fill({{100, 100}, {50, 50}}, "#ff0000"); });
  popup->GetObject().layer = Layer::Popup;
  DrawFrame();
  EXPECT_TRUE(Close(Shot().At(316, 300), {255, 255, 255}) && Close(Shot().At(324, 300), {0, 0, 0}));
  camera->blur = 1;
  camera->veil = 0;
  DrawFrame();
  const Shot soft;
  const float edge = soft.At(320, 300).r;
  // Midway between white and black: a hard edge would give one of the two ends.
  EXPECT_TRUE(edge > 60 && edge < 200) << edge;
  // The two places lie just inside and just outside the popup's corner at 100, 100, so red that
  // had been blurred would be noticed in both.
  EXPECT_TRUE(Close(soft.At(101, 101), {255, 0, 0}) && soft.At(98, 98).r > 250) << "the popup is sharp";
  page->draw = [](Painter& p) { p.Fill({{0, 0}, {640, 360}}, "#0000ff"); };
  int frames = 0;
  // Looks before it draws, so the count is the number of frames the new blue needed to arrive.
  while (frames < 10 && !Close(Shot().At(500, 300), {0, 0, 255})) {
    DrawFrame();
    ++frames;
  }
  EXPECT_TRUE(frames > 1 && frames <= 6) << "what moves behind a full blur shows a little later: " << frames;
}

TEST_F(Drawing, EveryPictureAndBoxThatShipsCanBeDrawn) {
  Eye();
  std::vector<std::string> names;
  // Turns a file such as icons/gem with its ending into the name icons/gem that Find expects. The
  // path is relative, so the test must run from the folder that holds resources.
  for (auto& file : std::filesystem::recursive_directory_iterator("resources/images"))
    if (file.is_regular_file() && file.path().filename() != "parts.svg")
      names.push_back(std::filesystem::relative(file.path(), "resources/images").replace_extension().string());
  for (const char* box : {"panel", "btn.pink", "btn.small.sky", "row", "cell", "glass", "pill", "sheet"})
    names.push_back(std::string("box:") + box);
  // Without this a folder with hardly any pictures would pass, as the loop below would have little
  // to check.
  ASSERT_GT(names.size(), 100u);
  Shared<Picture> now;
  NewPage([&](Painter& p) {
    p.Fill({{0, 0}, {640, 360}}, "#123456");
    // The first frame has no picture yet and becomes the empty page that the others must differ
    // from.
    if (now) p.Draw(*now, Box{{0, 0}, {640, 360}}, nullptr);
  });
  DrawFrame();
  const Shot nothing;
  for (auto& name : names) {
    now = Picture::Find(name);
    ASSERT_TRUE(now) << name;
    EXPECT_GT(now->size.x * now->size.y, 0) << name;
    DrawFrame();
    EXPECT_NE(Shot().rgba, nothing.rgba) << name << " shows nothing";
  }
}

TEST_F(Drawing, DamagedPicturesAreNoneOrDrawNothing) {
  Eye();
  DrawFrame();
  // A picture of our own, cut off and with wrong bytes.
  const std::string folder = NewTemporaryFolder(), file = folder + "/whole.png";
  // Removes the folder also when an ASSERT leaves the test early.
  const Finally gone([&] { RemoveFile(folder); });
  ASSERT_TRUE(Screen::Save(file));
  std::ifstream in(file, std::ios::binary);
  const std::string whole((std::istreambuf_iterator<char>(in)), {});
  ASSERT_TRUE(Picture::Decode(whole));
  EXPECT_EQ(Picture::Decode(whole)->size, Vec2(640, 360));
  // Seven bytes end within the signature of a PNG, which has eight, and five bytes missing at the
  // end cut into its closing chunk.
  for (std::size_t length : {std::size_t(0), std::size_t(7), std::size_t(40), whole.size() / 2, whole.size() - 5})
    EXPECT_FALSE(Picture::Decode(std::string_view(whole).substr(0, length))) << length;
  EXPECT_FALSE(Picture::Decode("not a picture"));
  EXPECT_FALSE(Picture::Find("icons/there is no such icon"));
  std::vector<Shared<Picture>> damaged;
  // The added 1 keeps the step above 0 and the number of damaged places at 40 or fewer. The first
  // 20 bytes stay whole.
  for (std::size_t at = 20; at < whole.size(); at += whole.size() / 40 + 1) {
    std::string bytes = whole;
    // Flipping bits, rather than writing a fixed value, makes sure that the byte really changes.
    bytes[at] = char(bytes[at] ^ 0x55);
    if (auto picture = Picture::Decode(bytes)) damaged.push_back(picture);
  }
  for (const char* svg : {"<svg width='10' height='10'><g>", "<svg width='-5' height='1e30'/>",
                          "<svg width='10' height='10'><use href='#a' id='a'/></svg>"})
    if (auto picture = Picture::Decode(svg)) damaged.push_back(picture);
  NewPage([&](Painter& p) {
    // Whatever could still be decoded is drawn as well. No pixel is compared: the test asks that
    // decoding and drawing get through.
    for (auto& picture : damaged) p.Draw(*picture, Box{{0, 0}, {100, 100}}, nullptr);
  });
  DrawFrame();
}
