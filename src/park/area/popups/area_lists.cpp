#include "park/area/popups/area_lists.h"

#include "park/area/area_look.h"
#include "park/area/common_area_scene.h"

REGISTER(CommonAreaListNode, IScrollNode)
REGISTER(CommonAreaTextNode, IScrollNode)
REGISTER(CommonAreaListNodeControllerInfinite, BaseScrollControllerInfinite)
REGISTER(CommonAreaTextNodeControllerInfinite, BaseScrollControllerInfinite)

void CommonAreaListNode::UpdateItem(int count) {
  const AreaInfo& area = CommonAreaScene::Shown()->AreaInfo();
  const int present = area.GetAreaLevel() - 1;
  lvNum->text = AreaLook::Level(count + 1);
  descript->text = area.GetBounsDescription(count);
  currentBase->SetActive(count <= present);
  currentBase->Child(1)->SetActive(count == present);
  otherBase->SetActive(count != present);
}

void CommonAreaTextNode::UpdateItem(int count) {
  const Ref<CommonAreaScene> scene = CommonAreaScene::Shown();
  if (lvNum) lvNum->text = AreaLook::Level(count + 1);
  switch (ItemType) {
    case NodeType::AttractionBonus: descript->text = scene->AttractionInfo().GetBonusDetail(count); break;
    case NodeType::TimeAttractionStok: descript->text = scene->CurrentTimeAttraction().GetStockDetail(count); break;
    case NodeType::TimeAttractionBonus: descript->text = scene->CurrentTimeAttraction().GetBonusDetail(count); break;
  }
}
