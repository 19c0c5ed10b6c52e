// The battle tab: its lists of stages, their information, skipping, and the recovery of battle points.
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/encounter_special_boss_ui.h"
#include "battle/stage/info/stage_select_popup_panel.h"
#include "battle/stage/list/battle_stage_select_ui_base.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "net/item_manager.h"
#include "net/models.h"
#include "walk.h"

namespace {
constexpr int TeaParty = 3001, SpecialBoss = 441004, NormalShow = 119002, FirstSortie = 222001;

const DB::Model::Quest& Quest(int id) { return *StageDataManager::instance().GetQuest(id); }

void Enter(Walk& walk) {
  walk.Tap("Group/Battle");
  walk.Arrive("PrepareBattleScene");
}

void OpenList(Walk& walk, StageType type, const std::string& picture) {
  Find<PrepareBattleScene>()->OnToStageBtnClicked(type, type == StageType::SORTIE ? 0 : TeaParty);
  walk.Wait(1.5);
  walk.Save(picture);
}

void FirstVisit(Walk& walk) {
  Enter(walk);
  walk.Look("Sortie/Btn", "NoSorties");
  walk.Open("HeroShow/Btn", "HeroShows");
  Find<BattleStageSelectUIBase>()->OnRightArrowBtnClicked();
  walk.Strip("Turning", 6, .07);
  walk.Open("HardBtn", "Locked");
  walk.Open("Cmn_InfoBtn01", "ShowInfo");
  walk.Look("Prize(Clone)", "ItemInfo");
  walk.Back();
  walk.Wait(.5);
  OpenList(walk, StageType::EVENT_SHOW, "EventShow");
  OpenList(walk, StageType::EVENT_BOSS, "EventBosses");
  walk.Open("AppearanceBtn", "NoTickets");
  walk.Open("GoQuestBtn", "ToTheShow");
  const int doughnuts = Utility::ItemManager::GetNum(Utility::Const::ItemType::ITEM, Utility::ItemManager::BpRecovery);
  walk.Ask("item/use", {{"item_id", "1202"}, {"amount", std::to_string(doughnuts)}});
  PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::USE, 1);
  walk.Wait(.6);
  walk.Save("NoDoughnuts");
  walk.Tap("Shop/ShopBtn");
  walk.WaitForScene("MenuTopScene");
}

void Bosses(Walk& walk) {
  for (const int quest : {FirstSortie, 223001, 225001, SpecialBoss})
    walk.Post("debug/raid", {{"quest_id", std::to_string(quest)}});
  walk.Ask("battle/get");
  OpenList(walk, StageType::SORTIE, "Sorties");
  walk.Look("Cmn_InfoBtn01", "SortieInfo");
  for (const int quest : {FirstSortie, 223001, 225001})
    StageDataManager::instance().GetRaid(quest)->closed_at = DateTime::Of(2001, 1, 1);
  walk.Look("ConfirmationBtn", "TooLate");
  OpenList(walk, StageType::EVENT_BOSS, "EventBosses");
  walk.Open("AppearanceBtn", "Tickets");
  walk.Open("ItemUsePanel/OkBtn", "Called");
  walk.Look("Special(Clone)/ConfirmationBtn", "SpecialBoss");

  const Ref<Object> banner = Copy(Templates::Get("Battle/Results/SpecialBossBanner"), walk.See("Popups"));
  banner->Get<EncounterSpecialBossUI>()->Initialize(Quest(SpecialBoss), TeaParty);
  banner->SetActive(true);
  walk.Wait(.1);
  walk.Strip("Banner", 6, .3);
  Destroy(banner);
}

void TapThroughResult(Walk& walk, const std::string& picture) {
  for (int taps = 0; taps < 60 && !walk.CanTap("Frm/CancelBtn"); ++taps) {
    if (walk.CanTap("LaterBtn")) walk.Tap("LaterBtn");
    walk.Tap(Vec2{.02f, .5f});
    walk.Wait(.5);
  }
  walk.Wait(.5);
  walk.Save(picture);
}

void Skip(Walk& walk) {
  Find<PrepareBattleScene>()->OnToSelectDeckBtnClicked(NormalShow, 0);
  walk.Wait(1);
  Find<StageSelectPopupPanel>(WithHidden)->OpenSkipConfirmationPopup(Quest(NormalShow), 0, 0);
  walk.Wait(1);
  walk.Save("Skip");
  walk.Tap("Skip/OkBtn");
  walk.Strip("Counting", 9, .5);
  TapThroughResult(walk, "SkipResult");
  walk.Tap("Frm/OkBtn");
  TapThroughResult(walk, "SkippedAgain");

  const Ref<BattleRankUpUI> news = Find<BattleRankUpUI>();
  news->OnUserRankUp(20, 21, 12, StageDataManager::instance().GetMaxBp() - 1);
  walk.Wait(.9);
  walk.Save("RankUp");
  news->CloseUserRankUp();
  news->OnTrustRankUp(0, 1, 402);
  walk.Wait(.9);
  walk.Save("TrustUp");
  news->CloseTrustRankUp();
  news->OnSortieOccured(Quest(FirstSortie));
  walk.Wait(.6);
  walk.Save("Encounter");
  walk.Back();
  walk.Tap("Frm/CancelBtn");
  walk.Wait(1);
}

void Recover(Walk& walk) {
  PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, 99);
  walk.Open("PlusBtn", "Recovery");
  walk.Look("BpRecovery(Clone)/OkBtn", "Recovered", "CloseBtn");
}

void LaterVisit(Walk& walk) {
  Enter(walk);
  Bosses(walk);
  Skip(walk);
  Recover(walk);
}

const Chapter stages("stages", Begin::New, FirstVisit);
const Chapter bosses("bosses", Begin::Advanced, LaterVisit);
}  // namespace
