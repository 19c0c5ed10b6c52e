#include <gtest/gtest.h>
#include "engine/data.h"
using namespace engine;

// The published examples.
TEST(Bytes, KnownDigests) {
  EXPECT_EQ(Hex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  EXPECT_EQ(Hex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Hex(HmacSha256("Jefe", "what do ya want for nothing?")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
  EXPECT_EQ(Crc32("6789", Crc32("12345")), 0xCBF43926u);
  auto key = std::string("\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c");
  EXPECT_EQ(Hex(*AesEncrypt(key, std::string("\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a")))
                .substr(0, 32),
            "3ad77bb40d7a3660a89ecaf32466ef97");
  EXPECT_EQ(*AesDecrypt(key, *AesEncrypt(key, "")), "");
  EXPECT_FALSE(AesDecrypt(key, "15 bytes of text"));
  EXPECT_FALSE(AesEncrypt("short", "x"));
}

TEST(Bytes, PackedRepliesReadWithAndWithoutTheirHead) {
  std::string text;
  for (int i = 0; i < 20000; ++i) text += std::to_string(i * i);
  const std::string packed = Gzip(text);
  EXPECT_EQ(Gunzip(packed), text);
  EXPECT_EQ(Gunzip(packed.substr(8)), text);
  EXPECT_EQ(Gunzip(Gzip("")), "");
  EXPECT_FALSE(Gunzip(packed.substr(0, packed.size() - 3)));
  std::string damaged = packed;
  damaged[damaged.size() / 2] ^= 4;
  EXPECT_FALSE(Gunzip(damaged));
  for (auto bad : {"", "x", "{}", "\x1f\x8b"}) EXPECT_FALSE(Gunzip(bad));
  EXPECT_FALSE(Gunzip(Gzip(std::string(65 << 20, 'x')))) << "a few packed bytes may not fill the memory";
}

TEST(Bytes, Base64) {
  for (auto& [plain, coded] :
       Pairs{{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {std::string("\0\xff", 2), "AP8="}}) {
    EXPECT_EQ(Base64(plain), coded);
    EXPECT_EQ(Unbase64(coded), plain);
  }
  for (auto bad : {"Zg", "Zg=", "Zg= ", "Z===", "====", "Zm9v\n", "Zg==Zg==", "Zm-_"})
    EXPECT_FALSE(Unbase64(bad)) << bad;
}

TEST(Texts, CountInTheGamesCharacters) {
  const std::string text = "a桜😀b";  // 1 + 1 + 2 + 1
  EXPECT_EQ(Utf16Length(text), 5);
  EXPECT_EQ(PartUtf16(text, 1), "桜😀b");
  EXPECT_EQ(PartUtf16(text, 0, 3), "a桜");  // never half a character
  EXPECT_EQ(PartUtf16(text, 3, 2), "b");
  EXPECT_EQ(PartUtf16(text, 9) + PartUtf16(text, -3, 1), "a");
  EXPECT_EQ(FindUtf16(text, "b"), 4);
  EXPECT_EQ(FindUtf16(text, "a", 1), -1);
  EXPECT_EQ(CleanUtf8("a\xe6\xa1z"), "a\uFFFDz");
}

TEST(Texts, ListsInTheFormsOfTheTables) {
  using Numbers = std::vector<std::int64_t>;
  for (auto text : {"1201,3,140201001", "[1201, 3, 140201001]", ",1201,,3,140201001,", "{\\\"1201\\\":3,140201001:}",
                    "1201:3,140201001"})
    EXPECT_EQ(NumbersIn(text), (Numbers{1201, 3, 140201001})) << text;
  EXPECT_EQ(NumbersIn("[]"), Numbers{});
  EXPECT_EQ(NumbersIn("-1"), Numbers{-1});
  EXPECT_EQ(SplitText("a;;b;", ';'), (std::vector<std::string>{"a", "", "b", ""}));
  EXPECT_TRUE(SplitText("", ';').empty());
}

TEST(Texts, JapaneseOrder) {
  EXPECT_EQ(CompareJapanese("あ", "ア"), 0);
  EXPECT_EQ(CompareJapanese("ア", "ｱ"), 0);
  EXPECT_LT(CompareJapanese("か", "が"), 0);
  EXPECT_LT(CompareJapanese("が", "かさ"), 0);
  EXPECT_GT(CompareJapanese("b", "A"), 0);
}

TEST(Bytes, AReaderStopsAtTheEnd) {
  ByteReader r(
      std::string_view("\x05\x01\0\0\0\x03"
                       "abc\0\0\x80\x3f\xff\xff\xff\xff\x7f",
                       18));
  EXPECT_EQ(r.Byte(), 5);
  EXPECT_EQ(r.Int(), 1);
  EXPECT_EQ(r.Text(), "abc");
  EXPECT_EQ(r.Float(), 1.f);
  EXPECT_TRUE(r.Good());
  EXPECT_EQ(r.Text(), "");
  EXPECT_FALSE(r.Good());
  EXPECT_EQ(r.Long(), 0);
}
