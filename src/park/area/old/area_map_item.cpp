#include "park/area/old/area_map_item.h"

#include "rewards/item_use_popup.h"

REGISTER(AreaMapItem, IScrollNode, OnClickUseButton, OnClickItemUseOn, OnClickItemUseOff)
REGISTER(AreaMapItemControllerInfinite, BaseScrollControllerInfinite)
REGISTER(AreaMap::AreaMapPopupPanel, PopupUIBase, ItemListShow)
REGISTER(AreaMap::ItemListPopup, Component, OnClickClose)

// Tells a developer that some screen still uses this list.
static void ReportUse() { Log::Error("使用箇所あり"); }

void AreaMapItem::UpdateItem(int entry) {
  index = entry;
  ReportUse();
}

void AreaMapItem::OnClickUseButton() { UseItem(); }

void AreaMapItem::UseItem() {
  ReportUse();
  GetObject().GetAbove<AreaMap::ItemListPopup>()->GetObject().SetActive(false);
  GetObject().GetAbove<AreaMap::AreaMapPopupPanel>()->Show();
}

void AreaMapItemControllerInfinite::OnPostSetupItems() {
  BaseScrollControllerInfinite::OnPostSetupItems();
  if (!scrollRect) scrollRect = GetObject().GetAbove<ScrollView>();
  scrollRect->movement = ScrollView::Movement::elastic;
  scrollRect->SetPosition({0, maxCount > 1 ? 1 - index / float(maxCount - 1) : 1});
}

namespace AreaMap {
void AreaMapPopupPanel::ItemListShow() { ShowPage(ItemListObj); }

void AreaMapPopupPanel::ItemUseShow() { Show(); }

void AreaMapPopupPanel::ItemUseResult01ObjShow(const UseItemBase& used) { ShowResult(ItemUseResult01Obj, used); }

void AreaMapPopupPanel::ItemUseResult02ObjShow(const UseItemBase& used) { ShowResult(ItemUseResult02Obj, used); }

void AreaMapPopupPanel::ChangeTimeZoonObjShow() { ShowPage(ChangeTimeZoonObj); }

void AreaMapPopupPanel::ItemUseErrorObjShow() { ShowPage(ItemUseErrorObj); }

void AreaMapPopupPanel::ShowPage(Ref<Object> page) {
  Show();
  page->SetActive(true);
}

void AreaMapPopupPanel::ShowResult(Ref<Object> page, const UseItemBase& used) {
  ShowPage(page);
  page->Get<ItemUseResultPopup>()->Show(used);
}

void ItemListPopup::Show() { GetObject().SetActive(true); }

void ItemListPopup::OnClickClose() {
  GetObject().SetActive(false);
  GetObject().GetAbove<AreaMapPopupPanel>()->OnCloseBtnClicked();
}
}  // namespace AreaMap
