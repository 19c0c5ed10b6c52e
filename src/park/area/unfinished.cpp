// Stand-ins for what the popups of rewards and items ask of an area, until the areas are written.
#include "park/area/common_area_scene.h"

AreaInfo::AreaInfo(TeamType, int areaPk) : AreaPk(areaPk) {}

int AreaInfo::GetNextAreaExp() const { return 0; }

AttractionInfo::AttractionInfo(int attraction) : AttractionId(attraction) {}

std::string AttractionInfo::GetName() const { return ""; }

int AttractionInfo::GetNeedDiaForBoost() const { return 0; }

std::string TimeAttractionInfo::GetName() const { return ""; }

int CommonAreaScene::AreaPk() const { return 0; }

const AreaInfo& CommonAreaScene::AreaInfo() const {
  static const ::AreaInfo none(TeamType::NONE, 0);
  return none;
}

const AttractionInfo& CommonAreaScene::AttractionInfo() const {
  static const ::AttractionInfo none(0);
  return none;
}

const std::vector<TimeAttractionInfo>& CommonAreaScene::TimeAttractionInfo() const {
  static const std::vector<::TimeAttractionInfo> none;
  return none;
}

std::vector<CommonAreaUnitInfo> CommonAreaScene::GetAreaUnitList() const { return {}; }

Task CommonAreaScene::UpdateAttractionInfo() { co_return; }
