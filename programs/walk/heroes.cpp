// The hero road with its openings and the bloom; the profiles with their tabs, a story and a change of costume.
#include "cards/sort/hero_card_sort_filter_data.h"
#include "heroes/popups/hero_road_popup_panel.h"
#include "heroes/popups/open_confirmations.h"
#include "heroes/profile/costume_tab.h"
#include "heroes/profile/hero_profile_popups.h"
#include "heroes/profile/hero_select_panel.h"
#include "heroes/road/hero_road_panel.h"
#include "net/records/cards.h"
#include "net/records/player.h"
#include "net/table_manager.h"
#include "tools/reader.h"
#include "walk.h"

namespace {
// Road, Shortcuts and OwnPopups look for this card, so the account of Begin::Advanced has to own
// it.
constexpr std::int64_t kStrongCard = 140201001;

// Rows are tapped by their number, which is found by searching the same filtered list that the
// game keeps: a card in the third row gives "Content/2/Card". The card must be in that list, for
// otherwise the number is one past the last row.
void TapCard(Walk& walk, std::int64_t card) {
  const auto& rows = HeroCardSortFilterData::HeroCardDataFilter();
  const auto place = std::ranges::find_if(rows, [card](auto& row) { return row.card->id == card; }) - rows.begin();
  walk.Tap("Content/" + std::to_string(place) + "/Card");
  walk.Wait(1.5);
}

// Goes by way of HeroScene, whose buttons lead to both the road and the profiles. Group/Hero must
// be within reach, so popups have to be closed before.
void Enter(Walk& walk, const std::string& button, const std::string& scene) {
  walk.Tap("Group/Hero");
  walk.WaitForScene("HeroScene");
  walk.Tap(button);
  walk.Arrive(scene);
}

// One name serves three ends: with "VoiceOpen" it waits until VoiceOpen(Clone) is there, names
// that wait, and names the picture. Waiting for the popup rather than for a fixed time allows for
// a reply or an animation of any length.
void PayAndWatch(Walk& walk, const std::string& button, const std::string& result) {
  walk.Tap(button);
  walk.Tap("OkBtn");
  walk.WaitFor(result, {anyone, [&walk, result] { return walk.Sees(result + "(Clone)"); }});
  walk.Wait(.6);
  walk.Save(result);
}

// Raises the price in the open question about diamonds.
void AskTooMuch(Walk& walk) {
  // The popup is found by name, so DiamondBtn must have been tapped before. The price is set in
  // the popup itself, and so no square has to cost that much.
  walk.See("DiamondUse(Clone)")->Get<PopUpDiamondUse>()->Set("ダイヤを使用して\n選択中のマスを開放しますか？", 999999);
  walk.Wait(.5);
}

// Opens grid3 with items, then the flower, then grid7 and grid11 with diamonds. Each popup is
// closed before the next square is tapped, since it would lie over the board.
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

  // The finger goes left from .9 to .4, half the width of the screen, to bring later squares into
  // reach. The same drag is repeated before grid11.
  walk.Drag({.9f, .7f}, {.4f, .7f});
  walk.Tap("grid7/Holder");
  PayAndWatch(walk, "DiamondBtn", "VoiceOpen");
  walk.Tap("CloseBtn");
  walk.Wait(.5);
  walk.Drag({.9f, .7f}, {.4f, .7f});
  walk.Open("grid11/Holder", "LastSquare");
  PayAndWatch(walk, "DiamondBtn", "EpisodeOpen");
  // The last square has opened an episode, and its popup leads straight to the hero's profile. The
  // story runs in a scene of its own, so the reader is told in which scene it ends.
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
  // Raises the level between two pictures of the board: TooWeak is taken before it and
  // StrongEnough after it, once Back has closed the level-up.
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
  AskTooMuch(walk);
  walk.Save("TooFewDiamonds");
  // The first Back closes the question about diamonds, the second leaves the board. TapCard below
  // needs the list of cards.
  walk.Back();
  walk.Wait(.5);
  walk.Back();
  walk.Wait(.5);
  walk.Save("BackToList");
  TapCard(walk, 110203001);
  walk.Save("AnotherCard");
}

// Where the cost panel leads: an item's details, the limit break, the shop.
void Shortcuts(Walk& walk) {
  Enter(walk, "RoadBtn", "HeroRoadScene");
  TapCard(walk, kStrongCard);
  // Takes the limit breaks from the card in the game's own data, so that grid11 asks for one
  // although the account is advanced. This must come before the square is tapped.
  CardDataManager::instance().GetUserCardByCardID(kStrongCard)->over_limit_count = 0;
  // Scrolls by a call instead of by drags, with a distance large enough to reach the far squares,
  // grid9 and grid11.
  Find<HeroRoadPanel>()->onScrollGrid(-10000);
  walk.Open("grid11/Holder", "NeedsLimitBreak");
  walk.Look("BreakBtn", "LimitBreak");
  walk.Look("Two/Item01/Icon", "ItemDetails");
  walk.Tap("grid9/Holder");
  walk.Tap("DiamondBtn");
  AskTooMuch(walk);
  walk.Tap("DiamondUse(Clone)/ShopBtn");
  walk.Arrive("MenuTopScene");
}

// The popups that lie in the two scenes themselves.
void OwnPopups(Walk& walk) {
  // The name is that of the picture and also the start of the button's path: "RoadStatus" and
  // "CloseBtn" give "RoadStatus/CloseBtn". The waits let the popup come and go, so that the next
  // one opens on a clear screen.
  const auto look = [&walk](const std::string& name, const std::string& closeButton) {
    walk.Wait(1.2);
    walk.Save(name);
    walk.Tap(name + "/" + closeButton);
    walk.Wait(.5);
  };
  Enter(walk, "RoadBtn", "HeroRoadScene");
  TapCard(walk, kStrongCard);
  // The panel is searched for among hidden objects too. Its popups are opened by direct calls,
  // without the taps and payments that would lead to them.
  Ref<HeroRoadPopupPanel> road = Find<HeroRoadPopupPanel>(WithHidden);
  road->OpenRoadStatusGo();
  look("RoadStatus", "CloseBtn");
  road->OpenDiamondUseGo("ダイヤを使用して\n選択中のマスを開放しますか？", {}, 30);
  look("DiamondUse", "CancelBtn");
  road->OpenVoiceOpenGo("とっておきのひとこと");
  look("VoiceOpen", "CloseBtn");
  walk.Back();

  Enter(walk, "ProfileBtn", "HeroProfileScene");
  walk.Tap("Of5/Slot1/HeroBtn");
  // The tab has to be open before the costume popup below, which is handed the
  // HeroProfileCostumeUI; that one is searched for without WithHidden.
  walk.Tap("CostumeTab");
  Ref<HeroProfilePopupPanel> profile = Find<HeroProfilePopupPanel>(WithHidden);
  profile->OpenConditionEpisodeGo(2011);
  look("EpisodeCondition", "CloseBtn");
  profile->OpenPlaybackEpisodeGo(2011);
  look("PlaybackEpisode", "CancelBtn");
  profile->OpenCostumeChangeGo(HeroProfileCostumeUI::CostumeType::PARK, TableManager<DB::Dress>::Get(2011001),
                               Find<HeroProfileCostumeUI>());
  look("CostumeChange", "CloseBtn");
  profile->OpenCardDetailGo(kStrongCard);
  look("CardDetails(Clone)", "CloseBtn");
  walk.Save("AllClosed");
}

void Profile(Walk& walk) {
  Enter(walk, "ProfileBtn", "HeroProfileScene");
  walk.Drag({.7f, .5f}, {.5f, .5f});
  walk.Strip("Swipe", 3, .15);
  // The loop ends with Distress, so this is the team chosen when Of8/Slot5 is tapped. Back then
  // leaves the villain's profile, and PelmoraTeam is chosen for the hero in Of5/Slot1.
  for (const char* team : {"Vizadozu", "Quenvar", "Dolvine", "Marrowin", "Distress"})
    walk.Open(std::string(team) + "Team", team);
  walk.Open("Of8/Slot5/HeroBtn", "Villain");
  walk.Open("TrustTab", "NoStories");
  walk.Open("EpisodeTab", "WithoutEpisodes");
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
  // The last entry gets a name of its own, so that the next tap finds it however many costumes
  // there are. The wardrobe must be filled by then, as back() needs at least one child.
  walk.See("Wardrobe/View/Content")->Children().back()->name = "LastCostume";
  walk.Open("LastCostume", "Chosen");
  walk.Open("CostumeChange(Clone)/ChangeBtn", "Changed");
}

// A voice that is new, and a costume for the park.
void VoiceAndParkCostume(Walk& walk) {
  Enter(walk, "ProfileBtn", "HeroProfileScene");
  for (const char* button : {"Of5/Slot1/HeroBtn", "VoiceTab"}) walk.Tap(button);
  walk.Open("Voice/List/View/Content/Entry(Clone)", "Heard");
  walk.Tap("CostumeTab");
  walk.Tap("Park/ChangeBtn");
  walk.Wait(1.2);
  // Renamed for the same reason as in Profile, but in the wardrobe that Park/ChangeBtn opens
  // instead of the one for the room.
  walk.See("Wardrobe/View/Content")->Children().back()->name = "ParkCostume";
  walk.Tap("ParkCostume");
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
  // Puts the choice of heroes into its tutorial mode by a call, so the picture needs no tutorial
  // played up to there. Back has left the hero's profile before.
  Find<HeroProfileCharacterUI>()->SettutorialMode();
  walk.Save("FirstChoice");
}

// The names are what the command line of walk takes. The beginnings must fit the cards:
// kStrongCard is looked up only in chapters with Begin::Advanced, and the cards of FirstRoad only
// with Begin::New.
const Chapter road("road", Begin::Advanced, Road);
const Chapter firstRoad("road-new", Begin::New, FirstRoad);
const Chapter shortcuts("road-shortcuts", Begin::Advanced, Shortcuts);
const Chapter ownPopups("hero-own-popups", Begin::Advanced, OwnPopups);
const Chapter profile("hero-profile", Begin::Advanced, Profile);
const Chapter voice("hero-voice", Begin::Advanced, VoiceAndParkCostume);
const Chapter firstProfile("hero-profile-new", Begin::New, FirstProfile);
}  // namespace
