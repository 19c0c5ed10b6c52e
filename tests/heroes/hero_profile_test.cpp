/*
 * Checks how a hero's trust becomes a rank, and plays through the hero profile: its pages, voices,
 * stories, costumes and popups. The fixture begins as an advanced player. Enter changes to the
 * profile scene and waits for it, while EnterAt first fills the static fields from which the scene
 * takes its hero and tab. Tests then tap and wait, and look at the screen or at the player's own
 * rows. Refusals by the server and withheld images are arranged before the step that runs into
 * them.
 */
#include <gtest/gtest.h>

#include "app/scenes.h"
#include "heroes/profile/costume_tab.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/hero_profile_scene.h"
#include "heroes/profile/hero_select_panel.h"
#include "heroes/profile/trust_tab.h"
#include "heroes/profile/unlocks.h"
#include "scenario/adv_info.h"
#include "support/rows.h"
#include "tools/bad_line.h"
#include "tools/reader.h"
#include "tools/visit.h"

namespace {
using Tab = HeroProfilePanel::InfoType;

using Trust = RowsTest;

TEST_F(Trust, ARankLastsUntilItsRowsTrustIsReached) {
  Has("trust_rank", R"({"id":1,"rank":1,"trust":100})", R"({"id":2,"rank":2,"trust":300})",
      R"({"id":3,"rank":3,"trust":600})");

  // A rank ends when the trust of its row is reached: 100 is already rank 2, with 300 - 100 = 200
  // to go. At the last rank next is 0 both at 599 and at 600, and isMax alone tells them apart.
  const struct {
    int total, rank, next;
    bool isMax;
  } cases[] = {{0, 1, 100, false}, {100, 2, 200, false}, {250, 2, 50, false}, {599, 3, 0, false}, {600, 3, 0, true}};

  for (const auto& [total, rank, next, isMax] : cases) {
    const TrustStanding standing = TrustStanding::Of(total);
    EXPECT_EQ(std::tie(standing.rank, standing.next, standing.isMax), std::tie(rank, next, isMax)) << total;
  }
}

// Of the advanced player's heroes, 201 has a trust of 125: rank 5.
class Profile : public testing::Test {
 protected:
  void Enter() {
    AppSceneManager::ChangeScene<HeroProfileScene>();
    visit.WaitForScene("HeroProfileScene");
    visit.Wait(1);
  }

  // The fields must be set before the change of scene, because the scene reads them as it starts.
  void EnterAt(std::uint32_t hero, Tab tab) {
    *HeroProfileScene::otherSceneCallFlg = true;
    *HeroProfileScene::heroIDFromOtherScene = hero;
    *HeroProfileScene::tabTypeFromOtherScene = tab;
    Enter();
  }

  // Gives the player's own row for a voice, or null while it is locked.
  static const DB::UserVoice* Voice(std::int64_t id) { return Unlocks::Of(*TableManager<DB::Voice>::Get(id)); }

  static TeamType Team() { return Find<HeroProfileHeroSelectPanel>()->currentTeamType; }

  Visit visit{Begin::Advanced};
};

TEST_F(Profile, SwipesArrowsAndEmblemsTurnThePages) {
  Enter();
  EXPECT_FALSE(visit.Sees("Cmn_ArrowBtnLeft02/ArrowBtn"));

  // Each drag starts at .85. A way of .15 turns one page, and .75 still turns only one. A way of
  // .02 is too short and leaves the page, and .14 to the right turns back.
  const struct {
    float to;
    TeamType team;
  } swipes[] = {{.7f, TeamType::ZOR}, {.1f, TeamType::VIZADOZU}, {.83f, TeamType::VIZADOZU}, {.99f, TeamType::ZOR}};

  for (const auto& [to, team] : swipes) {
    visit.Drag({.85f, .5f}, {to, .5f});
    visit.Wait(.5);
    EXPECT_EQ(Team(), team) << to;
  }
  visit.Tap("MarrowinTeam");
  visit.Wait(.5);
  visit.Tap("Cmn_ArrowBtnRight02/ArrowBtn");
  visit.Wait(.5);
  EXPECT_EQ(Team(), TeamType::DISTRESS);
  EXPECT_FALSE(visit.Sees("Cmn_ArrowBtnRight02/ArrowBtn"));
}

TEST_F(Profile, HeroesWhoseImagesAreMissingCanBeChosenAndAskedForAgain) {
  // The bundle is withheld before entering, or the pictures would already be loaded.
  BadLine::WithholdBundle(visit, "images/character/l");
  Enter();
  BadLine::WaitForFailure(visit);
  EXPECT_EQ(visit.Text("Slot1/HeroBtn"), "コメット");
  BadLine::ReturnBundle(visit, "images/character/l");
  BadLine::TryAgain(visit);
  // The picture arrives some time after the retry, so the test waits for it rather than looking
  // once.
  visit.WaitFor("a hero", {anyone, [this] { return bool(visit.See("Slot1")->Get<Image>()->picture); }});
}

TEST_F(Profile, TrustOpensVoicesAndAHeardOneIsNewNoMore) {
  EnterAt(201, Tab::VOICE);
  EXPECT_TRUE(Voice(2011) && Voice(2012));
  EXPECT_FALSE(Voice(2013)) << "it lies on a road";
  EXPECT_FALSE(Voice(8081)) << "that hero has no trust";
  // This plays the first entry, voice 2011. Voice 2012 is also unlocked but unheard, and must stay
  // new.
  visit.Tap("Entry(Clone)");
  visit.Wait(1);
  EXPECT_FALSE(Unlocks::IsNew(Voice(2011)));
  EXPECT_TRUE(Unlocks::IsNew(Voice(2012)));

  visit.Tap("OwnedOnlyBtn");
  visit.Wait(.1);
  // Only the two unlocked voices remain in the list.
  EXPECT_EQ(visit.See("Voice/List/View/Content")->ChildCount(), 2);
}

TEST_F(Profile, AStoryIsReportedAsReadAndLeadsBackToItsHero) {
  EnterAt(201, Tab::TRUST);
  visit.Tap("Story(Clone)");
  visit.Tap("PlayBtn");
  visit.WaitForScene("AdvScene");
  Reader(visit).ReadToEnd("HeroProfileScene");
  visit.WaitForScene("HeroProfileScene");
  visit.Wait(1);
  EXPECT_FALSE(Unlocks::IsNew(Unlocks::Of(*TableManager<DB::StoryHero>::Get(20101))));
  EXPECT_TRUE(visit.Sees("Pages/Trust"));
  EXPECT_TRUE(visit.Sees("StoryReceivesResult(Clone)"));
  // The return has cleared the scene info, so no story is left waiting there.
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<AdvInfo>().Type, AdvInfo::ScenarioType::None);

  // The player's pictures are asked for again, since the row is looked up among those held
  // locally.
  visit.Ask("album/get_still_list");
  EXPECT_TRUE(OwnRow<DB::UserStill>([](auto& own) { return own.still_id == 7; })) << "the story's picture";
}

TEST_F(Profile, TheSmallestAndTheTallestHeroLookOverTheSameFooter) {
  EnterAt(201, Tab::PROFILE);
  // Puts the hero into the same panel and measures how high the face stands in the world. The two
  // heroes may differ by .01 at most.
  const auto heightOfFace = [this](std::uint32_t hero) {
    Find<HeroProfilePanel>()->Initialize(hero, true, false, "", Tab::PROFILE);
    visit.Wait(1);
    return visit.See("Stage/Figure")->Child(0)->Child("Face")->GetBelow<Image>()->GetObject().World().position.y;
  };
  EXPECT_NEAR(heightOfFace(808), heightOfFace(806), .01);
}

TEST_F(Profile, AHeroWithoutAFigureLeavesTheWayBackOpen) {
  EnterAt(299, Tab::PROFILE);
  // This leaves time for the loading of the missing figure to fail before the way back is tried.
  visit.Wait(5);
  visit.Back();
  visit.Wait(1);
  EXPECT_TRUE(visit.CanTap("MarrowinTeam"));
}

TEST_F(Profile, TheFiguresComeBackWhenTheScenesOwnWardrobeHasGone) {
  EnterAt(201, Tab::COSTUME);
  Ref<HeroProfileCostumeUI> tab = Find<HeroProfileCostumeUI>();
  // The panel is inactive until a popup opens, so it is found only with WithHidden.
  Find<HeroProfilePopupPanel>(WithHidden)
      ->OpenCostumeChangeGo(HeroProfileCostumeUI::CostumeType::PARK, TableManager<DB::Dress>::Get(2011001), tab);
  // The figure is hidden by hand, as if a wardrobe covered it. The task waits for the popup to
  // close and must then show the figure again.
  visit.See("Park/Figure")->SetActive(false);
  tab->StartTask(tab->checkCostumeIfFin());
  visit.Wait(1);
  EXPECT_FALSE(visit.Sees("Park/Figure"));
  visit.Tap("CostumeChange/CloseBtn");
  visit.Wait(1);
  EXPECT_TRUE(visit.Sees("Park/Figure"));
}

TEST_F(Profile, ACostumeIsWornOnlyWhenTheServerAgrees) {
  EnterAt(201, Tab::COSTUME);
  const auto worn = [this] { return visit.See("Park/Figure")->GetBelow<Figure>(WithHidden)->hero; };
  visit.Tap("Park/ChangeBtn");
  visit.Wait(1);
  Ref<Object> wardrobe = visit.See("Wardrobe/View/Content");
  ASSERT_EQ(wardrobe->ChildCount(), 2) << "the show's costume is not for the park";
  visit.See("CostumeChange(Clone)/ChangeBtn")->Get<Button>()->clicked();  // before a choice
  // The cells share one name, so the second is renamed for the tap to find it.
  wardrobe->Child(1)->name = "Yukata";
  visit.Tap("Yukata");

  visit.Post("demo/fail", {{"path", "hero_profile/update_dress_park"}, {"rc", "409"}});
  visit.Tap("CostumeChange(Clone)/ChangeBtn");
  visit.Wait(2);
  // The refused costume is not put on. OK in the error window sends the request again, and only
  // its success changes the figure.
  EXPECT_EQ(worn(), "201_A001");
  visit.Tap("Window/Buttons/OkBtn");
  visit.Wait(2);
  EXPECT_EQ(worn(), "201/A002");
  EXPECT_FALSE(visit.Sees("CostumeChange(Clone)"));
}

TEST_F(Profile, TheRoomsPickerStaysOpenBelowAChangeOfCostume) {
  visit.Tap("EditBtn");
  visit.Tap("MyHeroBtn");
  visit.Tap("DressBtn");
  visit.Wait(1);
  visit.See("Wardrobe/View/Content")->Child(1)->name = "Second";
  visit.Tap("Second");
  visit.Tap("CostumeChange(Clone)/ChangeBtn");
  visit.Wait(1.5);
  EXPECT_FALSE(visit.Sees("CostumeChange(Clone)"));
  EXPECT_TRUE(visit.CanTap("DressBtn"));
  // The change made in the room concerns the room's costume alone; the park's stays, so the two
  // differ.
  EXPECT_TRUE(OwnRow<DB::UserUnit>([](auto& hero) { return hero.dress_myroom_id != hero.dress_park_id; }));
}

TEST_F(Profile, ATrustCellTellsTheTrustOrThatTheCardIsMissing) {
  const char* markup = R"(<object name="Single"><Rect size="148, 148"/><HeroProfileTrustCardInfo/></object>)";
  Ref<HeroProfileTrustCardInfo> cell = Copy(Templates::Read(markup, "Single"))->Get<HeroProfileTrustCardInfo>();
  const auto shows = [cell](const std::string& words) {
    return std::ranges::any_of(cell->GetObject().AllBelow<Text>(), [&](auto& text) { return text->text == words; });
  };
  Ref<Object> card = Templates::Get("Prefabs/Common/CommonCardS");
  cell->Initialize(OwnRow<DB::UserCard>([](auto& own) { return own.card_id == 140201001; })->id, card);
  EXPECT_TRUE(shows("125/250"));
  // An id of 0 means that there is no card. The cell is used a second time, so the trust of the
  // previous card must vanish from it.
  cell->Initialize(0, card);
  EXPECT_FALSE(shows("125/250"));
}

TEST_F(Profile, TheOutfitsGoRoundAndTheScenesOwnPopupsOpen) {
  EnterAt(201, Tab::PROFILE);
  // Three taps go through three outfits.
  for (const char* clothes : {"30101", "20101", "10101"}) {
    visit.Tap("OutfitBtn");
    visit.Wait(.1);
    EXPECT_TRUE(visit.Sees(std::string("Clothing/") + clothes)) << clothes;
  }

  Ref<HeroProfilePopupPanel> panel = Find<HeroProfilePopupPanel>(WithHidden);
  panel->OpenConditionEpisodeGo(2011);
  EXPECT_NE(visit.Text("EpisodeCondition/Sheet/Up").find(TableManager<DB::Card>::Get(140201001)->name),
            std::string::npos);
  // Opening the playback must close the popup that was opened before it.
  panel->OpenPlaybackEpisodeGo(2011);
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("EpisodeCondition"));
  visit.Tap("PlaybackEpisode/PlayBtn");
  visit.WaitForScene("AdvScene");
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<AdvInfo>().BackScene, "HeroProfileScene");
}
}  // namespace
