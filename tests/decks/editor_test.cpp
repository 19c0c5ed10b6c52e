// The deck editor as a player uses it, against the local server.
#include "app/unity_android.h"
#include "battle/sim/special_attack_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "deck_visit.h"
#include "decks/change_card_popup_ui.h"
#include "decks/deck_edit_overlay.h"
#include "decks/edit/deck_edit_popup_panel.h"
#include "decks/edit/deck_select_card_panel.h"
#include "decks/link_data_manager.h"
#include "decks/popups/deck_change_card_info_ui.h"
#include "decks/popups/link_data_popup_ui.h"
#include "decks/popups/special_attack_popup_ui.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "scenario/mini_tutorial.h"
#include "tools/finger.h"
#include "ui/ui_common_utility.h"

namespace {
class Editor : public DeckVisit {
 protected:
  // Each test starts in the editor with the first deck in view, after the way through the hero
  // scene.
  Editor() { EnterEditor(); }

  // Positive: to the right.
  void Swipe(float by) {
    // The finger moves evenly around the middle of the screen: .1 goes from .45 to .55 of the
    // width.
    player.Drag({.5f - by / 2, .5f}, {.5f + by / 2, .5f});
    player.Wait(.6);
  }

  // Gives the user card in a cell of the open list, counted from 0. The position depends on the
  // sorting and on the deck, so tests check it before they tap.
  std::int64_t Listed(int index) {
    return player.See("Content/" + std::to_string(index))->Get<DeckChangeCardInfoUI>()->userCardID;
  }

  static const DB::Card& Card(std::int64_t userCard) {
    return *CardDataManager::instance().GetCardByUserCardID(userCard);
  }

  bool IsOn(const std::string& button) { return UICommonUtility::IsButtonOn(player.See(button)); }

  std::string Message() { return player.See("CommonError")->Get<Text>("Text")->text; }
};
}  // namespace

TEST_F(Editor, TheDecksTurnRoundOneAtATimeAndTheOneInViewIsHandedBack) {
  // Left of the first deck comes the last one, number 6.
  Do("LeftBtn");
  EXPECT_EQ(player.Text("Bar/Number"), "6");
  EXPECT_EQ(player.Text("Bar/Name"), Deck(5).DeckName);
  Find<DeckEditPanel>()->OnRightArrowBtnClicked();
  player.Wait(.1);
  // This press falls into the turn that is still under way and must be ignored: from 6 the view
  // goes to 1, not to 2.
  Find<DeckEditPanel>()->OnRightArrowBtnClicked();
  player.Wait(1);
  EXPECT_EQ(player.Text("Bar/Number"), "1");
  // After the jump from the last deck to the first, the middle slot must stand exactly in the
  // middle of the stage.
  EXPECT_NEAR(Slots()[2]->GetObject().Position().x, player.See("Stage")->Position().x, .01);

  // The steps build on each other. A swipe of .02 is too short in either direction, .1 turns back
  // to 6, and even the long -.7 turns one deck only, to 1.
  for (const auto& [by, number] : {std::pair{.02f, "1"}, {-.02f, "1"}, {.1f, "6"}, {-.7f, "1"}, {-.1f, "2"}}) {
    Swipe(by);
    EXPECT_EQ(player.Text("Bar/Number"), number) << by;
  }
  Do("SortieDeckBtn");
  // The manager counts from 0, so deck number 2 is index 1.
  EXPECT_EQ(DeckEditManager::instance().SortieDeck(), 1);
  EXPECT_TRUE(IsOn("SortieDeckBtn"));
  EXPECT_FALSE(IsOn("ShowDeckBtn"));

  // Held across the change of scene, this reference shows whether the slots were kept or
  // destroyed.
  const Ref<DeckCardInfoUI> slot = Slots()[0];
  Back();
  // The index is left behind for the screens outside the editor, which would otherwise show
  // another deck than the one last seen.
  EXPECT_EQ(*UICommonUtility::DeckEditIndex, 1);
  EXPECT_EQ(AppFw::SceneBase::currentScene->GetType().name, "HeroScene");
  Do("DeckBtn");
  EXPECT_TRUE(slot && slot->GetObject().ActiveInTree());  // nothing is made anew
  EXPECT_EQ(Slots()[0]->userCardID, Deck().CardIDList[0]);
}

TEST_F(Editor, ACardIsSwappedTakenOutAndPutBack) {
  const auto before = Deck().CardIDList;
  // Compared again at the end: a dialog that leaves its back key handler behind would swallow a
  // later press.
  const int backKeys = UnityAndroid::EscapeCallbackCount();
  TapSlot(2);
  EXPECT_EQ(Listed(0), before[2]);
  // Neither this card nor the next may go into the slot, and the list must stay open for the tap
  // after it.
  Do("Content/1");  // in another slot
  ASSERT_EQ(Card(Listed(5)).unit_id, 201);
  Do("Content/5");  // its hero is in another slot
  // Holding opens the details instead of choosing the card. Going back closes the details and
  // leaves the list open.
  player.Hold("Content/0", 1);
  Back();  // from its details
  EXPECT_EQ(Deck().CardIDList, before);

  // The first cell is the card of the tapped slot itself, and choosing it takes it out.
  Do("Content/0");
  player.Wait(.5);
  EXPECT_EQ(Deck().CardIDList[2], 0);
  EXPECT_EQ(Message(), "デッキに5人編成されていないため\n超必殺技が使用できません");
  Do("CloseBtn2");
  EXPECT_TRUE(player.Sees("Attention"));

  // As it is read from the server, a deck of four has the default attack: filling it brings no message to wait for.
  DeckEditManager::instance().UpdateDeckData();
  TapSlot(2);
  // Four cards are left in the deck, and the one taken out now stands right behind them, in the
  // fifth cell.
  ASSERT_EQ(Listed(4), before[2]);
  Do("Content/4");
  player.Wait(.5);
  EXPECT_EQ(Slots()[2]->userCardID, before[2]);
  EXPECT_FALSE(player.Sees("Attention"));
  EXPECT_TRUE(player.CanTap("AutoBtn"));
  // The lists, details and messages opened on the way have each given back their handler.
  EXPECT_EQ(UnityAndroid::EscapeCallbackCount(), backKeys);
}

TEST_F(Editor, ADoubleTapOnTheFirstHeroOnlyOpensTheList) {
  const auto before = Deck().CardIDList;
  // The slot is looked up before the first tap, because the list covers the deck afterwards. The
  // taps go through the finger directly, without the long waits of the other helpers.
  const Ref<Object> slot = Slots()[0]->GetObject();
  finger::Tap(slot);
  // Long enough for the first tap to have its effect, short enough for the second to arrive while
  // the list is opening.
  player.Wait(.25);
  finger::Tap(slot);
  player.Wait(1);
  EXPECT_EQ(Deck().CardIDList, before);
  EXPECT_TRUE(player.CanTap("Content/0"));
}

TEST_F(Editor, TheLastCardStaysAndARefusedChangeChangesNothing) {
  const std::int64_t only = Deck().CardIDList[0];
  // The four other slots become 0, so the first card is the last one left.
  DeckEditManager::instance().SetCardIDList(Deck(), {only});
  player.Wait(1);
  TapSlot(0);
  // Tapping the deck's own card would take it out, which the rule about one card forbids.
  Do("Content/0");
  EXPECT_EQ(Message(), "カードは必ず1枚以上デッキに設定する必要があります");
  Do("CloseBtn2");
  Refuse("deck/update_card");
  // This choice would be legal. It fails at the server alone, so the slot must go on showing the
  // old card.
  Do("Content/1");
  Dismiss();
  EXPECT_EQ(Slots()[0]->userCardID, only);
  EXPECT_TRUE(player.CanTap("AutoBtn"));
}

TEST_F(Editor, ForAnEventTheChoiceIsHandedOverAndAHeroMayComeTwice) {
  const auto before = Deck().CardIDList;
  ChangeCardPopupUI::Cards chosen{};
  // The popup is not open yet, so hidden objects have to be searched as well.
  const Ref<ChangeCardPopupUI> popup = Find<ChangeCardPopupUI>(WithHidden);
  popup->SetForceLegal(true);
  Find<DeckEditPopupPanel>(WithHidden)->OpenChangeCardGo(Deck(), 4);
  // With this callback the popup hands over the whole choice and sends no change of the deck. It
  // is set after the opening and before the tap.
  popup->SetDeckChangeTypeEventArea({anyone, [&chosen](int, ChangeCardPopupUI::Cards cards) { chosen = cards; }});
  player.Wait(1);
  Do("Content/5");
  // The new card in slot 4 has the hero of slot 0, which the editor normally refuses. The deck
  // itself stays as it was.
  EXPECT_EQ(Card(chosen[4]).unit_id, Card(chosen[0]).unit_id);
  EXPECT_EQ(Deck().CardIDList, before);
  EXPECT_TRUE(player.CanTap("AutoBtn"));
}

TEST_F(Editor, TheListIsSortedAndFiltered) {
  // The second deck is empty, so no card of a deck can stand at the head of the list and disturb
  // the order.
  Do("RightBtn");
  TapSlot(0);
  Do("FilterBtn");
  Do("BtnHp");
  Do("RefineTabBtn");
  Do("Rarity/Btn02");
  EXPECT_FALSE(IsOn("Rarity/BtnAll"));
  // Taking back the last chosen rarity does not leave an empty filter: the button for all of them
  // goes on again.
  Do("Rarity/Btn02");
  EXPECT_TRUE(IsOn("Rarity/BtnAll"));
  Do("Rarity/Btn04");
  Do("Team/Btn02");
  EXPECT_FALSE(player.Sees("BtnTeam2"));
  // The buttons for the heroes of the chosen team lie further down and have to be scrolled into
  // reach.
  player.Drag({.5f, .3f}, {.5f, .6f});
  player.Wait(1.5);
  Do("BtnTeam3/Btn01");
  Do("BtnTeam3/Btn03");
  Do("SortAndFilter/OkBtn");

  const auto cells = Find<ChangeCardPopupUI>()->GetObject().AllBelow<DeckChangeCardInfoUI>();
  ASSERT_EQ(cells.size(), 2u);
  // The sum does not care which of the two heroes comes first; that depends on their hit points
  // and is checked below.
  EXPECT_EQ(Card(Listed(0)).unit_id + Card(Listed(1)).unit_id, 301 + 303);
  EXPECT_EQ(Card(Listed(0)).rarity, 4);
  // The cell is read at every call, so the same index gives another card once the order is turned
  // round.
  const auto hp = [&](int index) {
    return UserCardUtility::GetHP(CardDataManager::instance().GetUserCard(Listed(index)));
  };
  EXPECT_GT(hp(0), hp(1));
  Do("Window/OrderBtn");
  EXPECT_LT(hp(0), hp(1));
  EXPECT_TRUE(player.Sees("FilterMark"));
  Back();
  EXPECT_TRUE(player.CanTap("AutoBtn"));
}

TEST_F(Editor, ANameMustBeThereAndDecent) {
  // Setting the text alone tells nobody, so the change is reported as typing would do it. The
  // field is looked up anew because the dialog is opened twice.
  const auto write = [&](const std::string& name) {
    const Ref<InputField> field = player.See("Rename/Field")->Get<InputField>();
    field->text = name;
    field->changed(name);
  };
  const std::string before = Deck().DeckName;
  Do("RenameBtn");
  write("");
  EXPECT_FALSE(player.CanTap("Rename/OkBtn"));
  write("ばか");
  Do("Rename/OkBtn");
  EXPECT_EQ(player.Text("NameError(Clone)/Message"), "使用できない単語が含まれています");
  Back();
  // The refused word must not have reached the deck, not even locally.
  EXPECT_EQ(Deck().DeckName, before);
  Do("RenameBtn");
  write("朝の部");
  Do("Rename/OkBtn");
  EXPECT_EQ(player.Text("Bar/Name"), "朝の部");
  // The decks are fetched and read again, so the name has to come from the server and not from
  // what the editor remembered.
  player.Ask("deck/get");
  DeckEditManager::instance().UpdateDeckData();
  EXPECT_EQ(Deck().DeckName, "朝の部");
}

TEST_F(Editor, AutoEditFillsFromTheChosenTeamAndRemembersOnlyWhatWasConfirmed) {
  Do("RightBtn");
  Do("AutoBtn");
  Do("Element/Happy");
  // Leaving without confirming throws the choice away, so the setting is still the one for all
  // cards.
  Back();
  EXPECT_EQ(DeckEditManager::instance().CardFilterSetting, CardFilter::ALL);
  Do("AutoBtn");
  Do("Team/Distress");
  EXPECT_TRUE(IsOn("Team/Distress") && !IsOn("Team/All"));
  // A second tap takes the team back, and with none chosen the button for all of them goes on.
  Do("Team/Distress");
  EXPECT_TRUE(IsOn("Team/All"));
  Do("Team/Zor");
  Do("Condition/Atk");
  Do("AutoEdit/OkBtn");
  EXPECT_EQ(int(DeckEditManager::instance().CardFilterSetting), 2 | 896);
  EXPECT_EQ(DeckEditManager::instance().CardConditionSetting, CardCondition::ATK);
  // The team has cards of four heroes for this deck, so one slot stays empty.
  ASSERT_EQ(Deck(1).CardCount(), 4);
  // The hundreds of a hero's number are its team: 301 / 100 is 3.
  for (const std::int64_t hero : Deck(1).GetHeroID()) EXPECT_EQ(hero / 100, 3);
  EXPECT_EQ(Slots(1)[3]->userCardID, Deck(1).CardIDList[3]);
}

TEST_F(Editor, ACostumeChangesOnlyItsOwnFigure) {
  Do("TurnBtn");
  // Kept to show later that the figure next to the changed one was not built again.
  const Ref<Object> neighbour = Slots()[1]->SdGo;
  Do("CostumeBtn");
  const auto costumes = player.See("DeckEditCostumeChange(Clone)")->Child("List/View/Content")->Children();
  ASSERT_EQ(costumes.size(), 2u);
  costumes[0]->Get<Button>()->clicked();  // worn already
  // Choosing the costume that is already worn leaves nothing to confirm.
  EXPECT_FALSE(IsOn("ChangeBtn"));
  costumes[1]->Get<Button>()->clicked();
  Do("ChangeBtn");
  player.Wait(.5);
  EXPECT_EQ(Deck().ClothIDList[0], 2012002);
  const auto figures = Slots()[0]->GetObject().AllBelow<Figure>();
  // The old figure must be gone when the new one stands there, otherwise two would overlap in the
  // slot.
  ASSERT_EQ(figures.size(), 1u);
  EXPECT_EQ(figures[0]->hero, "201_B002");
  EXPECT_TRUE(neighbour && neighbour->ActiveInTree());

  // Whoever changes places goes there as dressed.
  auto cards = Deck().CardIDList;
  // The first and the fifth card change places. The costume belongs to the card and has to move
  // from index 0 to 4 with it.
  std::swap(cards[0], cards[4]);
  DeckEditManager::instance().SetCardIDList(Deck(), cards);
  player.Wait(.5);
  EXPECT_EQ(Deck().ClothIDList[4], 2012002);
}

TEST_F(Editor, ASpecialAttackIsChosenAndLostWithItsMember) {
  SpecialAttackDataManager::instance().SetSpecialAttackValue(99);
  Do("SpecialBtn");
  EXPECT_EQ(player.Text("Value/NumText"), "99");
  // A full gauge fills three quarters of the image, so 99 of 100 gives .99 * .75 = .7425.
  EXPECT_FLOAT_EQ(player.See("Inside/Bar")->Get<Image>()->fill, .7425f);
  EXPECT_EQ(player.Text("Content/2/Members"), "カード名に【1st Anniv.】が付くカードを5人編成すること");
  // The deck's own, one that it cannot use, and one that is chosen and taken back.
  for (const char* row : {"Content/1", "Content/2", "Content/0", "Content/0"}) Do(row);
  // After these four taps nothing new is chosen, so there is nothing to confirm.
  EXPECT_FALSE(IsOn("ChangeBtn"));
  Do("Content/0");
  Do("ChangeBtn");
  EXPECT_EQ(Deck().SpecialAttackID, 1u);
  EXPECT_EQ(player.Text("SpecialBtn/Name"), "ほしくずコースター・最前列");

  TapSlot(0);
  // The handler is called directly, because the place of this card in the list is not fixed. The
  // new card replaces a member whom the chosen attack needs.
  Find<ChangeCardPopupUI>()->OnCardSelectChanged(CardDataManager::instance().GetUserCardByCardID(110301001)->id);
  player.Wait(1.5);
  // The message names the attack that takes over, and the button must show the same one.
  EXPECT_NE(Message().find("「ヒーローラッシュ」に"), std::string::npos);
  EXPECT_EQ(player.Text("SpecialBtn/Name"), "ヒーローラッシュ");
}

TEST_F(Editor, AnAutomaticChoiceThatFillsTheDeckGivesItBackASpecialAttack) {
  TapSlot(2);
  Do("Content/0");
  player.Wait(.5);
  Do("CloseBtn2");
  // The gap has cost the deck its attack. Without this state the check at the end would prove
  // nothing.
  ASSERT_EQ(Deck().SpecialAttackID, 0u);
  Do("AutoBtn");
  Do("AutoEdit/OkBtn");
  // A full deck gets the default attack by itself, with no choice by the player.
  EXPECT_EQ(Deck().SpecialAttackID, 5001u);
}

TEST_F(Editor, LinksThatHoldComeFirstAndUnknownOnesKeepTheirSecret) {
  // One link is made known and given two heroes of this deck before the list opens, since the list
  // is built from this data.
  LinkDataManager::instance().Read(10000018);
  LinkDataManager::instance().GetLinkData(10000018)->LinkData.HeroIDList = {201, 203};
  Do("LinkBtn");
  const Ref<Object> known = player.See("Content/0"), unknown = player.See("Content/1");
  EXPECT_EQ(known->Get<LinkDataInfoUI>()->GetName(), "ブレーキはあとで");
  EXPECT_TRUE(known->Child("Setting")->Active());
  EXPECT_EQ(known->Child("Icons")->Child(1)->LocalPosition().x, 76);
  // A link that was never revealed must not betray that it holds: no mark, no icons and question
  // marks for the members.
  EXPECT_FALSE(unknown->Child("Setting")->Active());  // although the deck has its heroes
  EXPECT_EQ(unknown->Get<Text>("Members")->text, "?????");
  EXPECT_EQ(unknown->Child("Icons")->ChildCount(), 0);
  Back();
  // The list is opened a second time to show that closing it did not leave it empty.
  Do("LinkBtn");
  EXPECT_TRUE(player.Sees("Content/0"));
}

TEST_F(Editor, TheDialogsThatNoButtonOpensWorkToo) {
  const Ref<DeckEditPopupPanel> dialogs = Find<DeckEditPopupPanel>(WithHidden);
  dialogs->OpenShowDeckGo(Deck(3));
  player.Wait(.5);
  // Confirming takes over the deck, while going back from the next dialog must leave the earlier
  // choice, index 0.
  Do("ShowDeck/OkBtn");
  EXPECT_EQ(DeckEditManager::instance().ShowDeck(), 3);
  dialogs->OpenSortieDeckGo(Deck(3));
  player.Wait(.5);
  Back();
  EXPECT_EQ(DeckEditManager::instance().SortieDeck(), 0);

  // Opened so that the panel is visible and the notice copied into it can be seen and read.
  dialogs->OpenShowDeckGo(Deck());
  const Ref<Object> pattern = Templates::Read(
      R"(<object name="Lost"><Rect/><Text/><SpecialAttackErrorPopupUI ErrorMsgText="."/></object>)", "Lost");
  const auto notice = Copy(pattern, dialogs->GetObject())->Get<SpecialAttackErrorPopupUI>();
  notice->Initialize(Deck());
  player.Wait(.5);
  EXPECT_NE(player.Text("Lost(Clone)").find("「ヒーローラッシュ」"), std::string::npos);
  // Closing the notice must put away the whole panel, including the dialog opened beneath it.
  notice->OnCloseBtnClicked();
  player.Wait(.5);
  EXPECT_FALSE(player.Sees("Dialogs"));

  int closed = 0;
  // Two requests in a row stand for a hasty double tap. One popup may appear, and its callback may
  // run once.
  for (int i = 0; i < 2; ++i) dialogs->OpenCardDetailGo(Deck().CardIDList[0], {anyone, [&closed] { ++closed; }});
  player.Wait(1);
  EXPECT_EQ(FindAll<CardDetailsPopup>().size(), 1u);
  Back();
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(player.CanTap("AutoBtn"));
}

TEST_F(Editor, ThePickerWorksOnACopyAndEndsOnlyWithALegalOne) {
  const auto before = Deck().CardIDList;
  // The picker is hidden until it is shown, so the search includes hidden objects.
  const Ref<DeckSelectCardPanel> picker = Find<DeckSelectCardPanel>(WithHidden);
  picker->Show();
  picker->Initialize(Deck(), 1);
  player.Wait(1);
  // This card already stands in slot 0, so choosing it for slot 1 changes nothing in the copy.
  picker->OnCardSelectChanged(before[0]);
  EXPECT_EQ(picker->EditedDeckCardIdList, before);
  // The copy takes this card although the deck is no longer legal with it. The check comes with
  // the finish button, which keeps the picker open.
  picker->OnCardSelectChanged(CardDataManager::instance().GetUserCardByCardID(110201001)->id);
  Do("FinishBtn");
  EXPECT_TRUE(player.Sees("CardPicker"));
  // With slot 1 empty the copy is legal again and the picker may close.
  Do("RemoveBtn(Clone)");
  Do("FinishBtn");
  EXPECT_TRUE(player.CanTap("AutoBtn"));
  // The slot on screen still shows the old card, because the work was done on the copy.
  EXPECT_EQ(Slots()[1]->userCardID, before[1]);
}

TEST_F(Editor, ASlotFillsAPlainCardTemplateByTheNamesOfItsParts) {
  // For several parts the name carries the value it stands for: T2 for team 2, L2 for the level of
  // that team. The slot shows the matching one and hides its neighbours, so renaming a part breaks
  // the display.
  const Ref<Object> plain = Templates::Read(R"(<object name="Plain">
    <object name="Main"><object name="Hide"/><object name="Show">
      <object name="Cmn_SampleCardBgM"><Rect/><Image/></object><object name="Cmn_SampleCardImageM"><Rect/><Image/></object>
    </object></object>
    <object name="Accessories">
      <object name="TeamIcon"><object name="T2"/><object name="T3"/></object><object name="CardFrmM"/>
      <object name="RarityIcon"><object name="R04_0"/><object name="R04_1"/></object><object name="LabelIcon"/>
      <object name="Lv"><object name="L2"><Rect/><Text/></object><object name="L3"><Rect/><Text/></object></object>
    </object></object>)",
                                            "Plain");
  const Ref<Object> slot = Copy(Templates::Get("Decks/Slot"), player.See("Paper"));
  slot->Get<DeckCardInfoUI>()->Initialize(Deck().CardIDList[0], plain);
  // The first card is of team 2 and rarity 4. Hidden parts are found as well, which the check
  // after this one relies on.
  for (const char* shown : {"T2", "R04_0", "L2"}) EXPECT_TRUE(slot->FindBelow(shown)->Active()) << shown;
  for (const char* hidden : {"T3", "R04_1", "L3"}) EXPECT_FALSE(slot->FindBelow(hidden)->Active()) << hidden;
  EXPECT_EQ(slot->FindBelow("L2")->Get<Text>()->text, "Lv.110");
  EXPECT_FALSE(slot->FindBelow("Cmn_SampleCardBgM")->Get<Image>()->Enabled());
}

TEST_F(DeckVisit, TheHelpComesAtTheFirstVisitAndKeepsTheBackKey) {
  // Without this entry the visit counts as the first one. The way to the editor is walked by hand,
  // because the usual helper waits for a button that the help covers.
  Prefs().Remove("MiniTutorialDeckEdit");
  player.Tap("Group/Hero");
  player.WaitForScene("HeroScene");
  Do("DeckBtn");
  player.Wait(2);
  EXPECT_TRUE(Find<MiniTutorial>());
  // The back key belongs to the help while it is open: it closes the help and does not leave the
  // editor.
  Back();
  EXPECT_TRUE(player.CanTap("AutoBtn"));
  Do("HelpBtn");
  Back();
  // The first press closed the help, this one leaves the editor. On the next visit the help must
  // not come by itself.
  Back();
  Do("DeckBtn");
  EXPECT_FALSE(Find<MiniTutorial>());
}
