#pragma once
#include "app/engine.h"

namespace DB {
struct EventExchangeBonusTimeTable;
}

// The clock of the bonus hours, in which a visitor of the event area hands out one gift. Every screen makes its own.
class EventBonusCharaController : public Entity {
 public:
  // everySecond: while such hours last. changed: when they begin (true) and end.
  explicit EventBonusCharaController(Callback<void(DateTime end, DateTime now)> everySecond = {},
                                     Callback<void(bool)> changed = {});

  // Finds the present hours and the next ones.
  void Initialize();

  // Its owner calls it every frame; it looks at the time once a second.
  void Update();

  // Ends the present hours or begins the next ones, never both.
  void UpdateBonusTime();

  bool IsBonusTime() const { return isBonusTime; }

  // Whether the present hours, or else the last ones, are among those ids.
  bool IsGetedBonus(const std::string& bonusReceiptIdCsv) const;

  // Their gift, a DB::EventExchangeBonus; 0 before the first hours.
  std::int64_t GetExchangeBonusId() const;

 private:
  using Window = DB::EventExchangeBonusTimeTable;

  void Begin();

  bool isBonusTime = false;
  DateTime bonusEndDate;
  float deltaTime = 0;
  const Window* exchangeBonusTimeTable = nullptr;  // stays when it has ended
  const Window* exchangeBonusTimeTableNext = nullptr;
  Callback<void(DateTime, DateTime)> bonusUpdateAction;
  Callback<void(bool)> bonusTimeChangeCallback;
};
