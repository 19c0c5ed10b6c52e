// The present box must open as fast with a thousand presents as with ten.
#include <fmt/format.h>

#include "app/time_info.h"
#include "bench.h"
#include "net/db_manager.h"
#include "rewards/presents/present_box.h"

namespace {
// On this device only: the box is timed, not the transfer.
void AddPresents(Meter& meter, int firstId, int count) {
  std::vector<std::string> rows;
  for (int id = firstId; id < firstId + count; ++id)
    rows.push_back(
        fmt::format(R"({{"id":{},"user_id":{},"status":1,"present_type":1,"present_amount":5,"created_at":"{}"}})", id,
                    APIManager::UserId(), (TimeInfo::NowData() - TimeSpan::OfSeconds(id % 977)).Print()));
  DBManager::Instance().StartTask(
      DBManager::SetList(fmt::format(R"({{"user_present_box":{}}})", Json::Write(rows)), false));
  meter.Wait(1);
}

void Time(Meter& meter) {
  meter.Tap("PresentBtn");
  const Callback<void()> fill{anyone, [] { Find<PresentBox>()->Set(); }};
  AddPresents(meter, 10000, 3);
  fill();  // letters and pictures are made once, whatever the length
  meter.Frames(1);
  meter.Once("ten", fill);
  AddPresents(meter, 20000, 990);
  meter.Once("thousand", fill);
}

const TimedScene presents("presents", Begin::New, Time);
}  // namespace
