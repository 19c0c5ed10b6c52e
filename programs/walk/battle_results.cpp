// Around a battle: the loading screen, the pause, the questions of a defeat, and all that follows a victory.
#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "battle/screens/pause/battle_continue_ui.h"
#include "battle/sim/battle_manager.h"
#include "battle/sim/quest/quest_data_manager.h"
#include "net/item_manager.h"
#include "tools/bad_line.h"
#include "tools/battle_visit.h"
#include "walk.h"

namespace {
using Flow = BattleFSM::BattleState;

// Goes through what surrounds a fight: loading, pause, continue, retreat, and the results up to
// the return to PrepareBattleScene. The fights themselves are cut short by BattleVisit, which
// strikes down a side or wins at once. ReadResults then takes the walk through the screens of a
// victory. Some chapters prepare the server by direct requests first, so that a boss is there or
// the diamonds are gone. Others restart the game in the middle of a battle to reach the question
// whether to resume it.
constexpr std::int64_t kFirstShow = 119001, kSortie = 222001, kEventBoss = 441001, kSpecialBoss = 441004,
                       kTeaParty = 3001;

// That sortie or boss turns up, and the game hears of it.
void CallBoss(Walk& walk, std::int64_t quest) {
  walk.Post("debug/raid", {{"quest_id", std::to_string(quest)}});
  walk.Ask("battle/get");
}

// From the last blow back to the stages, with a picture of everything that waits for a tap.
void ReadResults(Walk& walk) {
  // Runs until nothing more waits. Each result has to be dismissed before the next is asked for,
  // or the same one would come up again.
  while (const auto waiting = BattleVisit::NextResult(walk)) {
    walk.Wait(.7);
    walk.Save(waiting->name);
    BattleVisit::Dismiss(walk, *waiting);
  }
  walk.Arrive("PrepareBattleScene");
}

void WinShow(Walk& walk) {
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  // The second hero is dealt 99999 before the end, so that the victory is shown with one of them
  // fallen.
  BattleManager::instance()->WaveBattle->HeroBattleUnitList[1]->HPChange(-99999, {}, false);
  BattleVisit::WinAtOnce(walk);
  BattleVisit::WaitFor(walk, Flow::RESULT);
  walk.Strip("victory", 15, .35);
  ReadResults(walk);

  // The fifth victory brings the heroes' second rank of trust.
  for (int win = 2; win < 5; ++win) {
    // Victories 2, 3 and 4 are only reported to the server. With the one fought above and the one
    // fought below that makes 1 + 3 + 1 = 5.
    walk.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
    walk.Ask("battle/result", {{"challenge", "{}"}});
  }
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::FightToEnd(walk);
  ReadResults(walk);
}

void WinBosses(Walk& walk) {
  for (const std::int64_t quest : {kSortie, kEventBoss}) {
    // Only the event boss belongs to an event; the sortie is started with 0, which also skips the
    // call of the special boss below.
    const std::int64_t event = quest == kEventBoss ? kTeaParty : 0;
    CallBoss(walk, quest);
    BattleVisit::Start(walk, quest, event);
    BattleVisit::WaitFor(walk, Flow::BATTLE);
    walk.Look("Cmn_BattleMenuBtnOn01", "pause");
    BattleVisit::WinAtOnce(walk);
    if (event != 0) {  // as if this victory had called him
      // The special boss is called while the victory is on the screen and before the results are
      // read, so that they can still tell of him.
      walk.WaitToSee("ResultPanel/Win");
      CallBoss(walk, kSpecialBoss);
    }
    ReadResults(walk);
  }
}

void Load(Walk& walk) {
  walk.Ask("deck/get");
  walk.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
  // The scene is entered without the choice of a stage, so the stage is set by hand to match the
  // battle just started on the server.
  QuestDataManager::instance().CurrentStageInst = kFirstShow;
  const std::string balloon = "as//main_assets/Android/1.0.0/spines/enemies/018/spine";
  // Has to be set before the scene changes, as the file is asked for while it loads. A thousand
  // failures are more than the game's own repeats should use up.
  walk.Post("demo/fail", {{"path", balloon}, {"status", "500"}, {"times", "1000"}});
  AppSceneManager::ChangeScene<BattleScene>();
  BadLine::WaitForFailure(walk);
  walk.Wait(.3);
  walk.Save("enemy-missing");
  // The same request without a status or a count lifts the failure. It must come before the new
  // try, which would fail again otherwise.
  walk.Post("demo/fail", {{"path", balloon}});
  BadLine::TryAgain(walk);
  BattleVisit::WaitFor(walk, Flow::BATTLE);

  // Loads the scene a second time, now undisturbed, so that its opening can be followed from the
  // start.
  AppSceneManager::ReloadScene();
  walk.WaitToSee("ShowBattle");
  walk.Strip("transformation", 12, .2);
  walk.Wait(.3);
  walk.Save("pose");
  walk.WaitToSee("Battle/Ready");
  walk.Strip("curtain", 6, .07);
}

void Pause(Walk& walk) {
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::StrikeDown(walk, false);
  // The state may still be BATTLE just after the strike. Waiting for MOVE first makes sure that
  // the BATTLE awaited next is that of the second wave.
  BattleVisit::WaitFor(walk, Flow::MOVE);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Wait(4);
  walk.Open("Cmn_BattleMenuBtnOn01", "pause");
  walk.Look("SettingBtn", "options");
  walk.Open("LeaveBtn", "retreat");
  walk.Tap("RetreatBtn");
  walk.Strip("leaving", 9, .04);
  walk.Wait(2);
  walk.Save("defeat");
  // Vec2 counts in parts of the screen, so this is its middle.
  walk.Tap(Vec2{.5f, .5f});
  walk.Arrive("PrepareBattleScene");
}

// He keeps the wounds that he got.
void RetreatFromSpecialBoss(Walk& walk) {
  CallBoss(walk, kSpecialBoss);
  BattleVisit::Start(walk, kSpecialBoss, kTeaParty);
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  // Each button appears through the one before it, so the order is fixed: menu, leave, confirm.
  for (const char* button : {"Cmn_BattleMenuBtnOn01", "LeaveBtn", "RetreatBtn"}) walk.Tap(button);
  walk.Wait(2);
  walk.Tap(Vec2{.5f, .5f});
  walk.Arrive("PrepareBattleScene");
}

// The program ends after a continue, and the player does not take the battle up again.
void GiveUpInRoom(Walk& walk) {
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::StrikeDown(walk, true);
  walk.Tap("ContinueBtn/On");
  // The continue leaves the battle unfinished, and that is why the room asks about it after the
  // restart.
  walk.Restart();
  walk.EnterRoom();
  walk.Open("ResumeBattle/Window/GiveUpBtn", "gone");
}

void ContinueAndResume(Walk& walk) {
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::StrikeDown(walk, false);
  BattleVisit::WaitFor(walk, Flow::MOVE);
  // The heroes fall only after the first wave is won, so the battle that is continued and resumed
  // is already past its beginning.
  BattleVisit::StrikeDown(walk, true);
  walk.WaitToSee("ContinueBtn");
  walk.Wait(1);
  walk.Save("offer");
  walk.Tap("ContinueBtn/On");
  walk.Strip("revival", 6, .3);

  walk.Restart();
  walk.EnterRoom();
  walk.WaitToSee("ResumeBattle");
  walk.Wait(.5);
  walk.Save("question");
  walk.Tap("ResumeBtn");
  walk.WaitForScene("BattleScene");
  BattleVisit::WaitFor(walk, Flow::BATTLE);
  walk.Save("resumed");
  BattleVisit::WinAtOnce(walk);
  ReadResults(walk);
}

void LoseWithoutDiamonds(Walk& walk) {
  // A battle has to be under way before a continue can be asked for.
  walk.Ask("battle/start", {{"quest_id", std::to_string(kFirstShow)}, {"no", "1"}});
  // Buys continues until the rest is less than the price of one. If the price were 50, then 120
  // diamonds would go to 70 and 20, and the loop would end after two. It relies on each answer
  // bringing the item manager up to date.
  while (Utility::ItemManager::GetNum(Utility::Const::ItemType::DIA) >= BattleContinueUI::CONTINUE_DIAMOND_NUM)
    walk.Ask("battle/continue", {{"wave", "1"}});
  BattleVisit::Start(walk, kFirstShow);
  BattleVisit::StrikeDown(walk, true);
  // Without the diamonds for a continue, this notice is awaited where the other chapters find
  // ContinueBtn.
  walk.WaitToSee("Attention");
  walk.Wait(1);
  walk.Save("offer");
  walk.Tap("GiveUpBtn");
  walk.Wait(2);
  walk.Tap(Vec2{.5f, .5f});
  walk.WaitForScene("PrepareBattleScene");
}

const Chapter show("results", Begin::New, WinShow);
const Chapter bosses("results-bosses", Begin::Advanced, WinBosses);
const Chapter loading("battle-loading", Begin::New, Load, "no figure");
const Chapter pause("battle-pause", Begin::New, Pause);
const Chapter retreat("battle-retreat", Begin::Advanced, RetreatFromSpecialBoss);
const Chapter giveUp("battle-give-up", Begin::New, GiveUpInRoom);
const Chapter resume("battle-resume", Begin::Rich, ContinueAndResume);
const Chapter broke("battle-no-diamonds", Begin::New, LoseWithoutDiamonds);
}  // namespace
