/*
 * Plays through the board of one card, whose squares are opened for items or diamonds. The
 * fixture's constructor already stands on that board, and EnterBoard leads there again after a
 * test has left the scene. Confirm chooses a square, a way to pay and the confirmation; choosing a
 * distant square opens all those before it too. The server grants them in one request while the
 * screen opens them one after another, so tests wait for OpenIndex to reach a value before they
 * interfere. Small helpers read the player's own card and diamonds.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "cards/card_status.h"
#include "cards/hub/hero_scene.h"
#include "heroes/popups/embedded_road_popups.h"
#include "heroes/popups/hero_road_popup_panel.h"
#include "heroes/popups/item_slots.h"
#include "heroes/road/hero_road_grid_ui.h"
#include "heroes/road/hero_road_panel.h"
#include "heroes/road/hero_road_scene.h"
#include "heroes/road/hero_road_side_menu.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

namespace {
// Its squares: HP 70, attack 9, defence 4, HP 100, attack, defence, a voice, HP, an episode, attack, defence.
constexpr std::int64_t kCard = 140201001;

// A strong player on the board of that card.
class Road : public testing::Test {
 protected:
  Road() { EnterBoard(); }

  // The cells of the list all bear the same name. The one of the wanted card is renamed so that
  // the tap finds it.
  void EnterBoard() {
    AppSceneManager::ChangeScene<HeroRoadScene>();
    visit.WaitForScene("HeroRoadScene");
    visit.Wait(.5);
    for (const Ref<CommonCardS>& cell : visit.See("CardSelect")->AllBelow<CommonCardS>())
      if (cell->CardId == kCard) cell->GetObject().name = "Wanted";
    visit.Tap("Wanted");
    visit.Wait(1);
  }

  void Confirm(const std::string& square, const std::string& button) {
    visit.Tap(square);
    visit.Tap(button);
    visit.Tap("OkBtn");
  }

  // The reference is to the held row, so a test can change the card in place.
  static DB::UserCard& Own() { return *CardDataManager::instance().GetUserCardByCardID(kCard); }

  // The number of squares opened so far, as the screen has counted them: it rises one by one while
  // an opening is shown.
  static int OpenIndex() { return CardDataManager::instance().GetHeroRoadIndex(Own().id); }

  static int Diamonds() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA); }

  Visit visit{Begin::Advanced};
};

TEST_F(Road, SquaresOpenTogetherArePaidOnceAndTheHeroWalksThere) {
  const int diamonds = Diamonds();
  // Both values are read before the opening, to compare with what it costs and brings.
  const int hp = UserCardUtility::GetHP(&Own());
  visit.Tap("grid4/Holder");
  EXPECT_EQ(visit.Text("InfoText"), "まとめて<color=#00a0e9>4個</color>のマスを開放します。");
  EXPECT_EQ(visit.Text("Needs/Level"), "・Lv.10以上");
  visit.Tap("DiamondBtn");
  visit.Wait(.5);
  // Two clicks without a pause stand for a double tap. The four squares must still be paid only
  // once, 110 diamonds in all.
  for (int tap = 0; tap < 2; ++tap) visit.See("OkBtn")->Get<Button>()->clicked();

  visit.WaitFor("the second square", {anyone, [] { return OpenIndex() == 2; }});
  visit.Back();  // the board is locked
  // Neither Back nor another payment may have an effect while the squares are still opening.
  visit.Tap("Group/Diamond");
  // The position at this moment is kept in the lambda, and the wait ends as soon as the hero has
  // left it.
  visit.WaitFor("the way there", {anyone, [this, start = visit.See("Squares/Hero")->LocalPosition().x] {
    return visit.See("Squares/Hero")->LocalPosition().x != start;
  }});
  visit.Back();
  visit.WaitToSee("StatusUp(Clone)");
  EXPECT_EQ(Diamonds(), diamonds - (20 + 25 + 30 + 35));
  EXPECT_EQ(OpenIndex(), 4);
  EXPECT_EQ(visit.Text("StatusUp(Clone)/Rows/Hp/Before"), std::to_string(hp));
  // The first four squares hold HP 70 and HP 100.
  EXPECT_EQ(visit.Text("StatusUp(Clone)/Rows/Hp/After"), std::to_string(hp + 170));
  EXPECT_EQ(visit.See("Squares/Hero")->LocalPosition().x, visit.See("grid4")->LocalPosition().x);
  // 4 of 12 is 33%: the bloom counts beside the eleven squares.
  EXPECT_EQ(visit.Text("Progress/NumText"), "33%");
}

TEST_F(Road, TheTapThatLeftTheListIsNoLongPressOnReturn) {
  visit.Back();
  // Long enough for a long press to fire, if the touch that opened the board were still taken as
  // held down.
  visit.Wait(2);
  EXPECT_TRUE(visit.Sees("CardSelect"));
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
}

TEST_F(Road, TheBloomIsShownOnlyWhenTheServerAgreesAndLeavesTheSquaresAlone) {
  Confirm("grid2/Holder", "ItemBtn");
  visit.WaitToSee("StatusUp(Clone)");
  visit.Tap("CloseBtn");
  visit.Wait(.5);
  // Scrolls back to the start of the road, where the flower can be tapped.
  Find<HeroRoadPanel>()->onScrollGrid(1000);

  // The first request for the bloom is refused, so its animation must not start. OK in the error
  // window asks once more.
  visit.Post("demo/fail", {{"path", "hero_road/open"}, {"rc", "409"}});
  Confirm("Flower", "ItemBtn");
  visit.Wait(2);
  EXPECT_FALSE(visit.Sees("HeroRoadAct(Clone)"));

  visit.Tap("Window/Buttons/OkBtn");
  visit.WaitToSee("HeroRoadAct(Clone)");
  visit.Wait(1);
  visit.Tap(Vec2{.5f, .5f});  // too early
  // The animation cannot be skipped this early, neither by a tap nor by Back. After three more it
  // can be closed.
  visit.Back();
  visit.Wait(3);
  visit.Tap("Hit");
  visit.Wait(1);
  EXPECT_FALSE(visit.Sees("HeroRoadAct(Clone)"));
  EXPECT_TRUE(visit.Sees("StatusUp(Clone)"));
  visit.Back();
  visit.WaitToSee("DecorationOpen(Clone)");
  EXPECT_TRUE(visit.Sees("Flower/Complete"));
  // The bloom is no square: the count stays at 2.
  EXPECT_EQ(OpenIndex(), 2);
}

TEST_F(Road, AnOpeningWhoseReplyWasLostIsThereAtTheNextVisit) {
  // With late the server carries out the opening and only then answers with an error. The player
  // is sent to the title, but the squares are there on the next visit.
  visit.Post("demo/fail", {{"path", "hero_road/open"}, {"status", "500"}, {"late", "1"}});
  Confirm("grid3/Holder", "ItemBtn");
  visit.Tap("Window/Buttons/OkBtn");
  visit.WaitForScene("TitleScene");
  visit.EnterRoom();
  EnterBoard();
  EXPECT_EQ(OpenIndex(), 3);
}

TEST_F(Road, LeavingInMidOpeningLosesNoSquareAndNoBackButton) {
  Confirm("grid5/Holder", "ItemBtn");
  visit.WaitFor("the first square", {anyone, [] { return OpenIndex() == 1; }});
  // The scene is left after one of five squares has been shown. The other four were granted as
  // well and must be counted, and the lock on Back must not outlive the scene.
  AppSceneManager::ChangeScene<HeroScene>(true);
  visit.WaitForScene("HeroScene");
  EXPECT_EQ(OpenIndex(), 5);
  EnterBoard();
  visit.Back();
  visit.Wait(.5);
  EXPECT_TRUE(visit.Sees("CardSelect"));
}

TEST_F(Road, ASquareThatNeverEndsItsLightingDoesNotLockTheBoard) {
  Ref<Object> square = visit.See("grid1");
  Confirm("grid3/Holder", "ItemBtn");
  visit.WaitFor("the first square", {anyone, [] { return OpenIndex() == 1; }});
  // An inactive square never finishes its animation. Waiting for it without a limit would lock the
  // board for good.
  square->SetActive(false);
  visit.WaitToSee("StatusUp(Clone)");
  // The square still claims to be playing, so the board has gone on without its end.
  EXPECT_TRUE(square->Get<HeroRoadGridUI>()->IsPlayAnim);
}

TEST_F(Road, TheLastSquareCanBeScrolledWhollyIntoView) {
  // A way far beyond the end is cut off at the last position the road allows.
  Find<HeroRoadPanel>()->onScrollGrid(-10000);
  Ref<Rect> ring = visit.See("grid11")->Get<Rect>("Ring");
  // Half the ring's width from its centre is its right edge, which must lie within the screen.
  EXPECT_LE(ring->ToScreen({ring->Size().x / 2, 0}).x, float(Screen::Size().x));
}

TEST_F(Road, TheFingerMovesTheRoadByTheSameSquaresOnALargeScreen) {
  // Each measurement first returns to the start of the road, or the second drag would begin where
  // the first one ended.
  const auto drag = [this] {
    Find<HeroRoadPanel>()->onScrollGrid(10000);
    visit.Drag({.8f, .3f}, {.6f, .3f});
    return visit.See("Squares")->LocalPosition().x;
  };
  const float usual = drag();
  EXPECT_LT(usual, -100);
  // The same share of a screen twice as wide is twice as many pixels, yet the road must move by
  // the same distance in its own units.
  Screen::Resize({2560, 1440});
  EXPECT_NEAR(drag(), usual, 1);
  // The size outlives this test, so it is put back for the others.
  Screen::Resize({1280, 720});
}

TEST_F(Road, TheHeroTabShowsTheBoardOfACardByItsIdAlone) {
  AppSceneManager::ChangeScene<HeroScene>(true);
  visit.WaitForScene("HeroScene");
  visit.Wait(.5);
  Find<HeroScene>()->OnHeroRoadCardClicked(Own().id);
  visit.Tap("grid2/Holder");
  EXPECT_TRUE(visit.CanTap("ItemBtn"));
}

TEST_F(Road, APriceMayHaveNoItemsOrMoreKindsThanTheLayouts) {
  visit.Tap("grid1/Holder");
  Ref<Object> items = visit.See("OpenInfo/Items");
  // Each of the four kinds gets its slot, and the number after the slash is the amount needed.
  EXPECT_EQ(ShowItemSlots(items->Children(), {{3001, 1}, {3002, 2}, {3003, 3}, {3004, 4}}).size(), 4u);
  EXPECT_TRUE(visit.Text("Three/Item04").ends_with("/4"));
  // An empty price must also clear the slots filled by the call before.
  ShowItemSlots(items->Children(), {});
  EXPECT_TRUE(items->AllBelow<Text>().empty());
}

TEST_F(Road, TheBoardsOwnPopupsTellTheRoadAndCloseTheirPanel) {
  Confirm("grid1/Holder", "ItemBtn");
  visit.WaitToSee("StatusUp(Clone)");
  visit.Tap("CloseBtn");
  visit.Wait(.5);

  // The panel is inactive until one of its popups opens, hence WithHidden.
  Ref<HeroRoadPopupPanel> panel = Find<HeroRoadPopupPanel>(WithHidden);
  panel->OpenRoadStatusGo();
  // Only the first HP square is open. All three together give 70 + 100 + 140 = 310.
  EXPECT_EQ(visit.Text("RoadStatus/Hp/Num"), "HP  70 / 310");
  EXPECT_EQ(visit.Text("RoadStatus/Bloom/Num"), "0 / 1");
  visit.Wait(.5);
  visit.Tap("RoadStatus/CloseBtn");
  visit.Wait(.5);
  // Closing the popup also switches off the panel around it.
  EXPECT_FALSE(panel->GetObject().Active());

  int agreed = 0;
  panel->OpenDiamondUseGo("?", {anyone, [&agreed] { ++agreed; }}, 30);
  visit.Wait(.5);
  visit.Tap("DiamondUse/OkBtn");
  EXPECT_EQ(agreed, 1);
}

TEST_F(Road, AnEmbeddedPopupOpensItsContainersContentAfterReadingTheRoad) {
  const struct {
    const char *component, *handler, *content;
  } cases[] = {{"RoadStatusPopup", "CallBack_PopUpOpenInfoStatusButton", "RoadStatus"},
               {"HeroRoadStatusPopupUI", "CallBack_PopUpOpenInfoStatus", "RoadStatus"},
               {"HeroRoadStatusUpPopupUI", "CallBack_PopUpOpenStatusUp", "JemUse"},
               {"HeroRoadDiamondUseUI", "CallBack_PopUpOpenDiamondUseButton", "DiamondUse"},
               {"HeroRoadEpisodePopupUI episodeGoToObj=\".\"", "CallBack_PopUpOpenEpisode", "EpisodeOpen"},
               {"HeroRoadVoicePopupUI voiceGoToObj=\".\"", "CallBack_PopUpOpenEpisode", "VoiceOpen"}};

  // The markup puts an inactive content into an inactive container. The handler must wake both, as
  // ActiveInTree demands, and it is called by name on an object that is still asleep.
  for (const auto& [component, handler, content] : cases) {
    SCOPED_TRACE(component);
    const std::string markup = fmt::format(R"(
      <object name="Container" active="false"><Rect/><PopUpBase/>
        <object name="Popup"><Rect/><object name="{}" active="false"><Rect/><{}/></object></object>
      </object>)",
                                           content, component);
    Ref<Object> container = Copy(Templates::Read(markup.c_str(), "Container"), visit.See("Board")->Parent());
    Ref<Object> shown = container->Child("Popup")->Child(content);
    shown->Call(handler);
    visit.WaitFor(content, {anyone, [shown] { return shown->ActiveInTree(); }});
    container->Get<PopUpBase>()->ClosePopUp();
    visit.Wait(.5);
  }
  // Opening the popups alone must not open a square.
  EXPECT_EQ(OpenIndex(), 0);
}

TEST_F(Road, TheEmbeddedItemPopupPaysWhatTheCostPanelShows) {
  visit.Tap("grid2/Holder");
  const char* markup = R"(<object name="Pay"><HeroRoadJemUsePopupUI/></object>)";
  Ref<HeroRoadJemUsePopupUI> popup = Copy(Templates::Read(markup, "Pay"))->Get<HeroRoadJemUsePopupUI>();
  // The popup takes its cost from this panel, so it must be set before the call. The tap on grid2
  // has filled it for two squares.
  popup->TF_OpenInfo = visit.See("OpenInfo");
  popup->GoToJemUse();
  visit.WaitToSee("StatusUp(Clone)");
  EXPECT_EQ(OpenIndex(), 2);
}

TEST_F(Road, TheSideMenuFindsItsOwnTextsAndStars) {
  Find<HeroRoadSideMenu>()->SetEditorHeroRoadPanel();
  // One limit break lights the first star and leaves the second dark.
  Own().over_limit_count = 1;
  Find<HeroRoadPanel>()->UpdateSideMenu();
  EXPECT_TRUE(visit.Sees("LimitBreak/LimitBreak01"));
  EXPECT_FALSE(visit.Sees("LimitBreak/LimitBreak02"));
}

TEST_F(Road, ACellShowsTheLevelAndReportsItsCard) {
  Ref<Object> cell =
      Copy(Templates::Read(
               R"(<object name="Single"><Rect size="148, 148"/><TouchCatcher/><HeroRoadCardInfo/></object>)", "Single"),
           visit.See("Board"));
  std::int64_t tapped = 0;
  cell->Get<HeroRoadCardInfo>()->Initialize(Own(), Templates::Get("Prefabs/Common/CommonCardS"),
                                            {anyone, [&tapped](std::int64_t card) { tapped = card; }});
  EXPECT_EQ(cell->GetBelow<Text>()->text, "Lv." + std::to_string(UserCardUtility::GetUserCardLevel(&Own())));
  visit.Tap("Single(Clone)");
  // What is reported is the id of the player's own row, not that of the card in the table.
  EXPECT_EQ(tapped, Own().id);
}
}  // namespace
