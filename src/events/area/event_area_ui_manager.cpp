#include "events/area/event_area_ui_manager.h"

#include "app/task_manager.h"
#include "events/area/attractions/event_attraction_view.h"
#include "events/area/event_area_menu_controller.h"
#include "events/area/event_area_rules.h"
#include "events/area/event_bonus_chara_controller.h"
#include "events/event_utility.h"
#include "events/exchange/bonus_popups.h"
#include "net/api_manager.h"
#include "net/error_manager.h"
#include "net/records/events.h"
#include "net/records/replies.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "ui/pop_up_manager.h"

REGISTER(EventArea::EventAreaUIManager, EventArea::EventAreaButtons)

namespace EventArea {
static constexpr int kPlainBonus = 1;  // "type" of event_attraction/bonus

void EventAreaUIManager::Initialize(std::int64_t event) {
  eventId = event;
  eventAttractionController->GetObject().SetActive(true);
  eventAttractionController->Initialize(eventId, {this, &EventAreaUIManager::OnSelectAttraction});
  eventAreaMenuController->Initialize();
  BindButtons(eventId);
  SetStoryIcon(eventId);
  SetMissionIcon(eventId);
}

bool EventAreaUIManager::IsActive() const { return GetObject().ActiveInTree(); }

void EventAreaUIManager::OnSelectAttraction(Ref<EventAttractionView> view) {
  eventAreaMenuController->ShowAttractionMenu(view);
}

void EventAreaUIManager::OnSelectExchangeCharactor(std::int64_t exChangeCharId) {
  const auto* trader = TableManager<DB::EventExchangeCharacter>::Get(exChangeCharId);
  if (IsActive() && trader) eventAreaMenuController->ShowExchangeMenu(*trader);
}

// ---- the visitor's gift ---------------------------------------------------------------------------------------------
void EventAreaUIManager::SetEventExchangeBonus(const DB::EventExchangeBonus* bonus,
                                               Ref<EventBonusCharaController> hours) {
  eventExchangeBonus = bonus;
  eventBonusCharaController = hours;
  if (bonus) eventExchangeCharacterId = bonus->event_exchange_character_id;
}

void EventAreaUIManager::SetBonusUnit(Ref<MyRoomUnit> unit) {
  bonusUnit = unit;
  unit->SetActiveBalloonIconObject(!EventUtility::IsReceivedBonus(eventId, eventBonusCharaController.Get()));
}

void EventAreaUIManager::OnSelectBonusCharactor(Ref<MyRoomUnit> unit) {
  if (!IsActive() || APIManager::IsRequesting()) return;
  bonusUnit = unit;
  if (!eventExchangeBonus) return OpenBonusTimeOutPopup();
  if (EventUtility::IsReceivedBonus(eventId, eventBonusCharaController.Get())) return;
  PopUpManager::OpenPopUp<EventAreaBonusReceivePopup>(PopUpManager::PopUpType::EventBonusReceive,
                                                      {this, &EventAreaUIManager::ClaimBonus}, [] {
    PopUpManager::ClosePopUp(0);
  })->Show(*eventExchangeBonus);
}

void EventAreaUIManager::ClaimBonus() {
  if (!eventExchangeBonus || !eventBonusCharaController->IsBonusTime()) return OpenBonusTimeOutPopup();
  TaskManager::StartCoroutine(SendClaim(eventExchangeBonus->event_id));
}

Task EventAreaUIManager::SendClaim(std::int64_t event) {
  using Reply = API::EventAttractionBonusResponse;
  Answer<std::optional<Reply>> claimed;
  const ErrorManager::LateRefusal refusal;
  co_await APIManager::Get<Reply>("event_attraction/bonus", claimed, {}, {{"event_id", event}, {"type", kPlainBonus}});
  if (claimed.Given())
    OnSucceedBonus((co_await claimed).value_or(Reply()));
  else if (refusal.Code())
    OpenBonusTimeOutPopup();
}

void EventAreaUIManager::OnSucceedBonus(const API::EventAttractionBonusResponse& bonusResponse) {
  if (bonusUnit) bonusUnit->SetActiveBalloonIconObject(false);
  OpenPopupEventStory(bonusResponse);
}

void EventAreaUIManager::OpenPopupEventStory(const API::EventAttractionBonusResponse& bonusResponse) {
  TaskManager::StartCoroutine(OpenReceivesResultSinglePopup(RewardsIn(bonusResponse.reward_id_list)));
}

Task EventAreaUIManager::OpenReceivesResultSinglePopup(ItemRewards rewards) {
  SetStoryIcon(eventId);
  co_await AnnounceRewards(eventId, std::move(rewards));
}

void EventAreaUIManager::OpenBonusTimeOutPopup() {
  const auto* visitor = TableManager<DB::EventExchangeCharacter>::Get(eventExchangeCharacterId);
  EventUtility::OpenStayingTimeOverErrorPopup(visitor ? visitor->name : "ゲスト", {});
}
}  // namespace EventArea
