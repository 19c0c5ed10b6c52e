#pragma once
#include <map>
#include "app/singleton.h"
#include "net/records/names.h"
enum class TableDataSortingOrder : int;

// How long presents wait; and the presents as two numbered lists, for screens that want to hear of changes.
class PresentDataManager : public Singleton<PresentDataManager> {
 public:
  // DB::UserPresentBox::status.
  MEMBER_ENUM(PresentType, WAIT_FOR_RECEIVE = 1, HISTORY)
  MEMBER_ENUM(PresentOperation, ADD_NEW_PRESENT, REMOVE_PRESENT)

  enum Receivable { EXPIRED = 1, RECEIVABLE = 2 };

  static constexpr int MAX_PRESENT_NUM = 500;
  static constexpr int kNoDeadline = -1;

  struct PresentData {
    std::uint32_t PresentID = 0;  // its number within its list
    PresentDataManager::PresentType PresentType = PresentDataManager::PresentType::WAIT_FOR_RECEIVE;
    std::int64_t UserPresentID = 0;
    std::string Description;
    int ItemType = 0;
    std::uint32_t ItemID = 0;
    int ItemNum = 0;
    int MaxReceiveDay = kNoDeadline;  // from ReceiveDateTime
    DateTime ReceiveDateTime;
  };

  using Listener = Callback<void(PresentType, PresentOperation)>;

  // Of a present that came then; 0 once it is too late.
  static TimeSpan GetLeftTimeToReceive(DateTime created);

  // Also 0 without a deadline.
  static TimeSpan GetLeftTimeToReceive(const PresentData&);

  static Receivable CanReceivePresent(const PresentData&);

  // Below 0: `left` comes first. Items of that tab stand before those of others; else the older one.
  static int sortItem(const PresentData& left, const PresentData& right, int tab);

  // Gives it the next number of its list, and adds it there.
  const PresentData& CreatePresentData(PresentData);

  // Null for none.
  const PresentData* GetPresentData(PresentType, std::uint32_t id);

  void RemovePresentData(PresentType, std::uint32_t id);

  // Asks the server; then it moves to the history.
  Task ReceivePresent(std::uint32_t id);

  // Reads both lists anew from the data store. The filter has the bits of PresetBoxSortAndFilter.
  std::vector<PresentData> GetPresentList(PresentType, TableDataSortingOrder, std::int64_t filter);

  void RegisterCallback(Listener listener) { presentBoxCallback.Add(listener); }

  void UnRegisterCallback(Listener listener) { presentBoxCallback.Remove(listener); }

  std::map<std::uint32_t, PresentData> PresentDataList, HistoryDataList;
  bool IsSendCallback = true;

 protected:
  void init() override;

 private:
  std::map<std::uint32_t, PresentData>& ListOf(PresentType);

  std::uint32_t currentPresentID = 0, currentHistoryID = 0;
  Event<void(PresentType, PresentOperation)> presentBoxCallback;
};

using PresentData = PresentDataManager::PresentData;
