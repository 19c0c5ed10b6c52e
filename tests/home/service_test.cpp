// What the home does beside its screens: notifications, the session of web pages, and pieces that no screen shows.
#include <gtest/gtest.h>

#include "app/game_const.h"
#include "app/start/simple_title_panel.h"
#include "app/start/title_panel.h"
#include "app/time_info.h"
#include "assets/rebind_atlas.h"
#include "engine/core/log_watch.h"
#include "engine/media/mixer_watch.h"
#include "home/menu/menu_top_parts.h"
#include "home/shell/local_notification_manager.h"
#include "home/web/web_view_manager.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/table_manager.h"
#include "support/http_server.h"
#include "tools/finger.h"
#include "tools/visit.h"

namespace {
// These tests start pieces of the home that work behind its screens, some through taps and some by
// calling them directly, and look at the traces they leave: preferences, requests, log lines,
// volumes. The fixture only opens the screen. Each test makes its own Visit, because some begin at
// the splash, one with an advanced player and the others at home. Where no screen shows a piece,
// the test builds an object for it.
class Services : public testing::Test {
 protected:
  Services() { Screen::Open({1280, 720}, true); }
};
}  // namespace

TEST_F(Services, ANotificationWaitsOnlyWhileThePlayerIsAwayAndLacksBattlePoints) {
  Visit visit;
  auto waiting = [] { return !Prefs().Text("notification_Identifier_save").empty(); };
  // Pausing the loop stands for the player leaving the app. Nothing is lacking yet, so nothing may
  // be planned.
  Loop::paused(true);
  EXPECT_FALSE(waiting());
  // Puts the time ten minutes ahead, so that there is something to wait for when the app is left
  // again.
  TableManager<DB::Model::User>::Get(APIManager::UserId())->BPT = TimeUtil::GetUnixTime(TimeInfo::NowData()) + 600;
  Loop::paused(true);
  EXPECT_TRUE(waiting());
  // Coming back has to withdraw the notification, not just keep a new one from being planned.
  Loop::paused(false);
  EXPECT_FALSE(waiting());
}

TEST_F(Services, OnlyPagesOfTheGameServerGetTheSession) {
  TestServer other;
  // Atomic, because the web server answers on threads of its own while the test reads the counts.
  std::atomic<int> pages = 0, sessions = 0;
  other.http.Get(".*", [&](const httplib::Request& request, httplib::Response& reply) {
    sessions += request.has_header("APPSESSID");
    ++pages;
    reply.set_content("<p>page</p>", "text/html");
  });
  const std::string url = other.Start();
  Visit visit;
  auto open = [&] {
    WebViewManager::OpenWebView(url + "/page", visit.See("Group/Menu")->Get<Rect>());
    visit.Wait(1);
  };
  open();
  EXPECT_EQ(sessions, 0);
  // The address of the page stays the same; only now it is the game server's. Two pages and one
  // session therefore mean that the second request alone carried it.
  Config::Set("server", url);
  open();
  EXPECT_EQ(pages, 2);
  EXPECT_EQ(sessions, 1);
}

TEST_F(Services, TheTitlesMenuSlidesInAndOut) {
  Visit visit(Begin::Splash);
  visit.WaitForScene("TitleScene");
  Find<TitlePanel>()->OnMenuBtnClicked();
  visit.Wait(.5);
  visit.Tap("SlideMenu/BackBtn");
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("SlideMenu"));
}

TEST_F(Services, TheTitlesFilmRestsBehindTheQuestionWhetherToSkipIt) {
  Visit visit(Begin::Splash);
  visit.WaitForScene("TitleScene");
  // Found once and kept, so that all later checks are about the same player.
  const Ref<VideoPlayer> film = Find<VideoPlayer>();
  visit.Tap("UIRoot/MenuBtn");
  visit.Tap("List/MoveBtn");
  visit.WaitFor("the film", {anyone, [&] { return film->Playing(); }});
  visit.Wait(.5);
  // Going back during the film asks whether to skip it. The film has to pause meanwhile and, after
  // a no, go on.
  visit.Back();
  visit.Wait(1);
  EXPECT_FALSE(film->Playing());
  visit.Tap("MovieSkip(Clone)/CancelBtn");
  visit.Wait(.5);
  EXPECT_TRUE(film->Playing());

  // The second round says yes: the film ends and the menu is back.
  visit.Back();
  visit.Tap("MovieSkip(Clone)/OkBtn");
  visit.Wait(1);
  EXPECT_FALSE(film->Playing());
  EXPECT_TRUE(visit.CanTap("List/MoveBtn"));
  // One more step back has to leave the menu. A question left open would take this step for
  // itself, and MenuBtn would stay out of reach.
  visit.Back();
  visit.Wait(1);
  EXPECT_TRUE(visit.CanTap("UIRoot/MenuBtn")) << "no question is left over";
}

TEST_F(Services, TheSimpleTitlePlaysItsFilmAndKeepsTheAccountOfItsLogin) {
  Visit visit(Begin::Splash);
  visit.WaitForScene("TitleScene");
  const Ref<TitlePanel> title = Find<TitlePanel>();
  const Ref<Object> place = Object::Create("Simple", Object::Create("Holder"));
  // Switched off while the component gets its parts, so that it does not start before they are in
  // place. It borrows them from the real title and then stands in its stead.
  place->SetActive(false);
  const auto simple = place->Add<PopUpTitleMoveSkipCheck>();
  simple->VideoRawImage = title->VideoRawImage;
  simple->menuMove = title->menuMove;
  simple->userIDText = title->userIDText;
  simple->titleMenuButton = title->titleMenuButton;
  place->SetActive(true);
  visit.WaitFor("the film", {anyone, [&] { return bool(title->VideoRawImage->texture); }});
  simple->Login();
  visit.WaitForScene("MyRoomScene");
  EXPECT_NE(Prefs().Secret("passwd"), "");
}

TEST_F(Services, TheMenusPopupFormClearsTheCacheAfterTwoQuestions) {
  Visit visit;
  // No screen contains this form, so it is put on an empty object and called directly.
  Object::Create("Form")->Add<MenuTopPopupPanel>()->CacheClear();
  visit.Wait(1);  // it springs open, and its button moves from under a finger
  visit.Tap("CacheClearConfirmation(Clone)/OkBtn");
  visit.Tap("CacheClearCompletion(Clone)/OkBtn");
  // Still there right after the second answer, which shows that its absence three seconds later is
  // the work of the clearing.
  EXPECT_TRUE(Prefs().Has("PRELOADED"));
  visit.Wait(3);
  EXPECT_FALSE(Prefs().Has("PRELOADED"));
}

TEST_F(Services, CancellingTheOptionsBringsTheMusicBack) {
  Visit visit;
  visit.Tap("Group/Menu");
  visit.Tap("Buttons/OptionBtn");
  visit.Wait(1);
  const Vec2 knob = finger::Middle(visit.See("Option(Clone)/Sound/BGM/Slider/Knob"));
  // Drag takes fractions of the screen, hence the division by 1280 and 720. The goal at .05 lies
  // far left of the slider, so the volume ends at 0.
  visit.Drag({knob.x / 1280, knob.y / 720}, {.05f, knob.y / 720});
  visit.Wait(1);
  EXPECT_EQ(Sound::CategoryVolume(Sound::Category::BGM), 0);
  EXPECT_EQ(*Common::Global::m_BGMVolume, 0);  // a scenario's own players follow this one
  visit.Back();
  // Checked without a wait: the volume has to be back as soon as the options are left.
  EXPECT_EQ(Sound::CategoryVolume(Sound::Category::BGM), .5f);
  EXPECT_EQ(*Common::Global::m_BGMVolume, .5f);
}

TEST_F(Services, ARefusalOnTheTransferPageIsNoDownloadError) {
  Visit visit;
  visit.Tap("Group/Menu");
  visit.WaitForScene("MenuTopScene");
  visit.Post("demo/fail", {{"path", "migration/get_google"}, {"rc", "60100"}});
  visit.Tap("TakeOverBtn");
  visit.Tap("ErrorPopup(Clone)/Window/Buttons/CancelBtn");
  // Time for a second popup to appear, if the refusal were also taken for a failed download. The
  // page itself has to stay usable.
  visit.Wait(2);
  EXPECT_FALSE(visit.Sees("ErrorPopup(Clone)"));
  EXPECT_TRUE(visit.CanTap("Code/SettingBtn"));
}

TEST_F(Services, EachRankThatIsReachedIsReportedOnce) {
  Visit visit(Begin::Advanced);
  *Log::debug = true;
  std::vector<std::string> unlocked;
  // The log's callback is tied to an object, so one is made just for listening.
  const Ref<Component> listener = Object::Create("Listener")->Add<Rect>();
  const auto note = [&](const std::string& line, bool) {
    if (line.starts_with("実績解除 [park_rank_")) unlocked.push_back(line);
  };
  Log::written.Add({listener, note});
  // The second round has nothing new to report; a repeated rank would make the list too long.
  for (int check = 0; check < 2; ++check) {
    UnityAndroidAchievement::instance().ExecuteAchievementParkRank();
    visit.Wait(.5);
  }
  ASSERT_GT(Utility::ClientAPI::GetParkRank(), 2);
  // Reports begin at rank 2, so rank 5, for example, gives four lines: 2, 3, 4 and 5. The check
  // before it makes sure that there are at least two.
  ASSERT_EQ(std::ssize(unlocked), Utility::ClientAPI::GetParkRank() - 1);
  EXPECT_EQ(unlocked.front(), "実績解除 [park_rank_2]");
}

TEST_F(Services, AnAtlasComesFromTheBundleOfItsName) {
  Visit visit;
  std::vector<Ref<Asset>> answers;
  // The unknown name gets no answer at all, not even an empty one, so two requests leave one
  // entry. Nothing is waited for: the known atlas has to arrive within the call.
  for (const char* tag : {"ProductsAtlas", "NoAtlas"})
    RebindAtlas::Instance()->AtlasRequested(tag, {anyone, [&](Ref<Asset> atlas) { answers.push_back(atlas); }});
  ASSERT_EQ(answers.size(), 1u);
  EXPECT_TRUE(answers[0]);
}
