// The reader of scripts, and how a message is put together.
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/core/log_watch.h"
#include "scenario/script/adv_message.h"
#include "scenario/script/script_words.h"

using namespace AdvEngine;

namespace {
class Script : public testing::Test {
 protected:
  ~Script() override { Loop::Reset(); }

  // The records up to the end, as "NAME speaker(line|line) ".
  std::string Read(const std::string& text) {
    reader->SetData(200, text);
    std::string all;
    for (ScenarioCommand record; (record = reader->ReadScenarioCommand()).m_commond != COMMAND::SCENARIO_END;) {
      // PAUSE is the record of a message, and only there is the speaker printed; without a speaker
      // it reads "PAUSE (two)".
      all +=
          std::string(ToText(record.m_commond)) + (record.m_commond == COMMAND::PAUSE ? " " + record.m_senderName : "");
      for (std::size_t i = 0; i < record.m_textList.size(); ++i) all += (i ? "|" : "(") + record.m_textList[i];
      all += record.m_textList.empty() ? " " : ") ";
    }
    return all;
  }

  AdvMessage Compose(const std::vector<std::string>& lines) { return AdvMessage::Compose(lines, *reader); }

  Ref<AdvScenarioAnalyzer> reader = new AdvScenarioAnalyzer;
};

TEST_F(Script, LinesBecomeRecords) {
  // A message under a 【】 ends at an empty line, at a line that is all comment, at the next 【】 or
  // at a command. Words on the line of the 【A】 are dropped, and empty lines before the first words
  // do not count. The speaker holds for later messages. Words that come after a closed message and
  // run straight into a command join that command's words, hence WAIT(three|1).
  const std::pair<const char*, const char*> cases[] = {
      {"<SHAKE_WH,ACTORS,3>\n<SHAKE_W,SCREEN,1>", "SHAKE_WH(ACTORS|3) SHAKE_W(SCREEN|1) "},
      {"<TRANSITION_FADE_INIT,IN,a,b>\n<TRANSITION_FADE_IN>", "TRANSITION_FADE_INIT(IN|a|b) TRANSITION_FADE_IN "},
      {"\t<CLEAR_TEXT>\r\n<PLAY_SE,a,b,>", "CLEAR_TEXT PLAY_SE(a|b|) "},
      {"【A】ignored\n\n\none // note\ntwo\n// closes it\n", "PAUSE A(one |two) "},
      {"【A】\none\n<BREAK>", "PAUSE A(one) BREAK "},
      {"【A】\none\n【】\ntwo\n\n", "PAUSE A(one) PAUSE (two) "},
      {"【A】\none\n\ntwo\n\nthree\n<WAIT,1>", "PAUSE A(one) PAUSE A(two) WAIT(three|1) "},
      {"<NO_SUCH,1>\n<WAIT,1>", "WAIT(1) "},
      {"【A】\nnever closed", ""},
  };
  for (auto [text, records] : cases) EXPECT_EQ(Read(text), records) << text;
}

TEST_F(Script, ThePreScanListsCommandsWithTheirNamesAndPassesOverTheRest) {
  reader->SetData(200, "<SETTING_LOAD_ACTOR,201,A>\n<color=#fff>text</color>\n<WAITING,1>\n<BREAK>");
  const int errors = Log::ErrorCount();
  const auto list = reader->CreateCommandList();
  ASSERT_EQ(list.size(), 2u);
  // Unlike the records of ReadScenarioCommand, those of the pre-scan carry the command's name as
  // first word, so the arguments begin at index 1.
  EXPECT_EQ(list[0].m_textList, (std::vector<std::string>{"SETTING_LOAD_ACTOR", "201", "A"}));
  EXPECT_EQ(list[1].m_commond, COMMAND::BREAK);
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
}

TEST_F(Script, StopsCountWhatThePlayerSees) {
  // Three letters stand before the first stop and two more before the second, which gives 3 and 5;
  // the line break is not counted. Commands straight after a stop form its group, while [dropped]
  // comes behind text and leaves nothing.
  const AdvMessage message = Compose({"あいう", "[PAUSE]", "[PLAY_SE,a,b]", "えお", "[dropped]", "[PAUSE] words"});
  EXPECT_EQ(message.text, "あいう<br>えお");
  EXPECT_EQ(message.stops, (std::vector{3, 5}));
  ASSERT_EQ(message.groups.size(), 1u);
  ASSERT_EQ(message.groups[0].size(), 1u);
  EXPECT_EQ(message.groups[0][0].m_commond, COMMAND::PLAY_SE);

  EXPECT_EQ(Compose({"a<color=#123456>bc</color>", "[PAUSE]"}).stops, std::vector{3});
  EXPECT_EQ(Compose({"a", "[PAUSE]", "b", "[PAUSE]"}).stops, (std::vector{1, 2}));
  // An unknown command keeps its place in the group, as SCENARIO_END.
  EXPECT_EQ(Compose({"a", "[PAUSE]", "[NO_SUCH]"}).groups[0][0].m_commond, COMMAND::SCENARIO_END);
}

TEST_F(Script, TheHeroinesNamesAreCountedAsTheyShowAndAreNoMarkup) {
  reader->HeroineLastName = "<br>森";
  reader->HeroineFirstName = "花";
  const AdvMessage message = Compose({"『霧野』『紗月』さん", "[PAUSE]", "紗月です", "[PAUSE]"});
  // Angle brackets in a name become full-width ones, so all eight letters of the first line show
  // and are counted. In a text only names in 『』 are replaced.
  EXPECT_EQ(message.text, "＜br＞森花さん<br>紗月です");
  EXPECT_EQ(message.stops[0], 8);
  EXPECT_EQ(reader->CheckHeroineName("紗月"), "花");
}

TEST_F(Script, WordsFromOutsideCannotNameFilesOrWaitForEver) {
  for (const char* name : {"", "../x", "a/b", "a.b", "a?b", "名前"}) EXPECT_FALSE(IsPlainName(name)) << name;
  EXPECT_TRUE(IsPlainName("Main_1-2"));
  for (const char* word : {"", "nan", "inf", "1x", "1e99"}) EXPECT_FALSE(ReadSeconds(word)) << word;
  // 1e9 is taken and cut down to the longest hold, while 1e99 above is refused.
  EXPECT_EQ(ReadSeconds("1e9"), kLongestHold);
}

TEST_F(Script, TheWorldUsesEveryCommand) {
  // Messages are missing from the pre-scan's list, so PAUSE is put in by hand. A new COMMAND needs
  // a script in the demo folder that uses it.
  std::set<COMMAND> used{COMMAND::PAUSE};
  for (auto& file : std::filesystem::directory_iterator(Paths::Resources() + "/../demo/assets/adv_script")) {
    reader->SetData(200, *ReadFile(file.path()));
    for (const ScenarioCommand& record : reader->CreateCommandList()) used.insert(record.m_commond);
  }
  for (COMMAND command : AllOf<COMMAND>()) EXPECT_TRUE(used.contains(command)) << ToText(command);
}
}  // namespace
