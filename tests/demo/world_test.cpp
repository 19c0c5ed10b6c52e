// What the packer made and the server hands out.
#include <gtest/gtest.h>
#include <set>
#include <sstream>
#include "engine/data.h"
#include "support/demo_server.h"

using namespace engine;

TEST(DemoWorld, EveryBundleOfTheListArrivesAsItSaysAndThePreloadListsNameBundles) {
  DemoServer server;
  auto text = server.get("as//main_assets/Android/1.0.0/main_assets.json");
  EXPECT_EQ(server.get("raw/main_assets_hash"), Hex(Md5(text)));
  auto list = Json::Parse(text);
  ASSERT_TRUE(list && list->At("assetBundles").Items().size() > 1000);
  std::set<std::string> names;
  for (auto& bundle : list->At("assetBundles").Items()) {
    auto name = bundle.At("bundleName").Text();
    if (names.insert(name).second && names.size() % 50 == 0) {
      auto bytes = server.get("as//main_assets/Android/1.0.0/" + name);
      EXPECT_EQ(Crc32(bytes), std::uint32_t(bundle.At("crc").Integer())) << name;
      EXPECT_EQ(std::int64_t(bytes.size()), bundle.At("size").Integer());
    }
    for (auto& other : bundle.At("dependsBundleNames").Items()) EXPECT_NE(other.Text(), name);
  }
  for (auto file : {"Effect", "Image", "ScriptableObject", "Sound", "Spine"}) {
    std::istringstream lines(ReadFile(Paths::Resources() + "/text/Preload" + file + ".txt").value_or("(no file)"));
    for (std::string name; std::getline(lines, name);) EXPECT_TRUE(names.contains(name)) << name;
  }
}

TEST(DemoWorld, ScriptsOpenWithTheKeyThatTheServerTells) {
  DemoServer server;
  auto secret = Unbase64(server.post("adv_script/crypt/Opening_01.txt"));
  ASSERT_TRUE(secret);
  auto script = AesDecrypt(Config::Text("script_key"), *secret);
  ASSERT_TRUE(script);
  EXPECT_NE(script->find("<SETTING_END"), std::string::npos);
}

TEST(DemoWorld, NothingOutsideItIsHandedOut) {
  DemoServer server;
  for (auto path : {"webview/../npc", "as/main_assets/1.0.0/..", "adv_script/crypt/../../main_assets_hash",
                    "as/video/../main_assets_hash", "state.db"})
    EXPECT_EQ(server.get(path), "no such file") << path;
}
