/*
 * Checks web pages at two levels: Page alone, which lays out HTML and answers for its height and
 * links, and WebView, which loads pages from a small local server and is worked by a simulated
 * finger. The server notes each request with its Session header, and a link that begins with app:
 * arrives as a message, so the tests read what happened from these two records. Loading and
 * touching take effect over several frames, which is why steps are run in between.
 */
#include "engine/media/page.h"
#include <gtest/gtest.h>
#include <cstdlib>
#include "engine/data.h"
#include "engine/media.h"
#include "engine/ui.h"
#include "support/frames.h"
#include "support/http_server.h"
#include "tools/finger.h"
using namespace engine;

TEST(Page, JoinsAddresses) {
  const std::string base = "http://h:80/web/news?id=1#x";
  // A path replaces the last part of the base along with its query and fragment, a query replaces
  // the query, and a fragment keeps both. In the last case the http: stands behind a question mark
  // and does not make the address a whole one.
  for (auto& [reference, whole] :
       std::vector<std::pair<std::string, std::string>>{{"term", "http://h:80/web/term"},
                                                        {"/a/b", "http://h:80/a/b"},
                                                        {"?id=2", "http://h:80/web/news?id=2"},
                                                        {"#y", "http://h:80/web/news?id=1#y"},
                                                        {"//other/c", "http://other/c"},
                                                        {"https://other", "https://other"},
                                                        {"app:close", "app:close"},
                                                        {"go?to=http://x", "http://h:80/web/go?to=http://x"}})
    EXPECT_EQ(JoinUrl(base, reference), whole);
  EXPECT_EQ(JoinUrl("http://h", "a"), "http://h/a");
}

TEST(Page, BreaksJapaneseLinesAndFindsLinks) {
  std::string kana;
  // 160 letters without a single space, so lines can break only between letters.
  for (int i = 0; i < 40; ++i) kana += "ひらがな";
  const Page one("<p>ひらがな</p>", "http://h/"), many("<p>" + kana + "。</p>", "http://h/");
  EXPECT_GT(many.Height(), one.Height() + 60);  // it does not run out of the page
  Page linked("<a href='news?id=1'><div style='height:100px'>here</div></a>", "http://h/web/list");
  EXPECT_EQ(linked.LinkAt({50, 60}), "http://h/web/news?id=1");
  EXPECT_EQ(linked.LinkAt({50, 400}), "");
}

TEST(Page, WhatWouldTakeForEverToLayOutIsRefused) {
  const auto nested = [](const std::string& tag, int times) {
    std::string html;
    while (times-- > 0) html += tag;
    return html + "text";
  };
  const std::string table = "<table><tr><td>", box = "<div style='display:table'>";
  EXPECT_TRUE(Page(nested(table, 3), "").Good());
  // The second one is a table by its style alone, so looking for table tags would not be enough.
  // The elements are left open, which nests each in the one before.
  for (const std::string& html : {nested(table, 26), nested(box, 26), nested("<div>", 100), nested("<b>", 300000)})
    EXPECT_FALSE(Page(html, "").Good()) << html.substr(0, 30);
}

// Drawings of 1 × 4000 and 1 × 5000 pixels.
constexpr const char* kHighPng =
    "iVBORw0KGgoAAAANSUhEUgAAAAEAAA+gAQAAAAATZkuGAAAAHElEQVR42u3BAQEAAACAkP6v7ggKAAAAAAAAABgfQAABJj3HiQAAAABJRU5ErkJg"
    "gg==";
constexpr const char* kTooHighPng =
    "iVBORw0KGgoAAAANSUhEUgAAAAEAABOIAQAAAABY5zpnAAAAIUlEQVR42u3BAQ0AAADCoPdPbQ43oAAAAAAAAAAAAODfACcQAAEo8pRCAAAAAElF"
    "TkSuQmCC";

TEST(Page, APictureThatIsTooLargeByItselfIsLeftOut) {
  for (const auto& [png, isShown] : {std::pair{kHighPng, true}, {kTooHighPng, false}}) {
    Page page("<img src='a.png'>", "http://h/");
    for (const std::string& address : page.WantedPictures()) page.GivePicture(address, *Unbase64(png));
    // The picture alone would make the page thousands of pixels high, so the height tells whether
    // it was taken.
    EXPECT_EQ(page.Height() > 1000, isShown);
  }
}

// A server of pages and a view of the whole screen, 960 x 720: two pixels to each of the page's.
class Pages : public testing::Test {
 protected:
  Pages() {
    server.http.Get("/.*", [this](const httplib::Request& request, httplib::Response& reply) {
      // Requests are answered on a thread of the server, while the test reads the same list.
      std::lock_guard lock(mutex);
      asked.push_back(request.path + (request.has_header("Session") ? " " + request.get_header_value("Session") : ""));
      if (auto page = pages.find(request.path); page != pages.end())
        reply.set_content(page->second, "text/html");
      else
        reply.status = 404;
    });
    host = server.Start();
    Screen::Open({960, 720}, true);
    Screen::Resize({960, 720});
    view = Object::Create("WebView")->Add<WebView>();
    view->SetHeader("Session", "abc");
    view->SetVisible(true);
    view->message.Add({anyone, [this](const std::string& text) { told += text; }});
  }

  ~Pages() override { Loop::Reset(); }

  // Returns the requests since the list was last emptied and empties it. What a tap asked for
  // earlier therefore stands before the page opened here.
  std::vector<std::string> Open(const std::string& path) {
    view->Load(host + path);
    StepFrames(5);
    std::lock_guard lock(mutex);
    return std::exchange(asked, {});
  }

  std::mutex mutex;
  std::map<std::string, std::string> pages;
  std::vector<std::string> asked;
  std::string host, told;
  Ref<WebView> view;
  // Declared last and so destroyed first: its handler uses the mutex and the lists above, which
  // must still exist until it has stopped.
  TestServer server;
};

TEST_F(Pages, FollowTheirLinksAndKeepTheHeaderAtHome) {
  const auto link = [](const std::string& to) {
    // The link fills the upper 600 pixels of the screen, as 300 of the page's are doubled, and a
    // tap at height 600 hits it 60 below the top.
    return "<body style='margin:0;padding:0'><a href='" + to + "'><div style='height:300px'>link</div></a>";
  };
  pages = {{"/first", link("second")},
           {"/second", link("app:close") + "<img src='picture.png'><img src='http://127.0.0.1:1/other.png'>"}};
  EXPECT_EQ(Open("/first"), std::vector<std::string>{"/first abc"});
  finger::Tap({300, 600});
  StepFrames(5);
  EXPECT_EQ(Open("/none"), (std::vector<std::string>{"/second abc", "/picture.png abc", "/none abc"}));
  // Now the server has an answer, so a second request can succeed and bring a link to close.
  pages["/none"] = link("app:close");
  // The page that tells of the failure asks again.
  for (float y = 700; y > 400 && asked.empty(); y -= 8) finger::Tap({480, y}), StepFrames(2);
  EXPECT_EQ(asked, std::vector<std::string>{"/none abc"});
  StepFrames(2);
  finger::Tap({300, 600});
  EXPECT_EQ(told, "close");
}

TEST_F(Pages, AreDraggedAndALaterOneWins) {
  pages = {{"/long",
            "<body style='margin:0;padding:0'><div style='height:400px'>top</div><a href='app:below'><div "
            "style='height:900px'>link</div></a>"},
           {"/empty", ""}};
  view->Load(host + "/empty");
  // Starts while the empty page is still on its way; the answer to the first must not replace this
  // one.
  Open("/long");
  finger::Tap({300, 600});
  EXPECT_EQ(told, "");  // nothing to follow up there
  finger::Press({300, 100});
  for (float y = 200; y <= 700; y += 100) finger::Move({300, y});
  finger::Release({300, 700});
  EXPECT_EQ(told, "");  // no tap
  // The finger moved the page by 600 / 2 = 300. The tap lands 60 below the top, at 360, still
  // within the first 400, so the link is reached only if the page has slid at least 40 further.
  StepFrames(120);      // glides on
  finger::Tap({300, 600});
  EXPECT_EQ(told, "below");
}
