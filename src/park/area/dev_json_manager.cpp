#include "park/area/dev_json_manager.h"

#include "park/area/area_records.h"

REGISTER(CommonAreaUnitInfo::Place, void)
REGISTER(CommonAreaUnitInfo, void)
REGISTER(CommonAreaUnitList, void)
REGISTER(Common::WorkValue, void)
REGISTER(Common::JsonToItemData, void)
REGISTER(ItemInfo, void)
REGISTER(Common::Dev_JsonManager, Component)

namespace Common {
static std::optional<CommonAreaUnitList> ReadUnitList(const std::string& name) {
  const auto text = ReadFile(Paths::Resources() + "/Json/" + name + ".json");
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
}  // namespace Common
