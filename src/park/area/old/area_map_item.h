#pragma once
// The map's own list of tickets, with its pages. The map now opens the popup ItemList instead.
#include "ui/infinite_scroll.h"
#include "ui/popup_ui_base.h"
class UseItemBase;

// A row of that list.
class AreaMapItem : public IScrollNode {
 public:
  FIELDS(index, colors)
  void UpdateItem(int entry) override;
  void OnClickUseButton();

  // From the list on to the panel around it.
  void UseItem();

  void OnClickItemUseOn() {}

  void OnClickItemUseOff() {}

  int index = -1;
  std::vector<Colour> colors{{1, 1, 1, 1}, {.9f, .9f, 1, 1}};
};

// Beside the scroll of that list.
class AreaMapItemControllerInfinite : public BaseScrollControllerInfinite {
 public:
  FIELDS(scrollRect)
  void OnPostSetupItems() override;

 private:
  Ref<ScrollView> scrollRect;  // none: the nearest one above
};

namespace AreaMap {
// The panel that holds the pages. Each call shows it, with the page of its name.
class AreaMapPopupPanel : public PopupUIBase {
 public:
  FIELDS(ItemListObj, ItemUseObj, ItemUseResult01Obj, ItemUseResult02Obj, ChangeTimeZoonObj, ItemUseErrorObj)
  void ItemListShow();

  // The panel alone.
  void ItemUseShow();

  void ItemUseResult01ObjShow(const UseItemBase& used);
  void ItemUseResult02ObjShow(const UseItemBase& used);
  void ChangeTimeZoonObjShow();
  void ItemUseErrorObjShow();

 private:
  void ShowPage(Ref<Object> page);
  void ShowResult(Ref<Object> page, const UseItemBase& used);

  Ref<Object> ItemListObj, ItemUseObj, ItemUseResult01Obj, ItemUseResult02Obj, ChangeTimeZoonObj, ItemUseErrorObj;
};

// The page with the list.
class ItemListPopup : public Component {
 public:
  FIELDS()
  void Show();

  // With the panel around it.
  void OnClickClose();
};
}  // namespace AreaMap
