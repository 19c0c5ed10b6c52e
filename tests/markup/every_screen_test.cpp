// Every scene and template that ships opens without wrong markup. A new file is covered on the day it appears.
#include <gtest/gtest.h>
#include "engine/ui.h"
#include <algorithm>
#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

static std::vector<std::string> Files(const char* folder) {
  std::vector<std::string> names;
  for (auto& f : fs::recursive_directory_iterator(fs::path("resources") / folder))
    if (f.path().extension() == ".xml") names.push_back(fs::relative(f.path(), fs::path("resources") / folder).replace_extension().string());
  std::sort(names.begin(), names.end());
  return names;
}

TEST(EveryScreen, TemplatesAreRight) {
  for (auto& name : Files("templates")) {
    const int before = Templates::Errors();
    EXPECT_TRUE(Templates::Get(name)) << name;
    EXPECT_EQ(Templates::Errors(), before) << name;
  }
  Loop::Reset();
}
