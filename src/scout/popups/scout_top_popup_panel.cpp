#include "scout/popups/scout_top_popup_panel.h"

#include "scout/popups/scout_card_detail_popup_ui.h"
#include "scout/popups/scout_confirmations.h"
#include "scout/popups/scout_detail_popup_ui.h"
#include "scout/popups/scout_tick_use_ui.h"
#include "scout/popups/web_view_popup_ui.h"

REGISTER(ScoutTopPopupPanel, ScoutPopupHost)

template <class Page>
Ref<Page> ScoutTopPopupPanel::ShowPageIn(Ref<Object> container) {
  for (Ref<Page> page : container->AllBelow<Page>(WithHidden)) {
    if (&page->GetType() != &TypeOf<Page>()) continue;
    ShowPage(page->GetObject());
    return page;
  }
  return {};
}

Ref<Object> ScoutTopPopupPanel::ContainerFor(const GachaInfo& option) const {
  return option.BonusNum != 0 ? PremierWithBonusGo : PremierNoBonusGo;
}

void ScoutTopPopupPanel::OpenPremierGo(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  if (IsOpen()) return;
  Ref<Object> container = ContainerFor(*option);
  if (option->ConsumeType == ScoutData::ConsumeType::TICKET)
    ShowPageIn<ScoutTickUseUI>(container)->Initialize(scout);
  else if (option->CanGacha())
    ShowPageIn<ScoutCheckPopupUI>(container)->Initialize(scout, option);
  else
    ShowPageIn<ScoutCheckErrorPopupUI>(container)->Initialize(scout, option);
}

void ScoutTopPopupPanel::OpenChckTicketUseGo(Shared<ScoutData> scout, Shared<GachaInfo> option,
                                             const Utility::BaseItemData&) {
  ShowPageIn<ScoutCheckTicketUseUI>(ContainerFor(*option))->Initialize(scout, option);
}

void ScoutTopPopupPanel::OpenCoinGachaGo(Shared<ScoutData> scout, Shared<GachaInfo> option) {
  if (!IsOpen()) ShowPageIn<CoinGachaPopupUI>(CoinGachaGo)->Initialize(scout, option);
}

void ScoutTopPopupPanel::OpenCardDetailGo(Shared<ScoutData> scout) {
  if (!IsOpen()) ShowPageIn<ScoutCardDetailPopupUI>(CardDetailGo)->Initialize(scout, {});
}

Ref<ScoutDetailPopupUI> ScoutTopPopupPanel::ShowWebPages(Ref<Object> page, Shared<ScoutData> scout) {
  ShowPage(page);
  Ref<ScoutDetailPopupUI> tabs = page->GetBelow<ScoutDetailPopupUI>(WithHidden);
  tabs->Initialize(scout);
  tabs->SetTabNum(scout->IsCoin() || scout->Type == ScoutData::ScoutType::SELECT_SCOUT ? 0 : 2);
  return tabs;
}

void ScoutTopPopupPanel::OpenScoutDetailGo(Shared<ScoutData> scout) {
  if (!IsOpen()) ShowWebPages(ScoutDetailGo, scout)->ChangeTab(int(ScoutDetailPopupUI::Tab::NORMAL));
}

void ScoutTopPopupPanel::OpenProportionGo(Shared<ScoutData> scout, Shared<GachaInfo>) {
  ShowWebPages(ProportionGo, scout)->ChangeTab(int(ScoutDetailPopupUI::Tab::CONFIRMEDOVERRARELY));
}

void ScoutTopPopupPanel::OpenContentDetailGo(Shared<ScoutData> scout) {
  if (IsOpen()) return;
  ShowPage(ContentDetailGo);
  ContentDetailGo->Get<WebViewPopupUI>()->Initialize(*scout, true, true);
}
