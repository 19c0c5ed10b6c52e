#include "battle/stage/list/stage_info_ui.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/list/battle_stage_select_ui_base.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "net/models.h"

REGISTER(StageInfoUI, Component, OnStageInfoBtnClicked, OnConfirmationBtnClicked)

namespace {
constexpr std::int64_t TutorialStage = 121001;
}  // namespace

void StageInfoUI::Initialize(std::int64_t quest) {
  questID = quest;
  LoadPoster();
}

// A quest that a refresh of the master data has taken away reads as an empty one.
const DB::Model::Quest& StageInfoUI::Quest() const {
  static const DB::Model::Quest none;
  const auto* quest = StageDataManager::instance().GetQuest(questID);
  return quest ? *quest : none;
}

int StageInfoUI::ImageID(int otherwise) const { return Quest().image_id < 1 ? otherwise : Quest().image_id; }

std::string StageInfoUI::getBattleImage() const { return StageLook::PosterPath(ImageID(StageLook::PlainPoster)); }

void StageInfoUI::LoadPoster() { AssetBundleManager::GetTexture(getBattleImage(), StageBgImage); }

void StageInfoUI::OnStageInfoBtnClicked() {
  GetObject().GetAbove<BattleStageSelectUIBase>()->OnStageInfoBtnClicked(questID);
}

void StageInfoUI::OnConfirmationBtnClicked() {
  const bool wentOn = GetObject().GetAbove<BattleStageSelectUIBase>()->OnDeckSelectBtnClicked(Quest());
  Get<Button>("ConfirmationBtn")->interactable = !wentOn;
}

void StageInfoUI::TutorialOnConfirmationBtnClicked() {
  if (const auto* quest = StageDataManager::instance().GetQuest(TutorialStage))
    GetObject().GetAbove<BattleStageSelectUIBase>()->OnDeckSelectBtnClicked(*quest);
}
