// Gauges, the cells of cards and the news of ranks, as results use them.
#include <gtest/gtest.h>
#include "battle/screens/results/battle_rank_up_ui.h"
#include "battle/screens/results/battle_win_ui.h"
#include "battle/screens/results/card_state_ui.h"
#include "battle/screens/results/lv_up_slider_anim_manager.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/units/battle_unit.h"
#include "battle/sim/wave_battle.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "net/local_rows.h"
#include "net/models.h"
#include "tools/battle_visit.h"
#include "tools/visit.h"

// Builds the widgets of the results by hand, so that each can be driven and read without playing a
// battle to its end. A gauge is filled by a driver on the same object, which calls one listener at
// each new level and another when the run is over. The card's cell starts from the values given to
// Initialize and counts up to what the card's row holds, so the row must be set first. The news of
// ranks stay on one reservation until it is closed.
TEST(ResultViews, AGaugeRisesThroughEveryLevelWithOrWithoutATap) {
  Visit player;
  const Ref<Object> holder = Object::Create("Gauge");
  holder->Add<Rect>();
  const Ref<Image> bar = holder->Add<Image>();
  const Ref<LvUpSliderAnimManager> driver = holder->Add<LvUpSliderAnimManager>();
  int level = 0;
  int ends = 0;
  driver->SetUpdateFin({driver, [&] { ++ends; }});
  // Each level asks 100 more than the one before: 100, 200, 300, 400.
  const LvUpSliderAnim::Listener widen{driver, [&](LvUpSliderAnim& anim) {
    level = anim.CurrentLv;
    anim.MaxValue += 100;
  }};
  // A gain of zero starts nothing and calls no end, which is why only two ends are expected after
  // the two runs below.
  driver->AddLvUpSliderAnim(bar, 1, 90, 100, 0, 3);
  EXPECT_FALSE(driver->IsRunning());

  for (const bool tap : {false, true}) {
    // From 90 of 100 the gain of 610 spends 10, 200 and 300 on three levels and leaves 100 of the
    // 400 that level 4 asks, hence .25.
    driver->AddLvUpSliderAnim(bar, 1, 90, 100, 10 + 200 + 300 + 100, 3, {}, widen);
    EXPECT_FLOAT_EQ(bar->fill, .9f);
    player.Wait(.5);
    EXPECT_EQ(level, 2);
    if (tap) player.Tap(Vec2{.5f, .99f});
    player.Wait(tap ? .05 : 2.6);
    EXPECT_FALSE(driver->IsRunning());
    EXPECT_EQ(level, 4);
    EXPECT_NEAR(bar->fill, .25f, .001f);
  }
  EXPECT_EQ(ends, 2);
}

TEST(ResultViews, ACardsCellCountsUpToWhatTheStoreHolds) {
  Visit player;
  BattleVisit::Start(player, 119001);
  BattleVisit::WaitFor(player, BattleFSM::BattleState::BATTLE);
  const Ref<BattleUnit> hero = BattleManager::instance()->WaveBattle->HeroBattleUnitList[0];
  DB::UserCard* own = CardDataManager::instance().GetUserCard(hero->BattleUnitData.UserCardID);
  const int heart = CardDataManager::instance().GetCard(own->card_id)->max_trust;
  // GetNowExp(3) is the sum at which level 3 ends, so 12 below it reads as Lv.3 with 12 to go.
  own->exp = CardStatus::GetNowExp(3) - 12;
  own->trust = heart;

  const Ref<Object> view = Object::Create("Win", Find<Canvas>()->GetObject());
  view->Add<Rect>();
  view->Add<LvUpSliderAnimManager>();
  const Ref<CardStateUI> cell = Copy(Templates::Get("Battle/Results/CardState"), view)->Get<CardStateUI>();
  cell->Initialize(view->Add<BattleWinUI>(), hero, 0, {.Exp = 0, .Trust = heart - 2});
  EXPECT_EQ(player.Text("CardExp/LvText"), "Lv.1");
  EXPECT_EQ(player.Text("Trust/RankNumText"), "+2");
  EXPECT_FALSE(player.Sees("Trust/Cmn_BpMax01") || player.Sees("Heart02"));

  cell->StartTask(cell->doCardExpAndTrustAnim());
  player.WaitFor("the cell", {cell, [cell] { return cell->IsPlayAnimFin(); }});
  EXPECT_EQ(player.Text("CardExp/LvText"), "Lv.3");
  EXPECT_EQ(player.Text("CardExp/NextText"), "あと12");
  EXPECT_TRUE(player.Sees("Trust/Cmn_BpMax01"));
  EXPECT_EQ(cell->Get<Image>("Trust/Heart01/Cmn_TrustIconOn01")->fill, 1);
  EXPECT_TRUE(view->Get<BattleWinUI>()->playTrustUpVoice);

  // Once the card has bloomed, what the first heart cannot hold runs on into a second one.
  const auto& squares = CardDataManager::instance().GetHeroRoadData(own->card_id)->GridList;
  DB::UserHeroRoad road;
  road.id = 9001;
  road.user_card_id = own->id;
  // A row that names every square of the card's road is what opens the second heart.
  for (const auto& square : squares) road.hero_road_id_csv += std::to_string(square.GridId) + ",";
  LocalRows::Add(road);
  // One and a half hearts: a heart of 100 would read 150/200, with the first full and the second
  // at .5.
  own->trust = heart + heart / 2;
  // Exp starts at what the row already holds, so this time only the trust has to count up.
  cell->Initialize(view->Get<BattleWinUI>(), hero, 0, {.Exp = own->exp, .Trust = heart - 2});
  cell->StartTask(cell->doCardExpAndTrustAnim());
  player.WaitFor("the cell", {cell, [cell] { return cell->IsPlayAnimFin(); }});
  EXPECT_EQ(player.Text("Trust/NextLvText"), std::to_string(own->trust) + "/" + std::to_string(2 * heart));
  EXPECT_EQ(cell->Get<Image>("Trust/Heart01/Cmn_TrustIconOn01")->fill, 1);
  EXPECT_EQ(cell->Get<Image>("Trust/Heart02/Cmn_TrustIconOn01")->fill, .5f);
  EXPECT_TRUE(player.Sees("Heart02"));
  EXPECT_FALSE(player.Sees("Trust/Cmn_BpMax01"));
}

TEST(ResultViews, ReservedRanksOfTrustComeOneAfterAnother) {
  Visit player;
  const auto news = Copy(Templates::Get("Battle/Results/RankUp"), Find<Canvas>()->GetObject())->Get<BattleRankUpUI>();
  news->EntryReservationTrustRankUp(1, 2, 201);
  news->EntryReservationTrustRankUp(3, 4, 402);
  for (const char* rank : {"2", "4"}) {
    news->UpdateReservationTrustRankUp();
    // A second call while the first news is open must not move on, or rank 2 would be passed over.
    news->UpdateReservationTrustRankUp();
    EXPECT_EQ(player.Text("TrustRankUp/Window/Heart/Rank"), rank);
    news->CloseTrustRankUp();
  }
  news->UpdateReservationTrustRankUp();
  EXPECT_FALSE(news->IsShowRankUp());
}
