// The hero tab: the lists with their order and filter, details, level-up and limit break.
#include "net/records/cards.h"
#include "cards/card_data_manager.h"
#include "cards/card_status.h"
#include "cards/details/card_details_popup.h"
#include "cards/details/pop_up_scout_card_details.h"
#include "cards/sort/hero_card_sort_filter_data.h"
#include "net/records/player.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
// Goes through the hero scenes with scripted taps and saves pictures by name. Play is the long
// way: it improves the first card by requests, then visits details, sorting and level-up in one
// scene, each step starting where the last one left the screen. PlayNew shows the same pages to a
// new player, whose lists run empty and whose kiseki runs out. Both go back to HeroScene before
// they choose another page, since the page buttons are tapped there.
constexpr std::int64_t kCardWithCostume = 130201002;

// The first card of the list gets all limit breaks, its last level, its whole road and its bloom.
void PerfectFirstCard(Walk& walk) {
  // The first row decides the card for the whole function, so the list must not be empty here.
  const HeroCardData row = HeroCardSortFilterData::HeroCardDataFilter().front();
  const std::string card = std::to_string(row.card->id);
  walk.Ask("card/over_limit", {{"card_id", card}, {"amount", "2"}});
  // The second argument is one below the card's maximum: a maximum of 80 passes 79. The result is
  // sent on as the amount of kiseki.
  const int exp = CardStatus::GetNextNeedExp(row.userCard, CardUtility::GetCardMaxLevel(row.card) - 1);
  walk.Ask("card/add_exp", {{"card_id", card}, {"kiseki", std::to_string(exp)}});
  const auto& squares = CardDataManager::instance().GetHeroRoadData(row.card->id)->GridList;
  // Two requests open the road's ends, the last square before the first; the squares between get
  // no request of their own. The list needs at least one entry.
  for (const std::int64_t square : {squares.back().GridId, squares.front().GridId})
    walk.Ask(
        "hero_road/open",
        {{"user_card_id", std::to_string(row.userCard->id)}, {"hero_road_id", std::to_string(square)}, {"type", "1"}});
}

void Details(Walk& walk) {
  // Holding a card leads to its details; a tap on a card in this same list leads to the level-up,
  // as LevelUp uses it.
  walk.Hold("Content/0/Card", 1);
  walk.Wait(.5);
  walk.Save("Status");
  walk.Tap("ProfileTabBtn");
  walk.Open("BloomBtn", "Profile");
  walk.Look("CardDetails(Clone)/Card", "Enlarged");
  walk.Wait(.5);
  walk.Back();
  walk.Wait(.5);

  // The window is opened from code with a fixed card, so the look at DressBtn does not depend on
  // the cards in the player's list.
  PopUpManager::OpenPopUp<PopUpScoutCardDetails>(PopUpManager::PopUpType::ScoutCardDetails)
      ->Initialize(kCardWithCostume);
  walk.Wait(.5);
  walk.Open("BloomBtn", "ScoutDetails");
  walk.Look("DressBtn", "Costume");
}

void Sorting(Walk& walk) {
  walk.Tap("FilterBtn");
  walk.Open("Sort/Atk", "SortKeys");
  walk.Tap("FilterTab");
  walk.Tap("Rarity/N");
  walk.Open("Team/Distress", "Filter");
  walk.Tap("Element/Wonder");
  walk.Tap("Line/Back");
  walk.Open("OkBtn", "Filtered");
  walk.Tap("FilterBtn");
  // The first pass left a narrowed list. It is reset before the sort by Hp, and LevelUp later
  // needs a list that reaches down to Content/8.
  walk.Tap("ResetBtn");
  walk.Tap("Sort/Hp");
  walk.Open("OkBtn", "ByHp");
}

void LevelUp(Walk& walk) {
  walk.Open("Content/8/Card", "LevelUp");
  walk.Hold("PlusBtn", .7);
  walk.Tap("LvUpBtn");
  // No wait stands between the tap and the strip, so that the strip catches what the tap sets off
  // from its beginning.
  walk.Strip("LevelledUp", 9, .2);
  walk.Open("MaxBtn", "ToTheCap");
  walk.Tap("LvUpBtn");
  walk.Wait(2.5);
  walk.Save("CapReached");
  walk.Tap("OkBtn");
  // From here the same PlusBtn, MaxBtn and LvUpBtn serve the limit break, which follows once the
  // card has reached its cap.
  walk.Open("PlusBtn", "LimitBreak");
  walk.Tap("LvUpBtn");
  walk.Strip("LimitBroken", 9, .2);
  walk.Tap("MaxBtn");
  walk.Tap("LvUpBtn");
  walk.Wait(3);
  walk.Save("LastBreak");
  walk.Back();
  walk.Wait(.5);
}

void Play(Walk& walk) {
  walk.Tap("Group/Hero");
  walk.Arrive("HeroScene");
  walk.Tap("LimitBreakBtn");
  walk.WaitForScene("LimitBreakScene");
  walk.Wait(.5);
  PerfectFirstCard(walk);
  walk.Back();
  walk.WaitForScene("HeroScene");

  walk.Tap("LevelUpBtn");
  walk.Arrive("CardLevelUpScene");
  Details(walk);
  Sorting(walk);
  LevelUp(walk);
  walk.Back();
  walk.WaitForScene("HeroScene");
  walk.Tap("LimitBreakBtn");
  walk.Arrive("LimitBreakScene");
}

// Five cards and little money.
void PlayNew(Walk& walk) {
  walk.Tap("Group/Hero");
  walk.WaitForScene("HeroScene");
  walk.Tap("LimitBreakBtn");
  walk.Arrive("LimitBreakScene");
  walk.Look("Content/0/Card", "LimitBreak");
  walk.Tap("FilterBtn");
  walk.Tap("FilterTab");
  walk.Tap("Rarity/SSR");
  // The picture is of a list with nothing in it. The filter is reset straight after, because the
  // walk goes on to tap the first card of the level-up list.
  walk.Open("OkBtn", "Empty");
  walk.Tap("FilterBtn");
  walk.Tap("ResetBtn");
  walk.Tap("OkBtn");
  walk.Wait(.5);
  walk.Back();
  walk.WaitForScene("HeroScene");
  walk.Tap("LevelUpBtn");
  walk.WaitForScene("CardLevelUpScene");
  walk.Tap("Content/0/Card");
  walk.Wait(.5);
  walk.Look("MaxBtn", "OutOfKiseki");
  PopUpManager::OpenPopUp<CardDetailsPopup>(PopUpManager::PopUpType::CardDetail)->TutorialInitialize(140202001, {});
  walk.Wait(1);
  walk.Save("FirstChoice");
}

// Building these two objects is what hands the chapters over; nothing else here calls Play or
// PlayNew.
const Chapter cards("cards", Begin::Advanced, Play);
const Chapter firstCards("cards-new", Begin::New, PlayNew);
}  // namespace
