#include "story/lists/episode_select.h"

#include <fmt/format.h>

#include "app/app_scene_manager.h"
#include "app/common_utility.h"
#include "app/scenes.h"
#include "assets/asset_bundle_manager.h"
#include "battle/stage/prepare_battle_scene.h"
#include "events/event_utility.h"
#include "home/shell/header_controller.h"
#include "net/table_manager.h"
#include "story/lists/episode_node.h"
#include "story/lists/event_select.h"
#include "story/lists/hero_select.h"
#include "story/story_animation_event.h"
#include "story/story_scene.h"
#include "ui/showing.h"

REGISTER(EpisodeSelect, Component)

void EpisodeSelect::Initialize(const StoryData::Team& data) {
  mainEpisodeData = data;
  ScrollFlg = false;
}

void EpisodeSelect::Initialize(const HeroStoryData& data) {
  heroEpisodeData = data;
  ScrollFlg = false;
}

void EpisodeSelect::Initialize(const ::EventStory& data) {
  eventEpisodeData = data;
  ScrollFlg = false;
}

void EpisodeSelect::OnEnable() {
  HeaderController::SetSubTiele(StoryScene::ChooseEpisode);
  ScrollToTop();
  switch (type) {
    case StoryType::MAIN: ShowStoryline(); break;
    case StoryType::HERO: ShowHero(); break;
    case StoryType::EVENT: ShowEvent(); break;
  }
  CommonUtility::DestroyAllChilds(content);
  StartTask(AddNodes());
  GetObject().GetAbove<StoryScene>()->SetBackAction({this, &EpisodeSelect::OnBack});
}

void EpisodeSelect::ShowStoryline() {
  const StoryData::Team& team = mainEpisodeData;
  if (!team.iconID.empty())
    AssetBundleManager::GetMainStoryTeamIconThumbnail("StoryDeviceLogo" + team.iconID, thumbnail);
  mainStoryFont->SetActive(team.StoryType == StoryData::Type::MAIN_STORY);
  sideStoryFont->SetActive(team.StoryType == StoryData::Type::SIDE_STORY);

  const int chapter = team.episodeList.empty() ? 0 : team.episodeList.front().MasterRow().chapter;
  Chapter->SetActive(chapter > 0);
  Chapter->GetBelow<Text>(WithHidden)->text = fmt::format("{}章", chapter);
  for (const StoryData::Chapter& each : GetObject().GetAbove<StoryScene>()->mainStoryPart.chapterList)
    if (each.chapterID == chapter && !each.imageID.empty())
      AssetBundleManager::GetMainStoryChapterThumbnail(each.imageID, cover);
}

void EpisodeSelect::ShowHero() {
  AssetBundleManager::GetStoryHeroThumbnail(fmt::format("StoryHero{}", heroEpisodeData.HeroID), thumbnail);
  ShowEpisode();
  const int team = int(heroEpisodeData.HeroID / 100) - HeroSelect::FirstTeam;
  ShowOnlyChild(HeroBtn, team);
  thumbnail->GetObject().SetActive(true);
}

void EpisodeSelect::ShowEpisode() {
  episodeSelectObj->SetActive(true);
  sideMenu->SetActive(false);
  heroSelect->SetActive(false);
  teamName->SetActive(false);
}

void EpisodeSelect::ShowEvent() {
  AssetBundleManager::GetStoryEventThumbnail(fmt::format("StoryEvent{}", eventEpisodeData.OriginID), thumbnail);
  thumbnail->GetObject().SetActive(true);
  eventSelect->Header->GetBelow<Text>(WithHidden)->text = eventEpisodeData.eventTitle;
  if (*PrepareBattleScene::ToEventID != 0 && *PrepareBattleScene::ToStageType == StageType::NONE) {
    fromEvent_ = std::exchange(*PrepareBattleScene::ToEventID, 0);
    sideMenu->SetActive(false);
  }
}

// Row by row, so that they slide in one after the other.
Task EpisodeSelect::AddNodes() {
  constexpr int kFirstPause = 10, kPause = 3;  // frames
  switch (type) {
    case StoryType::MAIN:
      co_await Frames(kFirstPause);
      for (int i = 0; i < std::ssize(mainEpisodeData.episodeList); ++i) {
        NewNode()->Show(mainEpisodeData.episodeList[i], i);
        co_await Frames(kPause);
      }
      break;
    case StoryType::HERO:
      for (int i = 0; i < std::ssize(heroEpisodeData.SectionList); ++i) {
        NewNode()->Show(heroEpisodeData.SectionList[i], i + 1);
        co_await Frames(kPause);
      }
      break;
    case StoryType::EVENT:
      for (int i = 0; i < std::ssize(eventEpisodeData.SectionList); ++i) {
        NewNode()->Show(eventEpisodeData.SectionList[i], eventEpisodeData);
        co_await Frames(kPause);
      }
      break;
  }
}

Ref<EpisodeNode> EpisodeSelect::NewNode() { return Copy(episodeNode->GetObject(), content)->Get<EpisodeNode>(); }

void EpisodeSelect::OnUpdate() {
  if (!std::exchange(ScrollFlg, true)) ScrollToTop();
}

void EpisodeSelect::ScrollToTop() { GetObject().GetBelow<ScrollView>(WithHidden)->SetPosition({0, 1}); }

void EpisodeSelect::SetEpisodeAnimation(bool flg) { episodeSelectGroup->SetBool("EpisodeOut", flg); }

void EpisodeSelect::OnBack() {
  if (StoryAnimationEvent::IsAnyLeaving()) return;
  switch (type) {
    case StoryType::MAIN: HeaderController::SetSubTiele(StoryScene::ChooseTeam); break;
    case StoryType::HERO: HeaderController::SetSubTiele(StoryScene::ChooseHero); break;
    case StoryType::EVENT:
      HeaderController::SetSubTiele(StoryScene::ChooseEvent);
      if (ReturnToEvent()) return;
      eventSelect->Header->GetBelow<Animator>(WithHidden)->Play("Out", 0, 0);
      break;
  }
  SetEpisodeAnimation(true);
}

// False: no event's screen has opened the list, or that event has none to return to.
bool EpisodeSelect::ReturnToEvent() {
  const auto* event = TableManager<DB::Event>::Get(fromEvent_);
  const EventKind kind = event ? EventKind(event->kind) : EventKind::None;
  if (kind != EventKind::Area && kind != EventKind::Battle) return false;

  *PrepareBattleScene::ToEventID = fromEvent_;
  if (kind == EventKind::Area) {
    EventUtility::EntryEventId(fromEvent_);
    AppSceneManager::ChangeScene<EventAreaTopScene>();
  } else {
    AppSceneManager::ChangeScene<PrepareBattleScene>();
  }
  return true;
}

void EpisodeSelect::OutAnimationEvent() {
  switch (type) {
    case StoryType::MAIN:
      teamSelect->SetActive(true);
      Chapter->SetActive(false);
      break;
    case StoryType::HERO:
      heroSelect->SetActive(true);
      teamName->SetActive(true);
      sideMenu->SetActive(true);
      heroStory->SetStorySceneButton();
      break;
    case StoryType::EVENT:
      eventSelect->GetObject().SetActive(true);
      eventSelect->Header->SetActive(false);
      sideMenu->SetActive(true);
      EventStory->SetStorySceneButton();
      break;
  }
}
