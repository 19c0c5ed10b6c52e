#include "battle/screens/results/battle_result_panel.h"

#include <algorithm>

#include "app/common_utility.h"
#include "assets/audio_manager.h"
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/battle_result_summary_ui.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/screens/results/encounter_special_boss_ui.h"
#include "battle/screens/results/result_steps.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/quest/challenge_system.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "cards/card_data_manager.h"
#include "net/api_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "net/own_rows.h"
#include "ui/pop_up_manager.h"

REGISTER(BattleResultPanel, AppFw::PanelBase)

namespace {
constexpr int kBossIsThere = 1;  // DB::UserSpecialRaid::status

BattleManager& Battle() { return *BattleManager::instance(); }

StageDataManager& Stages() { return StageDataManager::instance(); }
}  // namespace

Task BattleResultPanel::DoAwake() { co_await NextFrame(); }

Task BattleResultPanel::OnBusiness() {
  isGoResultUI = true;
  notePlayer();
  if (Battle().IsTutorial) {
    startToPlayResultPanel();
    co_return;
  }
  noteHeroes();

  const std::string challenge = Battle().ChallengeSys->GetChallengeInfo();
  const Callback<void()> failed{this, &BattleResultPanel::ErrorCallbackBattleResultAPI};
  const StageType type = RunningBattle::Type();
  if (type == StageType::HERO_SHOW || type == StageType::SORTIE) {
    co_await APIManager::Get<API::RecievePrizeResult>("battle/result", {this, &BattleResultPanel::onReported}, failed,
                                                      {{"challenge", challenge}});
    co_return;
  }
  noteEvent();
  co_await APIManager::Get<API::RecievePrizeResult>(
      "event_battle/result", {this, &BattleResultPanel::onEventReported}, failed,
      {{"event_id", Stages().GetEventIDByQuestID(Battle().QuestID)}, {"challenge", challenge}});
}

// ---- before the result ----------------------------------------------------------------------------------------------

void BattleResultPanel::notePlayer() {
  sortieIDList.clear();
  for (const DB::UserRaid& raid : TableManager<DB::UserRaid>::GetData()) sortieIDList.push_back(raid.id);
  oriUserExp = ResultSteps::Player().rank_point;
  oriBp = std::max(0, Stages().GetBp() - Stages().QuestCost);
  oriMaxBp = Stages().GetMaxBp();
  oriKiseki = Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI);
  oriChallengeAllClear = Stages().IsAllChallengeClear(RunningBattle::Quest());
}

void BattleResultPanel::noteHeroes() {
  CardDataManager& cards = CardDataManager::instance();
  oriCardStatus.clear();
  oldTrustValueDict.clear();
  for (Ref<BattleUnit> hero : RunningBattle::Heroes()) {
    const BattleUnitData& data = hero->BattleUnitData;
    if (const DB::UserCard* card = cards.GetUserCard(data.UserCardID))
      oriCardStatus[data.UserCardID] = {card->exp, card->trust};
    if (const int trust = cards.GetTrustValue(data.HeroID); trust > 0) oldTrustValueDict[data.HeroID] = trust;
  }
}

void BattleResultPanel::noteEvent() {
  oriUserSpecialRaidList.clear();
  for (const DB::UserSpecialRaid* raid : OwnRows<DB::UserSpecialRaid>())
    oriUserSpecialRaidList.push_back({raid->id, raid->status});
  oriEventPoint = Stages().GetEventPoint(Battle().EventID);
}

// ---- the replies ----------------------------------------------------------------------------------------------------

void BattleResultPanel::ErrorCallbackBattleResultAPI() { isGoResultUI = false; }

void BattleResultPanel::onReported(Reply reply) {
  extras = reply.value_or(API::RecievePrizeResult());
  onBattleResultSuccessful();
}

void BattleResultPanel::onEventReported(Reply reply) {
  extras = reply.value_or(API::RecievePrizeResult());
  StartTask(waitForGetEventBattle());
}

Task BattleResultPanel::waitForGetEventBattle() {
  co_await Stages().GetEventBattleData(Battle().EventID);
  onBattleResultSuccessful();
}

void BattleResultPanel::onBattleResultSuccessful() {
  isGoResultUI = true;                                          // it may have taken a second try
  CommonUtility::Delete(BattleUtility::BATTLE_SAVE_FILE_NAME);  // of a continue: the victory is safe
  StartTask(APIManager::Get("deck/get", {this, &BattleResultPanel::startToPlayResultPanel}));
}

void BattleResultPanel::startToPlayResultPanel() {
  Battle().SetSpeed(1);
  questID = Battle().QuestID;
  backCanvasAnimator = Get<Animator>("BackCanvas");
  frontCanvasAnimator = Get<Animator>("FrontCanvas");
  BattleWinUI->Initialize(oriUserExp, oriBp, oriMaxBp, oriCardStatus, oldTrustValueDict);
}

// ---- the summary ----------------------------------------------------------------------------------------------------

void BattleResultPanel::OnBattleWinFin() {
  if (Battle().IsTutorial)
    OnOkBtnClicked();
  else
    showSummary();
  AudioManager::Play("SE_Common", "SE_Battle_Res");
}

void BattleResultPanel::showSummary() {
  const StageType type = RunningBattle::Type();
  const std::vector<Ref<Animator>> canvases{backCanvasAnimator, frontCanvasAnimator};
  for (Ref<Animator> canvas : canvases) {
    canvas->GetObject().SetActive(true);
    if (IsBossFight(type)) canvas->Play("SortieIn", 0, 0);
    if (IsShow(type)) canvas->Play("ShowIn", 0, 0);
  }

  const bool hasChallenges = Battle().ChallengeSys->GetChallengeNum() != 0;
  ResultUI->GetObject().SetActive(!hasChallenges);
  ResultWithChallengeUI->GetObject().SetActive(hasChallenges);
  if (hasChallenges) {
    ResultWithChallengeUI->Initialize(oriKiseki, oriEventPoint, extras, oriChallengeAllClear, canvases);
    StartTask(waitForTouchScreen(ResultWithChallengeUI));
  } else {
    ResultUI->Initialize(oriKiseki, oriEventPoint, extras, canvases);
    StartTask(waitForTouchScreen(ResultUI));
  }
}

Task BattleResultPanel::waitForTouchScreen(Ref<BattleResultNoChallengeUI> view) {
  co_await Until([view] { return view->IsFin(); });
  Child("FrontCanvas/Cmn_TouchScreen01")->SetActive(true);
  co_await Until([] { return Pointer::Pressed() && PopUpManager::GetOpenPopUpCount() < 1; });
  OnOkBtnClicked();
}

// ---- the way out ----------------------------------------------------------------------------------------------------

void BattleResultPanel::OnOkBtnClicked() {
  for (Ref<Animator> canvas : {backCanvasAnimator, frontCanvasAnimator}) canvas->Play("Default");
  RunningBattle::SetReturnTarget();

  if (Battle().IsTutorial) {
    const DB::Model::Quest* sortie = Stages().GetQuest(QuestDataManager::SORTIE_TUTORIAL_QUEST_ID);
    if (questID != QuestDataManager::TUTORIAL_QUEST_ID || !sortie) return;
    AudioManager::StopAll();
    offerSortie(*sortie);
  } else if (const DB::Model::Quest* sortie = playSortieOccuredEffect(RunningBattle::Quest())) {
    offerSortie(*sortie, {this, &BattleResultPanel::OnCancelSortieBtnClicked},
                {this, [this, sortie] { OnSortieBtnClicked(*sortie); }});
  } else if (const DB::Model::Quest* boss = playSpecialBossEffect(RunningBattle::Quest())) {
    EncounterSpecialBossUI->Initialize(*boss, Battle().EventID);
    EncounterSpecialBossUI->GetObject().SetActive(true);
  } else {
    leave();
  }
}

const DB::Model::Quest* BattleResultPanel::playSortieOccuredEffect(const DB::Model::Quest& quest) const {
  const bool isShowOfTeam = StageType(quest.type) == StageType::HERO_SHOW && quest.team_id != 0;
  return isShowOfTeam ? ResultSteps::NewSortie(sortieIDList) : nullptr;
}

const DB::Model::Quest* BattleResultPanel::playSpecialBossEffect(const DB::Model::Quest& quest) const {
  if (StageType(quest.type) != StageType::EVENT_BOSS) return nullptr;
  for (const DB::UserSpecialRaid* raid : OwnRows<DB::UserSpecialRaid>()) {
    const DB::Model::Quest* boss = Stages().GetQuest(raid->quest_id);
    if (!boss || !boss->IsEventSpecialBoss()) continue;
    if (Stages().CanPlay(*boss, Battle().EventID, false) != StageDataManager::StageOpenCondition::SUCCESSFUL) continue;
    const auto before = std::ranges::find(oriUserSpecialRaidList, raid->id, &BeforeUserSpecialRaid::id);
    if (before == oriUserSpecialRaidList.end() || before->status != kBossIsThere) return boss;
  }
  return nullptr;
}

// The popup lies in the view of the victory, of which nothing else is seen when it is shown anew.
void BattleResultPanel::offerSortie(const DB::Model::Quest& sortie, Callback<void()> later, Callback<void()> toBattle) {
  BattleWinUI->GetObject().SetActive(true);
  BattleWinUI->Get<BattleRankUpUI>()->OnSortieOccured(sortie, later, toBattle);
}

void BattleResultPanel::OnSortieBtnClicked(const DB::Model::Quest& sortie) {
  *PrepareBattleScene::ToStageType = StageType::SORTIE;
  *PrepareBattleScene::ToQuestID = sortie.id;
  *PrepareBattleScene::ToEventID = 0;
  leave();
}

void BattleResultPanel::OnCancelSortieBtnClicked() {
  *PrepareBattleScene::ToStageType = StageType::HERO_SHOW;
  leave();
}

void BattleResultPanel::leave() {
  ChangeScene<PrepareBattleScene>();
  AudioManager::StopAll();
}
