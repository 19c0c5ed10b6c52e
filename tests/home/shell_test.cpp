// Header, footer, banners, menu and options, as a player meets them: with the real local server behind the real scenes.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "app/game_setting.h"
#include "app/time_info.h"
#include "battle/stage/prepare_battle_scene.h"
#include "decks/deck_edit_overlay.h"
#include "home/banners/banner_manager.h"
#include "home/menu/menu_info.h"
#include "home/menu/popup_option.h"
#include "home/shell/footer_panel.h"
#include "home/shell/header_controller.h"
#include "home/shell/header_panel.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/network_config.h"
#include "net/records/items.h"
#include "net/table_manager.h"
#include "scenario/adv_info.h"
#include "shop/shop_data_manager.h"
#include "support/demo_server.h"
#include "support/temporary_folder.h"
#include "tools/finger.h"
#include "tools/player.h"

namespace {
// Each test gets its own server, folder and player and starts in the cleared room. From there it
// taps its way on, calls the header directly or hands rows of data to a panel, and then looks at
// what is visible. Open changes the scene without using the menus, Lay changes only the header,
// and Seen tells what is shown. Singletons such as the header, the shop and the settings are
// shared with the screens, so tests set them before they read them.
class Shell : public testing::Test {
 protected:
  Shell() {
    Screen::Open({1280, 720}, true);
    Open("MyRoomScene");
  }

  ~Shell() override { std::filesystem::remove_all(folder); }

  // Loading goes past the header and footer. The room is cleared as well, because what opens there
  // by itself would lie over the buttons.
  void Open(const std::string& scene) {
    Scenes::Load(scene);
    player.WaitForScene(scene);
    if (scene == "MyRoomScene") player.ClearRoom();
    player.Wait(.5);
  }

  // Changes the header without changing the scene, which makes it quick to try many layouts.
  // SetTitleUI is a task, so its result is there only after the short wait.
  void Lay(const std::string& key) {  // what a screen asks the header for
    HeaderController::instance()->ShowHeader();
    HeaderController::instance()->StartTask(HeaderController::instance()->SetTitleUI(key));
    player.Wait(.1);
  }

  // An object that exists but is hidden, by itself or by a parent, counts as not seen, and so does
  // one that is not found.
  bool Seen(const std::string& path) {
    auto object = player.See(path);
    return object && object->ActiveInTree();
  }

  // The order of these three matters: the player is built from the url of the server and from the
  // folder, so both have to come first.
  std::string folder = NewTemporaryFolder();
  DemoServer server;
  Player player{server.url(), folder};
};

// Beginnings of paths. With them a name such as Menu or Title means the one in the footer or
// header and not one in the page.
const std::string tabs = "Footer(Clone)/01Canvas/Offset/Group/", strip = "Header(Clone)/01Canvas/Group/";
}  // namespace

TEST_F(Shell, EveryTabIsLitInItsPlaceAndLeadsBackHome) {
  // Their first-visit help would lie over the header.
  for (const char* seen : {"MiniTutorialParkScene", "MiniTutorialStoryScene"}) Prefs().Set(seen, 1);
  const auto header = HeaderController::instance();

  // What each tab should bring: its scene, the base of its title, whether diamonds are shown, and
  // whether the footer stays. Scout is the one without a footer.
  struct {
    const char *tab, *scene, *title;
    bool diamonds, footer;
  } places[] = {{"Hero", "HeroScene", "Hero", false, true},
                {"Story", "StoryScene", "Story", false, true},
                {"Battle", "PrepareBattleScene", "Battle", true, true},
                {"Park", "AreaMapScene", "Park", false, true},
                {"Scout", "ScoutTopScene", "Scout", true, false},
                {"Menu", "MenuTopScene", "Menu", true, true}};

  // Each round begins and ends at home, so the places do not depend on one another.
  for (auto& place : places) {
    SCOPED_TRACE(place.scene);
    EXPECT_TRUE(Seen(tabs + "Home/BtnOn"));
    EXPECT_FALSE(Seen(strip + "Title"));  // the rank stands there
    player.Tap(tabs + place.tab);
    player.WaitForScene(place.scene);
    // The header must live on through the change of scene and not be made again.
    EXPECT_EQ(header, HeaderController::instance());
    // Where the footer is gone, as in Scout, the tab cannot be lit either. That is why the
    // expectation comes from the table.
    EXPECT_EQ(Seen(tabs + place.tab + "/BtnOn"), place.footer);
    EXPECT_FALSE(Seen(tabs + "Home/BtnOn"));
    EXPECT_TRUE(Seen(strip + "Title/" + place.title + "Base"));
    EXPECT_EQ(Seen(strip + "Diamond"), place.diamonds);
    // Half of the places go back by key and half by button, so both ways are tried without
    // visiting each place twice.
    if (place.diamonds)
      player.Back();  // the key does what the button does
    else
      player.Tap(strip + "Title/BackBtn");
    player.WaitForScene("MyRoomScene");
  }
}

TEST_F(Shell, TheHeaderFollowsTheLayoutOfEachPage) {
  // Laid first so that the menu has something to clear away: parts of the battle layout that
  // stayed on would show in the checks below.
  Lay("SortieScene");
  Lay("MenuTopScene");
  EXPECT_TRUE(Seen(strip + "Base/Four") && Seen(strip + "RankInRow/Rank") && Seen(strip + "Title/MenuBase"));
  EXPECT_FALSE(Seen(strip + "Base/Three") || Seen(strip + "Title/BattleBase") ||
               HeaderController::footer->Child("01Canvas/Offset/Group/CloseBtn")->Get<Button>()->Enabled());
  Lay("ItemListScene");
  EXPECT_TRUE(Seen(strip + "Title/MenuBase"));
  *PrepareBattleScene::ToEventID = 3001;
  // The same page again. Its title depends on the event that was set, not on the key alone:
  // MenuBase before, EventBase now.
  Lay("ItemListScene");
  EXPECT_TRUE(Seen(strip + "Title/EventBase"));
  Lay("ScoutActScene");
  EXPECT_TRUE(Seen(strip + "Title/BackBtn/Rest"));
  Lay("HeroProfileScene");
  EXPECT_TRUE(Seen(strip + "Title/HeroBase") && Seen(tabs + "Home"));
  // The page keeps its key here too, yet after this call it is laid without a title and without
  // the tab bar.
  HeaderController::SetKiseki("0", true);
  Lay("HeroProfileScene");
  EXPECT_FALSE(Seen(strip + "Title") || Seen(tabs + "Home"));
}

TEST_F(Shell, BattlePointsAboveTheMaximumAreRed) {
  auto header = HeaderController::instance();
  DB::Model::User user;

  // Red begins above the maximum, so 10 of 10 is still dark though it counts as full. The gauge
  // stops at 1 even for 12, and 3 of 10 fills .3 of it.
  struct {
    int points;
    const char* text;
    float gauge;
    bool full;
  } cases[] = {{12, "<color=#FF4C4C>12</color>/10", 1, true},
               {10, "<color=#0D274C>10</color>/10", 1, true},
               {3, "<color=#0D274C>3</color>/10", .3f, false}};

  // Brings the maximum to 10 whatever a new user has by rule. If GetMaxBP gave 4, max_BP would
  // become 6, and together they make 10.
  user.max_BP = 10 - user.GetMaxBP();
  for (auto& c : cases) {
    // Set to zero first, so that GetBP tells what the user has without it. The next line adds just
    // what is lacking to reach the points of the case.
    user.OBP = 0;
    user.OBP = c.points - user.GetBP();
    header->SetBPDisplay(user);
    EXPECT_EQ(player.Text(strip + "BP/Num"), c.text);
    EXPECT_FLOAT_EQ(player.See(strip + "BP/Gauge/Fill")->Get<Image>()->fill, c.gauge);
    EXPECT_EQ(Seen(strip + "BP/Max"), c.full);
  }
}

TEST_F(Shell, TheTabBarFoldsAwayAndComesBack) {
  player.Tap(tabs + "CloseBtn");
  player.Wait(.5);
  // The folded tab cannot be tapped, so the tap gives up after its limit of .5 and throws. Without
  // the exception the bar would still be in reach.
  EXPECT_THROW(player.Tap(tabs + "Menu", .5), Player::Stuck);
  player.Tap("Footer(Clone)/01Canvas/Offset/OpenBtn");
  player.Wait(.5);
  player.Tap(tabs + "Menu");
  player.WaitForScene("MenuTopScene");
}

TEST_F(Shell, AHintHoldsFromItsFirstToItsLastMoment) {
  auto hints = TableManager<DB::FooterInfo>::GetList();
  // find compares the disp_num of each row and returns an iterator to a reference, hence the two
  // stars. The row is changed in place, and the footer sees the change when it draws.
  auto& hint = **std::ranges::find(hints, 5, &DB::FooterInfo::disp_num);
  const DateTime now = TimeInfo::NowData();
  const TimeSpan second = DateTime::Of(2020, 1, 1, 0, 0, 1) - DateTime::Of(2020, 1, 1);

  // Both ends belong to the time: a hint that opens and closes now is shown, and so is one that
  // closes now. One that opens a second later is not.
  struct {
    DateTime from, to;
    bool shown;
  } cases[] = {{now, now, true}, {now + second, now + second, false}, {now - second, now, true}};

  for (auto& c : cases) {
    hint.open_at = c.from;
    hint.close_at = c.to;
    HeaderController::footer->Draw();
    EXPECT_EQ(Seen(tabs + "Battle/Btn/EventPop"), c.shown);
  }
  // Its times are still those of the last case, in which it was shown, so only the id can make it
  // vanish.
  hint.id = 7;  // a hint without a bubble
  HeaderController::footer->Draw();
  EXPECT_FALSE(Seen(tabs + "Battle/Btn/EventPop"));
}

TEST_F(Shell, BannersMoveOnByThemselvesAndUnderTheFinger) {
  auto strip = player.See("Banners");
  auto content = strip->Child("View/Content")->Get<Rect>();
  // Gives the index of the first dot whose second child is on, or -1 if none is lit.
  auto lit = [&] {
    int n = 0;
    for (auto& dot : strip->Child("Dots")->Children()) {
      if (dot->Child(1)->Active()) return n;
      ++n;
    }
    return -1;
  };
  // first is taken once, when the condition is made, and then compared with the present dot again
  // and again.
  player.WaitFor("the next banner", {anyone, [&, first = lit()] { return lit() != first; }});
  // A banner is 318 wide, so the row rests where its position is a multiple of 318. Setting new
  // banners before that would disturb the move.
  player.WaitFor("its rest", {anyone, [&] { return std::fmod(content->pos.x, 318.f) == 0; }});
  // Two banners from here on, which makes the expected index easy to tell: it is 0 or 1.
  strip->Get<BannerManager>()->Set({3, 1});
  EXPECT_EQ(strip->Child("Dots")->Children().size(), 5u);  // those that go are there until the frame ends
  player.Wait(.1);
  EXPECT_EQ(strip->Child("Dots")->Children().size(), 2u);
  // Long enough for one change but not for two, so the second banner has to be lit.
  player.Wait(4);
  EXPECT_EQ(lit(), 1);
  EXPECT_FLOAT_EQ(std::fmod(content->pos.x, 318.f), 0);  // it rests exactly in its place

  const int before = lit();
  const Vec2 at = finger::Middle(strip);
  finger::Press(at);
  finger::Move(at + Vec2{20, 0});
  finger::Move(at + Vec2{60, 0});
  finger::Release(at + Vec2{60, 0});
  player.Wait(1);
  // With two banners the other one comes next in either direction: 1 - 0 = 1 and 1 - 1 = 0. A pull
  // of 60, less than a fifth of the width, is enough.
  EXPECT_EQ(lit(), 1 - before);

  strip->Get<BannerManager>()->Set({2});  // to the scouts
  player.Wait(.2);
  player.Tap("Banners/View");
  player.WaitForScene("ScoutTopScene");
}

TEST_F(Shell, LinksOfBannersOpenThePlaceThatTheyName) {
  using Kind = ShopDataManager::DecorationShopType;
  auto& shop = ShopDataManager::instance();
  auto& story = SceneInfoManager::GetSceneInfo<AdvInfo>();
  // Resets both shop fields before the tap, so that a value left by the link before cannot pass
  // for the result of this one. The banner is a copy of the real template, filled with a row that
  // has nothing but the link.
  auto tap = [&](const char* link) {
    DB::SlideBanner row;
    row.link = link;
    shop.directLinkShopType = ShopType::INVALID;
    shop.DecorationLinkShopType = Kind::Invalid;
    auto banner =
        Copy(Templates::Get("Prefabs/MyRoom/Banners"), player.See("UsuallyCanvas"))->GetBelow<BannerUI>(WithHidden);
    banner->Initialize(0, row);
    banner->OnBannerTap();
  };
  // Each of these is wrong in its own way: empty, too short, no number in front, an unknown scene,
  // or a part that does not fit. None of them may leave the room.
  for (const char* nowhere :
       {"", "1", "x,StoryScene", "1,NoSuchScene", "1,ScoutTopScene,x", "3,StoryScene", "1,ShopScene,5"}) {
    tap(nowhere);
    player.Wait(.5);
    EXPECT_EQ(Scenes::Active(), "MyRoomScene") << nowhere;
  }

  // The first 3 after the scene chooses the decoration shop, and the numbers behind it the shelf.
  // 2,6 names no shelf, yet the shop still opens, with Invalid as its kind.
  struct {
    const char* link;
    Kind kind;
  } decorations[] = {{"1,ShopScene,3,2,1", Kind::Furniture_Desk},
                     {"1,ShopScene,3,5", Kind::Other},
                     {"1,ShopScene,3,2,6", Kind::Invalid},
                     {"1,ShopScene,3,4,3", Kind::Theme_Other}};

  for (auto& d : decorations) {
    tap(d.link);
    EXPECT_EQ(shop.directLinkShopType, ShopType::DECORATION_SHOP);
    EXPECT_EQ(shop.DecorationLinkShopType, d.kind) << d.link;
    // The link says ShopScene, but the shop is a part of the menu scene, so that is where it
    // leads.
    player.WaitForScene("MenuTopScene");
    Open("MyRoomScene");
  }
  // Here the 3 stands for an event and 42 is its id. The story page then opens at that event and
  // not at its top.
  tap("1,StoryScene,3,42");
  EXPECT_TRUE(story.EventID == 42 && !story.ShowTopFlag && story.Type == AdvInfo::ScenarioType::Event);
  player.WaitForScene("StoryScene");
}

TEST_F(Shell, TheShopOfTheHeaderLeadsBackThroughTheMenu) {
  HeaderController::instance()->OnclickShop("Special");
  // The wish is noted at once, before the scene changes; the menu reads it when it has loaded.
  EXPECT_EQ(SceneInfoManager::GetSceneInfo<MenuInfo>().shop, MenuInfo::Shop::Special);
  player.WaitForScene("MenuTopScene");
  EXPECT_TRUE(Seen("Canvas/Shop") && Seen(strip + "Title/ShopBase"));
  EXPECT_EQ(HeaderController::GetMainTiele(), "ショップ");
  // The shop and the menu are two canvases of one scene. This step back therefore only swaps them,
  // and it takes another one from the menu to get home.
  player.Back();
  player.Wait(1);
  EXPECT_TRUE(Seen("Canvas/Menu") && Seen(strip + "Title/MenuBase"));
  player.Tap(strip + "Diamond");  // from within the menu
  player.Wait(1);
  EXPECT_TRUE(Seen("Canvas/Shop"));
  player.Tap(tabs + "Menu");  // the way from the shop to the menu
  player.Wait(1);
  player.WaitForScene("MenuTopScene");
  EXPECT_TRUE(Seen("Canvas/Menu"));
  player.Tap(strip + "Title/BackBtn");
  player.WaitForScene("MyRoomScene");

  // The same button from outside the menu: it has to change the scene and still arrive at the
  // shop.
  player.Tap(strip + "Diamond");
  player.WaitForScene("MenuTopScene");
  player.Wait(1);  // the buttons of the menu go first
  EXPECT_TRUE(Seen("Canvas/Shop"));
}

TEST_F(Shell, OnlyTheOkButtonKeepsTheOptions) {
  Open("MenuTopScene");
  auto saved = [] { return GameSetting::instance().GameSettingValues.BGMVolume(); };
  auto slide = [&] {
    player.Tap("Buttons/OptionBtn");
    player.Wait(.5);
    const Vec2 at = finger::Middle(player.See("Option(Clone)/Sound/BGM/Slider/Knob"));
    finger::Press(at);
    // Seven moves of 8 pull the knob 56 to the left, where it is let go.
    for (int i = 1; i < 8; ++i) finger::Move(at - Vec2{float(i) * 8, 0});
    finger::Release(at - Vec2{56, 0});
    EXPECT_NE(player.Text("Option(Clone)/Sound/BGM/Num"), "50%");
  };
  slide();
  // Leaving by the back key has to throw the change away, although the slider already showed it.
  player.Back();
  player.Wait(1);
  EXPECT_EQ(saved(), .5f);
  slide();
  player.Tap("Option(Clone)/OkBtn");
  player.Wait(1);
  // The track is 392 wide, so 56 are a seventh of it: .5 - .143 = .357.
  EXPECT_NEAR(saved(), .5f - 56 / 392.f, .01f);
  // Reading again shows that the value was stored and does not just stand in memory.
  GameSetting::instance().Load();  // from the preferences
  EXPECT_NEAR(saved(), .5f - 56 / 392.f, .01f);
}

TEST_F(Shell, TheTextSpeedIsSecondsForACharacter) {
  Open("MenuTopScene");
  player.Tap("Buttons/OptionBtn");
  player.Tap("OthersBtn");
  auto option = Find<PopupOption>();
  auto slider = player.See("Option(Clone)/Others/Speed/Slider/Knob")->Get<ImageSlider>();

  // Further right means fewer seconds for each character, down to 0, where the text appears whole.
  // .48 and .5 give the same .086, so the slider works in steps and not smoothly.
  struct {
    float slider, seconds;
  } cases[] = {{.01f, .2f}, {.48f, .086f}, {.5f, .086f}, {.74f, .053f}, {.99f, .02f}, {1, 0}};

  for (auto& c : cases) {
    slider->SetSliderValue(c.slider);
    option->OnTextSpeedValueChanged();
    player.Wait(.1);
    // After .1 seconds more than 30 characters can only be there if they do not come one by one.
    if (c.seconds == 0) {
      EXPECT_GT(player.See("Option(Clone)/Others/Sample")->GetBelow<Text>()->visible, 30);
    }
  }
  player.Tap("Option(Clone)/OkBtn");
  EXPECT_EQ(GameSetting::instance().GameSettingValues.TextWaitSpeed(), 0);
  for (auto& c : cases) {
    player.Tap("Buttons/OptionBtn");
    player.Tap("OthersBtn");
    // Moves the slider away first, so that the second call is a real change even if it already
    // stood at the value of the case.
    slider->SetSliderValue(.3f);
    slider->SetSliderValue(c.slider);
    player.Tap("Option(Clone)/OkBtn");
    player.Wait(.5);
    EXPECT_NEAR(GameSetting::instance().GameSettingValues.TextWaitSpeed(), c.seconds, .0001f) << c.slider;
  }
}

TEST_F(Shell, ClosingTheNoticesLeavesTheQuestionWhetherToGoToTheTitle) {
  *Utility::URLManager::specifiedNewsId = 1;
  player.Tap("NoticeBtn");
  EXPECT_EQ(*Utility::URLManager::specifiedNewsId, 0);  // the next tab shows a list again
  player.Tap("Notice/Popup/PopupCanvas/Window/Event");
  EXPECT_TRUE(Seen("Notice/Popup/PopupCanvas/Window/Event/On"));
  player.Wait(1);
  // Counted after the wait: the page of the first tab has to be gone, not covered by the second.
  EXPECT_EQ(FindAll<WebView>().size(), 1u);  // in place of the first page
  player.Tap("Notice/Popup/PopupCanvas/Window/Bug");
  player.Back();  // before the page has come
  player.Wait(1);
  // The second half looks for a page that arrives late. It would stay on the screen without a
  // window to close it.
  EXPECT_FALSE(Seen("Notice/Popup") || Find<WebView>());
  // Now the key reaches the room again, which answers with its own question.
  player.Back();
  EXPECT_TRUE(Seen("BackTitle(Clone)"));
}

TEST_F(Shell, AnErrorCanBeAnsweredWhileAPageIsOpen) {
  player.Tap("NoticeBtn");
  player.Wait(1);
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, "A", "a");
  player.Tap("ErrorPopup(Clone)/Window/Buttons/OkBtn");  // pages lie over everything
  EXPECT_FALSE(ErrorPopUpManager::IsOpenPopup());
}

TEST_F(Shell, TheScreenBelowTheDeckEditorComesBackWithItsHeader) {
  // The header is drawn only if its canvas has a camera and that camera is active. Hidden parts
  // are searched too, or a hidden canvas would not be found at all.
  auto drawn = [] {
    Ref<Camera> camera = HeaderController::instance()->GetObject().GetBelow<Canvas>(WithHidden)->camera;
    return camera && camera->GetObject().ActiveInTree();
  };
  // A text and not a flag, so that a callback which ran twice would show as backback.
  std::string said;
  UICommonUtility::SetDeckEditData("MyRoomScene", {anyone, [&said] { said += "back"; }}, 0);
  player.WaitFor("the editor", {anyone, [] { return Scenes::IsLoaded("DeckEditScene"); }});
  player.Wait(1);
  // The room stays loaded under the editor with its root switched off. Its camera goes off with
  // it, so the header needs another one meanwhile.
  EXPECT_FALSE(Scenes::Get("MyRoomScene")->Roots()[0]->Active());
  EXPECT_TRUE(drawn());
  AppSceneManager::ChangeScene("MyRoomScene", false);  // by a tab of the footer
  // Waits for the root and not for the scene's name, since the room was loaded the whole time.
  player.WaitFor("home", {anyone, [] { return Scenes::Get("MyRoomScene")->Roots()[0]->Active(); }});
  player.Wait(1);
  EXPECT_TRUE(drawn());
  EXPECT_EQ(said, "back");
}

TEST_F(Shell, TheWayBackThroughVisitedScreensEndsAtHome) {
  // A header strip of the smallest kind, with nothing but a back button. It is inactive at first,
  // so that Show is what brings it up.
  constexpr const char* markup = R"(
    <object name="Strip" active="false"><HeaderPanel backButton="Back"/>
      <object name="Back"><Button/></object>
    </object>)";
  auto placeButton = [] {
    const Ref<Object> strip = Copy(Templates::Read(markup, "Strip"));
    strip->Get<HeaderPanel>()->Show();
    return strip->Get<Button>("Back");
  };
  Ref<Button> back;
  // MyProfileScene comes twice, with the editor in between. A history that kept each scene only
  // once would lose the way here.
  for (const char* scene : {"MenuTopScene", "MyProfileScene", "DeckEditScene", "MyProfileScene", "FriendScene"}) {
    Open(scene);
    // Placed anew in each scene, because the strip belongs to the scene in which it was made and
    // goes with it.
    back = placeButton();
    player.Wait(.5);
  }
  // The visits in reverse, without FriendScene, where the way back begins. The last one is the
  // room that the fixture opened.
  for (const char* before : {"MyProfileScene", "DeckEditScene", "MyProfileScene", "MenuTopScene", "MyRoomScene"}) {
    back->clicked();
    player.WaitFor(before, {anyone, [before] { return Scenes::Active() == before; }});
    player.WaitForScene(before);
    back = placeButton();
    player.Wait(.5);
  }
}
