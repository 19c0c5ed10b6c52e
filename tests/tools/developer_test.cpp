/*
 * Checks who may reach the developer tools, and then the tools themselves: granting items, the log
 * window, the puzzle, sound, canned replies and the scenario editor. Tests of the fixture drive
 * scenes through a Visit and become a developer only by calling Open. The server tests start a
 * LocalServer on a folder of their own, and the script tests work on text alone.
 */
#include <gtest/gtest.h>

#include "app/app_scene_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "scenario/script/adv_scenario_analyzer.h"
#include "tools/debug_park_event_data.h"
#include "tools/finger.h"
#include "tools/menu/overlays.h"
#include "tools/scenario_editor/scenario_editor.h"
#include "tools/scenario_editor/scenario_editor_top.h"
#include "tools/trials/puzzle.h"
#include "tools/visit.h"

namespace {
class Developer : public testing::Test {
 protected:
  Developer() { Screen::Open({1280, 720}, true); }

  void Open(const std::string& scene) {
    // Has to come before the change of scene: without it a tool scene ends at the title, as the
    // first test shows.
    Config::Set("developer", "1");
    AppSceneManager::ChangeScene(scene);
    visit.WaitForScene(scene);
  }

  // Start and end are the same point, so the finger rests near the lower edge for the whole time.
  void Press(double seconds) { visit.Drag({.5f, .98f}, {.5f, .98f}, seconds); }

  void DragBetween(const std::string& from, const std::string& to) {
    auto place = [&](const std::string& name) {
      const Vec2 at = finger::Middle(visit.See(name));
      // Middle gives screen units and Drag wants fractions: 640, 360 becomes .5, .5.
      return Vec2{at.x / 1280, at.y / 720};
    };
    visit.Drag(place(from), place(to));
  }

  Visit visit;
};
}  // namespace

TEST_F(Developer, APlayerNeverGetsThere) {
  // Longer than the 4 seconds that open the menu for a developer, so it is not the length that
  // fails here.
  Press(5);
  EXPECT_EQ(Scenes::Active(), "MyRoomScene");
  AppSceneManager::ChangeScene("DebugAddItem");
  visit.WaitForScene("TitleScene");
}

TEST_F(Developer, OnlyAWholeLongPressOpensTheMenu) {
  Open("MenuTopScene");
  // Two presses of 3 seconds must not add up to a long one.
  Press(3);
  Press(3);
  EXPECT_EQ(Scenes::Active(), "MenuTopScene");
  Press(4);
  visit.WaitForScene("SystemMenuScene");
}

TEST(DeveloperServer, RefusesTheToolsUnlessItIsToldToTakeThem) {
  for (const bool developer : {false, true}) {
    const std::string folder = testing::TempDir() + NewId();
    // The bool serves as a count, giving no option or one. The server sits in an optional so that
    // it can be stopped before its folder is removed.
    std::optional<LocalServer> server(std::in_place, folder + "/players.db",
                                      std::vector<std::string>(developer, "--developer"));
    auto status = [&](const char* path) {
      Transfer transfer = Http::Send({.url = server->Url() + path, .form = {{"unit_id", "1"}, {"data", ""}}});
      Http::Settle();
      return transfer.Status();
    };
    EXPECT_EQ(status("/debug/recieve"), developer ? 200 : 404);
    EXPECT_EQ(status("/battle/update"), developer ? 200 : 404);
    // Being a developer does not open the demo paths, so this one is refused in both rounds.
    EXPECT_EQ(status("/demo/clock"), 404);
    server.reset();
    RemoveFile(folder);
  }
}

TEST(DeveloperServer, KeepsAnEditedMotionBeyondItsRun) {
  const std::string folder = testing::TempDir() + NewId();
  auto post = [&](const char* path, Pairs form) {
    // Every post starts a server and ends it again, so the last one finds the motion only if it
    // was kept in the folder.
    LocalServer server(folder + "/players.db", {"--developer"});
    Transfer transfer = Http::Send({.url = server.Url() + path, .form = std::move(form)});
    Http::Settle();
    const std::string body(transfer.Body());
    // Takes both packed and plain answers: what does not unpack is returned as it came.
    return Gunzip(body).value_or(body);
  };
  // An id that is not a plain number is refused, with 400 in the text of the answer.
  EXPECT_TRUE(post("/battle/update", {{"unit_id", "../1"}, {"data", "x"}}).find("400") != std::string::npos);
  post("/battle/update", {{"unit_id", "201"}, {"data", "RWRpdGVk"}});
  EXPECT_TRUE(post("/db/master_data", {{"table_list_csv", "serial_data"}}).find("RWRpdGVk") != std::string::npos);
  RemoveFile(folder);
}

TEST_F(Developer, TheGrantSendsTheTypedIdAndKeepsTheLastGoodAmount) {
  Open("DebugAddItem");
  visit.See("Form/Kind")->Get<DropDown>()->Choose(2);
  visit.Wait(.1);
  visit.Tap("Form/Id");
  // Empties the field of what it was filled with, up to ten characters.
  for (int i = 0; i < 10; ++i) finger::Key(SDLK_BACKSPACE);
  visit.Type("4401");
  visit.Tap("Form/Amount");
  visit.Type("7");
  // Makes the amount unreadable, so the 7 typed before it is what must be sent.
  visit.Type("x");
  auto coins = [] {
    const auto* row = OwnRow<DB::UserItem>([](auto& item) { return item.item_id == 4401; });
    return row ? row->amount : 0;
  };
  const auto before = coins();
  visit.Tap("SendBtn");
  visit.Wait(1);
  EXPECT_EQ(coins(), before + 7);
}

TEST_F(Developer, TheLogWindowKeepsTheLastLinesAndCanBeMovedAndFolded) {
  Open("SystemMenuScene");
  const auto window = Find<DebugLogWindow>();
  for (int line = 1; line <= 202; ++line) Log::Debug(std::to_string(line));
  // Of 202 lines the first has been dropped, which leaves 201, from 2 to 202.
  EXPECT_EQ(window->text.front(), "2\n");
  const Vec2 before = window->Get<Rect>()->pos;
  DragBetween("LogWindow/Title", "Trials/TestScene1");
  EXPECT_LT(window->Get<Rect>()->pos.x, before.x - 100);
  visit.Tap("LogWindow/Btn");
  EXPECT_EQ(window->Get<Rect>()->size, (Vec2{100, 50}));
}

TEST_F(Developer, ThePuzzleClearsRowsAndDiagonalsButNoColumns) {
  Open("PuzzleScene");
  auto replacedBy = [&](const char* from, const char* to) {
    // A copy of the grid, so the references to removed icons remain and turn empty, which is what
    // gets counted below.
    const auto before = *PZ::PZ::rows;
    // Sets the whole board anew for each call: every icon is of kind 1 except 1_0, which is of
    // kind 2.
    for (auto& row : before)
      for (auto& icon : row) icon->no = icon->x == 1 && icon->y == 0 ? 2 : 1;
    DragBetween(from, to);
    int gone = 0;
    for (auto& row : before) gone += int(std::ranges::count_if(row, [](auto& icon) { return !icon; }));
    return gone;
  };
  // Names are x_y. Three alike along row 1 go; the next drag crosses the odd icon, the third runs
  // down a column and the fourth takes in four icons, and none of these clears anything. The
  // diagonal removes 8, more than the three icons it passes.
  EXPECT_EQ(replacedBy("2_1", "0_1"), 3);
  EXPECT_EQ(replacedBy("0_0", "2_0"), 0);
  EXPECT_EQ(replacedBy("0_1", "0_3"), 0);
  EXPECT_EQ(replacedBy("0_1", "3_1"), 0);
  EXPECT_EQ(replacedBy("0_0", "2_2"), 8);
}

TEST_F(Developer, ATunePlaysAfterItsSteps) {
  Open("CriTestScene");
  Sound::Meter(true);
  // Play Sound comes first as well, when nothing is loaded yet: that must not spoil the steps
  // after it.
  for (const char* step : {"Play Sound", "Download AssetBundle", "Copy AssetBundle", "Create Player", "Load ACB",
                           "Set Player", "Play Sound"})
    visit.Tap(step);
  visit.Wait(1);
  EXPECT_GT(Sound::Peak(Sound::Category::BGM, 0), 0);
  EXPECT_TRUE(ReadFile(Paths::Cache() + "/BGM_Battle.awb"));
}

TEST_F(Developer, ACannedReplyGoesIntoTheDataStore) {
  // The value of DL is itself JSON inside a string, so it takes a second parse to reach the item
  // to delete.
  DebugParkEventData::Entity()._eventChargeApiResponse = R"({"DL":"{\"item\":[\"1201\"]}"})";
  bool done = false;
  Find<Camera>()->StartTask(DebugParkEventData::ParseEventChargeApiResponse({anyone, [&] { done = true; }}));
  visit.Wait(.2);
  EXPECT_TRUE(done);
  EXPECT_FALSE(TableManager<DB::Item>::Get(1201));
}

TEST_F(Developer, TheEditorSavesTheCommandThatWasAdded) {
  Open("ScenarioEditorTopScene");
  visit.Tap("Source/Local");  // the server's list
  // The list must have arrived before the test puts its own script in place of a chosen one.
  visit.WaitToSee("Opening_01");
  Find<ScenarioEditorTop>()->SetSelectScenarioData({"Short", "<A>\n<B>\n<A>\n【コメット】\nやあ\n\n"});
  visit.Tap("EditBtn");
  visit.Tap("WAIT/Fields/Field(Clone)");
  visit.Type("30");
  visit.Tap("WAIT/AddBtn");
  // Takes away the first of the two <A> and leaves the second, after which the new WAIT stands.
  ScenarioEditor::instance()->RemoveCmd("<A>");
  visit.Tap("SaveBtn");
  EXPECT_EQ(ReadFile(ScenarioEditorTop::OwnFolder() + "/ScenarioAfter.txt"),
            "<B>\n<A>\n<WAIT,30>\n【コメット】\nやあ\n\n\n");
}

TEST(ScriptEntries, NoTextIsLost) {
  // A blank line ends an entry, and text without a speaker still makes one. The carriage return
  // goes, and so does the whole last line with its // note, so there is no fourth entry.
  const auto entries = ReadEntries("はじめに\n\n【コメット】\r\nひとつめ\n<A>\n\nふたつめ\n\n消える // メモ\n");
  ASSERT_EQ(entries.size(), 3u);
  EXPECT_EQ(entries[0].Message, "はじめに\n");
  EXPECT_EQ(entries[1].Actor + entries[1].Message, "【コメット】ひとつめ\n<A>\n");
  EXPECT_EQ(entries[2].Actor + entries[2].Message, "ふたつめ\n");
}

TEST(ScriptEntries, EveryScriptOfTheWorldPlaysAsBeforeAfterASave) {
  // Writes out what the player of a script would be given, one line per command, so that scripts
  // are compared by effect and not by their exact text.
  auto records = [](const std::string& script) {
    const Ref<AdvEngine::AdvScenarioAnalyzer> reader = new AdvEngine::AdvScenarioAnalyzer;
    reader->SetData(200, script);
    std::string all;
    for (auto record = reader->ReadScenarioCommand(); record.m_commond != AdvEngine::COMMAND::SCENARIO_END;
         record = reader->ReadScenarioCommand()) {
      all += ToText(record.m_commond);
      if (record.m_commond == AdvEngine::COMMAND::PAUSE) all += record.m_senderName;
      for (const std::string& text : record.m_textList) all += "|" + text;
      all += "\n";
    }
    Destroy(*reader);
    return all;
  };
  const std::string folder = "demo/assets/adv_script/";
  // Guards against a loop over no files, which would pass without comparing anything. The path
  // depends on the working directory.
  ASSERT_GT(ListFiles(folder).size(), 60u);
  for (const std::string& file : ListFiles(folder)) {
    const std::string script = ReadFile(folder + file).value_or("");
    EXPECT_EQ(records(WriteEntries(ReadEntries(script))), records(script)) << file;
  }
}
