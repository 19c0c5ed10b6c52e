// The story menus: chapters, storylines, heroes, events; reading and its reward; what is still locked.
#include "app/app_scene_manager.h"
#include "net/records/replies.h"
#include "story/lists/part_select.h"
#include "story/story_popups.h"
#include "tools/finger.h"
#include "ui/pop_up_manager.h"
#include "walk.h"

namespace {
using Popup = PopUpManager::PopUpType;

void Back(Walk& walk) {
  walk.Back();
  walk.Wait(1);
}

void Read(Walk& walk) {
  walk.Tap("Group/Story");
  walk.Arrive("StoryScene");
  walk.Look("NextBtn", "SecondPart", "ReturnBtn");
  walk.Tap("ChapterCard(Clone)");
  walk.Strip("ToTeams", 6);
  walk.Open("Teams/Group/Right", "Teams");
  walk.Open("Team0(Clone)", "Episodes");
  walk.Open("EpisodeRow(Clone)", "Play");
  walk.Tap("VoiceOffBtn");
  walk.WaitForScene("AdvScene");
  AppSceneManager::ChangeScene("StoryScene");
  walk.Arrive("StoryScene");
  walk.Tap("CloseBtn");
  walk.Wait(1);
  Back(walk);
  walk.Open("Teams/Group/Right", "FourTeams");
  Back(walk);

  walk.Open("HeroBtn", "Heroes");
  walk.Open("Heroes/Group/Right", "SecondTeam");
  walk.Open("Hero301", "HeroEpisodes");
  Back(walk);
  walk.Open("EventBtn", "Events");
  Back(walk);
  walk.WaitForScene("MyRoomScene");
}

void Locked(Walk& walk) {
  walk.Tap("Group/Story");
  walk.WaitForScene("StoryScene");
  walk.Tap("Strip/Right");
  walk.Wait(2);
  walk.Save("Chapters");
  walk.Look("Chapters/Group/Strip/View", "Chapter");

  walk.Tap("EventBtn");
  walk.Open("EventCard(Clone)", "Event");
  walk.Look("List/View", "Points");
  Back(walk);

  API::ReadStory card;
  card.reward_type = 5;
  card.reward_id = 130401002;
  card.to_presento_box_results.resize(1);
  PopUpManager::OpenPopUp<StoryReceivePresent>(Popup::StoryReceivesResult)->SetData(card);
  walk.Wait(1);
  walk.Save("CardReward");
  Back(walk);

  walk.Tap("Group/Home");
  walk.WaitForScene("MyRoomScene");
  walk.ClearRoom();
  PopUpManager::OpenPopUp<StoryOpen>(Popup::StoryOpen)->Initialize({"102002", "102001"});
  walk.Wait(1);
  walk.Save("Notice");
  walk.Tap("ReadBtn");
  walk.Arrive("StoryScene");
  walk.Look("EpisodeRow(Clone)", "Areas");
}

void TapText(Walk& walk, const std::string& text) {
  for (const auto& shown : FindAll<Text>())
    if (shown->text == text) return walk.TapPixel(finger::Middle(shown->GetObject()));
  throw Player::Stuck("nothing says " + text);
}

// An event that was over before the player came: passes open its episodes, and reading them all the epilogue.
void Past(Walk& walk) {
  walk.Tap("Group/Story");
  walk.WaitForScene("StoryScene");
  walk.Wait(1);
  walk.Open("EventBtn", "Events");
  TapText(walk, "毎年はじめての一周年");
  walk.Wait(1.5);
  walk.Save("Closed");
  TapText(walk, "今年の一周年");
  walk.Wait(1);
  walk.Save("Epilogue");
  walk.Tap("CloseBtn");
  for (const char* episode : {"一段足りない", "ろうそくは三秒", "ひと切れ多い", "今年の一周年"}) {
    walk.Wait(1);
    TapText(walk, episode);
    walk.Wait(1);
    if (!walk.CanTap("VoiceOnBtn")) {
      walk.Save("Pass");
      walk.Open("OkBtn", "Opened");
      TapText(walk, episode);
      walk.Wait(1);
    }
    walk.Tap("VoiceOnBtn");
    walk.WaitForScene("AdvScene");
    walk.Wait(4);
    walk.Save("Title");
    AppSceneManager::ChangeScene("StoryScene");
    walk.Arrive("StoryScene");
    walk.Tap("CloseBtn");
  }
  walk.Wait(1);
  walk.Save("Read");
}

// More storylines than any layout has places for, and the gate that events show to a beginner.
void Crowded(Walk& walk) {
  walk.Tap("Group/Story");
  walk.WaitForScene("StoryScene");
  walk.Wait(1);
  auto& storylines = Find<PartSelect>()->storyChapterDataList.front().teamList;
  storylines.resize(7, StoryData::Team(storylines.front()));
  storylines.back().badgeNum = 100;
  walk.Open("ChapterCard(Clone)", "Grid");
  ConditionPopupUI::OpenForStory()->MissionShow();
  walk.Wait(1);
  walk.Save("Missions");
}

// The menu that no button leads to.
void OldMenu(Walk& walk) {
  walk.Tap("Group/Story");
  walk.WaitForScene("StoryScene");
  Ref<Object> book = walk.See("Book");
  book->SetActive(false);
  Copy(Templates::Get("Story/Old/Tabs"), book->Parent());
  walk.Wait(1);
  walk.Save("Chapters");
  walk.Look("Parts/Strip/View", "Condition", "Condition/CloseBtn");
  walk.Open("ChapterBtn(Clone)", "Teams");
  walk.Open("Six", "Episodes");
  walk.Tap("PanelBackBtn");
  walk.Wait(1);
  walk.Tap("PanelBackBtn");
  walk.Open("HeroTab", "Heroes");
  walk.Open("Slot1", "HeroEpisodes");
}

const Chapter oldMenu("story-old", Begin::New, OldMenu);
const Chapter story("story", Begin::Advanced, Read);
const Chapter crowded("story-crowded", Begin::New, Crowded);
const Chapter past("story-past", Begin::Rich, Past);
const Chapter locked("story-locked", Begin::Rich, Locked);
}  // namespace
