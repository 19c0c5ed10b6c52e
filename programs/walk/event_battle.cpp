// A battle event from its opening story to its epilogue: a show, a boss, the lists, and the phases after its end.
#include "net/records/events.h"
#include "net/table_manager.h"
#include "tools/battle_visit.h"
#include "tools/event_battle_visit.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
using namespace EventBattleVisit;

// From the choice of the deck, back to the list of stages.
void Fight(Walk& walk, const std::string& button) {
  // The button decides the kind of battle: a show or a sortie against a boss. The rest is the same
  // for both, as the battle is won at once and its results are read through.
  walk.Tap(button);
  walk.WaitForScene("BattleScene");
  BattleVisit::WinAtOnce(walk);
  BattleVisit::ReadResults(walk);
  walk.Wait(1);
}

// Reads the opening story, then plays one show and one boss. After each fight Back leads from the
// list of stages to the event's top, which must have come up before the next list is opened.
void Play(Walk& walk) {
  // Forgets that the help was shown, so that it appears once the story has been read; Back below
  // closes it.
  Prefs().Remove("MiniTutorialBattleEventScene");
  walk.Tap("Group/Battle");
  walk.WaitForScene("PrepareBattleScene");
  walk.Tap("Event/Btn");
  walk.WaitForScene("AdvScene");
  Reader(walk).ReadToEnd("PrepareBattleScene");
  walk.Wait(2);
  walk.Save("Help");
  walk.Back();
  WaitForTop(walk);
  walk.Save("Top");

  walk.Open("Shows/Btn", "Shows");
  walk.Tap("ConfirmationBtn");
  Fight(walk, "ShowBattlePreparationBtn");
  walk.Back();
  WaitForTop(walk);
  walk.Tap("Bosses/Btn");
  walk.Tap("AppearanceBtn");
  walk.Open("ItemUsePanel/OkBtn", "Called");
  // The window that announces the boss is closed before the sortie can begin.
  walk.Tap("EventBattlePopup/Window/OkBtn");
  Fight(walk, "SortieBtn");
  walk.Back();
  WaitForTop(walk);
  walk.Save("AfterBattles");
}

void Lists(Walk& walk) {
  // The points are earned before entering, so the lists already count them when they open.
  Earn(walk, 3300);
  Enter(walk);
  walk.Save("Top");
  walk.Look("MissionBtn", "MissionsShut");
  walk.Open("RewardsBtn", "PointRewards");
  walk.Drag({.6f, .25f}, {.6f, .75f});
  walk.Wait(1.5);
  walk.Save("MoreRewards");
  walk.Open("BracketTab", "Brackets");
  walk.Open("RankingTab", "Ranking");
  walk.Look("DetailBtn", "Profile");
  walk.Open("SelfTab", "OwnRank");
  walk.Back();
  walk.Strip("Coming", 6, .12);
}

void End(Walk& walk) {
  // A copy of the row, so the dates stay at hand through all the returns below, whatever happens
  // to the table meanwhile.
  const DB::Event event = *TableManager<DB::Event>::Get(TeaParty);
  Earn(walk, 40000);
  walk.Ask("event_battle/get", {{"event_id", std::to_string(TeaParty)}});
  // Each return is an hour after a phase's boundary: a count that starts at 12:00 is visited at
  // 13:00.
  ComeBackAt(walk, event.aggregate_start_date + TimeSpan::OfSeconds(3600));
  Enter(walk);
  walk.Save("Counting");
  walk.Tap("RewardsBtn");
  walk.Open("BracketTab", "BracketsCounting");

  // The four earlier stories are marked as read by request, which leaves the epilogue to be read
  // when the event is entered again.
  for (const char* story : {"300101", "300102", "300103", "300104"})
    walk.Ask("story/read_story", {{"type", "3"}, {"story_id", story}});
  ComeBackAt(walk, event.confirm_start_date + TimeSpan::OfSeconds(3600));
  walk.Tap("Group/Battle");
  walk.Tap("Event/Btn");
  walk.WaitForScene("AdvScene");
  Reader(walk).ReadToEnd("PrepareBattleScene");
  walk.Wait(2);
  walk.Save("EpilogueRead");
  walk.Back();
  WaitForTop(walk);
  walk.Save("Results");

  // With the results over, the walk stops at the battle scene and does not enter the event.
  ComeBackAt(walk, event.confirm_end_date + TimeSpan::OfSeconds(3600));
  walk.Tap("Group/Battle");
  walk.Arrive("PrepareBattleScene");
}

const Chapter battles("event-battle", Begin::Advanced, Play);
const Chapter lists("event-lists", Begin::New, Lists);
const Chapter end("event-battle-end", Begin::New, End);
}  // namespace
