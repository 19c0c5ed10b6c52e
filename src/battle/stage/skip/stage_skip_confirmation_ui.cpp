#include "battle/stage/skip/stage_skip_confirmation_ui.h"
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "app/task_manager.h"
#include "app/unity_android.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/skip/battle_skip_result_panel.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/api_manager.h"
#include "net/error_popup_panel.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "net/records/replies.h"
#include "net/table_manager.h"

REGISTER(StageSkipConfirmationUI, Component, OnOkBtnClicked, OnCloseBtnClicked)

void StageSkipConfirmationUI::Initialize(const DB::Model::Quest& quest, std::int64_t event, int deck) {
  questID = quest.id;
  eventID = event;
  deckIndex = deck;
  MaskGo->SetActive(false);
  NecessaryBpText->text = StageLook::CostText();
  OnUpdate();
}

// Battle points come back while the player thinks. The window leaves with the numbers that were agreed to.
void StageSkipConfirmationUI::OnUpdate() {
  if (!MaskGo->Active()) BpText->text = StageLook::BpText();
}

Ref<StageSelectPopupPanel> StageSkipConfirmationUI::Panel() { return GetObject().GetAbove<StageSelectPopupPanel>(); }

void StageSkipConfirmationUI::OnOkBtnClicked() { ActionSkip(); }

void StageSkipConfirmationUI::OnCloseBtnClicked() { Panel()->OnCloseBtnClicked(); }

// Whatever else may be wrong with the stage is for the server to say.
void StageSkipConfirmationUI::ActionSkip(Callback<void()> skipAction) {
  const auto& stages = StageDataManager::instance();
  const DB::Model::Quest* quest = stages.GetQuest(questID);
  if (!quest || request.Running()) return;
  if (stages.CanPlay(*quest, eventID, true) == StageDataManager::StageOpenCondition::BP_ERROR) {
    Panel()->HideAtOnce();
    PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, stages.QuestCost,
                          {this, &StageSkipConfirmationUI::onRecoverFin});
    return;
  }
  skipAction();
  MaskGo->SetActive(true);
  Panel()->SetLocked(true);
  request = TaskManager::StartCoroutine(Skip(quest));
}

void StageSkipConfirmationUI::onRecoverFin() {
  if (const auto* quest = StageDataManager::instance().GetQuest(questID))
    Panel()->OpenSkipConfirmationPopup(*quest, eventID, deckIndex);
}

SkipOutcome StageSkipConfirmationUI::RecordBefore() const {
  const auto* player = OwnUser();
  SkipOutcome before;
  before.questID = questID;
  before.eventID = eventID;
  before.deckIndex = deckIndex;
  before.oriUserExp = player ? player->rank_point : 0;
  before.oriBp = StageDataManager::instance().GetBp();
  before.oriMaxBp = StageDataManager::instance().GetMaxBp();
  before.oriKiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  const DeckData& deck = DeckEditManager::instance().GetDeckData(deckIndex);
  before.oriUnitTrstValueDict = deck.GetUnitTrustValue();
  for (const std::int64_t id : deck.CardIDList)
    if (const DB::UserCard* card = CardDataManager::instance().GetUserCard(id)) {
      before.oriExp[id] = card->exp;
      before.oriTrust[id] = card->trust;
    }
  for (auto& raid : TableManager<DB::UserRaid>::GetData()) before.sortieIDList.push_back(raid.id);
  return before;
}

Task StageSkipConfirmationUI::Skip(const DB::Model::Quest* quest) {
  SkipOutcome outcome = RecordBefore();
  const auto type = StageType(quest->type);
  const bool ofEvent = type != StageType::HERO_SHOW && type != StageType::SORTIE;
  APIManager::Params params{{"quest_id", questID}};
  if (ofEvent) params.emplace_back("event_id", StageDataManager::instance().GetEventIDByQuestID(questID));
  params.emplace_back("no", deckIndex + 1);

  Answer<std::optional<API::BattleSkipResponse>> answer;
  co_await APIManager::Get<API::BattleSkipResponse>(ofEvent ? "event_battle/skip" : "battle/skip", answer, {}, params);
  if (!answer.Given()) {
    onStartBattleFailure();
    co_return;
  }
  outcome.reply = (co_await answer).value_or(API::BattleSkipResponse());
  // The reply leaves out the points that were earned, which the lists show and the bosses open by.
  if (ofEvent && eventID != 0) co_await StageDataManager::instance().GetEventBattleData(eventID);
  battleSkipResultPanel->Initialize(std::move(outcome));
  OnCloseBtnClicked();
}

// The result's blocks and the header may be hidden by now, so the back key leads to the title too.
void StageSkipConfirmationUI::onStartBattleFailure() {
  const Callback<void()> toTitle = [] { AppSceneManager::ChangeScene<TitleScene>(false); };
  MaskGo->SetActive(false);
  errorPopupPanel->Initialize("予期せぬエラーが発生しました\nタイトル画面に戻ります\n【エラーコード:0000】", "エラー",
                              ErrorPopupPanel::PopupBaseType::TYPE_2,
                              {{ErrorPopupPanel::ErrorBtnType::OK_BTN, toTitle}});
  UnityAndroid::VolatilityEscapeCallback(toTitle);
}
