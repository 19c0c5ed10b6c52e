// What few players ever see: the ends of a card's growth, troubles on the line, and what no screen leads to.
#include "app/app_scene_manager.h"
#include "app/scene_info_manager.h"
#include "assets/popup_cache.h"
#include "net/error_manager.h"
#include "scenario/adv_info.h"
#include "tools/newcomer.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
using PopUpType = PopUpManager::PopUpType;

void EnterHeroPage(Walk& walk, const std::string& button, const std::string& scene) {
  walk.Tap("Group/Hero");
  walk.WaitForScene("HeroScene");
  walk.Tap(button);
  walk.WaitForScene(scene);
  walk.Wait(.5);
}

// The first card of the list gets all that the page can give it.
void GrowToTheEnd(Walk& walk, const std::string& button, const std::string& scene, const std::string& popup) {
  EnterHeroPage(walk, button, scene);
  walk.Tap("Content/0/Card");
  walk.Tap("MaxBtn");
  walk.Tap("LvUpBtn");
  walk.WaitFor(popup, {anyone, [&] { return walk.CanTap(popup + "(Clone)/CloseBtn"); }});
  walk.Wait(.7);
  walk.Save(popup);
  walk.Tap(popup + "(Clone)/CloseBtn");
  walk.Wait(.5);
}

void Heroes(Walk& walk) {
  GrowToTheEnd(walk, "LimitBreakBtn", "LimitBreakScene", "ReceivesResultSingle");
  walk.Ask("debug/recieve", {{"type", "2"}, {"amount", "1000000"}});
  GrowToTheEnd(walk, "LevelUpBtn", "CardLevelUpScene", "LvMax");

  EnterHeroPage(walk, "ProfileBtn", "HeroProfileScene");
  walk.Tap("Of5/Slot1/HeroBtn");
  walk.Tap("EpisodeTab");
  walk.Look("Entry(Clone)/Lock", "EpisodeCondition");
}

void SeeTrouble(Walk& walk, const std::string& name) {
  walk.Wait(2);
  walk.Save(name);
  walk.Restart();
  walk.EnterRoom();
}

// The windows alone: a request that really fails is an error of the walk.
void Troubles(Walk& walk) {
  for (auto [code, name] : {std::pair{409, "Refused"}, {403, "Frozen"}, {503, "Maintenance"}}) {
    ErrorManager::Occur(code, "ちょうちんのそうじ中です", "15:00ごろまで");
    SeeTrouble(walk, name);
  }
  Logic::Network::NetowrkErrorOccurred(0);
  SeeTrouble(walk, "NoConnection");
}

void SeePopUp(Walk& walk, const std::string& name, const std::string& closeButton) {
  walk.Wait(1);
  walk.Save(name);
  walk.Tap(closeButton);
  walk.Wait(.7);
}

void Unlinked(Walk& walk) {
  for (const PopUpType type : {PopUpType::ReturnTitle, PopUpType::NextPlay}) {
    PopUpManager::OpenPopUp(type);
    SeePopUp(walk, std::string(ToText(type)), "CancelBtn");
  }

  // The title asks before more than 10 MiB; the local world's first download is smaller.
  const Callback<void()> close{anyone, [] { PopUpManager::ClosePopUp(0); }};
  PopUpManager::OpenPopUp<PopupDownloadConfirmation>(PopUpType::DownloadConfirmation)
      ->Initialize(321'000'000, close, close);
  SeePopUp(walk, "DownloadConfirmation", "Cancel");

  SceneInfoManager::GetSceneInfo<AdvInfo>().ScenariFileName = "MiniADV_01_05";
  AppSceneManager::ChangeScene("TutorialAdvScene", false);
  Newcomer(walk).PlayUntilGuideTalks();
  walk.Save("TutorialAdvScene");
}

const Chapter heroes("growth-ends", Begin::Rich, Heroes);
const Chapter troubles("troubles", Begin::New, Troubles);
const Chapter unlinked("unlinked", Begin::New, Unlinked);
}  // namespace
