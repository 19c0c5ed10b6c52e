#include "story/lists/episode_node.h"

#include <fmt/format.h>

#include "app/time_info.h"
#include "events/event_utility.h"
#include "story/popups/condition_popup_ui.h"
#include "story/popups/play_pop_up.h"
#include "story/popups/use_memory_pass.h"
#include "story/story_animation_event.h"
#include "ui/pop_up_manager.h"

REGISTER(EpisodeNode, Component)

namespace {
using Popup = PopUpManager::PopUpType;

constexpr float kRoomForCondition = 13;

bool IsRunning(const EventStory& story) {
  const DateTime now = TimeInfo::NowData();
  return story.openStartDate < now && now < story.closeStartDate;
}

// An ended event's episodes are opened by a pass, but for the last one.
bool TakesPass(const EventStorySectionData& section, const EventStory& story) {
  return !IsRunning(story) && section.episode_type != EventStorySectionData::EPILOGUE;
}

std::string OpensBy(const EventStorySectionData& section, const EventStory& story) {
  const EventKind kind = EventKind(story.eventType);
  if (TakesPass(section, story)) return "おもいでパスで開放";
  if (section.episode_type == EventStorySectionData::EPILOGUE) return "ほかの全話を読むと開放";
  if (kind == EventKind::Mission) return "該当ミッションのクリアで開放";
  if (section.episode_type == EventStorySectionData::PROLOGUE) return "イベントへの参加で開放";
  if (kind == EventKind::Area) return fmt::format("イベント専用アイテム{}個で開放", section.openPoint);
  return fmt::format("イベントpt{}で開放", section.openPoint);
}

void OpenLocked(const EventStorySectionData& section, const EventStory& story) {
  if (!TakesPass(section, story))
    ConditionPopupUI::OpenForStory()->StoryShow(section, story, !IsRunning(story));
  else
    PopUpManager::OpenPopUp<UseMemoryPass>(Popup::UseMemoryPass)->Initialize(section);
}
}  // namespace

template <class Episode>
void EpisodeNode::Fill(const Episode& episode, int number, const std::string& opensBy, Callback<void()> whenLocked) {
  newIcon->SetActive(episode.isNew);
  lockIcon->SetActive(episode.isLock);
  title->text = episode.Title;
  num->text = fmt::format("{}話", number);
  GetObject().SetActive(true);
  if (episode.isLock) {
    condition->text = opensBy;
    title->Get<Rect>()->pos.y += kRoomForCondition;
  }

  const auto onClick = [episode, whenLocked] {
    if (StoryAnimationEvent::IsAnyLeaving()) return;
    if (episode.isLock)
      whenLocked();
    else
      PopUpManager::OpenPopUp<PlayPopUp>(Popup::StoryPlay)->Show(episode);
  };
  Get<Button>()->clicked.Set({this, onClick});
}

void EpisodeNode::Show(const HeroStorySectionData& section, int n) {
  Fill(section, n, fmt::format("信頼度RANK{}で開放", section.Trust),
       {this, [section] { ConditionPopupUI::OpenForStory()->StoryShow(section); }});
}

void EpisodeNode::Show(const StoryData::Episode& episode, int) {
  Fill(episode, episode.MasterRow().episode, fmt::format("エリアLv.{}で開放", episode.MasterRow().open_area_lv),
       {this, [episode] { ConditionPopupUI::OpenForStory()->StoryShow(episode); }});
}

void EpisodeNode::Show(const EventStorySectionData& section, const EventStory& story) {
  Fill(section, section.episode, OpensBy(section, story), {this, [section, story] { OpenLocked(section, story); }});
}
