// Stand-in for what the battle top opens, until the menus of stories are written.
#include "story/story_popups.h"

REGISTER(StoryReceivePresent, Component)

void StoryReceivePresent::SetData(const API::ReadStory&) {}

void StoryReceivePresent::SetData(int) {}

REGISTER(ConditionPopupUI, Component)

void ConditionPopupUI::Initialize(std::vector<std::string>, TitleType) {}

REGISTER(StoryOpen, Component)

void StoryOpen::Initialize(std::vector<std::string>) {}
