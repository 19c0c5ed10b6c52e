#include <gtest/gtest.h>
#include "engine/data.h"
using namespace engine;

ENUM(Weather, Sun, Rain = 4)

struct Prize {
  std::int64_t id = 0;
  std::int32_t num = 7;
  FIELDS(id, num)
};

struct Everything {
  bool flag = true;
  std::int32_t small = 1;
  std::uint32_t positive = 1;
  std::int64_t large = 1;
  float real = 1;
  double exact = 1;
  std::string text = "old";
  DateTime date = DateTime::Of(2000, 1, 1);
  Weather weather = Weather::Sun;
  Prize prize;
  std::vector<Prize> prizes;
  std::vector<std::string> words;
  std::vector<std::int32_t> numbers;
  std::optional<std::int32_t> perhaps;
  FIELDS(flag, small, positive, large, real, exact, text, date, weather, prize, prizes, words, numbers, perhaps)
};
REGISTER(Prize, void)
REGISTER(Everything, void)

TEST(Json, ARecordComesBackAsItWasWritten) {
  Everything e;
  e.flag = false;
  e.small = -5;
  e.positive = 4294967295u;
  e.large = -9007199254740993;
  e.real = 0.1f;
  e.exact = 1.0 / 3;
  e.text = "\"a\\b\"\n\t桜";
  e.date = DateTime::Of(2019, 4, 1, 15, 0, 7);
  e.weather = Weather::Rain;
  e.prize = {3, 4};
  e.prizes = {{1, 2}, {3, 4}};
  e.words = {"", "x"};
  e.numbers = {1, -2};
  e.perhaps = 0;
  const std::string text = Json::Write(e);
  EXPECT_EQ(text,
            "{\"flag\":false,\"small\":-5,\"positive\":4294967295,\"large\":-9007199254740993,\"real\":0.1,\"exact\":0."
            "3333333333333333,\"text\":"
            "\"\\\"a\\\\b\\\"\\n\\u0009桜\","
            "\"date\":\"2019-04-01 "
            "15:00:07\",\"weather\":4,\"prize\":{\"id\":3,\"num\":4},\"prizes\":[{\"id\":1,\"num\":2},{\"id\":3,"
            "\"num\":4}],\"words\":[\"\",\"x\"],\"numbers\":"
            "[1,-2],\"perhaps\":0}");
  auto back = Json::Read<Everything>(text);
  ASSERT_TRUE(back);
  EXPECT_EQ(Json::Write(*back), text);
  EXPECT_EQ(Json::Write(Everything{}).find("perhaps"), std::string::npos);
}

TEST(Json, AFieldTakesWhateverTheServerSendsForIt) {
  struct Case {
    const char *json, *field, *result;
  };

  for (auto& c : std::initializer_list<Case>{{"null", "small", "0"},
                                             {"2.5", "small", "2"},
                                             {"3.5", "small", "4"},
                                             {"\"42\"", "small", "42"},
                                             {"\"x\"", "small", "0"},
                                             {"9999999999", "small", "2147483647"},
                                             {"true", "small", "1"},
                                             {"\"100000000003\"", "large", "100000000003"},
                                             {"1e300", "large", "9223372036854775807"},
                                             {"-1", "positive", "0"},
                                             {"null", "flag", "false"},
                                             {"\"0\"", "flag", "false"},
                                             {"\"1\"", "flag", "true"},
                                             {"0", "flag", "false"},
                                             {"\"4\"", "weather", "4"},
                                             {"null", "weather", "0"},
                                             {"\"0.5\"", "real", "0.5"},
                                             {"null", "real", "0"},
                                             {"3", "real", "3"},
                                             {"null", "text", "\"\""},
                                             {"12", "text", "\"12\""},
                                             {"0.25", "text", "\"0.25\""},
                                             {"{\"a\":1}", "text", "\"{\\\"a\\\":1}\""},
                                             {"\"2019/04/01\"", "date", "\"2019-04-01 00:00:00\""},
                                             {"null", "date", "\"\""},
                                             {"5", "date", "\"\""},
                                             {"\"soon\"", "date", "\"\""},
                                             {"\"2019-02-29 15:00:00\"", "date", "\"\""},
                                             {"null", "prize", "{\"id\":0,\"num\":7}"},
                                             {"{\"num\":1}", "prize", "{\"id\":0,\"num\":1}"},
                                             {"null", "numbers", "[]"},
                                             {"\"[1,2]\"", "numbers", "[1,2]"},
                                             {"\"[{\\\\\\\"id\\\\\\\":5}]\"", "prizes", "[{\"id\":5,\"num\":7}]"},
                                             {"\"3\"", "perhaps", "3"}}) {
    auto e = Json::Read<Everything>("{\"unknown\":[{}],\"" + std::string(c.field) + "\":" + c.json + "}");
    ASSERT_TRUE(e) << c.json;
    EXPECT_NE(Json::Write(*e).find("\"" + std::string(c.field) + "\":" + c.result), std::string::npos)
        << c.field << " from " << c.json << ": " << Json::Write(*e);
  }
}

TEST(Json, WhatIsNoJsonReadsAsNone) {
  for (auto text : {"", "{", "[]", "3", "{\"id\":}", "{\"id\":1} x", "\xff\xfe", "{\"id\":\"\xff\"}", "nul"})
    EXPECT_FALSE(Json::Read<Prize>(text)) << text;
  EXPECT_TRUE(Json::ReadList<Prize>("{}").empty());
  EXPECT_FALSE(Json::Parse(std::string(5000, '[')));
  Prize p{1, 2};
  EXPECT_TRUE(Json::Into(p, "{\"num\":9}"));
  EXPECT_EQ(p.id * 10 + p.num, 19);
  // Such a text must not make the whole save unreadable.
  Everything e;
  e.text = "cut \xe6\xa1";
  EXPECT_EQ(Json::Read<Everything>(Json::Write(e))->text, "cut \uFFFD");
}

TEST(Json, QuotesWithABackslashInFrontAreAcceptedEverywhere) {
  auto v = Json::Parse(R"({\"drop\":[{\"num\":3,\"note\":\"a\nb\"}]})");
  ASSERT_TRUE(v);
  EXPECT_EQ(v->At("drop")[0].At("num").Integer(), 3);
  EXPECT_EQ(v->At("drop")[0].At("note").Text(), "a\nb");
  EXPECT_EQ(Json::ReadList<Prize>(R"([{\"id\":1},{\"id\":2}])").size(), 2u);
}

TEST(Json, AValueReadsAsTheDefaultWhereNothingFits) {
  auto v = *Json::Parse(R"({"b":1,"a":[1.5,"7",null,{"x":true}],"big":18446744073709551615})");
  EXPECT_EQ(v.Members()[0].first + v.Members()[1].first, "ba");
  EXPECT_EQ(v.At("a")[0].Text() + v.At("a")[1].Text() + v.At("a")[2].Text() + v.At("b").Text(), "1.571");
  EXPECT_EQ(v.At("a")[1].Integer(), 7);
  EXPECT_TRUE(v.At("a")[3].At("x").Flag());
  EXPECT_EQ(v.At("a").At("x")[4].At("y").Integer(5), 5);
  EXPECT_EQ(v.At("b").Items().size() + v.At("b").Members().size(), 0u);
  std::string large = "{";
  for (int i = 0; i < 100; ++i) large += "\"" + std::to_string(i) + "\":" + std::to_string(i) + (i < 99 ? "," : "}");
  const Json::Value copy = *Json::Parse(large);
  v = copy;
  EXPECT_EQ(v.At("77").Integer(), 77);
  EXPECT_TRUE(v.At("100").Null());
}
