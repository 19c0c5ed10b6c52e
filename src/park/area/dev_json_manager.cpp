#include "park/area/dev_json_manager.h"

REGISTER(CommonAreaUnitInfo::Place, void)
REGISTER(CommonAreaUnitInfo, void)
REGISTER(CommonAreaUnitList, void)
REGISTER(Common::WorkValue, void)
REGISTER(Common::JsonToItemData, void)
REGISTER(ItemInfo, void)
REGISTER(UserData, void)
REGISTER(RequestData, void)
REGISTER(RequestInfo, void)
REGISTER(AttractionData, void)
REGISTER(NeedItemInfo, void)
REGISTER(NeedTableList, void)
REGISTER(NeedLevelUpTable, void)
REGISTER(TableList, void)
REGISTER(TimeAttractionItemList, void)
REGISTER(Common::Dev_JsonManager, Component)

namespace Common {
static std::string ShippedFile(const std::string& name) { return Paths::Resources() + "/Json/" + name + ".json"; }

static std::string DeviceFile(const std::string& name) { return Paths::Data() + "/" + name + ".json"; }

static void WriteToDevice(const std::string& name, const std::string& text) {
  if (!WriteFile(DeviceFile(name), text)) Log::Error("cannot write " + DeviceFile(name));
}

template <class T>
static std::optional<T> ReadFromDevice(const std::string& name) {
  auto text = ReadFile(DeviceFile(name));
  if (!text) {
    text = ReadFile(ShippedFile(name));
    if (text) WriteToDevice(name, *text);
  }
  return text ? Json::Read<T>(*text) : std::nullopt;
}

static std::optional<CommonAreaUnitList> ReadUnitList(const std::string& name) {
  const auto text = ReadFile(ShippedFile(name));
  if (text) return Json::Read<CommonAreaUnitList>(*text);
  Log::Error("no unit list Json/" + name);
  return std::nullopt;
}

std::optional<CommonAreaUnitList> Dev_JsonManager::LoadCommonAreaUnitList(int area) {
  return ReadUnitList(std::to_string(area) + "AreaUnitList");
}

std::optional<CommonAreaUnitList> Dev_JsonManager::LoadCommonAreaUnitList() {
  return ReadUnitList("CommonAreaUnitList");
}

std::optional<TimeAttractionInfo> Dev_JsonManager::LoadTimeAttraction() {
  return ReadFromDevice<TimeAttractionInfo>("TimeAttractionInfo");
}

std::optional<AttractionInfo> Dev_JsonManager::LoadAttraction() {
  return ReadFromDevice<AttractionInfo>("AttractionInfo");
}

std::optional<TimeAttractionItemList> Dev_JsonManager::LoadTimeAttractionItemList() {
  return ReadFromDevice<TimeAttractionItemList>("TimeAttractionItemList");
}

std::optional<UserData> Dev_JsonManager::LoadUserData() { return ReadFromDevice<UserData>("UserData"); }

std::optional<RequestData> Dev_JsonManager::LoadRequestInfo(int unitId) {
  const RequestInfo all = ReadFromDevice<RequestInfo>("RequestInfo").value_or(RequestInfo());
  for (const RequestData& request : all.RequestList)
    if (request.UnitId == unitId) return request;
  return std::nullopt;
}

std::optional<NeedLevelUpTable> Dev_JsonManager::LoadNeedLevelUpTable() {
  return ReadFromDevice<NeedLevelUpTable>("NeedItemList");
}

void Dev_JsonManager::SaveJson(const TimeAttractionInfo& info) {
  WriteToDevice("TimeAttractionInfo", Json::Write(info));
}

void Dev_JsonManager::SaveJson(const AttractionInfo& info) { WriteToDevice("AttractionInfo", Json::Write(info)); }

void Dev_JsonManager::SaveJson(const UserData& info) { WriteToDevice("UserData", Json::Write(info)); }

void Dev_JsonManager::InitJson() {
  auto restart = [](auto attraction) {
    if (!attraction) return;
    attraction->Level = 1;
    SaveJson(*attraction);
  };
  restart(LoadTimeAttraction());
  restart(LoadAttraction());
}
}  // namespace Common
