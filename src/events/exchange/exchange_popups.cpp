#include "events/exchange/exchange_popups.h"
#include <algorithm>
#include "app/app_scene_manager.h"
#include "app/task_manager.h"
#include "app/texts.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/event_area_rules.h"
#include "events/event_utility.h"
#include "events/exchange/event_ex_change_menu_view.h"
#include "events/exchange/exchange_list.h"
#include "events/exchange/exchange_tabs.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/events.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "rewards/reward_view.h"
#include "ui/change_text.h"
#include "ui/simple_item_view.h"

REGISTER(EventAreaExchangePopup, Component)
REGISTER(EventAreaLotteryConfirmationPopup, Component, OnLotteryButton)

namespace Exchange = EventArea::Exchange;
using Utility::Const::ItemType;

void EventAreaExchangePopup::Show(std::int64_t eventId, std::int64_t exchageCharaId) {
  _eventId = eventId;
  const auto* trader = TableManager<DB::EventExchangeCharacter>::Get(exchageCharaId);
  const bool staysForGood = trader && trader->type == Exchange::FixedTrader;
  if (staysForGood) {
    _tabController->Hide();
    _tabController->SetData(*trader);
  } else {
    _tabController->Initialize(eventId, exchageCharaId);
  }
  _scrollView->Initialize(eventId, exchageCharaId, {this, &EventAreaExchangePopup::SetData});

  const DB::UserEventArea* area = EventArea::OwnArea(eventId);
  const auto menu = Find<EventArea::EventExChangeMenuView>(WithHidden);
  const bool othersMayCome = !menu || menu->_tradedCount < Exchange::SoldOutLimit;
  if (area) _stay.Start(_nextLotteryTimeText, area->exchange_character_end_time);
  _nextLotteryTimeText->Child("..")->SetActive(area && !staysForGood && othersMayCome);
  SetData();
}

void EventAreaExchangePopup::SetData() { Exchange::ShowHeldItems(_eventId, _holdItems); }

void EventAreaExchangePopup::OnUpdate() { _stay.Tick(); }

// ---- the draw -------------------------------------------------------------------------------------------------------
void EventAreaLotteryConfirmationPopup::Show(std::int64_t eventId, DateTime endDate, int lotCount) {
  _eventId = eventId;
  _isSent = false;
  _stay.Start(_nextLotteryTimeText, endDate);
  AssetBundleManager::GetItemTextureForID(ItemType::KISEKI, 0, Utility::Const::Size::S, _itemRawImage);

  const auto prices = Exchange::DrawPricesOf(eventId);
  const auto next = std::ranges::find(prices, lotCount + 1, &DB::EventExchangeCharacterPickup::pickup_count);
  const DB::EventExchangeCharacterPickup last = prices.empty() ? DB::EventExchangeCharacterPickup{} : *prices.back();
  const int cost = next != prices.end() ? (*next)->kiseki_consume : last.kiseki_consume;
  const int held = Utility::ItemManager::GetNum(ItemType::KISEKI);
  _costNumText->text = std::to_string(cost);
  _holdNumText->text = held >= cost ? ChangeText(held, held - cost) : "";
  _noHoldNumText->text = held >= cost ? "" : std::to_string(held);

  const std::string drawsLeft = std::to_string(last.pickup_count - lotCount);
  _rotteryInfoText->text = ReplaceAll(ReplaceAll(_lotteryInfoString, "#NUM#", drawsLeft), "\\n", "\n");

  const bool allowed = held >= cost && next != prices.end();
  _okButtonOnObject->SetActive(allowed);
  _okButtonOffObject->SetActive(!allowed);
}

void EventAreaLotteryConfirmationPopup::OnUpdate() { UpdateLotteryTimeText(); }

void EventAreaLotteryConfirmationPopup::UpdateLotteryTimeText() { _stay.Tick(); }

void EventAreaLotteryConfirmationPopup::OnLotteryButton() {
  if (_isSent || Exchange::LeaveIfOver(_eventId)) return;  // the next trader comes free
  _isSent = true;
  TaskManager::StartCoroutine(Draw());
}

Task EventAreaLotteryConfirmationPopup::Draw() {
  Answer<> drawn;
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get("event_attraction/lottery", drawn, {}, {{"event_id", _eventId}});
  if (drawn.Given())
    AppSceneManager::ReloadScene();
  else
    _isSent = false;
  if (refusal.Code())
    EventUtility::OpenErrorPopup("いま呼べる別のお店はありません。", [] { AppSceneManager::ReloadScene(); });
}
