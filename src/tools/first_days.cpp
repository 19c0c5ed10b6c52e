#include "tools/first_days.h"

#include <fmt/format.h>

#include "engine/data/json.h"
#include "home/shell/header_controller.h"
#include "tools/area_visit.h"
#include "tools/battle_visit.h"
#include "tools/decorator.h"
#include "tools/event_area_visit.h"
#include "tools/newcomer.h"
#include "tools/reader.h"
#include "tools/scout_visit.h"
#include "ui/pop_up_manager.h"

namespace FirstDays {
namespace {
// Sees all that an action has opened, and closes it.
void ClosePopUps(Visit& visit) {
  visit.Wait(1.5);
  for (int tries = 0; PopUpManager::GetOpenPopUpCount() > 0; ++tries) {
    if (tries == 20) throw Player::Stuck("the popups do not end");
    visit.Back();
    visit.Wait(1);
  }
}

// Past the help of a first visit.
void Arrive(Visit& visit, const std::string& scene) {
  visit.WaitForScene(scene);
  ClosePopUps(visit);
}

void OpenTab(Visit& visit, const std::string& tab, const std::string& scene) {
  visit.Tap("Group/" + tab);
  Arrive(visit, scene);
}

// The one that is about to begin, and what it brings.
void ReadScenario(Visit& visit, const std::string& backScene) {
  visit.WaitForScene("AdvScene");
  Reader(visit).ReadToEnd(backScene);
  ClosePopUps(visit);
}

void Tutorial(Visit& visit) {
  Newcomer newcomer(visit);
  newcomer.LogIn();
  newcomer.PlayToRoom();
  visit.ClearRoom();
}

void TakePresents(Visit& visit) {
  visit.Tap("PresentBtn");
  visit.Tap("AllBtn");
  ClosePopUps(visit);
}

void TakeMissionReward(Visit& visit) {
  visit.Tap("MissionBtn");
  Arrive(visit, "MissionScene");
  for (const std::string tab : {"Daily", "Weekly", "Normal", "Event"}) {
    visit.Tap("Side/" + tab);
    visit.Wait(.6);
    if (!visit.CanTap("ReceiveBtn")) continue;
    visit.Tap("ReceiveBtn");
    ClosePopUps(visit);
    return GoHome(visit);
  }
  throw Player::Stuck("no mission is cleared");
}

void Draw(Visit& visit) {
  ScoutVisit(visit).DrawFirstOffer();
  GoHome(visit);
}

void LevelUp(Visit& visit) {
  OpenTab(visit, "Hero", "HeroScene");
  visit.Tap("LevelUpBtn");
  visit.WaitForScene("CardLevelUpScene");
  visit.Tap("Content/0/Card");
  visit.Wait(.5);
  for (int level = 0; level < 3; ++level) visit.Tap("PlusBtn");
  visit.Tap("LvUpBtn");
  visit.Wait(2);
  ClosePopUps(visit);
  GoHome(visit);
}

void FillDeck(Visit& visit) {
  OpenTab(visit, "Hero", "HeroScene");
  visit.Tap("DeckBtn");
  ClosePopUps(visit);
  visit.Tap("AutoBtn");
  visit.Tap("AutoEdit/OkBtn");
  visit.Wait(1.5);
  GoHome(visit);
}

// The stage in the middle of the list, to the end of its results. True: a strong enemy has turned up.
bool Fight(Visit& visit, const std::string& startButton) {
  visit.Wait(1.5);
  // Its button, in every kind of list: the lists keep their size in a taller window.
  const float flatness = std::min(1.f, float(Screen::Size().x) / float(Screen::Size().y) / (16.f / 9));
  visit.Tap(Vec2{.55f, .5f - .148f * flatness});
  visit.Tap(startButton);
  visit.WaitForScene("BattleScene");
  if (!BattleVisit::FightToEnd(visit)) throw Player::Stuck("the battle is lost");
  return std::ranges::count(BattleVisit::ReadResults(visit), "Sortie") > 0;
}

// Three, and then on until there is a sortie.
void PlayShows(Visit& visit) {
  OpenTab(visit, "Battle", "PrepareBattleScene");
  visit.Tap("HeroShow/Btn");
  bool called = false;
  for (int played = 0; played < 3 || !called; ++played) {
    if (played == 12) throw Player::Stuck("no strong enemy turns up");
    if (played == 1 || played == 2) visit.Tap("RightBtn");
    called = Fight(visit, "ShowBattlePreparationBtn") || called;
  }
  GoHome(visit);
}

void PlaySortie(Visit& visit) {
  OpenTab(visit, "Battle", "PrepareBattleScene");
  visit.Tap("Sortie/Btn");
  Fight(visit, "Buttons/SortieBtn");
  GoHome(visit);
}

void ReadStory(Visit& visit) {
  OpenTab(visit, "Story", "StoryScene");
  for (const char* choice : {"ChapterCard(Clone)", "Team0(Clone)", "EpisodeRow(Clone)", "VoiceOffBtn"}) {
    visit.Wait(1);
    visit.Tap(choice);
  }
  ReadScenario(visit, "StoryScene");
  GoHome(visit);
}

void OpenRoadSquare(Visit& visit) {
  OpenTab(visit, "Hero", "HeroScene");
  visit.Tap("RoadBtn");
  Arrive(visit, "HeroRoadScene");
  visit.Tap("Content/0/Card");
  ClosePopUps(visit);
  visit.Tap("grid1/Holder");
  visit.Tap("ItemBtn");
  visit.Tap("OkBtn");
  visit.Tap("StatusUp(Clone)/CloseBtn");
  GoHome(visit);
}

void SetOutFurniture(Visit& visit) {
  constexpr int kPlant = 21003;
  Decorator hands(visit);
  hands.OpenEditor();
  ClosePopUps(visit);
  hands.TakeOut(kPlant);
  hands.PutOn({9, 14});
  hands.LeaveEditor();
}

void EnterArea(Visit& visit, int area = 201) {
  OpenTab(visit, "Park", "AreaMapScene");
  visit.Tap(fmt::format("Island/Area{}", area));
  visit.WaitForScene("CommonAreaScene");
  visit.Wait(1);
}

void Boost(Visit& visit) {
  EnterArea(visit);
  AreaVisit::StartBoost(visit);
  GoHome(visit);
}

// From area to area, until a guest wants what the player has.
void HelpGuest(Visit& visit) {
  for (int area = 201; area <= 701; area += 100) {
    EnterArea(visit, area);
    visit.Tap("GuestTouch");
    visit.Wait(1);
    const bool canHelp = visit.CanTap("ReportBtn/On");
    if (canHelp) visit.Tap("ReportBtn/On");
    ClosePopUps(visit);
    GoHome(visit);
    if (canHelp) return;
  }
  throw Player::Stuck("no guest can be helped");
}

void ChargeAtEvent(Visit& visit) {
  OpenTab(visit, "Park", "AreaMapScene");
  visit.Tap("Island/Event");
  ReadScenario(visit, "EventAreaTopScene");
  visit.Tap("EnterBtn");
  Arrive(visit, "EventAreaScene");
  EventAreaVisit::OpenCharge(visit, 0);
  visit.Tap("GoBtn");
  EventAreaVisit::WatchCharge(visit);
  EventAreaVisit::LeaveResult(visit, "DoneBtn");
  GoHome(visit);
}

void PlayEventShow(Visit& visit) {
  OpenTab(visit, "Battle", "PrepareBattleScene");
  visit.Tap("Event/Btn");
  ReadScenario(visit, "PrepareBattleScene");
  visit.Tap("Shows/Btn");
  Fight(visit, "ShowBattlePreparationBtn");
  GoHome(visit);
}

void BuyDiamonds(Visit& visit) {
  OpenTab(visit, "Menu", "MenuTopScene");
  visit.Tap("Buttons/ShopBtn");
  visit.Tap("Product1001/BuyBtn");
  visit.Tap("EnterBtn");  // the age, asked once
  visit.Tap("Product1001/BuyBtn");
  visit.Tap("ShopBuyDiamond(Clone)/BuyBtn");
  ClosePopUps(visit);
  GoHome(visit);
}

void NextDay(Visit& visit) {
  visit.PassTime(24 * 60 * 60);
  visit.Restart();
  visit.EnterRoom();
}

void CollectBoost(Visit& visit) {
  EnterArea(visit);
  AreaVisit::TapAttraction(visit, AreaVisit::kMainAttraction);
  visit.Wait(2);
  ClosePopUps(visit);
  GoHome(visit);
}

// clang-format off
constexpr Step steps[] = {
    {"Tutorial", Tutorial},
    {"Presents", TakePresents},
    {"Draw", Draw},
    {"LevelUp", LevelUp},
    {"Deck", FillDeck},
    {"Shows", PlayShows},
    {"Sortie", PlaySortie},
    {"Mission", TakeMissionReward},
    {"Story", ReadStory},
    {"Road", OpenRoadSquare},
    {"Furniture", SetOutFurniture},
    {"Boost", Boost},
    {"Request", HelpGuest},
    {"Charge", ChargeAtEvent},
    {"EventShow", PlayEventShow},
    {"Purchase", BuyDiamonds},
    {"NextDay", NextDay},
    {"BoostResult", CollectBoost},
};
// clang-format on

std::string Shown(const char* counter) {
  const Ref<Text> label = HeaderController::instance()->Get<Text>(fmt::format("01Canvas/Group/{}/Num", counter));
  const std::size_t tagEnd = label->text.find('>');  // of a colour
  return std::to_string(std::stoll(label->text.substr(tagEnd == std::string::npos ? 0 : tagEnd + 1)));
}
}  // namespace

std::span<const Step> Steps() { return steps; }

void GoHome(Visit& visit) {
  for (int tries = 0; Scenes::Active() != "MyRoomScene"; ++tries) {
    if (tries == 20) throw Player::Stuck("no way home from " + Scenes::Active());
    if (visit.CanTap("Group/Home"))
      visit.Tap("Group/Home");
    else
      visit.Back();
    visit.Wait(1.5);
  }
  visit.WaitForScene("MyRoomScene");
  visit.ClearRoom();
}

std::string CompareCounters(Visit& visit) {
  const Json::Value reply = Json::Parse(visit.Post("debug/counters")).value();
  const Json::Value held = Json::Parse(reply.At("API").Text()).value();
  const std::pair<const char*, const char*> counters[] = {
      {"Diamond", "diamonds"}, {"Kiseki", "kiseki"}, {"BP", "battle_points"}};
  std::string differences;
  for (const auto& [counter, field] : counters)
    if (Shown(counter) != held.At(field).Text())
      differences += fmt::format("{}: {} shown, {} held. ", counter, Shown(counter), held.At(field).Text());
  return differences;
}
}  // namespace FirstDays
