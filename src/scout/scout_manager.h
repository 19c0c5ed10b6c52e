#pragma once
#include "app/singleton.h"
#include "net/records/names.h"
#include "scout/scout_data.h"

// The catalogue: the scouts that the player can use now. It also carries a confirmed draw to whoever sends it.
class ScoutManager : public Singleton<ScoutManager> {
 public:
  MEMBER_ENUM(ScoutOperation, SCOUT)
  using Listener = Callback<void(ScoutOperation, Shared<GachaInfo>, ScoutData::Choice)>;

  // Builds the list anew from the data store. Without a profile, scouts for beginners are left out.
  void createScoutData(const DB::UserProfile* profile);

  // That way to pay, for so many cards.
  static Shared<GachaInfo> CreateScoutData(const DB::GachaConsume& record, int gachaNum);

  int GetScoutNum() const { return int(ScoutDataList.size()); }

  // -1 when it is not listed.
  int GetIndexByScoutData(const Shared<ScoutData>&) const;

  // These two give none when there is no such scout.
  Shared<ScoutData> GetSouctDataByIndex(int index) const;
  Shared<ScoutData> GetScoutDataByID(std::uint32_t id) const;

  void RemoveScoutData(std::uint32_t id);

  // The featured prizes, in the scout's order.
  static std::vector<DB::GachaTable*> GetTableList(const ScoutData&);

  void RegisterScoutCallback(Listener listener) { scoutCallback.Add(listener); }

  void UnRegisterScoutCallback(Listener listener) { scoutCallback.Remove(listener); }

  void SendScoutCallback(ScoutOperation, Shared<GachaInfo>, ScoutData::Choice);

 private:
  std::vector<Shared<ScoutData>> ScoutDataList;
  Event<void(ScoutOperation, Shared<GachaInfo>, ScoutData::Choice)> scoutCallback;
};
