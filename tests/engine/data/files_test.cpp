#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <csignal>
#include <cstdlib>
#include "engine/data.h"
#include "support/folder_test.h"
using namespace engine;

struct Wave {
  std::int32_t hp = 0;
  FIELDS(hp)
};

struct BattleSave {
  std::string name;
  std::vector<Wave> waves;
  FIELDS(name, waves)
};

struct OtherSave {
  std::string name;
  std::vector<Wave> waves;
  FIELDS(name, waves)
};
REGISTER(Wave, void)
REGISTER(BattleSave, void)
REGISTER(OtherSave, void)

class Files : public FolderTest {
 protected:
  static int Mode(const std::string& path) {
    struct stat s;
    return stat(path.c_str(), &s) ? 0 : int(s.st_mode & 0777);
  }
};

TEST_F(Files, AFailedWriteLeavesTheOldFile) {
  const std::string path = folder + "/new/folder/file";
  ASSERT_TRUE(WriteFile(path, "old", FileAccess::Private));
  EXPECT_EQ(Mode(path), 0600);
  // As good as a full disk.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit full{1000, RLIM_INFINITY}, free{RLIM_INFINITY, RLIM_INFINITY};
  setrlimit(RLIMIT_FSIZE, &full);
  EXPECT_FALSE(WriteFile(path, std::string(5000, 'x')));
  setrlimit(RLIMIT_FSIZE, &free);
  EXPECT_EQ(ReadFile(path), "old");
  EXPECT_TRUE(AppendFile(path, "er"));
  EXPECT_EQ(ReadFile(path), "older");
  EXPECT_EQ(ListFiles(folder + "/new/folder"), std::vector<std::string>{"file"});
  EXPECT_TRUE(RemoveFile(folder + "/new"));
  EXPECT_FALSE(RemoveFile(path));
  EXPECT_FALSE(ReadFile(path));
  EXPECT_FALSE(ReadFile(folder));
}

TEST_F(Files, OnlyPlainNamesBecomeFiles) {
  EXPECT_TRUE(PlainName("bgm_01.acb"));
  for (std::string_view bad : {"", ".", "..", ".hidden", "a/b", "a\\b", "../x"}) EXPECT_FALSE(PlainName(bad)) << bad;
}

TEST_F(Files, ASaveThatDoesNotFitCountsAsAbsent) {
  const std::string path = folder + "/save";
  const BattleSave save{"boss", {{3}, {4}}};
  ASSERT_TRUE(SaveRecord(path, save));
  EXPECT_EQ(Mode(path), 0600);
  auto back = LoadRecord<BattleSave>(path);
  ASSERT_TRUE(back);
  EXPECT_EQ(back->waves[1].hp, 4);
  EXPECT_FALSE(LoadRecord<OtherSave>(path));
  EXPECT_FALSE(ReadFile(path));  // and is gone
  std::string bytes = Seal(save);
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    std::string changed = bytes;
    changed[i] ^= 1;
    auto v = Unseal<BattleSave>(changed);
    EXPECT_FALSE(v) << i;
  }
}

TEST_F(Files, PreferencesSurviveARestartAndKeepTheirSecrets) {
  Prefs().Set("user_id", "100000003");
  Prefs().Set("deck", 2);
  Prefs().SetSecret("passwd", "sesame");
  Prefs().Set("gone", 1);
  Prefs().Remove("gone");
  EXPECT_FALSE(ReadFile(Paths::Data() + "/preferences.json"));
  ASSERT_TRUE(Prefs().Save());
  EXPECT_EQ(Mode(Paths::Data() + "/preferences.json") | Mode(Paths::Data() + "/preferences.key"), 0600);
  Loop::Reset();
  EXPECT_EQ(Prefs().Text("user_id") + "/" + std::to_string(Prefs().Integer("deck")) + "/" + Prefs().Secret("passwd"),
            "100000003/2/sesame");
  EXPECT_EQ(Prefs().Text("gone", "no"), "no");
  auto text = *ReadFile(Paths::Data() + "/preferences.json");
  EXPECT_EQ(text.find("sesame"), text.npos);
  Prefs().Set("other", Prefs().Text("passwd"));
  EXPECT_EQ(Prefs().Secret("other"), "");  // bound to its key
  Paths::Use(folder + "/second");
  EXPECT_FALSE(Prefs().Has("user_id"));
  for (const char* text : {"{ broken", "broken again"}) {
    WriteFile(Paths::Data() + "/preferences.json", text);
    Loop::Reset();
    EXPECT_FALSE(Prefs().Has("user_id"));
  }
  EXPECT_EQ(ReadFile(Paths::Data() + "/preferences.damaged"), "{ broken");
  EXPECT_EQ(ReadFile(Paths::Data() + "/preferences.damaged2"), "broken again");
}

TEST_F(Files, PreferencesEditedByHandKeepTheAccount) {
  WriteFile(Paths::Data() + "/preferences.json",
            R"({"note": null, "user_id": 7, "old": [1], "deck": "2", "more": {}})");
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Prefs().Text("user_id"), "7");
    EXPECT_EQ(Prefs().Integer("deck"), 2);
    EXPECT_FALSE(Prefs().Has("note"));
    Prefs().Set("start", start);
    ASSERT_TRUE(Prefs().Save());
    Loop::Reset();
  }
}

TEST_F(Files, TheNearestSettingWins) {
  EXPECT_EQ(Config::Text("store", "none"), "none");
  WriteFile(Paths::Data() + "/funfair.conf", "# shop\nstore = from file \r\n");
  EXPECT_EQ(Config::Text("store"), "from file");
  setenv("FUNFAIR_STORE", "from environment", 1);
  EXPECT_EQ(Config::Text("store"), "from environment");
  Config::Set("store", "");
  EXPECT_EQ(Config::Text("store", "none"), "");
  unsetenv("FUNFAIR_STORE");
}
