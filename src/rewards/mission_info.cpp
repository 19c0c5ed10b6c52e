#include "rewards/mission_info.h"

#include <algorithm>
#include <map>

#include "app/texts.h"
#include "app/time_info.h"
#include "net/detail_base.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "net/records/player.h"

namespace {
// What can be received stands first, what is done last.
std::pair<int, int> PlaceOf(const MissionData& mission) {
  using enum MissionInfo::Status;
  const int group = mission.Status == COMPLETED ? 0 : mission.Status == RECEIVED ? 2 : 1;
  return {group, mission.Oder};
}
}  // namespace

MissionData::MissionData(const DB::Mission& master, const DB::UserMission* user)
    : ClsName(master.cls_name),
      type(MissionInfo::Type(master.mission_type)),
      Oder(master.order_num),
      Link(master.link),
      Prize(Utility::ItemManager::GetItem(Utility::Const::ItemType(master.prize_type), master.prize_id,
                                          master.prize_amount)),
      MissionID(master.id),
      open_at(master.open_at),
      close_at(master.close_at) {
  auto condition = Utility::ValuePurse::DetailData(master.detail, master.value, master.cls_name);
  Detail = condition->GetDetail();
  if (user) {
    CurrentProgress = std::min(user->current_progress, user->max_progress);
    MaxProgress = user->max_progress;
    Status = MissionInfo::Status(user->status);
    UserMissionID = user->id;
  } else {
    MaxProgress = condition->GetProgress();
    Status = master.child_mission_id == 0 ? MissionInfo::Status::PROCESSING : MissionInfo::Status::HIDE;
  }
}

MissionInfo::MissionInfo(Type typeID, std::int64_t eventID) : TypeID(typeID), EventID(eventID) { UpdateList(); }

void MissionInfo::UpdateList() {
  MissionList.clear();
  clearNum = 0;
  completedNum = 0;

  std::map<std::int64_t, const DB::UserMission*> own;
  for (const auto* row : OwnRows<DB::UserMission>()) own.emplace(row->mission_id, row);
  auto isReceived = [&own](std::int64_t id) { return own[id] && Status(own[id]->status) == Status::RECEIVED; };

  const DateTime now = TimeInfo::NowData();
  for (const DB::Mission& master : TableManager<DB::Mission>::GetData()) {
    if (Type(master.mission_type) != TypeID) continue;
    if (TypeID == Type::EVENT && master.event_id != EventID) continue;
    if (master.child_mission_id != 0 && !isReceived(master.child_mission_id)) continue;
    if (now < master.open_at || master.close_at <= now) continue;

    MissionData mission(master, own[master.id]);
    if (mission.ClsName == "ParkRank") mission.Detail = ReplaceParkRank(mission.Detail);
    if (mission.Status == Status::COMPLETED) ++completedNum;
    if (mission.Status == Status::COMPLETED || mission.Status == Status::RECEIVED) ++clearNum;
    if (mission.Status != Status::RECEIVED || TypeID != Type::NORMAL) MissionList.push_back(std::move(mission));
  }
  std::stable_sort(MissionList.begin(), MissionList.end(), [](auto& a, auto& b) { return PlaceOf(a) < PlaceOf(b); });
}

std::vector<std::int64_t> MissionInfo::GetAllReceiveList() const {
  std::vector<std::int64_t> ids;
  for (const MissionData& mission : MissionList)
    if (mission.Status == Status::COMPLETED) ids.push_back(mission.UserMissionID);
  return ids;
}

std::string MissionInfo::GetAllReceiveCSV() const { return APIManager::Value(GetAllReceiveList()).text; }

std::vector<DB::Mission*> MissionInfo::GetAllReceiveMstList() const {
  auto masters = TableManager<DB::Mission>::GetList();
  std::erase_if(masters, [this](const DB::Mission* master) {
    return std::ranges::none_of(MissionList, [master](const MissionData& mission) {
      return mission.MissionID == master->id && mission.Status == Status::COMPLETED;
    });
  });
  return masters;
}

std::string MissionInfo::ReplaceParkRank(std::string text) {
  std::string digits = text;
  std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
  if (digits.empty()) return text;
  const long long rank = std::strtoll(digits.c_str(), nullptr, 10);
  for (const auto& row : TableManager<DB::ParkRankTable>::GetData())
    if (row.rank == rank) return ReplaceAll(text, digits, row.park_rank);
  return text;
}
