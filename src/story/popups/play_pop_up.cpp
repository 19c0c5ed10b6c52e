#include "story/popups/play_pop_up.h"

#include "app/app_scene_manager.h"
#include "app/scenes.h"
#include "scenario/adv_info.h"
#include "story/lists/hero_select.h"
#include "ui/pop_up_manager.h"

REGISTER(PlayPopUp, Component, OnClickOnVoicePlay, OnClickOffVoicePlay, OnClickClose)

namespace {
AdvInfo& Choose(AdvInfo::ScenarioType type, std::int64_t story, const std::string& script) {
  auto& info = SceneInfoManager::GetSceneInfo<AdvInfo>();
  info.Type = type;
  info.StoryID = story;
  info.ScenariFileName = script;
  info.BackScene = ClassName<StoryScene>();
  return info;
}
}  // namespace

void PlayPopUp::Show(const StoryData::Episode& episode) {
  mainStorySectionData = episode;
  Ask(StoryType::MAIN, episode.Title);
}

void PlayPopUp::Show(const HeroStorySectionData& section) {
  heroStorySectionData = section;
  Ask(StoryType::HERO, section.Title);
}

void PlayPopUp::Show(const EventStorySectionData& section) {
  eventStorySectionData = section;
  Ask(StoryType::EVENT, section.Title);
}

void PlayPopUp::Ask(StoryType kind, const std::string& title) {
  type = kind;
  titleText->text = "「" + title + "」";
  GetObject().SetActive(true);
}

void PlayPopUp::OnClickOnVoicePlay() { Play(true); }

void PlayPopUp::OnClickOffVoicePlay() { Play(false); }

void PlayPopUp::HandOver(const StoryData::Episode& episode) {
  Choose(AdvInfo::ScenarioType::Main, episode.id, episode.MasterRow().scenario).part = episode.MasterRow().part - 1;
}

void PlayPopUp::Play(bool voices) {
  switch (type) {
    case StoryType::MAIN: HandOver(mainStorySectionData); break;
    case StoryType::HERO:
      Choose(AdvInfo::ScenarioType::Hero, heroStorySectionData.id, heroStorySectionData.scenario);
      *HeroSelect::readFlg = true;
      break;
    case StoryType::EVENT:
      Choose(AdvInfo::ScenarioType::Event, eventStorySectionData.id, eventStorySectionData.scenario).EventID =
          eventStorySectionData.event_id;
      break;
  }
  SceneInfoManager::GetSceneInfo<AdvInfo>().VoiceFlg = voices;
  PopUpManager::ClosePopUp(0);
  AppSceneManager::ChangeScene<AdvScene>();
}
