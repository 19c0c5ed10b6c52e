#include "events/area/event_area_scene.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "events/area/charge/event_area_charge_animation_controller.h"
#include "events/area/event_area_bg_controller.h"
#include "events/area/event_area_rules.h"
#include "events/area/event_area_ui_manager.h"
#include "events/area/event_bonus_chara_controller.h"
#include "events/event_utility.h"
#include "home/shell/header_controller.h"
#include "net/api_manager.h"
#include "net/client_api.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "park/stage/my_room_unit.h"
#include "park/stage/spine_manager.h"
#include "scenario/tutorial/tutorial_manager.h"

REGISTER(EventAreaScene, AppFw::SceneBase)

namespace {
using Common::SpineManager;

// DB::EventAttractionNpcRate::character_type.
enum CharacterType { kHero = 1, kGuest = 2 };

constexpr float kHeroLine = -1.5f;  // the stage lines heroes up at z = 0, where the attractions stand
constexpr float kVisitorLine = -2;  // in front of them, and clear of the footer
constexpr float kHeroSpan = 8;      // from the first of them to the last, at most

// Who walks about during this visit.
struct Strollers {
  std::vector<CommonAreaUnitInfo> heroes;
  std::vector<std::string> guests;
};

// Who trades there now; null before the first visit.
const DB::EventExchangeCharacter* TraderOf(std::int64_t event) {
  const auto* area = EventArea::OwnArea(event);
  return area ? TableManager<DB::EventExchangeCharacter>::Get(area->exchange_character_id) : nullptr;
}

Strollers DrawStrollers(std::int64_t event) {
  const bool isNoon = Utility::ClientAPI::GetTimeStatus() == Utility::Const::TimeStatus::NOON;
  Strollers drawn;
  for (const auto& row : TableManager<DB::EventAttractionNpcRate>::GetData()) {
    if (row.event_id != event || Random::Int(1, 10001) >= (isNoon ? row.noon_rate : row.night_rate)) continue;
    if (const auto* hero = TableManager<DB::Hero>::Get(row.character_id); hero && row.character_type == kHero) {
      CommonAreaUnitInfo& unit = drawn.heroes.emplace_back();
      unit.SpineID = hero->spine_id;
      unit.UnitId = std::atoi(hero->spine_id.c_str());
    }
    if (const auto* guest = TableManager<DB::Guest>::Get(row.character_id); guest && row.character_type == kGuest)
      drawn.guests.push_back(guest->spine_id);
  }
  return drawn;
}
}  // namespace

Task EventAreaScene::DoAwake() {
  eventId = EventUtility::GetEventId();
  if (EventUtility::IsCloseEvent(eventId, EventKind::Area)) EventArea::LeaveClosedEvent();
  co_await Initialized();
  HeaderController::SetUserInfoUI(HeaderController::UserStatusType::BP);
  HeaderController::SetMainTiele("遊園地 -イベントエリア-");
  HeaderController::SetSubTiele("イベント中のみ開放される特別なエリアです");
  if (TutorialManager::instance()) *SpineManager::IsDontTouch = true;
}

Task EventAreaScene::Initialized() {
  if (!std::exchange(keepsObjects, true)) AssetBundleManager::SetEnebaleObjectCash();
  co_await APIManager::Get("event_attraction/check", {}, {}, {{"event_id", eventId}});
  if (!eventAreaBgController) co_await BuildBackground();
  stageObject->SetActive(true);
  co_await NextFrame();

  co_await PlaceStrollers();
  PlaceTrader();
  // The hub comes before the visitor, which asks it about the gift as soon as its figure is there.
  eventAreaObject->SetActive(true);
  eventAreaUIManager->Initialize(eventId);
  PlaceVisitor();
  co_await NextFrame();
  EventUtility::PlayEventBgm(eventId);
}

Task EventAreaScene::BuildBackground() {
  const std::string path = fmt::format("Assets/AssetBundle/Images/Event/Park/Prefabs/EventArea{:04}.prefab", eventId);
  const Ref<Object> scenery = co_await AssetBundleManager::LoadObject(path, GetObject());
  if (!scenery) {
    Log::Error(fmt::format("event {} has no scenery", eventId));
    co_return;
  }
  scenery->SetLocal({});
  eventAreaBgController = scenery->Add<EventArea::EventAreaBgController>();
  eventAreaBgController->Initialize(eventId, uiBackCamera);
  EventAreaAct->BackObject = scenery->FindBelow("BackObject");
  EventAreaAct->FrontObject = scenery->FindBelow("BgFrontCanvas");
}

Task EventAreaScene::PlaceStrollers() {
  Strollers drawn = DrawStrollers(eventId);
  // Nobody walks past his own stall.
  if (const auto* trader = TraderOf(eventId)) std::erase(drawn.guests, trader->spine_id);
  // Without heroes the stage would bring those of the room.
  if (!drawn.heroes.empty()) co_await spineManager->LoadSpineData(drawn.heroes, true);
  const auto& heroes = SpineManager::UnitList();
  for (std::size_t i = 0; i < heroes.size(); ++i) {
    const float across = (float(i) + .5f) / float(heroes.size()) - .5f;
    heroes[i]->GetObject().SetLocalPosition({across * kHeroSpan, 0, kHeroLine});
  }
  for (const auto& guest : drawn.guests) spineManager->LoadWorkSpineData(guest, SpineManager::kWanderingGuest);
}

void EventAreaScene::PlaceTrader() {
  if (const auto* trader = TraderOf(eventId))
    spineManager->LoadWorkEventSpineData(std::to_string(trader->id), trader->spine_id, SpineManager::kWorkGuest);
}

void EventAreaScene::PlaceVisitor() {
  Destroy(eventBonusCharaController);
  eventBonusCharaController = new EventBonusCharaController({}, {this, &EventAreaScene::ChangeBonusTaime});
  eventBonusCharaController->Initialize();
  ChangeBonusTaime(eventBonusCharaController->IsBonusTime());
  if (!eventExchangeBonus) return;
  const auto* visitor = TableManager<DB::EventExchangeCharacter>::Get(eventExchangeBonus->event_exchange_character_id);
  if (!visitor) return;
  auto placed = [this](Ref<MyRoomUnit> unit) {
    unit->GetObject().SetLocalPosition({unit->GetObject().LocalPosition().x, 0, kVisitorLine});
    eventAreaUIManager->SetBonusUnit(unit);
  };
  spineManager->LoadWorkEventSpineData(std::to_string(visitor->id), visitor->spine_id, SpineManager::kWanderingGuest,
                                       {this, placed});
}

void EventAreaScene::ChangeBonusTaime(bool isActive) {
  eventExchangeBonus =
      isActive ? TableManager<DB::EventExchangeBonus>::Get(eventBonusCharaController->GetExchangeBonusId()) : nullptr;
  eventAreaUIManager->SetEventExchangeBonus(eventExchangeBonus, eventBonusCharaController);
}

void EventAreaScene::DoStart() {
  AppSceneManager::PreSceneChangeAction = {spineManager, &SpineManager::CallSceneChange};
  HeaderController::instance()->AddButtonEvent({this, [] { AppSceneManager::ChangeScene<EventAreaTopScene>(); }}, true);
}

void EventAreaScene::DoUpdate() {
  if (eventBonusCharaController) eventBonusCharaController->Update();
}

void EventAreaScene::OnDestroy() {
  if (keepsObjects) AssetBundleManager::SetDisableObjectCash();
  Destroy(eventBonusCharaController);
  SceneBase::OnDestroy();
}
