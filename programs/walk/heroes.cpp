// The hero road with its openings and the bloom; the profiles with their tabs, a story and a change of costume.
#include "cards/sort/hero_card_sort_filter_data.h"
#include "heroes/popups/open_confirmations.h"
#include "heroes/profile/hero_select_panel.h"
#include "net/records/cards.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
constexpr std::int64_t kStrongCard = 140201001;

void TapCard(Walk& walk, std::int64_t card) {
  const auto& rows = HeroCardSortFilterData::HeroCardDataFilter();
  const auto place = std::ranges::find_if(rows, [card](auto& row) { return row.card->id == card; }) - rows.begin();
  walk.Tap("Content/" + std::to_string(place) + "/Card");
  walk.Wait(1.5);
}

void Enter(Walk& walk, const std::string& button, const std::string& scene) {
  walk.Tap("Group/Hero");
  walk.WaitForScene("HeroScene");
  walk.Tap(button);
  walk.Arrive(scene);
}

void PayAndWatch(Walk& walk, const std::string& button, const std::string& result) {
  walk.Tap(button);
  walk.Tap("OkBtn");
  walk.WaitFor(result, {anyone, [&walk, result] { return walk.Sees(result + "(Clone)"); }});
  walk.Wait(.6);
  walk.Save(result);
}

void Road(Walk& walk) {
  Enter(walk, "RoadBtn", "HeroRoadScene");
  TapCard(walk, kStrongCard);
  walk.Save("Board");
  walk.Open("grid3/Holder", "Chosen");
  walk.Look("DiamondBtn", "Diamonds");
  walk.Open("ItemBtn", "Items");
  walk.Tap("OkBtn");
  walk.Strip("Opening", 12, .2);
  walk.Wait(1);
  walk.Save("StatusUp");
  walk.Tap("CloseBtn");

  walk.Tap("Flower");
  walk.Open("ItemBtn", "BloomPrice");
  walk.Tap("OkBtn");
  walk.Strip("Bloom", 9, .45);
  walk.Wait(1);
  walk.Save("Bloomed");
  walk.Open("Hit", "BloomBonus");
  walk.Open("CloseBtn", "Decoration");
  walk.Tap("CloseBtn");
  walk.Wait(.5);
  walk.Look("StatusBtn", "RoadStatus");

  walk.Drag({.9f, .7f}, {.4f, .7f});
  walk.Tap("grid7/Holder");
  PayAndWatch(walk, "DiamondBtn", "VoiceOpen");
  walk.Tap("CloseBtn");
  walk.Wait(.5);
  walk.Drag({.9f, .7f}, {.4f, .7f});
  walk.Open("grid11/Holder", "LastSquare");
  PayAndWatch(walk, "DiamondBtn", "EpisodeOpen");
  walk.Tap("GoBtn");
  walk.Arrive("HeroProfileScene");
  walk.Open("Episode/List/View/Content/Entry(Clone)", "Play");
  walk.Tap("PlayBtn");
  walk.WaitForScene("AdvScene");
  Reader(walk).ReadToEnd("HeroProfileScene");
  walk.Arrive("HeroProfileScene");
}

// A card of level 1, and few items.
void FirstRoad(Walk& walk) {
  Enter(walk, "RoadBtn", "HeroRoadScene");
  TapCard(walk, 110201001);
  walk.Open("Flower", "BloomTooEarly");
  walk.Open("grid3/Holder", "TooWeak");
  walk.Open("GrowBtn", "LevelUp");
  walk.Tap("MaxBtn");
  walk.Tap("LvUpBtn");
  walk.Wait(3);
  walk.Back();
  walk.Wait(.5);
  walk.Save("StrongEnough");
  walk.Tap("TouchArea");
  walk.Strip("Reaction", 6, .2);
  walk.Hold("Group/Card/Image", 1);
  walk.Wait(.5);
  walk.Save("Details");
  walk.Back();
  walk.Wait(.5);
  walk.Open("grid2/Holder", "AnotherSquare");
  walk.Tap("DiamondBtn");
  walk.See("DiamondUse(Clone)")->Get<PopUpDiamondUse>()->Set("ダイヤを使用して\n選択中のマスを開放しますか？", 12345);
  walk.Wait(.5);
  walk.Save("TooFewDiamonds");
  walk.Back();
  walk.Wait(.5);
  walk.Back();
  walk.Wait(.5);
  walk.Save("BackToList");
  TapCard(walk, 110203001);
  walk.Save("AnotherCard");
}

void Profile(Walk& walk) {
  Enter(walk, "ProfileBtn", "HeroProfileScene");
  walk.Drag({.7f, .5f}, {.5f, .5f});
  walk.Strip("Swipe", 3, .15);
  for (const char* team : {"Vizadozu", "Quenvar", "Dolvine", "Marrowin", "Distress"})
    walk.Open(std::string(team) + "Team", team);
  walk.Open("Of8/Slot5/HeroBtn", "Villain");
  walk.Open("TrustTab", "NoStories");
  walk.Back();
  walk.Tap("PelmoraTeam");
  walk.Wait(.5);

  walk.Open("Of5/Slot1/HeroBtn", "Hero");
  walk.Tap("OutfitBtn");
  walk.Open("TrustTab", "Trust");
  walk.Tap("OutfitBtn");
  walk.Open("CardsTab", "Cards");
  walk.Open("VoiceTab", "Voices");
  walk.Look("Entry(Clone)/Lock", "VoiceCondition");
  walk.Open("EpisodeTab", "Episodes");
  walk.Open("OwnedOnlyBtn", "NoEpisodes");
  walk.Open("CostumeTab", "Costumes");
  walk.Tap("Room/ChangeBtn");
  walk.Wait(1.2);
  walk.Save("Wardrobe");
  walk.See("Wardrobe/View/Content")->Children().back()->name = "LastCostume";
  walk.Open("LastCostume", "Chosen");
  walk.Open("CostumeChange(Clone)/ChangeBtn", "Changed");
}

// No trust yet, and one card of the hero.
void FirstProfile(Walk& walk) {
  Enter(walk, "ProfileBtn", "HeroProfileScene");
  walk.Tap("Of5/Slot2/HeroBtn");
  walk.Open("TrustTab", "Trust");
  walk.Look("Story(Clone)", "StoryCondition");
  walk.Open("CardsTab", "Cards");
  walk.Back();
  walk.Wait(.5);
  Find<HeroProfileCharacterUI>()->SettutorialMode();
  walk.Save("FirstChoice");
}

const Chapter road("road", Begin::Advanced, Road);
const Chapter firstRoad("road-new", Begin::New, FirstRoad);
const Chapter profile("hero-profile", Begin::Advanced, Profile);
const Chapter firstProfile("hero-profile-new", Begin::New, FirstProfile);
}  // namespace
