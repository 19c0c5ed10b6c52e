// Long lists keep only what is in view.
#include <gtest/gtest.h>

#include "ui/infinite_scroll.h"
#include "ui/recycle_grid_layout_group.h"
#include "ui/sort_and_filter.h"
#include "ui/usually_canvas_animation.h"

// FIELDS lists the members that sorting and filtering can reach by a name given as text.
struct Sweet {
  FIELDS(id, yomi, made)
  int id = 0;
  std::string yomi;
  DateTime made;
};
REGISTER(Sweet, void)

namespace {
// Runs the loop in steps of a sixtieth of a second. Four are enough for a list to lay itself out;
// springing back takes many more.
void Play(int frames = 4) {
  while (frames--) Loop::Step(1 / 60.0);
}

struct Lists : testing::Test {
  ~Lists() override { Loop::Reset(); }

  // A view of 320 × 300 with a content, and a cell of 100 × 100 beside it.
  Ref<Object> View(const char* components) {
    // The components go inside the Content object, so they must be whole tags. Patterns is
    // inactive: its cell serves as a model and is not shown itself. What is returned is the
    // Content, not the stage.
    const std::string markup =
        std::string(
            R"(<object name="Stage"><Rect size="1280, 720"/><Canvas/><object name="View"><Rect size="320, 300"/><ScrollView content="Content"/>
      <object name="Content"><Rect at="0, 1, 1, 1, 0, 1"/>)") +
        components + R"(</object></object>
      <object name="Patterns" active="false"><object name="Cell"><Rect at="top-left" size="100, 100"/></object></object></object>)";
    return Copy(Templates::Read(markup.c_str(), "Stage"))->Child("View/Content");
  }
};
}  // namespace

TEST_F(Lists, TenThousandRowsNeedAHandfulOfCells) {
  Ref<Object> content = View(R"(<RecycleGridLayoutGroup listItemPrefab="/Patterns/Cell" cellSize="100, 100"/>)");
  auto grid = content->Get<RecycleGridLayoutGroup>();
  std::vector<int> filled;
  std::vector<Callback<void()>> later;
  // The grid hands over a cell to fill and a callback to say that it is filled. Entry 0 keeps its
  // callback back, which leaves that cell loading while the list scrolls on.
  grid->onVisibleListItem = {anyone, [&](Ref<ListItemContent> cell, Callback<void()> done) {
    filled.push_back(cell->index());
    if (cell->index() == 0)
      later.push_back(done);  // its picture takes long
    else
      done();
  }};
  grid->SetListItemCount(10000);
  Play();
  // 320 across holds three columns of 100, and 300 down shows three rows; with one row in reserve
  // that makes 12 cells.
  EXPECT_EQ(filled, (std::vector<int>{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11}));
  // 10000 entries in threes need 3334 rows, the last with a single entry: 3334 × 100.
  EXPECT_EQ(content->Get<Rect>()->size.y, 333400);
  // Entry 5 is in column 2 of row 1, both counted from 0, and y runs downwards as negative.
  EXPECT_EQ(content->Child("5")->Get<Rect>()->pos, (Vec2{200, -100}));
  EXPECT_EQ(grid->RecycleListItem(5), content->Get<ListItemContent>("5")) << "an entry in view gets no second cell";
  EXPECT_EQ(content->ChildCount(), 12);

  Ref<Object> slow = content->Child("0");
  filled.clear();
  // 250000 is the top of row 2500, whose first entry is 2500 × 3 = 7500.
  content->Get<Rect>()->pos.y = 250000;
  Play();
  EXPECT_EQ(filled.front(), 7500);
  EXPECT_FALSE(slow->ActiveInTree()) << "a cell that still loads is no other entry's";
  // The late answer comes when its entry is far out of view; the cell must then go back into use
  // instead of adding to the twelve.
  for (auto& done : later) done();
  Play(90);
  EXPECT_LE(int(content->ChildCount()), 12);

  filled.clear();
  grid->SetListItemCount(2);
  grid->ResetList();
  content->Get<Rect>()->pos.y = 0;
  Play();
  EXPECT_EQ(content->ChildCount(), 2);
}

TEST_F(Lists, AFewCellsGrowAsFarAsAllStayInView) {
  Ref<Object> content =
      View(R"(<RecycleGridLayoutGroup listItemPrefab="/Patterns/Cell" cellSize="100, 100" mostGrowth="1.5"/>)");
  auto grid = content->Get<RecycleGridLayoutGroup>();
  // Four cells at 1.5 make two columns and two rows of 150, which is 300 each way and fits. Nine
  // need three rows, which fill the 300 at scale 1 already, so they do not grow.
  for (const auto& [count, scale, last] :
       {std::tuple{2, 1.5f, Vec2{150, 0}}, {4, 1.5f, {150, -150}}, {9, 1, {200, -200}}}) {
    SCOPED_TRACE(count);
    grid->SetListItemCount(count);
    Play();
    const Ref<Object> cell = content->Child(std::to_string(count - 1));
    EXPECT_EQ(cell->Get<Rect>()->pos, last);
    EXPECT_EQ(cell->Local().scale.x, scale);
  }
}

TEST_F(Lists, NoRowStaysBlankWhenTheWindowGrowsOrTheRowsBecomeFew) {
  Ref<Object> content = View(R"(<RecycleGridLayoutGroup listItemPrefab="/Patterns/Cell" cellSize="100, 100"/>)");
  auto grid = content->Get<RecycleGridLayoutGroup>();
  grid->SetListItemCount(100);
  Play();
  content->Get<Rect>("..")->size = {420, 600};
  Play();
  // Six rows are in view and one is in reserve. Entry 27 is thus the last cell: column 3, row 6.
  EXPECT_EQ(content->Child("27")->Get<Rect>()->pos, (Vec2{300, -600})) << "four columns, seven rows";
  EXPECT_EQ(content->Child("4")->Get<Rect>()->pos, (Vec2{0, -100})) << "that was the second row's second cell";

  // The very end: 100 entries in four columns are 25 rows, 2500 high, less the 600 in view. With
  // three entries left, nothing lies at this height any more.
  content->Get<Rect>()->pos.y = 1900;
  Play();
  grid->SetListItemCount(3);
  Play(120);  // the content springs back to its start
  EXPECT_TRUE(content->Child("0")) << "all fit, and are shown";
  EXPECT_EQ(content->ChildCount(), 3);
}

TEST_F(Lists, CopiesWanderRoundWhileOneScrolls) {
  Ref<Object> content =
      View(R"(<InfiniteScroll itemPrototype="/Patterns/Cell"/><BaseItemControllerLimited max="12"/>)");
  std::vector<int> shown;
  content->Get<BaseItemControllerLimited>()->SetAction(
      {anyone, [&](int index, Ref<Object>) { shown.push_back(index); }});
  Play();
  EXPECT_EQ(shown.size(), 9u);
  EXPECT_EQ(content->Get<Rect>()->size.y, 1200);
  shown.clear();
  // Entries 0 and 1 are out of view, but only the first copy moves on; the second stays as a
  // reserve above.
  content->Get<Rect>()->pos.y = 250;
  Play();
  EXPECT_EQ(shown, std::vector<int>{9});
  EXPECT_EQ(content->Child("0")->Get<Rect>()->pos.y, -900) << "the first copy shows the tenth entry";
  // The way back hands entry 0 to the same copy again, and no other entry is announced.
  content->Get<Rect>()->pos.y = 0;
  Play();
  EXPECT_EQ(shown, (std::vector<int>{9, 0}));
  // Here copy 3 has moved on by nine places to entry 12, while the last one is 11, so it is hidden
  // rather than filled.
  content->Get<Rect>()->pos.y = 900;
  Play();
  EXPECT_FALSE(content->Child("3")->Active()) << "beyond the last entry";
}

TEST_F(Lists, WhatHasLeftAtTheTopOfAColumnBecomesItsPadding) {
  Ref<Object> content = View(
      R"(<Column pad="0, 0, 20, 0" gap="0, 10"/><LayoutScroll itemPrototype="/Patterns/Cell"/><BaseScrollControllerLayout/>)");
  auto controller = content->Get<BaseScrollControllerLayout>();
  controller->SetMaxCount(20);
  controller->SetInstantateItemCount(6);
  controller->SetScrollSize();
  Play();
  const float top = content->Get<Column>()->pad.top;
  // An entry takes 110, its 100 and the gap of 10, below a padding of 20. At 450 that is (450 -
  // 20) / 110 = 3.9, so three have left; at 240 it is exactly two. The times going back up check
  // that padding is given back.
  for (auto [scrolled, left] : {std::pair{100.f, 0}, {450.f, 3}, {240.f, 2}, {0.f, 0}}) {
    content->Get<Rect>()->pos.y = scrolled;
    Play();
    EXPECT_EQ(content->Get<Column>()->pad.top, top + 110 * float(left)) << scrolled;
  }
}

TEST_F(Lists, AColumnGetsMoreCopiesWhenItsViewGrows) {
  Ref<Object> content = View(R"(<Column/><LayoutScroll itemPrototype="/Patterns/Cell"/><BaseScrollControllerLayout/>)");
  content->Get<BaseScrollControllerLayout>()->Fill(20);
  Play();
  // Four copies more than the view holds: 3 + 4 here, and 6 + 4 after it has grown to 600.
  EXPECT_EQ(content->ChildCount(), 7);
  content->Get<Rect>()->pos.y = 450;
  Play();
  content->Get<Rect>("..")->size.y = 600;
  Play();
  EXPECT_EQ(content->ChildCount(), 10);
  // The padding stands for entries 0 to 2. Entry 3 is out of view at 450 too, but still has its
  // copy.
  EXPECT_EQ(content->Get<Column>()->pad.top, 300) << "the list stays where it was scrolled to";
}

TEST_F(Lists, RecordsAreSortedByTheNameOfAField) {
  using namespace Utility::SortAndFilter;
  Sweet pudding{1, "ぷりん", DateTime::Of(2026, 1, 3)}, cola{2, "コーラ", DateTime::Of(2026, 1, 1)},
      ice{3, "あいす", DateTime::Of(2026, 1, 2)};
  std::vector<Sweet*> rows{&pudding, &cola, &ice};
  // By plain character codes the katakana コ would come after all hiragana and put cola last. Only
  // the pointers are rearranged, not the records.
  GetSortList(rows, "yomi", SortType::Upper);
  EXPECT_EQ(rows, (std::vector<Sweet*>{&ice, &cola, &pudding})) << "kana of both kinds stand among each other";
  GetSortList(rows, "made", SortType::Downer);
  EXPECT_EQ(rows, (std::vector<Sweet*>{&pudding, &ice, &cola}));
  GetSortList(rows, "id", SortType::Upper);
  EXPECT_EQ(rows.front(), &pudding);
  // One condition that holds is enough. The first names a field that Sweet lacks and is passed
  // over: pudding, whose id is 1, does not get in by it. The result keeps the order of the rows.
  const Conditions twoOrIce = {
      {"nothing", "", {true, "1", 1}}, {"id", "", {true, "2", 2}}, {"yomi", "", {true, "あいす"}}};
  EXPECT_EQ(GetFilterList(rows, FilterCompare<Sweet*>, twoOrIce), (std::vector<Sweet*>{&cola, &ice}));
  // No conditions means no match, not that everything passes.
  EXPECT_FALSE(FilterCompare(cola, {}));
}

TEST_F(Lists, WaitingCallbacksOfALeavingScreenTakeTurns) {
  Ref<Object> screen = Copy(Templates::Read(
      R"(<object name="Screen"><Animator/><UsuallyCanvasAnimation _leftAnimator="." _rightAnimator="."/></object>)",
      "Screen"));
  std::string said;
  auto say = [&](const char* word) { return Callback<void()>{anyone, [&said, word] { said += word; }}; };
  auto leaving = screen->Get<UsuallyCanvasAnimation>();
  leaving->StartOutAnimation(say("a"));
  leaving->StartWait(say("b"));
  // A second wait takes the place of the first, so b is never said, while the a of the running
  // animation is kept.
  leaving->StartWait(say("c"));
  Play(30);
  EXPECT_EQ(said, "ac");
}
