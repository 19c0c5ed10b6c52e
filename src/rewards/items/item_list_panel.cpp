#include "rewards/items/item_list_panel.h"

#include <algorithm>

#include "app/scenes.h"
#include "app/time_info.h"
#include "cards/card_data_manager.h"
#include "home/shell/header_controller.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/player.h"
#include "rewards/reward_view.h"
#include "ui/infinite_scroll.h"
#include "ui/ui_common_utility.h"

REGISTER(ItemListScene, AppFw::SceneBase)
REGISTER(ItemListPanel, AppFw::PanelBase, OnConsumptionBtnClicked, OnParkBtnClicked, OnEnhanceBtnClicked,
         OnOtherBtnClicked)

using Utility::ItemTab;

namespace {
bool IsHeld(const DB::Item& item) { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item.id) > 0; }

std::vector<DB::Item*> ItemsOf(ItemTab tab) {
  const DateTime now = TimeInfo::NowData();
  auto items = TableManager<DB::Item>::GetList();
  std::erase_if(items, [&](const DB::Item* item) {
    const bool expired = item->expire_day && item->expire_day < now;
    return ItemTab(item->tab_id) != tab || item->event_id != 0 || expired || !IsHeld(*item);
  });
  std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) { return a->order_num < b->order_num; });

  // The conversion item is listed as long as the player has some, whatever its row says.
  auto* conversion = TableManager<DB::Item>::Get(Utility::ItemManager::VelkwinWhiteID);
  if (conversion && ItemTab(conversion->tab_id) == tab && IsHeld(*conversion) && !std::ranges::count(items, conversion))
    items.push_back(conversion);
  return items;
}
}  // namespace

Task ItemListScene::DoAwake() {
  HeaderController::SetMainTiele("アイテムリスト");
  HeaderController::SetSubTiele("所持アイテムを確認することができます");
  StartTask(HeaderController::instance()->SetTitleUI("ItemListScene"));
  co_await CardDataManager::GetUserCardData();
  co_await NextFrame();
}

Task ItemListPanel::DoAwake() {
  itemListAnimation->GetObject().SetActive(false);
  itemSideAnimation->GetObject().SetActive(false);
  co_await NextFrame();
}

Task ItemListPanel::OnBusiness() { co_await NextFrame(); }

void ItemListPanel::DoStart() {
  HeaderController::instance()->AddButtonEvent({this, &ItemListPanel::onReturnBtnClicked}, true);
  currentItemType = ItemTab::CONSUME;
  for (Ref<Animator> part : {itemListAnimation, itemSideAnimation}) {
    part->GetObject().SetActive(true);
    part->Play("In", 0, 0);
  }
  InitializeItemList();
}

void ItemListPanel::InitializeItemList() {
  for (int i = 0; i < int(BtnList.size()); ++i)
    UICommonUtility::ShowHideButton(BtnList[i], int(currentItemType) == i + 1);
  itemList = ItemsOf(currentItemType);
  NoItemText->SetActive(itemList.empty());
  RewardView::FillList(layout, int(itemList.size()));
}

void ItemListPanel::OnConsumptionBtnClicked() { StartTask(ChangeTab(ItemTab::CONSUME)); }

void ItemListPanel::OnParkBtnClicked() { StartTask(ChangeTab(ItemTab::PARK)); }

void ItemListPanel::OnEnhanceBtnClicked() { StartTask(ChangeTab(ItemTab::ENHANCE)); }

void ItemListPanel::OnOtherBtnClicked() { StartTask(ChangeTab(ItemTab::OTHERS)); }

Task ItemListPanel::ChangeTab(ItemTab tab) {
  if (isOutAnimationPlaying) co_return;
  isOutAnimationPlaying = true;
  itemListAnimation->Play("Out", 0, 0);
  co_await Until([this] { return itemListAnimation->Finished(); });
  isOutAnimationPlaying = false;
  itemListAnimation->Play("In", 0, 0);
  if (tab == currentItemType) co_return;
  currentItemType = tab;
  InitializeItemList();
}

void ItemListPanel::onReturnBtnClicked() { ChangeScene<MenuTopScene>(); }
