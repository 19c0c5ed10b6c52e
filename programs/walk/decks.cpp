// The deck editor with all its popups, and the choice of the deck before a battle.
#include "battle/sim/special_attack_data_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "decks/edit/deck_edit_popup_panel.h"
#include "decks/edit/deck_edit_scene.h"
#include "decks/edit/deck_select_card_panel.h"
#include "decks/link_data_manager.h"
#include "decks/popups/costume_change_popup_ui.h"
#include "tools/finger.h"
#include "walk.h"

namespace {
// Plays through the deck editor in three chapters and through the choice of a deck before battle
// in a fourth. The editor chapters share EnterEditor and then mix taps with direct calls to the
// panels found on the screen. The battle chapter asks for the raids first, shows the choice for
// three quests through Choose, and starts a battle from the last of them. The ids here tie the
// requests to the quests that are shown later.
constexpr int TeaParty = 3001, FirstShow = 119001, FirstSortie = 222001, SpecialBoss = 441004;

void EnterEditor(Walk& walk) {
  walk.Tap("Group/Hero");
  walk.WaitForScene("HeroScene");
  walk.Tap("DeckBtn");
  // The editor gets a fixed time to come up, not a wait for a scene, so callers can act on it at
  // once.
  walk.Wait(2);
}

void Editor(Walk& walk) {
  // Links and the attack value are set before the editor is entered, so that they are in place
  // when its windows open.
  for (const int link : {10000001, 10000003, 10000017}) LinkDataManager::instance().Read(link);
  SpecialAttackDataManager::instance().SetSpecialAttackValue(57);
  EnterEditor(walk);
  walk.Save("Decks");
  Find<DeckEditPanel>()->OnChangeDeckInfoBtnClicked();
  walk.Strip("Turning", 6, .04);
  walk.Wait(.5);
  walk.Save("Figures");
  walk.Open("CostumeBtn", "Costumes");
  // Index 1 is the second costume in the list, so the card shown must have at least two.
  finger::Tap(FindAll<CostumeInfoUI>().at(1)->GetObject());
  walk.Wait(1);
  walk.Save("OtherCostume");
  walk.Open("ChangeBtn", "Dressed");
  walk.Tap("TurnBtn");
  walk.Look("LinkBtn", "Links");
  walk.Open("SpecialBtn", "SpecialAttacks");
  walk.Open("Content/0", "OtherAttack");
  walk.Back();
  walk.Look("RenameBtn", "Rename");
  // The arrow comes before the auto edit, so that the cards are filled into the second deck and
  // not into the one pictured above.
  Find<DeckEditPanel>()->OnRightArrowBtnClicked();
  walk.Strip("Sliding", 6, .06);
  walk.Wait(.5);
  walk.Save("SecondDeck");
  walk.Open("AutoBtn", "Auto");
  walk.Tap("Element/Wonder");
  walk.Open("AutoEdit/OkBtn", "Filled");
}

// What else the server hears of a deck.
void Settings(Walk& walk) {
  EnterEditor(walk);
  walk.Tap("RenameBtn");
  // The field is tapped first so that the typed text has somewhere to go.
  walk.Tap("Rename/Field");
  walk.Type("星");
  walk.Tap("Rename/OkBtn");
  walk.Tap("SpecialBtn");
  walk.Tap("Content/0");
  walk.Open("ChangeBtn", "RenamedWithAnotherAttack");
  Find<DeckEditPanel>()->OnRightArrowBtnClicked();
  walk.Wait(1);
  walk.Tap("AutoBtn");
  // The order matters: the first button fills the deck, and the other two then mark a deck that
  // has cards.
  for (const char* button : {"AutoEdit/OkBtn", "ShowDeckBtn", "SortieDeckBtn"}) {
    walk.Tap(button);
    walk.Wait(1);
  }
  walk.Save("Marked");
}

void Cards(Walk& walk) {
  EnterEditor(walk);
  // A held slot shows the details of its card, while a tap on the same slot opens the list of
  // cards. The list's own entries are held below in the same way.
  walk.Hold("Slot(Clone)", 1);
  walk.Wait(.5);
  walk.Save("SlotDetails");
  walk.Back();
  walk.Open("Slot(Clone)", "Cards");
  walk.Hold("Content/6", 1);
  walk.Wait(1);
  walk.Save("Details");
  walk.Back();
  walk.Open("FilterBtn", "Sort");
  walk.Tap("BtnAtk");
  walk.Tap("RefineTabBtn");
  walk.Tap("Rarity/Btn04");
  walk.Tap("Team/Btn02");
  walk.Tap("Team/Btn07");
  // Moves the finger by about a third of the height, from .3 to .62 with x unchanged, to scroll
  // the panel. The wait lets it come to rest before the picture.
  walk.Drag({.5f, .3f}, {.5f, .62f});
  walk.Wait(1.5);
  walk.Save("Filter");
  walk.Open("SortAndFilter/OkBtn", "Filtered");
  walk.Tap("FilterBtn");
  walk.Tap("RefineTabBtn");
  // The filter is cleared on its own tab before the sorting changes, so ByLimitBreak does not show
  // the narrowed list.
  walk.Tap("ResetBtn");
  walk.Tap("SortingTabBtn");
  walk.Tap("BtnLimitBreak");
  walk.Open("SortAndFilter/OkBtn", "ByLimitBreak");
  walk.Tap("Content/0");
  walk.Wait(2);
  walk.Save("NoSpecialAttack");
  walk.Open("CloseBtn2", "FourCards");

  DeckData& deck = DeckEditManager::instance().GetDeckData(0);
  // The panel is not on show yet, hence WithHidden. The picker below is found in the same way, and
  // both get the same deck 0.
  Find<DeckEditPopupPanel>(WithHidden)->OpenShowDeckGo(deck);
  walk.Wait(1);
  walk.Save("ShowDeck");
  walk.Back();
  walk.Wait(1);
  const Ref<DeckSelectCardPanel> picker = Find<DeckSelectCardPanel>(WithHidden);
  picker->Show();
  picker->Initialize(deck, 0);
  walk.Wait(1);
  walk.Save("Picker");
}

// Calls the scene's own handler, so quests can be shown one after another without leaving the
// scene. The event is 0 for a quest that is chosen outside an event.
void Choose(Walk& walk, int quest, int event, const std::string& picture) {
  Find<PrepareBattleScene>()->OnToSelectDeckBtnClicked(quest, event);
  walk.Wait(1.5);
  walk.Save(picture);
}

void BeforeBattle(Walk& walk) {
  // The two raid quests are asked for before the battle scene opens. FirstShow gets no such
  // request.
  for (const int quest : {FirstSortie, SpecialBoss}) walk.Post("debug/raid", {{"quest_id", std::to_string(quest)}});
  walk.Tap("Group/Battle");
  walk.WaitForScene("PrepareBattleScene");
  Choose(walk, FirstSortie, 0, "Sortie");
  Choose(walk, SpecialBoss, TeaParty, "Boss");
  Choose(walk, FirstShow, 0, "Show");
  walk.Look("Cmn_InfoBtn01", "Info");
  walk.Tap("EditBtn");
  walk.Wait(2);
  // One step to the left in the editor changes the deck, and the choice is still in force back in
  // the battle scene, as LastDeck shows.
  walk.Tap("LeftBtn");
  walk.Wait(1);
  walk.Back();
  walk.Wait(1.5);
  walk.Save("LastDeck");
  walk.Look("SkipBtn", "NoSkip", "Conditions(Clone)/CloseBtn");
  walk.Look("ShowBattlePreparationBtn", "NoCards");
  // The deck chosen above has no cards to fight with, so the walk steps back to the right before
  // it starts the battle.
  walk.Tap("RightBtn");
  walk.Wait(1);
  walk.Tap("ShowBattlePreparationBtn");
  walk.WaitForScene("BattleScene");
  walk.Save("Battle");
}

const Chapter editor("decks", Begin::Advanced, Editor);
const Chapter settings("deck-settings", Begin::Advanced, Settings);
const Chapter cards("deck-cards", Begin::Advanced, Cards);
const Chapter beforeBattle("deck-choice", Begin::Advanced, BeforeBattle);
}  // namespace
