#pragma once
#include "story/data/story_data.h"

// A row of a list of episodes. An open one asks whether to play; a locked one tells what opens it, or offers a memory
// pass when its event is over.
class EpisodeNode : public Component {
 public:
  FIELDS(newIcon, lockIcon, num, title, condition)

  // n: the number that it shows.
  void Show(const HeroStorySectionData& section, int n);

  // These show the episode's own number.
  void Show(const StoryData::Episode& episode, int index);
  void Show(const EventStorySectionData& section, const EventStory& story);

 private:
  template <class Episode>
  void Fill(const Episode& episode, int number, const std::string& opensBy, Callback<void()> whenLocked);

  Ref<Object> newIcon, lockIcon;
  Ref<Text> num, title;
  Ref<Text> condition;  // what opens a locked one, in a few words
};
