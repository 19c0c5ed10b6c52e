#pragma once
#include "story/data/story_data.h"

class EpisodeSelect;
class PartSelect;
class TeamSelect;

// The tab of the main story: from a part's chapters to a chapter's storylines to a storyline's episodes.
class MainStory : public Component {
 public:
  FIELDS(partSelect, teamSelect, episodeSelect, department, backButton)
  StoryData::Part part;  // the one that is shown

  // Shows the chapters of that part.
  void Initialize(const StoryData::Part& data);

  // Opens the episodes of the storyline that was chosen last, or of the one that the park has announced.
  // False: this part has no such storyline, and nothing has opened.
  bool BeforeEpisodePage();

  // The storyline of the story in AdvInfo, which then counts as chosen; `episodeData` when this part has none.
  const StoryData::Team* SetEpisodePage(const StoryData::Team* episodeData);

 private:
  const StoryData::Chapter* ChosenChapter() const;

  Ref<PartSelect> partSelect;
  Ref<TeamSelect> teamSelect;
  Ref<EpisodeSelect> episodeSelect;
  Ref<Object> department;  // holds the three
  Ref<Button> backButton;
};
