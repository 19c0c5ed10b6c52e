#include "events/exchange/exchange_tabs.h"
#include "events/exchange/exchange_list.h"
#include "events/exchange/exchange_stock.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "ui/set_gray_out_materials.h"

REGISTER(EventArea::EventAreaExchangeTabView, Component)
REGISTER(EventArea::EventAreaExchangeTabController, Component, OnSelectTab)

namespace EventArea {
void EventAreaExchangeTabView::Initialize(std::int64_t id, const std::string& npcIdString) {
  _exchageCharaId = id;
  Exchange::LoadIcon(npcIdString, _charaImage);
}

void EventAreaExchangeTabView::SetTabOnOff(bool isOn) {
  _onObject->SetActive(isOn);
  _offObject->SetActive(!isOn);
  if (isOn)
    _charaGrayOut->SetGrayIn();
  else
    _charaGrayOut->SetGrayOut();
}

Shared<Picture> EventAreaExchangeTabView::GetIconTexture() const {
  return _charaImage->Enabled() ? _charaImage->picture : Shared<Picture>();
}

void EventAreaExchangeTabController::Initialize(std::int64_t eventId, std::int64_t exchageCharaId) {
  GetObject().SetActive(true);
  auto traders = TableManager<DB::EventExchangeCharacter>::GetList();
  std::erase_if(traders, [eventId](auto* trader) {
    return trader->event_id != eventId || trader->type == Exchange::TraderWithoutTab;
  });

  _selectTabIndex = -1;
  for (std::size_t i = 0; i < _tabView.size(); ++i) {
    _tabView[i]->GetObject().SetActive(i < traders.size());
    if (i >= traders.size()) continue;
    const bool stays = traders[i]->id == exchageCharaId;
    _tabView[i]->Initialize(traders[i]->id, Exchange::IconIdOf(*traders[i]));
    _tabView[i]->SetTabOnOff(stays);
    if (stays) _selectTabIndex = int(i);
  }
  if (const auto* staying = TableManager<DB::EventExchangeCharacter>::Get(exchageCharaId)) SetData(*staying);
}

void EventAreaExchangeTabController::SetData(const DB::EventExchangeCharacter& exchangeCharacter) {
  _selectCharaNameText->text = exchangeCharacter.name;
  Exchange::LoadIcon(Exchange::IconIdOf(exchangeCharacter), _selectCharaIconRawImage);
}

void EventAreaExchangeTabController::OnSelectTab(int selectIndex) {
  if (selectIndex == _selectTabIndex) return;
  _selectTabIndex = selectIndex;
  const Ref<EventAreaExchangeTabView> chosen = _tabView.at(std::size_t(selectIndex));
  for (Ref<EventAreaExchangeTabView> tab : _tabView) tab->SetTabOnOff(tab == chosen);
  _exchangeScrollView->SetNodeData(chosen->GetExchageCharaId());
}

void EventAreaExchangeTabController::Hide() { GetObject().SetActive(false); }
}  // namespace EventArea
