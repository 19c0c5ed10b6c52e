#include "battle/screens/battle_scene.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "app/unity_android.h"
#include "assets/audio_manager.h"
#include "assets/loading_manager.h"
#include "battle/screens/hud/battle_ui_panel.h"
#include "battle/screens/running_battle.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/battle_resources.h"
#include "battle/sim/field/battle_background.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/start/battle_setup.h"
#include "battle/stage/stage_data_manager.h"
#include "battle/stage/stage_look.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "decks/link_data_manager.h"
#include "home/shell/header_controller.h"
#include "net/error_pop_up_manager.h"
#include "net/models.h"
#include "net/own_rows.h"

REGISTER(BattleScene, AppFw::SceneBase)

namespace {
constexpr std::uint32_t tutorialSeed = 50;  // its battles are the same for everybody
constexpr float transformationPose = 1.4f, loadingDelay = .5f;
constexpr const char* mainCameraTag = "MainCamera";

QuestDataManager& Quests() { return QuestDataManager::instance(); }

std::int64_t ChosenQuest() {
  if (Quests().CurrentStageInst != 0 || Quests().QuestDataDict.empty()) return Quests().CurrentStageInst;
  return Quests().QuestDataDict.begin()->first;
}

// Null when there is nothing to fight.
QuestData* FindQuest(std::int64_t questID) {
  QuestData* quest = Quests().GetQuestData(questID);
  return quest && !quest->QuestInfo.WaveList.empty() ? quest : nullptr;
}

void PreLoadMusic(std::int64_t questID) {
  for (const DB::QuestWave* wave : TableManager<DB::QuestWave>::GetList())
    if (wave->quest_id == questID) AudioManager::PreLoadAdb(wave->bgm_sheet_id);
}

void SayReady(std::int64_t heroID) { AudioManager::Play(fmt::format("VO_Battle_{}", heroID), "VO_BATTLE_101"); }

void SayReady(const DeckData& deck) {
  const int slot = DeckEditManager::instance().GetRandomHeroIDIndex(deck);
  if (slot < 0) return;
  CardDataManager& cards = CardDataManager::instance();
  const std::int64_t id = deck.CardIDList[std::size_t(slot)];
  if (const DB::Card* card = deck.IsUserCardID ? cards.GetCardByUserCardID(id) : cards.GetCard(id))
    SayReady(card->unit_id);
}
}  // namespace

Task BattleScene::DoAwake() {
  LoadingManager::Change(LoadingManager::LoadingType::BATTLE_LOADING);
  // The battle begins as soon as it is loaded, and that may be quick: the heroes transform first.
  co_await LoadingManager::WaitForLoading(false);
  co_await LoadingManager::WaitForLoading(true);
  co_await Seconds(transformationPose);
  co_await BattleSceneInit();
}

Task BattleScene::BattleSceneInit() {
  UnityAndroid::ResetCallbackAll();
  AudioManager::InitAudioVolume();
  isTutorial = Quests().IsTutorial;
  if (isTutorial)
    co_await prepareTutorial();
  else
    Quests().CreateQuestData();

  std::optional<BattleSaveData> save;
  if (Quests().UseBattleSaveData && !isTutorial) {
    save = CommonUtility::LoadData<BattleSaveData>(BattleUtility::BATTLE_SAVE_FILE_NAME);
    const QuestData* quest = save ? FindQuest(save->QuestID) : nullptr;
    if (!quest || save->WaveIndex < 0 || save->WaveIndex >= std::ssize(quest->QuestInfo.WaveList)) {
      co_await giveUp("中断したバトルを再開できませんでした。");
      co_return;
    }
  }
  questID = save ? save->QuestID : ChosenQuest();
  if (!FindQuest(questID)) {
    Log::Error(fmt::format("Quest {} has no waves", questID));
    co_await giveUp("バトルを開始できませんでした。");
    co_return;
  }

  PreLoadMusic(questID);
  BattleManager::instance()->Initialize(questID, Quests().CurrentEventID);
  if (DamageUIPanelGo) DamageUIPanelGo->SetActive(true);
  if (!TableManager<DB::UserGondola>::IsExistData()) co_await APIManager::Get("gondola/get_list");
  co_await Until(BattleUtility::IsInit);
  claimMainCamera();

  Quests().UseBattleSaveData = false;
  co_await (save ? restartBattleSave(*save) : reqeustToBattle());
  HeaderController::HideFooter();
}

Task BattleScene::prepareTutorial() {
  co_await Until([] { return !TableManager<DB::Model::Quest>::GetData().empty(); });
  Quests().CreateQuestData();
  Quests().AddTempQuest();
  Quests().CreateTutorialCardData();
  Random::Seed(tutorialSeed);
}

void BattleScene::claimMainCamera() {
  for (Ref<Camera> camera : FindAll<Camera>()) {
    Object& holder = camera->GetObject();
    if (camera == BattleCamera || !camera->Enabled() || holder.tag != mainCameraTag) continue;
    holder.tag = "Untagged";
    mainCameraList.push_back(holder);
  }
}

Task BattleScene::reqeustToBattle() {
  QuestData& quest = *FindQuest(questID);
  quest.ClearData();
  for (const DB::UserBattle* battle : OwnRows<DB::UserBattle>())
    if (battle->quest_id == questID) BattleSetup::SpreadDrops(quest, battle->prize_csv);
  showHud();
  return delayInitialize(quest.QuestInfo.WaveList);
}

Task BattleScene::delayInitialize(std::vector<WaveData> waves) {
  co_await Seconds(loadingDelay);
  DeckEditManager& decks = DeckEditManager::instance();
  const DeckData deck = isTutorial ? decks.GetTutorialDeckData() : decks.GetDeckData(Quests().CurrentDeckIndex);
  const std::vector<BattleUnitData> heroes = BattleSetup::createHeroBattleUnitData(deck);
  if (!co_await loadBattle(heroes, waves, deck.SpecialAttackID)) {
    co_await turnBack();
    co_return;
  }

  const auto links = LinkDataManager::instance().GetLinkDataList(*BattleManager::linkBonus);
  BattleManager::instance()->Initialize(heroes, waves, deck.SpecialAttackID, links, isTutorial);
  SayReady(deck);
  if (BattleUIPanelGo) BattleUIPanelGo->AfterInitialize();
}

Task BattleScene::restartBattleSave(BattleSaveData save) {
  // What the list of stages knows before a fresh battle; the result counts its gains from there.
  co_await APIManager::Get("battle/get");
  if (save.EventID != 0) co_await StageDataManager::instance().GetEventBattleData(save.EventID);
  using Place = Utility::ClientAPI::BoostParentObject;
  const Place place = IsShow(RunningBattle::Type()) ? Place::HeroShow : Place::BattleStart;
  StageDataManager::instance().QuestCost = StageLook::ShowBoostedCost(place, RunningBattle::Quest().cost, {});

  showHud();
  std::vector<BattleUnitData> heroes;
  for (const BattleUnitSaveData& hero : save.HeroUnitSaveDataList) heroes.push_back(hero.UnitData);
  QuestData& quest = *FindQuest(questID);
  quest.ClearData();  // of the battle that was broken off, when that was in this run
  if (!co_await loadBattle(heroes, quest.QuestInfo.WaveList, save.SpeialAttackID)) {
    AppSceneManager::ChangeScene<MyRoomScene>(true);  // which offers it again
    co_return;
  }

  if (!heroes.empty()) SayReady(heroes[std::size_t(Random::Int(0, int(heroes.size())))].HeroID);
  BattleManager::instance()->Initialize(save);
  if (BattleUIPanelGo) BattleUIPanelGo->AfterInitialize();
}

void BattleScene::showHud() {
  if (!BattleUIPanelGo) return;
  ShowPanel(BattleUIPanelGo);
  BattleUIPanelGo->PreInitialize();
}

TaskOf<bool> BattleScene::loadBattle(std::vector<BattleUnitData> heroes, std::vector<WaveData> waves,
                                     std::int64_t specialAttackID) {
  using namespace BattleUtility;
  GetBattleUnitAnimData(
      GetNeedDownloadBattleUnitAnimDataID(BattleSetup::GetWaveEnemyList(waves), BattleUnitPathType::ENEMY));
  GetBattleUnitAnimData(GetNeedDownloadBattleUnitAnimDataID(heroes, BattleUnitPathType::HERO));
  while (!co_await BattleSetup::preLoadEffectData(heroes, waves)) {
    if (!co_await playerWantsRetry()) co_return false;
    AskAgain();
    co_await Until(IsInit);
  }
  co_await BattleManager::instance()->BattleBg->PreLoad(waves);
  LoadingManager::UpdateProgressBar(.99f);
  co_await BattleManager::instance()->InitializeResources(specialAttackID, heroes);
  LoadingManager::UpdateProgressBar(1);
  co_return true;
}

TaskOf<bool> BattleScene::playerWantsRetry() {
  Answer<> retry;
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Error, "通信エラー",
                               "バトルのデータを読み込めませんでした。", ErrorPopUpManager::Button{"リトライ", retry},
                               ErrorPopUpManager::Button{isTutorial ? "タイトルへ" : "もどる", {}});
  co_await Until([] { return !ErrorPopUpManager::IsOpenPopup(); });
  co_return retry.Given();
}

// Nothing has been paid yet: the result would have taken the price.
Task BattleScene::turnBack() {
  if (isTutorial) {
    AppSceneManager::ChangeScene<TitleScene>(true);
    co_return;
  }
  co_await APIManager::Get("battle/giveup");
  RunningBattle::SetReturnTarget();
  AppSceneManager::ChangeScene<PrepareBattleScene>(true);
}

Task BattleScene::giveUp(std::string reason) {
  Quests().UseBattleSaveData = false;
  RemoveFile(BattleUtility::GetBattleSaveFilePath());
  co_await APIManager::Get("battle/giveup");
  const ErrorPopUpManager::Button home{"O K", {anyone, [] { AppSceneManager::ChangeScene<MyRoomScene>(true); }}};
  ErrorPopUpManager::OpenPopUp(ErrorPopUpManager::PopUpType::Message, "バトル", reason + "\nマイルームへ戻ります。",
                               home);
}

void BattleScene::OnDestroy() {
  for (Ref<Object> camera : mainCameraList)
    if (camera) camera->tag = mainCameraTag;
  if (isTutorial) Quests().RemoveTempQuest();
  Clock::scale = 1;
  SceneBase::OnDestroy();
}
