#pragma once
// Every case begins like a program start, writes down what happens, and must leave neither tasks nor unexpected errors.
#include <gtest/gtest.h>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include "engine/core/internal.h"
#include "support/temporary_folder.h"

namespace engine {
inline std::string said;

inline void Say(const std::string& what) { said += what + " "; }

// Since the last question.
inline std::string Said() { return std::exchange(said, ""); }

inline void Frames_(int n, double length = 1 / 60.0) {
  while (n--) Loop::Step(length);
}

class CoreCase : public testing::Test {
 protected:
  int errors = 0;  // that the case provokes

  void SetUp() override {
    said.clear();
    errorsLogged = 0;
  }

  void TearDown() override {
    EXPECT_EQ(errorsLogged, errors);
    Loop::Reset();
    EXPECT_EQ(Core::TaskCount(), 0);
    if (!folder_.empty()) std::filesystem::remove_all(folder_);
  }

  // A resource of this case alone.
  void Write(const std::string& path, const std::string& text) {
    if (folder_.empty()) {
      folder_ = NewTemporaryFolder();
      setenv("FUNFAIR_RESOURCES", folder_.c_str(), 1);
    }
    const auto file = std::filesystem::path(folder_) / path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }

 private:
  std::string folder_;
};
}  // namespace engine

using namespace engine;
