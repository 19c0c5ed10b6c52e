#include "events/area/event_bonus_chara_controller.h"

#include <algorithm>

#include "app/time_info.h"
#include "net/find_rows.h"
#include "net/records/events.h"
#include "net/table_manager.h"

namespace {
using Window = DB::EventExchangeBonusTimeTable;

const Window* WindowAt(DateTime now) {
  return FindRow<Window>([&](auto& window) { return window.start_time <= now && now <= window.end_time; });
}

// The first in the table that is still to come. One that begins this very second would else follow itself.
const Window* WindowAfter(const Window* present, DateTime now) {
  return FindRow<Window>([&](auto& window) { return &window != present && window.start_time >= now; });
}
}  // namespace

EventBonusCharaController::EventBonusCharaController(Callback<void(DateTime, DateTime)> everySecond,
                                                     Callback<void(bool)> changed)
    : bonusUpdateAction(everySecond), bonusTimeChangeCallback(changed) {}

void EventBonusCharaController::Initialize() {
  const DateTime now = TimeInfo::NowData();
  exchangeBonusTimeTable = WindowAt(now);
  exchangeBonusTimeTableNext = WindowAfter(exchangeBonusTimeTable, now);
  if (exchangeBonusTimeTable) Begin();
}

void EventBonusCharaController::Update() {
  deltaTime += Clock::delta;
  if (deltaTime < 1) return;
  deltaTime = 0;
  UpdateBonusTime();
}

void EventBonusCharaController::UpdateBonusTime() {
  const DateTime now = TimeInfo::NowData();
  if (isBonusTime) {
    bonusUpdateAction(bonusEndDate, now);
    if (now <= bonusEndDate) return;
    isBonusTime = false;
    bonusTimeChangeCallback(false);
  } else if (exchangeBonusTimeTableNext && exchangeBonusTimeTableNext->start_time <= now) {
    exchangeBonusTimeTable = exchangeBonusTimeTableNext;
    exchangeBonusTimeTableNext = WindowAfter(exchangeBonusTimeTable, now);
    Begin();
  }
}

void EventBonusCharaController::Begin() {
  bonusEndDate = exchangeBonusTimeTable->end_time;
  isBonusTime = true;
  bonusTimeChangeCallback(true);
}

bool EventBonusCharaController::IsGetedBonus(const std::string& bonusReceiptIdCsv) const {
  return exchangeBonusTimeTable && std::ranges::count(NumbersIn(bonusReceiptIdCsv), exchangeBonusTimeTable->id) > 0;
}

std::int64_t EventBonusCharaController::GetExchangeBonusId() const {
  return exchangeBonusTimeTable ? exchangeBonusTimeTable->event_exchange_bonus_id : 0;
}
