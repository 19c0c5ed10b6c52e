/*
 * Gives editor tests a Visit with shorthands for opening, choosing and typing, and compares the
 * log's error count at the end with the one taken at construction.
 */
#pragma once
#include <gtest/gtest.h>

#include "engine/core/log_watch.h"
#include "tools/editor_visit.h"
#include "tools/editors/timeline/timeline_ui.h"

// A developer at an editor. A test ends without an error in the log, unless it expects some.
class AtEditor : public testing::Test {
 protected:
  using Texts = std::vector<std::string>;

  AtEditor() { Screen::Open({1280, 720}, true); }

  // Runs before visit is destroyed, so errors logged while that closes are not counted.
  ~AtEditor() override { EXPECT_EQ(Log::ErrorCount() - errorsBefore_, errorsExpected); }

  void Open(const std::string& scene) { EditorVisit::Open(visit, scene); }

  void Choose(const std::string& list, const std::string& option) { EditorVisit::Choose(visit, list, option); }

  void Enter(const std::string& field, const std::string& text) { EditorVisit::Enter(visit, field, text); }

  void Restart() {
    visit.Restart();
    visit.EnterRoom();
  }

  Texts FrameTimes() { return visit.See("Keys/Frames")->Get<DropDown>()->options; }

  static Ref<TimelineUI> bar() { return Find<TimelineUI>(); }

  Visit visit;
  int errorsExpected = 0;

 private:
  // Declared after visit, so errors from constructing that are left out too.
  int errorsBefore_ = Log::ErrorCount();
};
