#pragma once
#include <gtest/gtest.h>

#include "battle/sim/battle_manager.h"
#include "engine/core/log_watch.h"
#include "net/item_manager.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

// Battles that the server knows of, played by taps. A test ends without an error in the log, unless it expects some.
class AroundBattle : public testing::Test {
 protected:
  using Flow = BattleFSM::BattleState;
  using Names = std::vector<std::string>;

  static constexpr std::int64_t kFirstShow = 119001, kSortie = 222001;
  static constexpr std::int64_t kTeaParty = 3001, kEventShow = 331001, kEventBoss = 441001, kSpecialBoss = 441004;

  ~AroundBattle() override { EXPECT_EQ(Log::ErrorCount() - errorsBefore_, errorsExpected); }

  static BattleManager& Battle() { return *BattleManager::instance(); }

  static int Diamonds() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA); }

  static void Call(Visit& visit, std::int64_t boss) {
    visit.Post("debug/raid", {{"quest_id", std::to_string(boss)}});
    visit.Ask("battle/get");
  }

  // Dismisses the results before that one. False: it never came.
  static bool ReadUpTo(Visit& visit, const std::string& name) {
    while (const auto result = BattleVisit::NextResult(visit)) {
      if (result->name == name) return true;
      BattleVisit::Dismiss(visit, *result);
    }
    return false;
  }

  int errorsExpected = 0;

 private:
  int errorsBefore_ = Log::ErrorCount();
};
