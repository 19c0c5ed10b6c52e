#include "story/lists/episode_node.h"

#include <fmt/format.h>

#include "app/time_info.h"
#include "story/popups/condition_popup_ui.h"
#include "story/popups/play_pop_up.h"
#include "story/popups/use_memory_pass.h"
#include "story/story_animation_event.h"
#include "ui/pop_up_manager.h"
#include "ui/set_gray_out_materials.h"

REGISTER(EpisodeNode, Component)

namespace {
using Popup = PopUpManager::PopUpType;

void OpenLocked(const EventStorySectionData& section, const EventStory& story) {
  const DateTime now = TimeInfo::NowData();
  const bool running = story.openStartDate < now && now < story.closeStartDate;
  if (running || section.episode_type == EventStorySectionData::EPILOGUE)
    ConditionPopupUI::OpenForStory()->StoryShow(section, story, !running);
  else
    PopUpManager::OpenPopUp<UseMemoryPass>(Popup::UseMemoryPass)->Initialize(section);
}
}  // namespace

template <class Episode>
void EpisodeNode::Fill(const Episode& episode, int number, Callback<void()> whenLocked) {
  newIcon->SetActive(episode.isNew);
  lockIcon->SetActive(episode.isLock);
  title->text = episode.Title;
  num->text = fmt::format("{}話", number);
  GetObject().SetActive(true);
  if (episode.isLock) GetObject().GetBelow<SetGrayOutMaterials>(WithHidden)->SetGrayOut();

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
  Fill(section, n, {this, [section] { ConditionPopupUI::OpenForStory()->StoryShow(section); }});
}

void EpisodeNode::Show(const StoryData::Episode& episode, int) {
  Fill(episode, episode.MasterRow().episode,
       {this, [episode] { ConditionPopupUI::OpenForStory()->StoryShow(episode); }});
}

void EpisodeNode::Show(const EventStorySectionData& section, const EventStory& story) {
  Fill(section, section.episode, {this, [section, story] { OpenLocked(section, story); }});
}
