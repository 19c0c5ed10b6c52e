#include "rewards/presents/present_data_manager.h"

#include "app/time_info.h"
#include "net/item_manager.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "ui/sort_and_filter.h"

using PresentType = PresentDataManager::PresentType;

namespace {
PresentData EntryOf(const DB::UserPresentBox& row, DateTime since) {
  const bool waiting = PresentType(row.status) == PresentType::WAIT_FOR_RECEIVE;
  return {.PresentType = waiting ? PresentType::WAIT_FOR_RECEIVE : PresentType::HISTORY,
          .UserPresentID = row.id,
          .Description = row.detail,
          .ItemType = row.present_type,
          .ItemID = std::uint32_t(row.present_id),
          .ItemNum = row.present_amount,
          .MaxReceiveDay = Utility::ItemManager::MAX_RECIVE_DAY,
          .ReceiveDateTime = since};
}

TimeSpan TimeUntil(DateTime deadline) { return std::max(deadline - TimeInfo::NowData(), TimeSpan()); }

bool IsInTab(const PresentData& present, int tab) {
  const auto* item = TableManager<DB::Item>::Get(present.ItemID);
  return item && item->tab_id == tab;
}
}  // namespace

void PresentDataManager::init() {
  for (auto* row : OwnRows<DB::UserPresentBox>()) CreatePresentData(EntryOf(*row, TimeInfo::NowData()));
}

TimeSpan PresentDataManager::GetLeftTimeToReceive(DateTime created) {
  return TimeUntil(created.AddDays(Utility::ItemManager::MAX_RECIVE_DAY));
}

TimeSpan PresentDataManager::GetLeftTimeToReceive(const PresentData& present) {
  if (present.MaxReceiveDay == kNoDeadline) return {};
  return TimeUntil(present.ReceiveDateTime.AddDays(present.MaxReceiveDay));
}

PresentDataManager::Receivable PresentDataManager::CanReceivePresent(const PresentData& present) {
  return present.MaxReceiveDay == kNoDeadline || GetLeftTimeToReceive(present).ticks > 0 ? RECEIVABLE : EXPIRED;
}

int PresentDataManager::sortItem(const PresentData& left, const PresentData& right, int tab) {
  if (IsInTab(left, tab) != IsInTab(right, tab)) return IsInTab(left, tab) ? -1 : 1;
  return Utility::SortAndFilter::Order(left.ReceiveDateTime, right.ReceiveDateTime);
}

std::map<std::uint32_t, PresentData>& PresentDataManager::ListOf(PresentType type) {
  return type == PresentType::WAIT_FOR_RECEIVE ? PresentDataList : HistoryDataList;
}

const PresentData& PresentDataManager::CreatePresentData(PresentData present) {
  present.PresentID = present.PresentType == PresentType::WAIT_FOR_RECEIVE ? currentPresentID++ : currentHistoryID++;
  return ListOf(present.PresentType)[present.PresentID] = present;
}

const PresentData* PresentDataManager::GetPresentData(PresentType type, std::uint32_t id) {
  const auto found = ListOf(type).find(id);
  return found == ListOf(type).end() ? nullptr : &found->second;
}

void PresentDataManager::RemovePresentData(PresentType type, std::uint32_t id) {
  if (ListOf(type).erase(id) && IsSendCallback) presentBoxCallback(type, PresentOperation::REMOVE_PRESENT);
}

Task PresentDataManager::ReceivePresent(std::uint32_t id) {
  const PresentData* waiting = GetPresentData(PresentType::WAIT_FOR_RECEIVE, id);
  if (!waiting) co_return;
  PresentData present = *waiting;
  Answer<> received;
  co_await APIManager::Get("present_box/recieve", received, {}, {{"id", present.UserPresentID}});
  if (!received.Given()) co_return;
  RemovePresentData(PresentType::WAIT_FOR_RECEIVE, id);
  present.PresentType = PresentType::HISTORY;
  present.ReceiveDateTime = TimeInfo::NowData();
  present.MaxReceiveDay = kNoDeadline;
  CreatePresentData(present);
}

std::vector<PresentData> PresentDataManager::GetPresentList(PresentType type, TableDataSortingOrder order,
                                                            std::int64_t filter) {
  PresentDataList.clear();
  HistoryDataList.clear();
  std::map<std::int64_t, const PresentData*> byRow;
  for (auto* row : OwnRows<DB::UserPresentBox>()) byRow[row->id] = &CreatePresentData(EntryOf(*row, row->recieve_date));

  std::vector<PresentData> list;
  for (auto* row : SortUtility::GetPresentBoxList(int(type), order, filter))
    if (const PresentData* entry = byRow[row->id]) list.push_back(*entry);
  return list;
}
