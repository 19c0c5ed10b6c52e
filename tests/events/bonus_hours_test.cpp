// The clock of the event area's bonus hours.
#include "events/area/event_bonus_chara_controller.h"
#include "support/rows.h"

namespace {
class BonusHours : public RowsTest {
 protected:
  // The bonus id is ten times the row's id, so the two cannot be mistaken for each other: row 5
  // has bonus 50.
  static std::string Window(int id, double from, double to) {
    return fmt::format(R"({{"id":{},"event_exchange_bonus_id":{},"start_time":"{}","end_time":"{}"}})", id, id * 10,
                       In(from), In(to));
  }

  void Start() {
    hours = new EventBonusCharaController({anyone, [this](DateTime, DateTime) { ++ticks; }},
                                          {anyone, [this](bool begun) { changes.push_back(begun); }});
    hours->Initialize();
  }

  void Pass(int seconds) {
    // Quarter steps give several updates within one second, so a tick reported on each frame would
    // be counted too often.
    for (int frame = 0; frame < seconds * 4; ++frame) {
      Loop::Step(.25);
      hours->Update();
    }
  }

  void TearDown() override { DestroyNow(hours); }

  Ref<EventBonusCharaController> hours;
  std::vector<bool> changes;
  int ticks = 0;
};

TEST_F(BonusHours, BeginAndEndOneAfterTheOther) {
  Has("event_exchange_bonus_time_table", Window(1, -20, -10), Window(5, 3, 6), Window(9, 7, 20));
  Start();
  EXPECT_FALSE(hours->IsBonusTime());
  EXPECT_FALSE(hours->IsGetedBonus("1,5,9"));
  Pass(6);
  EXPECT_TRUE(hours->IsBonusTime());  // its last second belongs to it
  EXPECT_EQ(hours->GetExchangeBonusId(), 50);
  EXPECT_EQ(ticks, 3);
  // Row 9 begins at 7, yet at 7 the end of row 5 is told and the new beginning follows at 8. Ids
  // are compared whole, so 99 does not pass for 9.
  Pass(1);
  EXPECT_FALSE(hours->IsBonusTime());
  Pass(1);
  EXPECT_EQ(changes, (std::vector{true, false, true}));
  EXPECT_TRUE(hours->IsGetedBonus("5,,9"));
  EXPECT_FALSE(hours->IsGetedBonus("5,99"));
}

TEST_F(BonusHours, ThoseEnteredInTheirFirstSecondComeOnlyOnce) {
  Has("event_exchange_bonus_time_table", Window(1, 0, 2));
  Start();
  // The bonus must hold right after Initialize, and the updates that follow must not announce its
  // beginning a second time.
  EXPECT_TRUE(hours->IsBonusTime());
  Pass(8);
  EXPECT_EQ(changes, (std::vector{true, false}));
}
}  // namespace
