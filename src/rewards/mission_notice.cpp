#include "rewards/mission_notice.h"

#include <deque>

#include "app/feature_hooks.h"
#include "net/api_manager.h"
#include "net/detail_base.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/mission_info.h"

REGISTER(MissionNotice, Component)

namespace {
Lasting<bool, true> isEnableNotice, isShowNotice, isAbsoluteNotice;
Lasting<std::deque<std::int64_t>> waiting;
}  // namespace

void MissionNotice::Create() {
  if (instance()) return;
  Ref<Object> notice = Copy(Templates::Get("Common/ClearReport"));
  notice->Persist();
}

void MissionNotice::SetEnableNotice(bool on) { *isEnableNotice = on; }

void MissionNotice::SetShowNotice(bool on) {
  *isShowNotice = on;
  if (on && instance()) instance()->ShowNext();
}

void MissionNotice::SetAbsoluteNotice(bool on) {
  *isAbsoluteNotice = on;
  waiting->clear();
  if (!instance()) return;
  instance()->StopTasks();
  instance()->report->SetActive(false);
}

void MissionNotice::CheckMission(const std::vector<std::string>& cleared) {
  if (!*isEnableNotice || !instance()) return;
  for (auto& id : cleared) {
    auto* mission = TableManager<DB::UserMission>::Get(id);
    if (mission && MissionInfo::Status(mission->status) == MissionInfo::Status::COMPLETED)
      waiting->push_back(mission->id);
  }
  instance()->ShowNext();
}

void MissionNotice::ShowNext() {
  if (!waiting->empty() && *isShowNotice && *isAbsoluteNotice && !report->Active()) StartTask(ShowAll());
}

Task MissionNotice::ShowAll() {
  report->SetActive(true);
  Finally hide([this] {
    if (report) report->SetActive(false);
  });
  while (!waiting->empty() && *isShowNotice) {
    auto* own = TableManager<DB::UserMission>::Get(waiting->front());
    auto* mission = own ? TableManager<DB::Mission>::Get(own->mission_id) : nullptr;
    waiting->pop_front();
    if (!mission) continue;
    name->text = Utility::ValuePurse::DetailData(mission->detail, mission->value, mission->cls_name)->GetDetail();
    count->text = std::to_string(APIManager::missionResult->comp_count);
    report->Get<Animator>()->Play("In", 0, 0);
    co_await RealSeconds(2.5f);
    report->Get<Animator>()->Play("Out", 0, 0);
    co_await RealSeconds(.4f);
  }
}

Task FeatureHooks::PrepareMissionNotice() {
  if (!MissionNotice::instance()) MissionNotice::Create();
  co_await Until([] { return bool(MissionNotice::instance()); });
}

void FeatureHooks::EnableMissionNotice(bool enabled) { MissionNotice::SetEnableNotice(enabled); }

void FeatureHooks::ReportClearedMissions(const std::vector<std::string>& ids) {
  if (MissionNotice::instance()) MissionNotice::CheckMission(ids);
}
