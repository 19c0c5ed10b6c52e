// The whole way of each kind of battle, by taps: list, deck, fight, results, and the list again.
#include "battle/sim/battle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "tools/battle_visit.h"
#include "walk.h"

namespace {
// Plays battles from the list to the list again, nearly all by taps and without striking anyone
// down by code. ShowsAndSorties and EventBattles each choose a stage and leave the rest to Fight,
// which needs the deck screen open and ends on PrepareBattleScene, where the next choice begins.
// The wanted sortie or boss is called on the server before the lists are opened, so that it is
// there to be chosen.
constexpr int kTeaParty = 3001, kSortie = 222001, kSpecialBoss = 441004;

// From the choice of the deck on. The heroes fight by themselves; the player calls the special attack.
void Fight(Walk& walk, const std::string& startButton, const std::string& name) {
  walk.Tap(startButton);
  walk.WaitForScene("BattleScene");
  const auto isOver = [] { return BattleManager::instance()->IsGameFin(); };
  // The end of the battle counts as work too, or the wait would go on after a last blow that left
  // no button to tap.
  const auto hasWork = [&] { return isOver() || walk.CanTap("SpecialAttack/Ready") || walk.CanTap("SpeedBtn/Speed1"); };
  while (!isOver()) {
    walk.WaitFor("the end of the battle", {anyone, hasWork}, 600);
    // The wait does not tell which condition ended it, so each button is checked again. Speed1 can
    // be tapped only while the speed is still the lowest.
    for (const char* button : {"SpecialAttack/Ready", "SpeedBtn/Speed1"})
      if (walk.CanTap(button)) walk.Tap(button);
  }

  if (BattleManager::instance()->Win) {
    while (const auto result = BattleVisit::NextResult(walk)) {
      walk.Wait(.7);
      // The cards get no picture here, but they are dismissed like all the rest.
      if (result->name != "Cards") walk.Save(name + result->name);
      BattleVisit::Dismiss(walk, *result);
    }
  } else {
    walk.Tap("GiveUpBtn");
    walk.Wait(2);
    walk.Save(name + "Defeat");
    walk.Tap(Vec2{.5f, .5f});
  }
  walk.WaitForScene("PrepareBattleScene");
  walk.Wait(1);
  walk.Save(name + "List");
}

// The one in the middle of the list to which that button leads.
void ChooseShow(Walk& walk, const std::string& button) {
  walk.Tap(button);
  walk.Wait(1.5);
  // Tapped by its place and not by its name, so the list has to be at rest first.
  walk.Tap(Vec2{.61f, .41f});
}

void OpenEventList(Walk& walk, StageType type) {
  // Works only while PrepareBattleScene is loaded, which the caller or the end of Fight has seen
  // to.
  Find<PrepareBattleScene>()->OnToStageBtnClicked(type, kTeaParty);
  walk.Wait(1.5);
}

void ShowsAndSorties(Walk& walk) {
  walk.Post("debug/raid", {{"quest_id", std::to_string(kSortie)}});
  walk.Tap("Group/Battle");
  ChooseShow(walk, "HeroShow/Btn");
  Fight(walk, "ShowBattlePreparationBtn", "Show");
  ChooseShow(walk, "NormalBtn");
  Fight(walk, "ShowBattlePreparationBtn", "HarderShow");
  // Fight ends on the list of shows, and the button for sorties is one step back from there.
  walk.Back();
  for (const char* button : {"Sortie/Btn", "ConfirmationBtn"}) walk.Tap(button);
  Fight(walk, "SortieBtn", "Sortie");
}

void EventBattles(Walk& walk) {
  walk.Post("debug/raid", {{"quest_id", std::to_string(kSpecialBoss)}});
  walk.Tap("Group/Battle");
  walk.WaitForScene("PrepareBattleScene");
  OpenEventList(walk, StageType::EVENT_SHOW);
  walk.Tap("ConfirmationBtn");
  Fight(walk, "ShowBattlePreparationBtn", "Show");

  OpenEventList(walk, StageType::EVENT_BOSS);
  for (const char* button : {"Special(Clone)/ConfirmationBtn", "FightBtn"}) walk.Tap(button);
  Fight(walk, "SortieBtn", "SpecialBoss");
  // Uses an item to make the other boss appear, closes that panel, and only then chooses him.
  for (const char* button : {"AppearanceBtn", "ItemUsePanel/OkBtn", "CancelBtn", "ConfirmationBtn"}) walk.Tap(button);
  Fight(walk, "SortieBtn", "Boss");
}

const Chapter tour("battle-tour", Begin::New, ShowsAndSorties);
const Chapter eventTour("battle-event-tour", Begin::Advanced, EventBattles);
}  // namespace
