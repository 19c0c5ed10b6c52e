// Every scene and template that ships opens in the usual window shapes without wrong markup. A new file is covered on
// the day it appears.
#include <gtest/gtest.h>
#include "engine/ui/preview.h"

using namespace engine;

static void OpenAll(const char* folder) {
  const auto names = Preview::Names(folder);
  EXPECT_FALSE(names.empty());
  for (Vec2i shape : {Vec2i{1280, 960}, Vec2i{1280, 720}, Vec2i{1600, 720}}) {
    Screen::Open(shape, true);
    for (auto& name : names) {
      const int before = Templates::Errors();
      EXPECT_TRUE(Preview::Show(name)) << name;
      for (int i = 0; i < 2; ++i) Loop::Step(1 / 60.);
      EXPECT_EQ(Templates::Errors(), before) << name;
      Preview::Clear();
    }
  }
  Loop::Reset();
}

TEST(EveryScreen, ScenesAreRight) { OpenAll("scenes"); }

TEST(EveryScreen, TemplatesAreRight) { OpenAll("templates"); }
