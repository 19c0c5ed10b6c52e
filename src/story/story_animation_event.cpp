#include "story/story_animation_event.h"

#include "story/lists/episode_select.h"
#include "story/lists/event_select.h"
#include "story/lists/hero_select.h"
#include "story/lists/main_story.h"
#include "story/lists/part_select.h"
#include "story/lists/team_select.h"
#include "story/story_scene.h"

REGISTER(StoryAnimationEvent, Component, MainAnimetionOut, HeroAnimetionOut, EventAnimetionOut, PartAnimetionOut,
         TeamAnimetionOut, EpisodeAnimationOut, HeroSelectAnimetionOut, EventSelectAnimetionOut)

namespace {
constexpr const char* kWaysOut[] = {"MainOut", "HeroOut",    "EventOut",      "PartOut",
                                    "TeamOut", "EpisodeOut", "HeroSelectOut", "EventSelectOut"};

// Lets the tapped node bring the next list, and forgets it. False: there is none.
template <class Node>
bool GoForward(Ref<Component>& tapped) {
  Node* node = dynamic_cast<Node*>(std::exchange(tapped, {}).Get());
  if (node) node->OutAnimationEvent();
  return node;
}
}  // namespace

bool StoryAnimationEvent::IsAnyLeaving() {
  for (auto& list : FindAll<StoryAnimationEvent>())
    for (const char* way : kWaysOut)
      if (list->Get<Animator>()->GetBool(way)) return true;
  return false;
}

void StoryAnimationEvent::OnDisable() {
  if (Ref<Animator> animator = Get<Animator>())
    for (const char* way : kWaysOut) animator->SetBool(way, false);
}

template <class Tab>
void StoryAnimationEvent::ChangeTab() {
  Ref<StoryScene> scene = GetObject().GetAbove<StoryScene>();
  const std::string next = std::exchange(nextStoryType, {});
  if (next == "Main") scene->showChapter(false);
  if (next == "Hero") scene->showHeroStory();
  if (next == "Event") scene->showEventStory();
  GetObject().GetAbove<Tab>()->GetObject().SetActive(false);
}

void StoryAnimationEvent::MainAnimetionOut() {
  if (nextStoryType == "Hero" || nextStoryType == "Event")
    ChangeTab<MainStory>();
  else
    GetObject().GetAbove<StoryScene>()->ChangePart();
}

void StoryAnimationEvent::HeroAnimetionOut() { ChangeTab<HeroSelect>(); }

void StoryAnimationEvent::EventAnimetionOut() { ChangeTab<UIEventStory>(); }

void StoryAnimationEvent::PartAnimetionOut() {
  GoForward<PartNode>(node);
  GetObject().Parent()->SetActive(false);
}

void StoryAnimationEvent::TeamAnimetionOut() {
  Ref<TeamSelect> teams = GetObject().Parent()->Get<TeamSelect>();
  if (!GoForward<TeamNode>(node)) teams->OutAnimationEvent();
  teams->GetObject().SetActive(false);
  teams->InitScroll();
}

void StoryAnimationEvent::EpisodeAnimationOut() {
  GetObject().Parent()->Get<EpisodeSelect>()->OutAnimationEvent();
  GetObject().Parent()->SetActive(false);
}

void StoryAnimationEvent::HeroSelectAnimetionOut() { GoForward<HeroNode>(node); }

void StoryAnimationEvent::EventSelectAnimetionOut() { GoForward<EventNode>(node); }
