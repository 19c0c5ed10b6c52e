#pragma once
// A test with a folder of its own, in which the program keeps preferences, saves and caches; it goes with the test.
#include <gtest/gtest.h>

#include "engine/data.h"
#include "support/temporary_folder.h"

class FolderTest : public testing::Test {
 protected:
  FolderTest() { engine::Paths::Use(folder); }

  ~FolderTest() override {
    engine::Loop::Reset();  // nothing may write into it any more
    engine::RemoveFile(folder);
  }

  const std::string folder = NewTemporaryFolder();
};
