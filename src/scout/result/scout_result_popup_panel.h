#pragma once
#include "ui/infinite_scroll.h"
#include "ui/popup_ui_base.h"

// Small windows of the draw scene for the bonus and for costumes. The result screen uses the common receipts instead.
class ScoutResultPopupPanel : public PopupUIBase {
 public:
  FIELDS(Bonus, CostumeSingle, CostumeMulti)
  void OpenBonus();
  void OpenCostumeSingle();
  void OpenCostumeMulti();

  // At once, without a way out.
  void OnCloseBtnClicked() override;

  bool IsFinish() const { return !isOpen; }

 private:
  void OpenCostumes(Ref<Object> view);

  Ref<Object> Bonus, CostumeSingle, CostumeMulti;
  bool isOpen = false;
};

// What came on top of the draw, and how long it lasts.
class ScoutResultBonusUI : public Component {
 public:
  FIELDS(itemIcon, detail, remainingTime)
  void Show();
  void OnClickClose();

 private:
  Ref<Image> itemIcon;
  Ref<Text> detail, remainingTime;
};

// One costume that came with a new card; also a row of their list.
class ScoutResultDressNode : public IScrollNode {
 public:
  FIELDS(name, dressName, nickName, itemIcon)
  void UpdateItem(int index) override;

 private:
  Ref<Text> name, dressName, nickName;
  Ref<Image> itemIcon;
};

// The costumes that came with new cards: one by itself, or a list.
class ScoutResultDressUI : public Component {
 public:
  FIELDS(scrollController, single)
  void Show();
  void OnClickClose();

 private:
  Ref<BaseScrollControllerInfinite> scrollController;
  Ref<ScoutResultDressNode> single;
};
