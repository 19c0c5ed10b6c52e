// The real asset server's world, as the program finds it.
#include <gtest/gtest.h>

#include <cstdlib>

#include "assetfw/facade.h"
#include "support/demo_server.h"
#include "support/temporary_folder.h"

// Loads, from a demo server, every asset of each bundle in the first list whose first asset is a
// prefab or a controller, and expects an answer for each and no template errors. The lists must
// arrive before the bundles can be walked.
TEST(World, EveryTemplateComesWithItsPictures) {
  const std::string folder = NewTemporaryFolder();
  Paths::Use(folder);
  DemoServer server;
  Config::Set("assets", server.url());
  Brisklet::EntryPoint();
  bool listed = false;
  Brisklet::AssetBundle_DownloadAssetBundleListsIfNeed(
      {anyone, [&](Brisklet::ListDownloadResult) { listed = true; }},
      {anyone, [](Brisklet::ListDownloadError, std::string reason, BriskletStatus) { ADD_FAILURE() << reason; }});
  for (int i = 0; i < 10; ++i) Loop::Step(1 / 60.0);
  ASSERT_TRUE(listed);
  std::size_t asked = 0, loaded = 0;
  const auto lists = Brisklet::AssetBundle_AssetBundleLists();
  for (const AssetBundleInfo& bundle : lists.at(0).assetBundles) {
    if (!bundle.assetNames[0].ends_with(".prefab") && !bundle.assetNames[0].ends_with(".controller")) continue;
    for (const std::string& path : bundle.assetNames) {
      ++asked;
      Brisklet::LoadAny(path, {anyone, [&](std::string, Ref<Asset>) { ++loaded; }},
                        {anyone, [&](std::string name, Brisklet::AssetBundleLoadError, std::string reason,
                                     BriskletStatus) { ADD_FAILURE() << name << ": " << reason; }});
    }
    // Two frames let loads move on before the bundles in memory are dropped, so each bundle starts
    // without those of the one before.
    Loop::Step(1 / 60.0);
    Loop::Step(1 / 60.0);
    Brisklet::AssetBundle_UnloadOnMemoryAssetBundles();
  }
  // Gives late answers time to arrive before the counts are compared.
  for (int i = 0; i < 20; ++i) Loop::Step(1 / 60.0);
  // Without this, an empty selection would pass as 0 == 0.
  EXPECT_GT(asked, 0u);
  EXPECT_EQ(loaded, asked);
  EXPECT_EQ(Templates::Errors(), 0);
  Loop::Reset();
  RemoveFile(folder);
}
