// The choice of the deck, the start of a battle, and what the heroes bring into it.
#include "app/time_info.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "battle/sim/start/battle_area_bonus.h"
#include "battle/sim/units/battle_unit.h"
#include "battle/stage/popup_bp_recovery.h"
#include "battle/stage/prepare_battle_scene.h"
#include "battle/stage/stage_data_manager.h"
#include "deck_visit.h"
#include "decks/deck_select_panel.h"
#include "decks/link_data_manager.h"
#include "net/api_manager.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "net/records/events.h"
#include "net/records/park.h"
#include "net/records/quests.h"
#include "net/table_manager.h"
#include "tools/battle_visit.h"
#include "ui/pop_up_manager.h"

namespace {
// The start of ClosedShow is refused because it is not open yet. Sortie is the raid that the
// constructor asks for.
constexpr int FirstShow = 119001, ClosedShow = 118004, Sortie = 222001;
constexpr std::int64_t WholeTeam = 10000001;  // more hit points for the first deck
constexpr const char* StartBtn = "ShowBattlePreparationBtn";

class BattleStart : public DeckVisit {
 protected:
  // The raid is requested before the battle scene is entered, so it is there when the scene comes
  // up. Boosts are cleared at the end, so costs stay plain until a test adds a boost of its own.
  BattleStart() {
    player.Post("debug/raid", {{"quest_id", std::to_string(Sortie)}});
    player.Tap("Group/Battle");
    player.WaitForScene("PrepareBattleScene");
    TableManager<DB::Boost>::Clear();
  }

  // Calls the handler directly instead of looking for the stage on the screen. The wait gives the
  // deck choice time to appear.
  void Choose(int quest) {
    Find<PrepareBattleScene>()->OnToSelectDeckBtnClicked(quest, 0);
    player.Wait(1.2);
  }

  std::string Message() { return player.See("CommonError")->Get<Text>("Text")->text; }

  static StageDataManager& Stages() { return StageDataManager::instance(); }
};
}  // namespace

TEST_F(BattleStart, TheBattleIsFoughtWithTheDeckThatWasEditedAndStartedOnce) {
  Choose(FirstShow);
  Do("EditBtn");
  // One step to the right of the full first deck lies an empty one, number 2 on screen and index 1
  // in the manager.
  Do("RightBtn");
  Do("AutoBtn");
  Do("Team/Zor");
  Do("AutoEdit/OkBtn");
  Back();
  // The choice of decks must come back showing the deck that was in view in the editor.
  EXPECT_EQ(player.Text("Bar/Number"), "2");

  const Ref<DeckSelectPanel> panel = Find<DeckSelectPanel>();
  panel->OnBattleStartBtnClicked();
  // The link bonus arrives with the reply, before the battle scene does. The second press falls
  // into that gap and must not send another request.
  player.WaitFor("the reply", {anyone, [] { return !BattleManager::linkBonus->empty(); }});
  panel->OnBattleStartBtnClicked();
  EXPECT_FALSE(APIManager::IsRequesting());
  player.WaitForScene("BattleScene");
  const auto& heroes = BattleManager::instance()->HeroBattleUnitDataList;
  // The chosen team fills four of the five slots, so a battle must also start with a gap in the
  // deck.
  ASSERT_EQ(heroes.size(), 4u);
  for (const BattleUnitData& hero : heroes) EXPECT_EQ(std::ranges::count(Deck(1).CardIDList, hero.UserCardID), 1);
  EXPECT_NE(BattleManager::linkBonus->find("10000002"), std::string::npos);
}

TEST_F(BattleStart, WhateverKeepsItFromStartingIsToldAndLeavesTheScreenAlive) {
  Choose(ClosedShow);
  Do(StartBtn);
  EXPECT_EQ(Message(), "このステージはまだ開放されていません");
  Back();

  Choose(FirstShow);
  // The second deck is empty here, which brings the message about the missing card.
  Do("RightBtn");
  Do(StartBtn);
  EXPECT_EQ(Message(), "カードは必ず1枚以上デッキに設定する必要があります");
  Back();
  // Written straight into the list, because the editor would not let the same hero in twice. The
  // other three slots become 0.
  Deck(1).CardIDList = {Deck().CardIDList[0], Deck().CardIDList[0]};
  Do(StartBtn);
  EXPECT_EQ(Message(), "1デッキ内に、同一ヒーローは設定不可能");
  Back();
  // Back to the full first deck, so that the refusal by the server is the next thing in the way.
  Do("LeftBtn");

  Refuse("battle/start");
  Do(StartBtn);
  // Besides closing the popup this takes the error count anew, otherwise the refused request would
  // fail the test at its end.
  Dismiss();
  // Opening another dialog shows that the screen still takes taps after the refusal.
  Do("LinkBtn");
  EXPECT_TRUE(player.Sees("LinkBonusSetting(Clone)"));
  Back();

  // One point more than the player has is the smallest cost that must lead to the recovery popup.
  Stages().QuestCost = Stages().GetBp() + 1;
  Do(StartBtn);
  EXPECT_TRUE(Find<PopupBpRecovery>());
  Back();

  Choose(Sortie);
  EXPECT_TRUE(player.Text("Buttons/Time").starts_with("01:59:"));
  // The raid runs out while its screen is open: the end is moved one second into the past after
  // the remaining time was shown.
  Stages().GetRaid(Sortie)->closed_at = TimeInfo::NowData() - TimeSpan::OfSeconds(1);
  Do("SortieBtn");
  EXPECT_TRUE(Message().starts_with("残り時間が無くなりました"));
  Back();
  // With the raid over, going back must lead to the top of the battle screen and not to the choice
  // of decks.
  EXPECT_EQ(Find<PrepareBattleScene>()->status, PrepareBattleScene::Status::BATTLE_TOP);
}

TEST_F(BattleStart, TheGreySkipButtonTellsWhatOpensIt) {
  Choose(FirstShow);
  Do("RightBtn");  // no power
  Do("SkipBtn");
  EXPECT_TRUE(player.Sees("Title/BattleSkip"));
  EXPECT_TRUE(player.Text("ConditionList").starts_with("・総合値"));
  Back();
  // The explanation is closed again, and the normal start must still be within reach.
  EXPECT_TRUE(player.CanTap(StartBtn));
}

TEST_F(DeckVisit, APopupOpensBeforeItsSceneHasMadeTheManager) {
  // Destroyed at once and not at the end of the frame, so the tap on the next line really meets a
  // scene without a manager.
  DestroyNow(PopUpManager::instance()->GetObject());
  Do("NoticeBtn");
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1);
}

TEST_F(BattleStart, ABoostLowersTheCostExceptInTheTutorial) {
  Stages().GetQuest(FirstShow)->cost = 15;
  // The boost belongs to the scene of this stage and ends tomorrow, so it is running when the cost
  // is worked out.
  DB::Boost half;
  half.id = 1;
  half.scene_id = int(Utility::ClientAPI::BoostParentObject::HeroShow);
  half.effect_type = 1;
  half.rate = 50;
  half.close_at = TimeInfo::NowData().AddDays(1);
  LocalRows::Add(half);
  Choose(FirstShow);
  // Half of 15 is 7.5, and the fraction is dropped in the player's favour. A lowered cost is
  // coloured, the plain one below is not.
  EXPECT_EQ(player.Text("Cost/Num"), "<color=#ff4e00>-7</color>");
  EXPECT_EQ(Stages().QuestCost, 7);

  // The row is changed in place, and choosing the stage again works the cost out anew: the full 15
  // returns.
  TableManager<DB::Boost>::Get(1)->effect_type = 3;  // it raises the rewards
  Choose(FirstShow);
  EXPECT_EQ(player.Text("Cost/Num"), "-15");

  QuestDataManager::instance().IsTutorial = true;
  Choose(FirstShow);
  EXPECT_EQ(player.Text("Cost/Num"), "-15");
  EXPECT_EQ(Slots(3)[4]->userCardID, 20205001);
  EXPECT_TRUE(Find<DeckSelectPanel>()->HeroShowGo->Child(1)->Get<Button>("Group/ShowBattlePreparationBtn"));
}

TEST_F(DeckVisit, BonusesAddUpOnTheBaseValuesAndAWonBattleRevealsItsLinks) {
  for (auto& level : TableManager<DB::GondolaHeroEffective>::GetData()) level.effect_value = 2;
  TableManager<DB::AreaLevelTable>::Clear();
  int id = 0;
  // Type 1 raises hit points and type 2 attack, in percent. The rows also cover a value with
  // escaped quotes, one for a team that is not there and an empty one, none of which may upset the
  // sum.
  for (const auto& [level, value] : {std::pair{0, R"({"id":2,"type":2,"buff":3})"},
                                     {1, R"({\"id\":2,\"type\":2,\"buff\":5})"},
                                     {1, R"({"id":2,"type":1,"buff":10})"},
                                     {1, R"({"id":99,"type":1,"buff":50})"},
                                     {1, ""}}) {
    DB::AreaLevelTable row;
    row.id = ++id;
    row.area_id = 201;
    row.area_lv = level;
    row.value = value;
    LocalRows::Add(row);
  }
  BattleAreaBonus early;
  early.InitAreaBonus(201, 0);
  // At level 0 the row with 3 percent counts. The battle below gets 5 percent at level 1, not 3 +
  // 5: levels replace each other.
  EXPECT_EQ(early.GetTeamBuff(2).atk, 3);
  BattleVisit::Start(player, FirstShow);
  BattleVisit::WaitFor(player, BattleFSM::BattleState::BATTLE);

  const Ref<BattleManager> battle = BattleManager::instance();
  LinkDataManager& links = LinkDataManager::instance();
  // No link of this battle holds any more once its heroes are gone. One is then given the first
  // hero, so the sums below contain a single link bonus.
  for (LinkDataInst* link : links.GetLinkDataList(*BattleManager::linkBonus)) link->LinkData.HeroIDList.clear();
  LinkData& link = links.GetLinkData(WholeTeam)->LinkData;
  const Ref<BattleUnit> hero = battle->WaveBattle->HeroBattleUnitList[0];
  link.HeroIDList = {hero->BattleUnitData.HeroID};
  link.LinkBonusValue = 10;
  // 95 gives fractions for each percentage, which makes the direction of the rounding visible.
  hero->BattleUnitData.HP = 95;
  hero->BattleUnitData.Attack = 100;
  // The unit is first set back to its base values and then gets the link. Without that order the
  // second call would build on the results of the first.
  const auto strengthen = [&](LinkData::BonusType type) {
    link.LinkBonusType = type;
    hero->InitializeBattleUnitData();
    battle->InitializeLinkBonusEffect(false);
  };
  strengthen(LinkData::BonusType::HP);
  // Ten percent of 95 is 9.5, which becomes 10 for the link and 9 for the area; two percent is 1.9
  // and becomes 1. Together that is 115.
  EXPECT_EQ(hero->CurrentHP(), 95 + 10 + 9 + 1);  // the link is rounded up, area and gondola down
  strengthen(LinkData::BonusType::ATK);
  // The percentages are added up on the base of 100 and not multiplied with each other: 117, and
  // then 175.5 after the factor.
  EXPECT_FLOAT_EQ(hero->CurrentAttack, (100 + 10 + 5 + 2) * 1.5f);

  EXPECT_FALSE(links.GetLinkData(WholeTeam)->IsRead);
  // Winning marks the link that held as read. The text of the links is emptied too, so the next
  // battle cannot mistake it for its own reply.
  battle->OnBattleFinish(true, BattleFSM::BattleState::FINISH);
  EXPECT_TRUE(links.GetLinkData(WholeTeam)->IsRead);
  EXPECT_FALSE(links.GetLinkData(10000002)->IsRead);
  EXPECT_EQ(*BattleManager::linkBonus, "");
}

TEST_F(DeckVisit, OnlyTheFirstTrapOfAQuestIsAnnounced) {
  BattleVisit::Start(player, FirstShow);
  const Ref<BattleManager> battle = BattleManager::instance();
  std::vector<std::int64_t> announced, traps;
  const auto listen = [&announced](BattleOperation news, Ref<BattleUnit>, const BattlePayload& payload) {
    if (news == BattleOperation::DISTRESS_TRAP_WARNING) announced.push_back(payload.trap->id);
  };
  battle->RegisterBattleCallback({anyone, listen});
  // No wave has a trap yet, so nothing may be announced.
  battle->InitializeDistressTrap();
  EXPECT_TRUE(announced.empty());

  for (auto& trap : TableManager<DB::QuestTrap>::GetData()) traps.push_back(trap.id);
  // Waves 1 and 2 get different traps, so the id shows which one was announced. The access by `at`
  // stops the test if there are too few waves or traps.
  for (const std::size_t wave : {1u, 2u}) battle->WaveDataList.at(wave).TrapID = int(traps.at(wave));
  battle->InitializeDistressTrap();
  EXPECT_EQ(announced, std::vector{traps[1]});
}
