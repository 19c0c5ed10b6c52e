#include "story/data/story_data.h"

REGISTER(StoryData::Episode, DB::StoryMain)
REGISTER(StoryData::Team, void)
REGISTER(StoryData::Chapter, void)
REGISTER(StoryData::Part, void)
REGISTER(StoryData::Story, void)
REGISTER(HeroStorySectionData, DB::StoryHero)
REGISTER(HeroStoryData, void)
REGISTER(HeroStoryDatas, void)
REGISTER(EventStorySectionData, DB::StoryEvent)
REGISTER(EventStory, void)
REGISTER(EventStoryData, void)
