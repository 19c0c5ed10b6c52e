#include "events/battle/event_battle_popup_ui.h"
#include <fmt/format.h>
#include "app/unity_android.h"
#include "battle/sim/battle_resources.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/models.h"

REGISTER(EventBattlePopupUI, Component, OnRepelBtnClicked, OnCloseBtnClicked)

void EventBattlePopupUI::Initialize(std::int64_t event, std::int64_t quest, Callback<void()> repel) {
  eventID = event;
  questID = quest;
  repelBtnCallback = repel;
  GetObject().SetActive(false);  // it may still be on its way out
  GetObject().SetActive(true);

  const Callback<void()> close{this, &EventBattlePopupUI::OnCloseBtnClicked};
  outSideButton->clicked.Set(close);
  if (!std::exchange(isOpen, true)) UnityAndroid::StackEscapeCallback(close);
}

void EventBattlePopupUI::OnEnable() {
  Get<Animator>()->Play("In", 0, 0);
  const auto& stages = StageDataManager::instance();
  const auto* quest = stages.GetQuest(questID);
  if (!quest) return;
  StageLook::ShowBossPoster(posterImage, *quest);
  detailText->text = fmt::format("<color=#00a0e9>[{}]{}</color>\nとのバトルが発生しました",
                                 stages.GetDifficultyText(*quest), quest->name);
}

// The back key is let go first: what the fight opens takes it for itself.
void EventBattlePopupUI::OnRepelBtnClicked() {
  if (!isOpen) return;
  OnCloseBtnClicked();
  repelBtnCallback();
}

void EventBattlePopupUI::OnCloseBtnClicked() {
  if (!std::exchange(isOpen, false)) return;
  UnityAndroid::ReleaseEscapeCallback();
  StartTask(waitForClose());
}

Task EventBattlePopupUI::waitForClose() {
  const Ref<Animator> animator = Get<Animator>();
  animator->Play("Out", 0, 0);
  co_await NextFrame();
  co_await Until([animator] { return BattleUtility::IsAnimFin(animator); });
  GetObject().SetActive(false);
}
