#include "scout/popups/scout_tick_use_ui.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/common_utility.h"
#include "app/time_info.h"
#include "assets/asset_bundle_manager.h"
#include "scout/popups/scout_top_popup_panel.h"
#include "ui/ui_common_utility.h"

REGISTER(ScoutTickUseUI, ScoutPage, OnCloseBtnClicked)
REGISTER(ScoutTicketInfoUI, Component, OnUseBtnClicked, OnShopBtnClicked)

using Utility::BaseItemData;
using Utility::Const::ItemType;

void ScoutTickUseUI::OnEnable() {
  ScoutPage::OnEnable();
  ScoutManager::instance().RegisterScoutCallback({this, &ScoutTickUseUI::onReceiveScoutCallback});
}

void ScoutTickUseUI::OnDisable() {
  ScoutPage::OnDisable();
  ScoutManager::instance().UnRegisterScoutCallback({this, &ScoutTickUseUI::onReceiveScoutCallback});
}

void ScoutTickUseUI::onReceiveScoutCallback(ScoutManager::ScoutOperation, Shared<GachaInfo>, ScoutData::Choice) {
  initializeItemInfo();
}

void ScoutTickUseUI::Initialize(Shared<ScoutData> scout) {
  Remember(scout, {});
  initializeItemInfo();
}

void ScoutTickUseUI::initializeItemInfo() {
  Ref<Object> content = TicketScrollRect->content->GetObject();
  CommonUtility::DestroyAllChilds(content);
  const std::vector<BaseItemData> tickets = getTicketList();
  NoTicketText->SetActive(tickets.empty());
  for (const BaseItemData& ticket : tickets) {
    Ref<Object> row = Copy(TicketTemplate, content, Keep::Nothing);
    row->SetActive(true);
    row->Get<ScoutTicketInfoUI>()->Initialize(scoutData, getGachaInfo(ticket), ticket);
  }
  After(.1f, {this, [this] { TicketScrollRect->SetPosition({0, 1}); }});
}

std::vector<BaseItemData> ScoutTickUseUI::getTicketList() const {
  std::vector<BaseItemData> tickets;
  for (const Shared<GachaInfo>& option : scoutData->CachaInfoList) {
    if (option->ConsumeType != ScoutData::ConsumeType::TICKET) continue;
    const auto ticket = Utility::ItemManager::GetItem(ItemType::ITEM, option->FirstItemID());
    if (!ticket || (ticket->Num < 1 && !option->IsPromotedNow())) continue;
    if (ticket->LimitAt && TimeInfo::NowData() >= ticket->LimitAt) continue;
    tickets.push_back(*ticket);
  }
  return tickets;
}

Shared<GachaInfo> ScoutTickUseUI::getGachaInfo(const BaseItemData& ticket) const {
  for (const Shared<GachaInfo>& option : scoutData->CachaInfoList)
    if (std::ranges::count(option->ItemID, std::uint32_t(ticket.PK))) return option;
  return {};
}

void ScoutTicketInfoUI::Initialize(Shared<ScoutData> scout, Shared<GachaInfo> option, const BaseItemData& ticket) {
  scoutData = scout;
  gachaInfo = option;
  itemInst = ticket;
  AssetBundleManager::GetItemTextureForID(ItemType::ITEM, option->FirstItemID(), Utility::Const::Size::S, ItemImage);
  ItemNameText->text = ticket.Num != 0 ? fmt::format("{}x{}", ticket.Name, ticket.Num) : ticket.Name;
  HoldNumText->text = std::to_string(ticket.Num);
  DescriptionText->text = ticket.Detail;

  const bool usable = option->CanGacha();
  UICommonUtility::ShowHideButton(UseBtnGo, usable);
  UseBtnGo->SetActive(usable);
  ShopBtnGo->SetActive(!usable);

  DateObj->SetActive(bool(ticket.LimitAt));
  if (ticket.LimitAt)
    UICommonUtility::SetRemainingTime(this, RemainingDayText, RemainingTimeText, ticket.GetRemainingTime(),
                                      {this, &ScoutTicketInfoUI::updateRemainTimeText});
}

void ScoutTicketInfoUI::updateRemainTimeText() {
  RemainingTimeText->text = UICommonUtility::GetRemainingTimeString(itemInst.GetRemainingTime());
  if (RemainingTimeText->text != "00:00:00") return;
  UICommonUtility::ShowHideButton(UseBtnGo, false);
  UseBtnGo->Get<Button>()->interactable = false;
}

void ScoutTicketInfoUI::OnUseBtnClicked() {
  if (!gachaInfo->CanGacha()) return;
  GetObject().GetAbove<ScoutTopPopupPanel>()->OpenChckTicketUseGo(scoutData, gachaInfo, itemInst);
}

void ScoutTicketInfoUI::OnShopBtnClicked() { ScoutPage::GoToShop(MenuInfo::Shop::Diamond); }
