#include "battle/stage/battle_top_panel.h"
#include "app/common_utility.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "events/battle/event_info.h"
#include "home/shell/header_controller.h"
#include "net/models.h"
#include "net/records/events.h"

REGISTER(BattleTopPanel, AppFw::PanelBase, OnHeroShowBtnClicked, OnSortieBtnClicked, OnEventBtnClicked)

Task BattleTopPanel::DoAwake() {
  using namespace Utility::ClientAPI;
  co_await NextFrame();
  StageLook::ShowBoostIcon(HeroShowBoostIcons, BoostFlag(BoostParentObject::HeroShow));
  StageLook::ShowBoostIcon(BattleStartBoostIcons, BoostFlag(BoostParentObject::BattleStart));
  StageLook::ShowBoostIcon(EventBoostIcons, BoostFlag(BoostParentObject::EventShow));
}

Task BattleTopPanel::OnBusiness() {
  HideEventList();
  eventList = StageDataManager::instance().GetEventList();
  eventRenderImageGo->SetActive(eventList.empty());
  eventGrayOutGo->SetActive(eventList.empty());
  eventBtn->interactable = !eventList.empty();
  HeaderController::SetEventBaseVisible(false);
  co_await NextFrame();
}

void BattleTopPanel::DoUpdate() {
  if (!isViewEventList || closing.Running() || !Pointer::Pressed()) return;
  const auto hits = Pointer::Hits(Pointer::Position());
  const bool onList = !hits.empty() && hits.front().object->GetAbove<ScrollView>() == eventScrollRect;
  if (!onList) closing = StartTask(waitForAnimFin());
}

void BattleTopPanel::OnHeroShowBtnClicked() {
  if (isViewEventList) return;
  const auto* first = StageDataManager::instance().GetHeroShowDefaultQuestList();
  GetObject().GetAbove<PrepareBattleScene>()->OnToStageBtnClicked(StageType::HERO_SHOW, 0, first ? first->id : 0);
}

void BattleTopPanel::OnSortieBtnClicked() {
  if (!isViewEventList) GetObject().GetAbove<PrepareBattleScene>()->OnToStageBtnClicked(StageType::SORTIE);
}

void BattleTopPanel::OnEventBtnClicked() {
  if (isViewEventList) return;
  if (eventList.size() == 1) GetObject().GetAbove<PrepareBattleScene>()->OnToBattleEventBtnClicked(eventList[0]->id);
  if (eventList.size() > 1) OpenEventList();
}

void BattleTopPanel::initializeEventBattle() { eventRenderImageGo->SetActive(true); }

void BattleTopPanel::OpenEventList() {
  eventAnimator->GetObject().Parent()->SetActive(true);
  const Ref<Object> rows = eventScrollRect->content->GetObject();
  CommonUtility::DestroyAllChilds(rows);
  for (const DB::Event* event : eventList)
    Copy(eventTemplateGo, rows, Keep::Nothing)->Get<EventInfo>()->Initialize(*event);
  eventAnimator->Play("In", 0, 0);
  isViewEventList = true;
}

void BattleTopPanel::HideEventList() {
  eventAnimator->GetObject().Parent()->SetActive(false);
  isViewEventList = false;
}

Task BattleTopPanel::waitForAnimFin() {
  eventAnimator->Play("Out", 0, 0);
  co_await Until([this] { return eventAnimator->Finished(); });
  HideEventList();
}
