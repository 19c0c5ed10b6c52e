// The battle tab: its lists of stages, their information, skipping, and the recovery of battle points.
#include <fmt/ranges.h>
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/stage/list/battle_stage_select_ui_base.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "cards/card_data_manager.h"
#include "decks/deck_edit_manager.h"
#include "net/client_api.h"
#include "net/item_manager.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "net/records/park.h"
#include "net/table_manager.h"
#include "walk.h"

namespace {
constexpr int TeaParty = 3001, SpecialBoss = 441004, NormalShow = 119002, EventShow = 331001, FirstSortie = 222001;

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
  walk.Look("ItemUsePanel/OkBtn", "Called");
  walk.Look("Special(Clone)/ConfirmationBtn", "SpecialBoss");
}

// With a picture of each news on the way.
void TapThroughResult(Walk& walk) {
  walk.WaitFor("the result", {anyone, [&walk] { return walk.Sees("Frm") && !walk.Sees("Frm/OkBtn"); }});
  for (int taps = 0; taps < 100 && !walk.CanTap("Frm/CancelBtn"); ++taps) {
    for (const char* news : {"UserRankUp", "TrustRankUp", "Encount"}) {
      if (!walk.Sees(news)) continue;
      walk.Wait(.9);
      walk.Save(news);
    }
    if (walk.CanTap("LaterBtn")) walk.Tap("LaterBtn");
    walk.Tap(Vec2{.02f, .5f});
    walk.Wait(.3);
  }
  walk.Wait(.5);
}

void ChooseDeck(Walk& walk, int quest, int event = 0) {
  Find<PrepareBattleScene>()->OnToSelectDeckBtnClicked(quest, event);
  walk.Wait(1.2);
}

// Again and again, until the battle points are used up and an item has to help.
void SkipShows(Walk& walk) {
  const StageDataManager& stages = StageDataManager::instance();
  walk.Ask("item/use", {{"item_id", "1202"}, {"amount", "10"}});
  for (int skips = 0; skips < 12; ++skips)  // up to the brink of the next rank
    walk.Ask("battle/skip", {{"quest_id", std::to_string(NormalShow)}, {"no", "1"}});
  walk.Ask("item/use", {{"item_id", "1202"}, {"amount", "1"}});
  Enter(walk);
  ChooseDeck(walk, NormalShow);
  walk.Open("SkipBtn", "Skip");
  walk.Tap("Skip/OkBtn");
  walk.Strip("Counting", 9, .5);
  TapThroughResult(walk);
  walk.Save("Result");
  while (stages.GetBp() >= stages.QuestCost) {
    walk.Tap("Frm/OkBtn");
    TapThroughResult(walk);
  }
  walk.Open("Frm/OkBtn", "TooTired");
  for (const char* button : {"PlusBtn", "BpRecovery(Clone)/OkBtn"}) walk.Tap(button);
  walk.Open("BpRecoveryResult(Clone)/CloseBtn", "AskedAgain");
  walk.Open("Skip/CancelBtn", "Rested");
  walk.Open("Frm/CancelBtn", "Deck");
}

// The first deck, with a card of that hero in its last place.
void TakeAlong(Walk& walk, std::int64_t hero) {
  walk.Ask("deck/get");
  DeckEditManager::instance().UpdateDeckData();
  auto cards = DeckEditManager::instance().GetDeckData(0).CardIDList;
  for (const DB::UserCard& card : TableManager<DB::UserCard>::GetData())
    if (CardDataManager::instance().GetHeroID(card.id) == hero) cards.back() = card.id;
  walk.Ask("deck/update_card", {{"no", "1"}, {"user_card_id_csv", fmt::format("{}", fmt::join(cards, ","))}});
}

// Its challenges come first.
void SkipEventShow(Walk& walk) {
  TakeAlong(walk, 401);
  walk.Ask("battle/start", {{"quest_id", std::to_string(EventShow)}, {"no", "1"}});
  walk.Ask("event_battle/result", {{"event_id", std::to_string(TeaParty)}, {"challenge", R"({"usc":1,"ndf":1})"}});
  Enter(walk);
  ChooseDeck(walk, EventShow, TeaParty);
  for (const char* button : {"SkipBtn", "Skip/OkBtn"}) walk.Tap(button);
  TapThroughResult(walk);
  walk.Save("Result");
  walk.Open("Frm/CancelBtn", "Deck");
}

// The world has no campaign, so the client alone hears of this one.
void Campaign(Walk& walk) {
  using Place = Utility::ClientAPI::BoostParentObject;
  for (const auto [place, rate] : {std::pair{Place::HeroShow, 50}, {Place::BattleStart, 25}, {Place::EventShow, 50}}) {
    DB::Boost boost;
    boost.id = boost.scene_id = int(place);
    boost.effect_type = 1;
    boost.rate = rate;
    boost.open_at = DateTime::Of(2001, 1, 1);
    boost.close_at = DateTime::Of(2099, 1, 1);
    LocalRows::Add(boost);
  }
  Enter(walk);
  ChooseDeck(walk, NormalShow);
  walk.Open("SkipBtn", "Skip");
  walk.Tap("Skip/OkBtn");
  TapThroughResult(walk);

  const Ref<BattleRankUpUI> news = Find<BattleRankUpUI>();
  news->OnTrustRankUp(2, 3, 402);
  walk.Wait(.9);
  walk.Save("TrustWithoutStory");
  news->CloseTrustRankUp();
}

void Recover(Walk& walk) {
  PopupBpRecovery::Open(PopupBpRecovery::BpRecoverTyoe::BP_RECOVER, 99);
  walk.Open("PlusBtn", "Recovery");
  walk.Look("BpRecovery(Clone)/OkBtn", "Recovered", "CloseBtn");
}

void LaterVisit(Walk& walk) {
  Enter(walk);
  Bosses(walk);
  Recover(walk);
}

const Chapter stages("stages", Begin::New, FirstVisit);
const Chapter bosses("bosses", Begin::Advanced, LaterVisit);
const Chapter skips("skips", Begin::Advanced, SkipShows);
const Chapter eventSkip("skip-event", Begin::Advanced, SkipEventShow);
const Chapter campaign("battle-campaign", Begin::Advanced, Campaign);
}  // namespace
