#include <gtest/gtest.h>
#include <cstdlib>
#include "engine/core/internal.h"
#include "engine/data.h"
#include "engine/motion.h"
#include "support/folder_test.h"
#include "support/http_server.h"
using namespace engine;

struct Price {
  int coins = 0;
  FIELDS(coins)
};
REGISTER(Price, void)

class Bundles : public FolderTest {
 protected:
  Bundles() {
    server.http.Get("/.*", [this](const httplib::Request& r, httplib::Response& w) {
      ++asked;
      if (r.path == "/gone")
        w.status = 404;
      else
        w.set_content(bytes, "application/zip");
    });
    url = server.Start() + "/items";
  }

  ~Bundles() override { Loop::Reset(); }

  BundleRequest Fetch(const std::string& version, std::uint32_t sum) {
    BundleRequest r(cache, url, "list/items", version, sum);
    while (!r.Poll()) Loop::Step(1 / 60.0);
    return r;
  }

  std::string OnlyFile() {
    auto all = ListFiles(Paths::Cache() + "/bundles");
    return all.size() == 1 ? Paths::Cache() + "/bundles/" + all[0] : "";
  }

  std::atomic<int> asked = 0;
  std::string url;
  std::string bytes =
      PackBundle({{"Assets/Text/Hello.txt", "hello"}, {"Assets/Text/More.bytes", std::string(100000, 'm')}});
  BundleCache cache{"bundles"};
  TestServer server;
};

TEST_F(Bundles, AreFetchedOnceAndKept) {
  EXPECT_EQ(bytes,
            PackBundle({{"Assets/Text/Hello.txt", "hello"}, {"Assets/Text/More.bytes", std::string(100000, 'm')}}));
  auto first = Fetch("1", Crc32(bytes));
  EXPECT_EQ(first.Status(), 200);
  auto bundle = first.Take();
  ASSERT_TRUE(bundle);
  auto hello = bundle->Load<TextAsset>("Assets/Text/Hello.txt");
  EXPECT_EQ(hello->text, "hello");
  EXPECT_EQ(bundle->Load<TextAsset>("Assets/Text/Hello.txt"), hello);
  EXPECT_FALSE(bundle->Load<PictureAsset>("Assets/Text/Hello.txt"));
  EXPECT_FALSE(bundle->Load<TextAsset>("Assets/Text/None.txt"));
  EXPECT_EQ(FindAsset("Assets/Text/More.bytes"), bundle->LoadAny("Assets/Text/More.bytes"));
  EXPECT_TRUE(cache.Holds("list/items", "1"));
  EXPECT_TRUE(Fetch("1", Crc32(bytes)).Take());
  EXPECT_EQ(asked, 1);

  bytes = PackBundle({{"Assets/Text/Hello.txt", "new"}});
  EXPECT_EQ(Fetch("2", 0).Take()->Load<TextAsset>("Assets/Text/Hello.txt")->text, "new");
  EXPECT_FALSE(cache.Holds("list/items", "1"));
  EXPECT_EQ(bundle->Bytes("Assets/Text/More.bytes")->size(), 100000u);  // the old one goes on while it is held
  bundle = nullptr;
  EXPECT_FALSE(hello);
  EXPECT_TRUE(cache.Clear());
  EXPECT_FALSE(cache.Holds("list/items", "2"));
}

TEST_F(Bundles, DamagedOnesAreFetchedAgainAndWrongOnesRefused) {
  Fetch("1", Crc32(bytes)).Take();
  std::string onDisk = *ReadFile(OnlyFile());
  onDisk[40] ^= 1;
  WriteFile(OnlyFile(), onDisk);
  EXPECT_TRUE(Fetch("1", Crc32(bytes)).Take());
  EXPECT_EQ(asked, 2);
  auto wrong = Fetch("2", 12345);
  EXPECT_EQ(wrong.Status(), 200);
  EXPECT_FALSE(wrong.Take());
  EXPECT_TRUE(cache.Holds("list/items", "1"));  // a wrong sum leaves the older version
  bytes = "no bundle";
  EXPECT_FALSE(Fetch("2", 0).Take());
  url = url.substr(0, url.rfind('/')) + "/gone";
  EXPECT_EQ(Fetch("3", 0).Status(), 404);
  EXPECT_FALSE(OnlyFile().empty());
}

TEST_F(Bundles, TemplatesAndRecordsGoWithTheirBundle) {
  const std::string file = folder + "/x.zip";
  WriteFile(file, PackBundle({{"A/Sign.prefab", "<object><object name=\"Board\" active=\"false\"/></object>"},
                              {"A/Price.asset", "<Price coins=\"3\"/>"},
                              {"A/Broken.prefab", "<object"}}));
  auto bundle = Bundle::Open(file);
  auto sign = bundle->Load<TemplateAsset>("A/Sign.prefab");
  auto price = bundle->Load<DataAsset>("A/Price.asset");
  EXPECT_EQ(price->As<Price>()->coins, 3);
  EXPECT_FALSE(bundle->LoadAny("A/Broken.prefab"));
  auto copy = Copy(sign->root);
  auto root = sign->root;
  bundle = nullptr;
  EXPECT_FALSE(sign);
  Loop::Step(0);
  EXPECT_FALSE(root);
  EXPECT_EQ(copy->name, "Sign(Clone)");
  EXPECT_EQ(copy->ChildCount(), 1);
}

TEST_F(Bundles, ATemplateUsesWhatOtherBundlesHold) {
  const std::string parts = folder + "/parts.zip", screen = folder + "/screen.zip";
  WriteFile(parts,
            PackBundle({{"Assets/P/Star.svg", "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"8\" height=\"6\"/>"},
                        {"Assets/P/Icon.prefab", "<object><Rect/><Image picture=\"Assets/P/Star.svg\"/></object>"},
                        {"Assets/P/Slide.controller",
                         "clip slide 1\n. x 0 0 linear 1 100\ncontroller slide\nstates In:slide"}}));
  WriteFile(screen, PackBundle({{"Assets/S/Screen.prefab",
                                 "<object><Rect/><Animator controller=\"Assets/P/Slide.controller\"/><use "
                                 "template=\"Assets/P/Icon.prefab\" name=\"Icon\"/></object>"}}));
  auto other = Bundle::Open(parts), bundle = Bundle::Open(screen);
  auto copy = Copy(bundle->Load<TemplateAsset>("Assets/S/Screen.prefab")->root);
  other = bundle = nullptr;  // what is shown stays whole
  for (int i = 0; i < 31; ++i) Loop::Step(1 / 60.0);
  EXPECT_EQ(copy->Get<Image>("Icon")->picture->size, Vec2(8, 6));
  EXPECT_NEAR(copy->motion.offset.x, 50, .1f);
}

TEST_F(Bundles, TemplatesThatUseEachOtherWithoutEndAreCutShort) {
  const auto use = [](const std::string& name) { return "<use template=\"Assets/" + name + ".prefab\"/>"; };
  Pairs files{{"Assets/Self.prefab", "<object>" + use("Self") + "</object>"}};
  for (int i = 0; i < 40; ++i) {
    const std::string next = use("Twice" + std::to_string(i + 1));
    files.emplace_back("Assets/Twice" + std::to_string(i) + ".prefab", "<object>" + next + next + "</object>");
  }
  const std::string file = folder + "/endless.zip";
  WriteFile(file, PackBundle(files));
  auto bundle = Bundle::Open(file);
  EXPECT_TRUE(bundle->Load<TemplateAsset>("Assets/Self.prefab"));
  EXPECT_TRUE(bundle->Load<TemplateAsset>("Assets/Twice35.prefab"));
  bundle->LoadAny("Assets/Twice0.prefab");
  EXPECT_LT(Core::EntityCount(), 100000);
}

TEST_F(Bundles, ADamagedEntryIsNone) {
  // One changed byte anywhere: no crash, and never a wrong text.
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    std::string changed = bytes;
    changed[i] ^= 0x55;
    const std::string file = folder + "/x.zip";
    WriteFile(file, changed, FileAccess::Shared, false);
    if (auto b = Bundle::Open(file)) {
      for (auto& name : b->Names()) b->LoadAny(name);
      auto text = b->Bytes("Assets/Text/Hello.txt");
      EXPECT_TRUE(!text || *text == "hello") << i;
    }
  }
}
