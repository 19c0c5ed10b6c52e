#include "tools/round_trip.h"

#include "tools/area_visit.h"
#include "tools/battle_visit.h"
#include "tools/first_days.h"
#include "tools/reader.h"
#include "tools/scout_visit.h"

namespace {
void Fight(Visit& visit) {
  constexpr int kFirstShow = 119001;
  BattleVisit::Start(visit, kFirstShow);
  BattleVisit::WinAtOnce(visit);
  BattleVisit::ReadResults(visit);
}

void ReadScenario(Visit& visit) {
  Reader reader(visit);
  reader.Open("Opening_02");
  reader.ReadToEnd();
}

void LookAtCard(Visit& visit) {
  visit.Tap("Group/Hero");
  visit.WaitForScene("HeroScene");
  visit.Tap("LevelUpBtn");
  visit.WaitForScene("CardLevelUpScene");
  visit.Tap("Content/0/Card");
  visit.Wait(1);
}
}  // namespace

void PlayRoundTrip(Visit& visit) {
  Fight(visit);
  AreaVisit::Enter(visit);
  ReadScenario(visit);
  ScoutVisit(visit).DrawFirstOffer();
  FirstDays::GoHome(visit);
  LookAtCard(visit);
  FirstDays::GoHome(visit);
}
