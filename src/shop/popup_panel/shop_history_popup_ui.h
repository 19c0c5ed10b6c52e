#pragma once
#include "net/records/names.h"
#include "shop/shop_popup_ui_base.h"
class TemplateQueue;

// The player's diamonds entry by entry, received or spent, ten on a page.
class ShopHistoryPopupUI : public ShopPopupUIBase {
 public:
  MEMBER_ENUM(HistoryType, GET, CONSUME)
  FIELDS(HistoryScrollRect, HistoryTemplate, LeftArrowGo, RightArrowGo, PageText, ConsumeTabGo, GetTabGo,
         CompensationNumText, NoCompensationNumText)
  static constexpr int MAX_ITEM_PER_PAGE = 10;

  void Initialize(const ShopData&) override;

  void OnLeftPageBtnClicked() { ShowPage(currentPage - 1); }

  void OnRightPageBtnClicked() { ShowPage(currentPage + 1); }

  void OnConsumeBtnClicked() { ShowTab(HistoryType::CONSUME); }

  void OnGetBtnClicked() { ShowTab(HistoryType::GET); }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  bool isNeedUserDiamondHistory(const DB::UserDiamond&) const;
  void ShowTab(HistoryType);

  // From 0; the nearest that exists.
  void ShowPage(int page);

  Ref<ScrollView> HistoryScrollRect;
  Ref<Object> HistoryTemplate, LeftArrowGo, RightArrowGo, ConsumeTabGo, GetTabGo;
  Ref<Text> PageText, CompensationNumText, NoCompensationNumText;
  Ref<TemplateQueue> historyQueue;
  HistoryType tab = HistoryType::GET;
  int currentPage = 0;
};

// One entry.
class ShopHistoryItemUI : public Component {
 public:
  FIELDS(TimeText, CompensationNumText, NoCompensationNumText)
  void Initialize(const DB::UserDiamond&);

 private:
  Ref<Text> TimeText, CompensationNumText, NoCompensationNumText;
};
