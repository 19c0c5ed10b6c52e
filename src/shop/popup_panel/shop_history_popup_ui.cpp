#include "shop/popup_panel/shop_history_popup_ui.h"

#include <fmt/format.h>
#include <algorithm>

#include "app/template_queue.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "shop/shop_view.h"
#include "ui/ui_common_utility.h"

REGISTER(ShopHistoryPopupUI, ShopPopupUIBase, OnLeftPageBtnClicked, OnRightPageBtnClicked, OnConsumeBtnClicked,
         OnGetBtnClicked)
REGISTER(ShopHistoryItemUI, Component)

void ShopHistoryPopupUI::OnCreate() { historyQueue = new TemplateQueue(HistoryTemplate, MAX_ITEM_PER_PAGE); }

void ShopHistoryPopupUI::OnDestroy() { Destroy(historyQueue); }

void ShopHistoryPopupUI::Initialize(const ShopData& product) {
  ShopPopupUIBase::Initialize(product);
  const auto held = Utility::ItemManager::GetDaiamondNums();
  CompensationNumText->text = std::to_string(held.paid);
  NoCompensationNumText->text = std::to_string(held.free);
  ShowTab(tab);
}

bool ShopHistoryPopupUI::isNeedUserDiamondHistory(const DB::UserDiamond& entry) const {
  return tab == HistoryType::GET ? entry.amount > 0 : entry.amount < 0;
}

void ShopHistoryPopupUI::ShowTab(HistoryType chosen) {
  tab = chosen;
  UICommonUtility::ShowHideButton(GetTabGo, tab == HistoryType::GET);
  UICommonUtility::ShowHideButton(ConsumeTabGo, tab == HistoryType::CONSUME);
  ShowPage(0);
}

void ShopHistoryPopupUI::ShowPage(int page) {
  const auto entries = OwnRows<DB::Model::UserDiamond>([this](auto& row) { return isNeedUserDiamondHistory(row); });
  const int count = int(entries.size());
  const int lastPage = std::max(0, count - 1) / MAX_ITEM_PER_PAGE;
  currentPage = std::clamp(page, 0, lastPage);
  PageText->text = fmt::format("{}/{}", currentPage + 1, lastPage + 1);
  LeftArrowGo->SetActive(currentPage > 0);
  RightArrowGo->SetActive(currentPage < lastPage);

  const Ref<Object> content = HistoryScrollRect->content->GetObject();
  UICommonUtility::EnqueueAllChilds(*historyQueue, content);
  for (int i = currentPage * MAX_ITEM_PER_PAGE; i < std::min(count, (currentPage + 1) * MAX_ITEM_PER_PAGE); ++i) {
    const Ref<Object> row = historyQueue->DequeueGo();
    row->SetParent(content, Keep::Nothing);
    row->Get<ShopHistoryItemUI>()->Initialize(*entries[i]);
  }
  ShopView::ScrollToTop(HistoryScrollRect);
}

void ShopHistoryItemUI::Initialize(const DB::UserDiamond& entry) {
  const bool isFree = entry.type == int(DB::Model::UserDiamond::amountType::FREE);
  TimeText->text = entry.created_at ? entry.created_at.Format("yyyy/MM/dd HH:mm:ss") : "-";
  CompensationNumText->text = std::to_string(isFree ? 0 : entry.amount);
  NoCompensationNumText->text = std::to_string(isFree ? entry.amount : 0);
}
