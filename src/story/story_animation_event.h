#pragma once
#include "app/engine.h"

// Beside the animator of each list of the story scene. A list leaves while a bool of its animator is set; the end of
// that clip calls one of these hooks, which brings the next list.
class StoryAnimationEvent : public Component {
 public:
  FIELDS()
  Ref<Component> node;          // what was tapped in the list; none: it leaves backwards
  std::string nextStoryType;    // the tab that follows: "Main", "Hero" or "Event"
  std::string beforeStoryType;  // the tab that is shown, kept by the main tab's copy alone; empty at first

  // Some list is on its way out. Taps and the back key rest meanwhile, so that only one list follows it.
  static bool IsAnyLeaving();

  // A whole tab has left.
  void MainAnimetionOut();
  void HeroAnimetionOut();
  void EventAnimetionOut();

  // A list within a tab has left.
  void PartAnimetionOut();
  void TeamAnimetionOut();
  void EpisodeAnimationOut();
  void HeroSelectAnimetionOut();
  void EventSelectAnimetionOut();

 protected:
  // A list that has left comes back without the order to leave.
  void OnDisable() override;

 private:
  template <class Tab>
  void ChangeTab();
};
