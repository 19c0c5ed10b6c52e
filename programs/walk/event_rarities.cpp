// What few players of an event get to see. The game's own copy of the tables is changed to bring it about.
#include "app/time_info.h"
#include "net/records/cards.h"
#include "net/records/events.h"
#include "net/table_manager.h"
#include "tools/area_visit.h"
#include "tools/event_area_visit.h"
#include "tools/event_battle_visit.h"
#include "walk.h"

namespace {
void AllRewards(Walk& walk) {
  for (auto& reward : TableManager<DB::EventAttractionItemReward>::GetData()) reward.item_num = -1;
  EventAreaVisit::EnterTop(walk);
  walk.Save("AllRewards");
}

// The first point of trust fills a heart and reaches a rank.
void TrustRankUp(Walk& walk) {
  for (auto& card : TableManager<DB::Card>::GetData()) card.max_trust = 1;
  TableManager<DB::TrustRank>::Get(1)->trust = 1;
  EventAreaVisit::Enter(walk);
  EventAreaVisit::OpenCharge(walk, 0);
  walk.Tap("GoBtn");
  EventAreaVisit::WatchCharge(walk);
  walk.Wait(4.5);
  walk.Save("TrustRankUp");
}

void VisitorLeaves(Walk& walk) {
  auto& hours = *TableManager<DB::EventExchangeBonusTimeTable>::Get(1);
  hours.end_time = TimeInfo::NowData() + TimeSpan::OfSeconds(600);
  EventAreaVisit::Enter(walk);
  AreaVisit::Skip(walk, 700);
  walk.Wait(1.5);
  EventAreaVisit::TapBonusGuest(walk);
  walk.Wait(1);
  walk.Save("VisitorLeft");
  walk.Back();
  walk.Wait(1);
}

void EmptyRanking(Walk& walk) {
  EventBattleVisit::Enter(walk);
  EventBattleVisit::FakeReply(walk, "event_battle/get_ranking", R"({"list":[],"max":0})");
  walk.Open("RankingBtn", "EmptyRanking");
}

void Play(Walk& walk) {
  AllRewards(walk);
  VisitorLeaves(walk);
  EmptyRanking(walk);
  TrustRankUp(walk);
}

const Chapter rarities("event-rarities", Begin::New, Play);
}  // namespace
