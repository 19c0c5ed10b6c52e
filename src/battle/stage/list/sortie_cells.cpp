#include "battle/stage/list/sortie_cells.h"
#include <fmt/format.h>
#include "app/task_manager.h"
#include "battle/stage/info/special_boss_confirmation_ui.h"
#include "battle/stage/list/event_standing_ui.h"
#include "battle/stage/list/sortie_lists.h"
#include "battle/stage/list/stage_select_panel.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "events/battle/event_battle_popup_ui.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "rewards/item_use_popup.h"
#include "ui/ui_common_utility.h"

REGISTER(SortieStageInfoUI, StageInfoUI)
REGISTER(EventSortieStageInfoUI, StageInfoUI, OnAppearanceBtnClicked)
REGISTER(EventSpecialBossStageInfoUI, StageInfoUI, OnRepelBtnClicked)

using Utility::Const::ItemType;
using Verdict = StageDataManager::StageOpenCondition;

namespace {
StageDataManager& Stages() { return StageDataManager::instance(); }

std::string TimeLeft(const DB::Model::Quest& quest) {
  return UICommonUtility::GetRemainingTimeString(Stages().GetLeftTime(quest));
}

std::string DifficultyTag(int difficulty) {
  const bool known = difficulty >= QuestDifficulty::Easy && difficulty <= QuestDifficulty::Expert;
  return known ? fmt::format("[{}]", Stages().GetDifficultyText(difficulty)) : "EASY";
}
}  // namespace

// ---- a raid ---------------------------------------------------------------------------------------------------------
void SortieStageInfoUI::Initialize(std::int64_t quest) {
  StageInfoUI::Initialize(quest);
  const DB::UserRaid* raid = Stages().GetRaid(quest);
  StageNameText->text = Quest().name;
  LvText->text = std::to_string(raid ? raid->level : Quest().difficulty);
  ChangeTextColorByDifficulty();
  Every(0, 1, {this, &SortieStageInfoUI::updateRemainTime});
}

void SortieStageInfoUI::updateRemainTime() { RemainginTimeText->text = TimeLeft(Quest()); }

void SortieStageInfoUI::ChangeTextColorByDifficulty() {
  std::string_view code = StageLook::DifficultyColour(Quest().difficulty);
  if (code.empty()) code = StageLook::DifficultyColour(QuestDifficulty::Easy);
  for (const char* name : {"../LvNumText", "../LvText"}) Colour::Parse(code, LvText->Get<Text>(name)->colour);
}

// ---- a boss of an event ---------------------------------------------------------------------------------------------
void EventSortieStageInfoUI::Initialize(std::int64_t event, std::int64_t quest) {
  eventID = event;
  Initialize(quest);
  const auto missing = Stages().GetStageOpenResult(Quest(), event);
  OpenCondtionText->GetObject().Parent()->SetActive(missing.EventPoint > 0);
  OpenCondtionText->text = fmt::format("イベントpt\n<color=#00b8fb>{}</color>pt以上で開放", missing.EventPoint);
  SortieTitleText->text = Quest().name;
  StageLook::ShowDifficulty(DifficultyIconGo, Quest());
  RepelBtnGo->SetActive(missing.IsOpen());
  AppearanceBtnGo->SetActive(!missing.IsOpen());
  UICommonUtility::ShowHideButton(AppearanceBtnGo, missing.EventPoint == 0);
}

std::string EventSortieStageInfoUI::getBattleImage() const {
  return StageLook::EventPosterPath(ImageID(StageLook::PlainEventBossPoster));
}

void EventSortieStageInfoUI::OnAppearanceBtnClicked() {
  const ConsumeItemData price = Stages().GetEventBattleConsumeItem(eventID, questID);
  if (price.item_id == 0 || price.amount == 0) return;
  const bool enough = Utility::ItemManager::GetNum(ItemType::ITEM, price.item_id) >= price.amount;
  const Ref<ItemUsePopup> popup = GetObject().GetAbove<StageSelectPanel>()->ItemUsePopup;
  popup->Initialize(ItemUsePopup::ItemUseType::EVENT, ItemType::ITEM, price.item_id, price.amount,
                    {this, enough ? &EventSortieStageInfoUI::onAppearance : &EventSortieStageInfoUI::onGoQuest});
  popup->SetEventItemUseDetail(fmt::format("イベントアイテムを使って\n<color=#00A0E9>{}{}</color>を\n出現させますか？",
                                           DifficultyTag(Quest().difficulty), Quest().name));
}

void EventSortieStageInfoUI::onAppearance() {
  TaskManager::StartCoroutine(APIManager::Get("event_battle/encount_raid",
                                              {this, &EventSortieStageInfoUI::onUseBattleTicketSuccessful}, {},
                                              {{"event_id", eventID}, {"quest_id", questID}}));
}

void EventSortieStageInfoUI::onUseBattleTicketSuccessful() {
  GetObject().GetAbove<StageSelectPanel>()->eventBattlePopupUI->Initialize(
      eventID, questID, {this, [this] { OnConfirmationBtnClicked(); }});
  Initialize(eventID, questID);
  GetObject().GetAbove<EventSortieStageSelectUI>()->Standing->Show(eventID);
}

void EventSortieStageInfoUI::onGoQuest() {
  GetObject().GetAbove<PrepareBattleScene>()->OnToStageBtnClicked(StageType::EVENT_SHOW, eventID);
}

// ---- the special boss -----------------------------------------------------------------------------------------------
void EventSpecialBossStageInfoUI::Initialize(std::int64_t event, std::int64_t quest) {
  eventID = event;
  Initialize(quest);
  const bool present = CanBeFought();
  BossNameText->text = Quest().name;
  BossLvText->GetObject().Parent()->SetActive(present);
  RemainingTimeText->GetObject().Parent()->SetActive(present);
  UICommonUtility::ShowHideButton(RepelBtnGo, present);
  if (!present) return;
  BossLvText->text = std::to_string(Stages().GetSpecialRaid(quest)->level);
  Every(0, 1, {this, &EventSpecialBossStageInfoUI::updateRemainTime});
}

bool EventSpecialBossStageInfoUI::CanBeFought() const {
  return Stages().CanPlay(Quest(), eventID, false) == Verdict::SUCCESSFUL;
}

std::string EventSpecialBossStageInfoUI::getBattleImage() const {
  return StageLook::EventPosterPath(Quest().image_id + (CanBeFought() ? StageLook::PosterOfPresentBoss : 0));
}

void EventSpecialBossStageInfoUI::updateRemainTime() { RemainingTimeText->text = TimeLeft(Quest()); }

void EventSpecialBossStageInfoUI::OnRepelBtnClicked() {
  const Verdict verdict = Stages().CanPlay(Quest(), eventID, false);
  if (verdict == Verdict::TIME_LIMIT_ERROR) OnConfirmationBtnClicked();  // the list tells the player
  if (verdict == Verdict::SUCCESSFUL)
    GetObject().GetAbove<StageSelectPanel>()->specialBossConfirmationUI->Initialize(
        eventID, questID, {this, [this] { OnConfirmationBtnClicked(); }});
}
