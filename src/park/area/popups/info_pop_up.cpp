#include "park/area/popups/info_pop_up.h"

#include <algorithm>

#include "assets/asset_bundle_manager.h"
#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"
#include "ui/infinite_scroll.h"
#include "ui/ui_common_utility.h"

REGISTER(Common::InfoPopUp, Common::BasePopup)

namespace Common {
static constexpr int kRowsInView = 3;

void InfoPopUp::ShowMainAttraction(Ref<CommonAreaScene> scene) {
  const AttractionInfo& model = scene->AttractionInfo();
  const bool running = model.GetState() == MainAttractionState::Boost;
  boost->SetActive(running);
  if (running) boostTimer->text = UICommonUtility::GetRemainingTimeString(model.GetBoostRemainingTime());
  AssetBundleManager::GetTexture(AreaLook::MainAttractionPicture(model.ImagePath), attractionImageA);
  Describe(model, model.GetItemList());
}

void InfoPopUp::ShowTimeAttraction(int index, Ref<CommonAreaScene> scene) {
  const TimeAttractionInfo& model = scene->CurrentTimeAttraction();
  attractionImageA->GetObject().SetActive(index == 0);
  attractionImageB->GetObject().SetActive(index != 0);
  AssetBundleManager::GetTexture(AreaLook::TimeAttractionPicture(index, model.ImagePath),
                                 index == 0 ? attractionImageA : attractionImageB);
  Describe(model, model.GetItemList());
}

void InfoPopUp::Describe(const AttractionInfoBase& model, std::vector<ItemInfo> items) {
  teamObj->Get<Text>("LvText")->text = AreaLook::Level(model.Level);
  teamObj->Get<Text>("NameText")->text = model.GetName();
  teamObj->Get<Text>("DescriptionText")->text = model.GetDetail();
  for (ItemInfo& line : items) line.Num = line.NeedNum = -1;
  itemNode->Fill(itemParent, items);

  Show();
  bonusList->SetMaxCount(model.MaxLevel);
  bonusList->SetIndex(float(std::max(0, std::min(model.Level - 1, model.MaxLevel - kRowsInView))));
  bonusList->SetScrollSize();
}
}  // namespace Common
