#include "park/area/popups/area_info_popup.h"

#include <fmt/format.h>
#include <algorithm>

#include "assets/asset_bundle_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "ui/infinite_scroll.h"

REGISTER(Common::AreaInfoPopup, Common::BasePopup)

namespace Common {
static constexpr int kRowsInView = 3;

void AreaInfoPopup::Show(Ref<CommonAreaScene> _scnen) {
  if (!scene) scene = _scnen;
  const AreaInfo& area = scene->AreaInfo();
  teamObj->Get<Text>("LvText")->text = AreaLook::Level(area.GetAreaLevel());
  teamObj->Get<Text>("NameText")->text = TeamInfo::GetTeamAreaName(scene->teamType);
  teamObj->Get<Text>("DescriptionText")->text = area.GeAreaDetail();
  totalExp->text = std::to_string(area.GetAreaExp());
  nextExp->text = area.NextLevelText();
  guage->fill = area.IsTopLevel() ? 1 : area.GetNextLvUpExpRate();
  lvupDescript->text = area.GetKeyWorkDetail();
  lvupDescript->GetObject().Parent()->SetActive(!lvupDescript->text.empty());

  BasePopup::Show();
  scrollController->SetMaxCount(area.GetAreaMaxLv());
  scrollController->SetIndex(float(std::max(0, std::min(area.GetAreaLevel() - 1, area.GetAreaMaxLv() - kRowsInView))));
  scrollController->SetScrollSize();
  AssetBundleManager::GetTexture(fmt::format("Assets/AssetBundle/Images/Park/AreaInfo/AreaInfo{}.png", area.AreaPk),
                                 areaBg);
}
}  // namespace Common
