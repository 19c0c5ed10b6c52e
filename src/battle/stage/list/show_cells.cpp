#include "battle/stage/list/show_cells.h"
#include <fmt/format.h>
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/models.h"
#include "ui/ui_common_utility.h"

REGISTER(HeroShowStageInfoUI, StageInfoUI)
REGISTER(EventShowStageInfoUI, HeroShowStageInfoUI)

void HeroShowStageInfoUI::Initialize(std::int64_t quest) {
  StageInfoUI::Initialize(quest);
  groupId = Quest().group_id;
}

const DB::Model::Quest* HeroShowStageInfoUI::getQuest(int stageDifficultyIndex) const {
  return StageDataManager::instance().GetHeroShowQuestList(groupId, stageDifficultyIndex + 1);
}

void HeroShowStageInfoUI::UpdateHeroShowUI(int stageDifficultyIndex, std::int64_t event) {
  const DB::Model::Quest* quest = getQuest(stageDifficultyIndex);
  if (!quest) {
    ShowLock(true, "この難易度の公演はありません");
    return;
  }
  questID = quest->id;
  StageNameText->text = quest->name;
  DetailText->text = quest->detail;
  StrengthText->text = std::to_string(quest->GetStatusRate());
  StageLook::ShowDifficulty(DifficultyIconGo, *quest);
  initializeChallenge();
  const auto verdict = StageDataManager::instance().IsOpen(*quest, event);
  const bool locked = verdict != StageDataManager::StageOpenCondition::SUCCESSFUL;
  ShowLock(locked, locked ? NotOpenMessage() : "");
  LoadPoster();
}

void HeroShowStageInfoUI::ShowLock(bool locked, const std::string& reason) {
  NotOpenGo->SetActive(locked);
  UICommonUtility::ShowHideButton(ConfirmationBtnGo, !locked);
  const int lines = reason.find('\n') == std::string::npos ? 1 : 2;
  for (const int count : {1, 2}) {
    const Ref<Object> cover = NotOpenGo->Child(fmt::format("{}Line", count));
    cover->SetActive(count == lines);
    cover->GetBelow<Text>(WithHidden)->text = reason;
  }
}

void HeroShowStageInfoUI::initializeChallenge() {
  for (int i = 0; i < std::ssize(ChallengeList); ++i)
    UICommonUtility::ShowHideGo(ChallengeList[std::size_t(i)],
                                StageDataManager::instance().IsChallengeClear(Quest(), i));
}

std::string HeroShowStageInfoUI::NotOpenMessage() const {
  const auto& stages = StageDataManager::instance();
  const auto missing = stages.GetStageOpenResult(Quest());
  std::string message;
  if (missing.Difficulty != 0)
    message = fmt::format("<color={}>{}</color>クリアで開放", StageLook::DifficultyColour(missing.Difficulty),
                          stages.GetDifficultyText(missing.Difficulty));
  if (missing.ParkRank != 0)
    message += fmt::format("{}遊園地RANK<color=#fff100>｢{}｣</color>以上", message.empty() ? "" : "\n",
                           stages.GetParkRankLabel(missing.ParkRank).value_or("?"));
  return message;
}

void EventShowStageInfoUI::Initialize(std::int64_t event, std::int64_t quest) {
  eventID = event;
  Initialize(quest);
}

const DB::Model::Quest* EventShowStageInfoUI::getQuest(int stageDifficultyIndex) const {
  return StageDataManager::instance().GetEventShowQuest(eventID, StageType::EVENT_SHOW, stageDifficultyIndex + 1);
}

std::string EventShowStageInfoUI::getBattleImage() const {
  return StageLook::EventPosterPath(ImageID(StageLook::PlainEventShowPoster));
}
