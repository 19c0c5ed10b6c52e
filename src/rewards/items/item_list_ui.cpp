#include "rewards/items/item_list_ui.h"

#include <fmt/format.h>

#include "app/scenes.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/popup_bp_recovery.h"
#include "home/menu/menu_info.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/items.h"
#include "net/records/park.h"
#include "rewards/item_use_popup.h"
#include "rewards/items/item_list_panel.h"
#include "rewards/items/park_tickets.h"
#include "ui/pop_up_manager.h"
#include "ui/ui_common_utility.h"

REGISTER(ItemListUI, IScrollNode, OnUseBtnClicked)

using PopUpType = PopUpManager::PopUpType;
using Utility::ItemTab;
using Utility::ItemTransitionTarget;

namespace {
int Held(const DB::Item& item) { return Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, item.id); }

const DB::UserItem* OwnRowOf(const DB::Item& item) {
  return OwnRow<DB::UserItem>([&item](auto& row) { return row.item_id == item.id; });
}

bool HasUseButton(const DB::Item& item) {
  return ItemTab(item.tab_id) == ItemTab::CONSUME || ItemTab(item.tab_id) == ItemTab::OTHERS;
}

bool WouldOverfillBp(const DB::Item& item) {
  auto* player = OwnUser();
  const int points = Json::Read<UseItemBase::PurseData>(item.value).value_or(UseItemBase::PurseData()).amount;
  return player && player->GetBP() + points > DB::Model::User::BP_LIMIT;
}

bool HasOrdinaryRequest() {
  return OwnRow<DB::UserWork>([](auto& own) {
    const auto* work = TableManager<DB::Work>::Get(own.work_id);
    return work && work->kind != ParkTickets::kImportantWork;
  });
}

// Whether it would change anything in the park now.
bool CanUseTicket(const DB::Item& ticket) {
  if (!OwnRowOf(ticket)) return false;
  if (ParkTickets::BringsRequests(ticket.name)) return !HasOrdinaryRequest();
  const bool noon = Utility::ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NOON;
  return noon != ParkTickets::BringsDay(ticket.name);
}

void GoToTradeShop() {
  auto& menu = SceneInfoManager::GetSceneInfo<MenuInfo>();
  menu.Init();
  menu.SetMenu(MenuInfo::Menu::Shop);
  menu.SetShop(MenuInfo::Shop::Trade);
  AppSceneManager::ChangeScene<MenuTopScene>();
}
}  // namespace

void ItemListUI::UpdateItem(int index) {
  itemPanelList = GetObject().GetAbove<ItemListPanel>();
  item = (itemPanelList ? itemPanelList->itemList : GetObject().GetAbove<ItemListPopUp>()->itemList).at(index);
  ItemTitleText->text = item->name;
  ItemDescriptionText->text = item->detail;
  HoldNumText->text = std::to_string(Held(*item));
  ShowRemainingTime();
  UsedBtnGo->SetActive(HasUseButton(*item));
  UICommonUtility::ShowHideButton(UsedBtnGo, canUse());
  AssetBundleManager::GetItemTexture(Utility::Const::ItemType::ITEM, item->image_id, Utility::Const::Size::S,
                                     Cmn_SampleItemS);
}

void ItemListUI::ShowRemainingTime() {
  RemainingDayText->GetObject().Parent()->SetActive(bool(item->expire_day));
  if (!item->expire_day) return;
  const TimeSpan left = std::max(item->expire_day - TimeInfo::NowData(), TimeSpan());
  RemainingDayText->text = fmt::format("残り{}日", left.Days());
  RemainingTimeText->text = fmt::format("残り{}時間", left.Hours());
  RemainingMinuteText->text = fmt::format("残り{}分", left.Minutes());
  RemainingDayText->SetEnabled(left.Days() >= 1);
  RemainingTimeText->SetEnabled(left.Days() < 1 && left.Hours() >= 1);
  RemainingMinuteText->SetEnabled(left.Days() < 1 && left.Hours() < 1);
}

bool ItemListUI::canUse() const {
  if (!itemPanelList) return CanUseTicket(*item);
  if (item->id == Utility::ItemManager::BpRecovery && WouldOverfillBp(*item)) return false;
  return HasUseButton(*item) && Held(*item) > 0 && item->transition_target > 0;
}

void ItemListUI::OnUseBtnClicked() {
  if (!canUse()) return;
  if (!itemPanelList) {
    auto question = PopUpManager::OpenPopUp<PopUp::ItemUsePopup>(PopUpType::ItemUse);
    question->Show(*OwnRowOf(*item), PopUp::ItemUsePopup::UseItemType::Ticket);
    return;
  }
  switch (ItemTransitionTarget(item->transition_target)) {
    case ItemTransitionTarget::PARK_TOP: itemPanelList->ChangeScene<AreaMapScene>(); break;
    case ItemTransitionTarget::SCOUT_TOP: itemPanelList->ChangeScene<ScoutTopScene>(); break;
    case ItemTransitionTarget::SHOP: GoToTradeShop(); break;
    case ItemTransitionTarget::NONE: OpenBpRecovery(); break;
  }
}

void ItemListUI::OpenBpRecovery() {
  auto recover = [] { Find<PopupBpRecovery>()->OnOkBtnClicked(); };
  auto popup = PopUpManager::OpenPopUp<PopupBpRecovery>(PopUpType::BpRecovery, {}, {itemPanelList, recover});
  popup->Initialize(PopupBpRecovery::BpRecoverTyoe::USE, 1, {itemPanelList, &ItemListPanel::InitializeItemList});
}
