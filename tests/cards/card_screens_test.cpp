// Cards on the screen, and their growth, against the local server.
#include <gtest/gtest.h>
#include <set>

#include "assets/asset_bundle_manager.h"
#include "cards/card_list_base.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/hub/hero_scene.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "cards/widgets/deck_card_info_base_ui.h"
#include "decks/deck_edit_manager.h"
#include "net/item_manager.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "tools/visit.h"
#include "ui/pop_up_manager.h"

// Counts its long presses.
class PressedCell : public CardSmallInfoUIBase {
 public:
  FIELDS()
  int presses = 0;

 protected:
  void onPressCard() override { ++presses; }
};
REGISTER(PressedCell, CardSmallInfoUIBase)

namespace {
constexpr std::int64_t kFirstCard = 110201001, kSecondCard = 110202001;

DB::Card* Master(std::int64_t card) { return CardDataManager::instance().GetCard(card); }

// Dereferences what it finds, so the player must own the card.
DB::UserCard& Own(std::int64_t card) { return *CardDataManager::instance().GetUserCardByCardID(card); }

int Kiseki() { return Utility::ItemManager::GetNum(Utility::Const::ItemType::KISEKI); }

// Starts from the bar at the bottom, so the scene has to show it. The pause at the end lets the
// new scene settle before the first tap.
void Enter(Visit& visit, const std::string& button, const std::string& scene) {
  visit.Tap("Group/Hero");
  visit.WaitForScene("HeroScene");
  visit.Tap(button);
  visit.WaitForScene(scene);
  visit.Wait(.5);
}

void TapAndWait(Visit& visit, const std::string& name, double seconds = .5) {
  visit.Tap(name);
  visit.Wait(seconds);
}

// The next request to that path is refused; afterwards the player closes the popup that says so.
template <class Action>
void Refused(Visit& visit, const std::string& path, Action action) {
  // Arranged before the action runs, because a request already sent would not be refused.
  visit.Post("demo/fail", {{"path", path}, {"rc", "60100"}});
  action();
  visit.WaitToSee("ErrorPopup(Clone)");
  visit.Wait(.5);
  visit.Tap("Window/Buttons/CancelBtn");
  visit.Wait(1);
}

// Wraps the parts in a canvas of their own. The result is a copy, so on the screen it goes by the
// name Sheet(Clone), which some tests use in their paths.
Ref<Object> OnScreen(const std::string& markup) {
  const std::string sheet = "<object name='Sheet'><Rect/><Canvas order='15'/><CanvasScaler/>" + markup + "</object>";
  return Copy(Templates::Read(sheet.c_str(), "Sheet"));
}

TEST(LevelUp, TheAmountStopsAtWhatCanBePaid) {
  Visit visit;
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  TapAndWait(visit, "Content/0/Card");
  // Level 2 is the least that can be bought for a card at level 1, so there is nothing to take
  // away; one tap on plus then makes it 3.
  EXPECT_FALSE(visit.CanTap("MinusBtn"));
  TapAndWait(visit, "PlusBtn");
  EXPECT_EQ(visit.Text("LvNumText"), "Lv.3");
  TapAndWait(visit, "MaxBtn");
  const std::string most = visit.Text("LvNumText");
  EXPECT_TRUE(visit.Sees("WarningText"));
  TapAndWait(visit, "ResetBtn");
  // Holding the button repeats the step. It has to end at the same level as MaxBtn, and holding
  // minus ends at the least, level 2.
  visit.Hold("PlusBtn", 3);
  visit.Wait(.2);
  EXPECT_EQ(visit.Text("LvNumText"), most);
  visit.Hold("MinusBtn", 2);
  EXPECT_EQ(visit.Text("LvNumText"), "Lv.2");
  TapAndWait(visit, "MaxBtn");

  // The cost is read before paying, as the label belongs to the purchase now chosen.
  const int left = Kiseki() - std::stoi(visit.Text("CostNumText"));
  TapAndWait(visit, "LvUpBtn", .3);
  // The button is locked while the level rises, so a second tap cannot pay twice. Afterwards the
  // balance, the change shown and the cell in the list have to agree.
  EXPECT_FALSE(visit.CanTap("LvUpBtn"));
  visit.Wait(2.5);
  EXPECT_EQ(Kiseki(), left);
  EXPECT_EQ("Lv." + visit.Text("LvChange/NumText"), most);
  EXPECT_EQ(visit.Text("Content/0/Card/Accessories/Lv"), most);
  EXPECT_TRUE(visit.Sees("LvUpBtn/Off"));
}

TEST(LevelUp, NeitherARefusalNorLeavingEarlyLosesAnything) {
  Visit visit;
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  TapAndWait(visit, "Content/0/Card");
  Refused(visit, "card/add_exp", [&] { visit.Tap("LvUpBtn"); });
  EXPECT_EQ(Own(kFirstCard).exp, 0);

  // The same purchase again, now accepted. Waiting for the cheer puts the back key in the middle
  // of the celebration; the level is already won, so the list shows 2 and no popup is left over.
  visit.Tap("LvUpBtn");
  visit.WaitToSee("Cheer");
  visit.Back();
  visit.Wait(1);
  EXPECT_FALSE(PopUpManager::isExistOpenPopup());
  EXPECT_EQ(visit.Text("Content/0/Card/Accessories/Lv"), "Lv.2");
}

TEST(LevelUp, TheCapLeadsToTheLimitBreakAndItsLastOneToFurniture) {
  Visit visit(Begin::Rich);
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  TapAndWait(visit, "Content/0/Card");
  TapAndWait(visit, "MaxBtn");
  TapAndWait(visit, "LvUpBtn", 3);
  EXPECT_TRUE(visit.Sees("Content/0/Card/Accessories/LvMax"));
  // A card at its cap is led from this popup to the limit break.
  TapAndWait(visit, "LvLimit(Clone)/OkBtn");
  TapAndWait(visit, "PlusBtn");
  EXPECT_EQ(visit.Text("AfterNumText"), "50");
  TapAndWait(visit, "LvUpBtn", 3);
  // One tap on plus chose two breaks instead of one, so paying once brings the card to 2, and the
  // next offer is 3. The raised cap also removes the mark for the highest level.
  EXPECT_EQ(visit.Text("BeforeNum"), "2／4");
  EXPECT_EQ(visit.Text("LvNumText"), "3／4");
  EXPECT_FALSE(visit.Sees("Content/0/Card/Accessories/LvMax"));

  TapAndWait(visit, "MaxBtn");
  visit.Tap("LvUpBtn");
  // Waits for the player's row and not for the screen, so the back key comes as soon as the fourth
  // break is stored. The gift still has to be shown after that.
  visit.WaitFor("the last break", {anyone, [] { return Own(kFirstCard).over_limit_count == 4; }});
  visit.Back();  // nobody misses the gift
  visit.Wait(3);
  EXPECT_TRUE(visit.Sees("ReceivesResultSingle(Clone)")) << "a card of any rarity may bring some";
  visit.Back();
  visit.Wait(.5);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 0);
  EXPECT_TRUE(visit.Sees("Content/0/Card/Accessories/LimitBreakMax"));
}

TEST(CardList, ScrollsThroughAllCardsWithTheCellsThatItHas) {
  Visit visit(Begin::Advanced);
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  Ref<Object> list = visit.See("Panel/List");
  std::set<std::uint64_t> cells;
  std::set<std::int64_t> cards;
  // Hidden cells are included, since a cell that is out of use now may be shown after scrolling. A
  // cell created later would be missing from this set and end the test.
  for (auto& card : list->AllBelow<CommonCardS>(WithHidden)) cells.insert(card->Id());
  // Position 1 is the top and 0 the bottom, so this goes down in 41 stops. Collecting the ids on
  // the way shows whether a card was skipped.
  for (int step = 40; step >= 0; --step) {
    list->Get<ScrollView>()->SetPosition({0, float(step) / 40});
    visit.Wait(.1);
    for (auto& card : list->AllBelow<CommonCardS>()) {
      ASSERT_TRUE(cells.contains(card->Id()));
      cards.insert(card->CardId);
    }
  }
  EXPECT_EQ(cards.size(), 132u);
}

TEST(CardList, ANarrowFilterChosenFarDownBeginsAtTheTopInTheSameCells) {
  Visit visit(Begin::Advanced);
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  Ref<Object> list = visit.See("Panel/List");
  // Goes to the bottom first, so that a list which kept its old position would show nothing at the
  // top after filtering.
  list->Get<ScrollView>()->SetPosition({0, 0});
  TapAndWait(visit, "FilterBtn");
  const auto cells = list->AllBelow<CommonCardS>(WithHidden);
  for (const char* button : {"FilterTab", "Rarity/N", "Team/Distress", "OkBtn"}) TapAndWait(visit, button);

  const auto shown = list->AllBelow<CommonCardS>();
  EXPECT_EQ(shown.size(), HeroCardSortFilterData::HeroCardDataFilter().size());
  EXPECT_TRUE(visit.CanTap("Content/0/Card"));
  for (const Ref<CommonCardS>& card : shown) {
    EXPECT_EQ(CardUtility::GetTeamID(card->CardId), 8);
    // The cells were noted before the filter was confirmed, so finding each shown one there once
    // means that it was reused.
    EXPECT_EQ(std::ranges::count(cells, card), 1);
  }
}

TEST(CardDetails, ShowWhatTheRoadAddsAndEnlargeAtATap) {
  Visit visit(Begin::Rich);
  const auto& road = CardDataManager::instance().GetHeroRoadData(kFirstCard)->GridList;
  // Opens the road's second square by a request, so the details have a bonus to show and the road
  // stands at 1.
  visit.Ask("hero_road/open", {{"user_card_id", std::to_string(Own(kFirstCard).id)},
                               {"hero_road_id", std::to_string(road[1].GridId)},
                               {"type", "1"}});
  Enter(visit, "LevelUpBtn", "CardLevelUpScene");
  visit.Hold("Content/0/Card", 1);
  visit.Wait(.5);
  EXPECT_EQ(PopUpManager::GetOpenPopUpCount(), 1) << "letting go is no tap";
  const int bonus = UserCardUtility::GetUpHp(Master(kFirstCard), &Own(kFirstCard));
  EXPECT_EQ(visit.Text("Status/Hp/Num"), "138<color=#5DCCFF>(+" + std::to_string(bonus) + ")</color>");
  EXPECT_EQ(visit.Text("Status/Road/Num"), "1/" + std::to_string(road.size()));
  EXPECT_FALSE(visit.Sees("BloomBtn"));
  TapAndWait(visit, "CardDetails(Clone)/Card");
  EXPECT_TRUE(visit.Sees("Card/Veil"));
  // A tap on the veil puts the card back. It is enlarged once more so that the back key can be
  // tried on it too.
  TapAndWait(visit, "Card/Veil");
  TapAndWait(visit, "CardDetails(Clone)/Card");
  visit.Back();
  visit.Wait(.5);
  EXPECT_FALSE(visit.Sees("Card/Veil")) << "the back key puts the card back, and leaves the rest";
  TapAndWait(visit, "CardDetails(Clone)/CloseBtn");
  // Hidden objects are searched as well, so the popup has to be gone and not just out of sight.
  EXPECT_FALSE(Find<CardDetailsPopup>(WithHidden));

  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)->Initialize(140201001);
  visit.Wait(.5);
  EXPECT_EQ(visit.Text("Level/Now"), "1") << "a card that the player does not have";
}

TEST(CardPictures, OneThatArrivesLateStaysAway) {
  Visit visit;
  Ref<Object> sheet =
      OnScreen("<use template='Prefabs/Common/CommonCardS' name='Card'/><object name='Icon'><Rect/><Image/></object>");
  Ref<CommonCardS> card = sheet->Get<CommonCardS>("Card");
  Ref<Image> shown = sheet->Get<Image>("Card/Show/Image");
  card->Set(Master(kFirstCard));
  // The first picture has to be loaded before the cards are swapped, otherwise both would be on
  // their way and the order of arrival would be open.
  visit.WaitFor("the picture", {anyone, [&] { return shown->Enabled(); }});
  const std::string first = shown->picture->name;

  // The other one has to be downloaded; the first one is there at once.
  card->Set(Master(140801001));
  card->Set(Master(kFirstCard));
  Ref<Image> icon = sheet->Get<Image>("Icon");
  // The same race without a cell: two requests write to one image, and the later request has to
  // win even if the earlier one is answered last.
  AssetBundleManager::GetCardDeckThumbnail(Master(140802001)->asset_id, "S", icon);
  AssetBundleManager::GetCardDeckThumbnail(Master(kFirstCard)->asset_id, "S", icon);
  // Long enough for the downloads to come in; checking at once would pass even if they replaced
  // the picture later.
  visit.Wait(3);
  EXPECT_EQ(shown->picture->name, first);
  EXPECT_EQ(icon->picture->name, first);
}

TEST(CardCells, ShowTheirCardAndNoticeALongPress) {
  Visit visit;
  Ref<Object> sheet = OnScreen("<object name='Cell'><Rect size='148, 148'/><PressedCell/></object>");
  Ref<PressedCell> cell = sheet->Get<PressedCell>("Cell");
  Ref<Object> small = Templates::Get("Prefabs/Common/CommonCardS");
  cell->Initialize(Own(kSecondCard).id, small);
  EXPECT_EQ(sheet->GetBelow<CommonCardS>()->CardId, kSecondCard);
  // Letting go after 0.4 seconds is too short to count. Holding for 1.5 seconds counts once and
  // does not repeat.
  visit.Hold("Sheet(Clone)/Cell", .4);
  EXPECT_EQ(cell->presses, 0);
  visit.Hold("Sheet(Clone)/Cell", 1.5);
  EXPECT_EQ(cell->presses, 1);

  // Id 0 makes the cell empty: it shows its hidden side and ignores presses. The single child
  // shows that the copy of the template was used again and no second one added.
  cell->Initialize(0, small);
  visit.Hold("Sheet(Clone)/Cell", 1);
  EXPECT_EQ(cell->presses, 1);
  EXPECT_TRUE(visit.Sees("CommonCardS(Clone)/Hide"));
  EXPECT_EQ(cell->GetObject().ChildCount(), 1);
}

TEST(CardCells, APlainTemplateIsFilledByThePathsOfItsParts) {
  Visit visit;
  Ref<Object> sheet = OnScreen(R"(
    <object name="Cell"><Rect/><PressedCell/></object>
    <object name="Plain"><Rect/>
      <object name="Main">
        <object name="Show"><object name="Cmn_SampleCardImageS"><Rect/><Image/></object></object>
        <object name="Hide"/>
      </object>
      <object name="Accessories">
        <object name="AttrIcon"><object name="Attr2"/><object name="Attr3"/></object>
        <object name="EvolutionIcon"><object name="Evo1"/><object name="none"/></object>
        <object name="DegreeOfReliabilityNum"><Rect/><Text/></object>
      </object>
    </object>)");
  Ref<PressedCell> cell = sheet->Get<PressedCell>("Cell");
  cell->Initialize(Own(kFirstCard).id, sheet->Child("Plain"));
  Ref<Image> picture = cell->GetObject().GetBelow<Image>();
  // The picture arrives later than the rest, so it is awaited before the parts are compared.
  visit.WaitFor("the picture", {anyone, [&] { return bool(picture->picture); }});
  for (const auto& [part, shown] : {std::pair{"Attr2", true}, {"Attr3", false}, {"Evo1", false}, {"Hide", false}})
    EXPECT_EQ(cell->GetObject().FindBelow(part)->Active(), shown) << part;
  EXPECT_EQ(cell->GetObject().GetBelow<Text>()->text, "0/40");

  // No template is passed this time, so the cell goes on with the copy it has. The same card
  // leaves the picture alone, while another card clears it at once, so the old picture is not seen
  // under the new card.
  cell->Initialize(Own(kFirstCard).id, {});
  EXPECT_TRUE(picture->picture) << "the same card keeps its picture";
  cell->Initialize(Own(kSecondCard).id, {});
  EXPECT_FALSE(picture->picture);
}

TEST(CardList, AShortOneChangesFiftyCardsAFrame) {
  Visit visit(Begin::Advanced);
  Ref<CardListBase> list =
      OnScreen("<object name='List'><Rect/><CardListBase/><Grid/></object>")->Get<CardListBase>("List");
  list->SetUserCardList({});
  ASSERT_EQ(list->CommonCardList.size(), 132u);
  list->ChangeUserCardList(std::vector(120, &Own(kSecondCard)), CardListBase::Scene::None, CardListBase::Line::Lv);
  // The call itself changes cells 0 to 49, so cell 50 still has its old card. The 120 cards need
  // three rounds of 50, 50 and 20, which the wait below leaves time for.
  EXPECT_EQ(list->CommonCardList[49]->CardId, kSecondCard);
  EXPECT_NE(list->CommonCardList[50]->CardId, kSecondCard);
  visit.Wait(.1);
  EXPECT_EQ(list->CommonCardList[119]->CardId, kSecondCard);
}

TEST(HeroTab, TheWayBackLeadsThroughItsViewsAndHome) {
  Visit visit;
  visit.Tap("Group/Hero");
  visit.WaitForScene("HeroScene");
  Ref<HeroScene> scene = AppFw::SceneBase::Current<HeroScene>();
  // Calls the click handler directly and so starts in the deepest view. Going back passes the card
  // selection and the top view, and only from there leaves the scene.
  scene->OnHeroRoadCardClicked(Own(kFirstCard).id);
  for (const auto view : {HeroScene::Status::CARD_SELECT, HeroScene::Status::TOP}) {
    // Lets the change of view finish before the next back key; the status itself has changed as
    // soon as the key is handled.
    visit.Wait(.7);
    visit.Back();
    EXPECT_EQ(scene->status, view);
  }
  visit.Wait(.7);
  EXPECT_TRUE(visit.CanTap("LevelUpBtn"));
  visit.Back();
  visit.WaitForScene("MyRoomScene");
}

TEST(DeckRequests, WhatTheServerRefusesIsTakenBack) {
  Visit visit(Begin::Advanced);
  visit.Ask("deck/get");
  DeckEditManager& decks = DeckEditManager::instance();
  decks.UpdateDeckData();
  // The reference shows what the manager holds at the moment, while the copy below keeps the cards
  // and clothes from before the refused requests.
  DeckData& deck = decks.GetDeckData(0);
  const DeckData before = deck;
  decks.CardFilterSetting = CardFilter(int(CardFilter::ALL) & ~int(CardFilter::TEAM_PELMORA));
  Refused(visit, "deck/update_card", [&] { decks.AutoEditDeck(0); });
  EXPECT_EQ(deck.CardIDList, before.CardIDList);
  Refused(visit, "deck/update_dress", [&] { decks.SetClothID(deck, 0, 2011002); });
  EXPECT_EQ(deck.ClothIDList, before.ClothIDList);
  Refused(visit, "deck/update_show_deck", [&] { decks.SetShowDeck(3); });
  EXPECT_EQ(decks.ShowDeck(), 0);

  // The same choice without a refusal. Fetching the decks again and updating from them shows that
  // the server stored it; a change made only on this side would be lost here.
  decks.AutoEditDeck(0);
  const auto chosen = deck.CardIDList;
  visit.Ask("deck/get");
  decks.UpdateDeckData();
  EXPECT_EQ(deck.CardIDList, chosen);
  EXPECT_NE(chosen, before.CardIDList);
  EXPECT_TRUE(deck.IsLegal() && deck.CardCount() == 5);
}
}  // namespace
