#pragma once
#include "app/panel_base.h"
#include "story/old/story_controller.h"

class StoryPopupUI;

// A tab of the StoryController: while it is shown it follows the controller's operations, one page at a time.
class StoryTabPanel : public AppFw::PanelBase {
 public:
  FIELDS(StoryPopupUI, SideGo, EpisodeSelectGo)
  Ref<::StoryPopupUI> StoryPopupUI;

  // This and OnBusiness wait one frame.
  Task DoAwake() override;
  Task OnBusiness() override;

  virtual void onGetStoryMessage(StoryController::StoryOperation operation, StoryController::Payload o) = 0;

  // A built-in picture, dimmed while what it stands for is locked.
  static void ShowPicture(Ref<Image> image, const std::string& path, bool isOpen);

  // A shown copy of the pattern, at the parent's origin.
  static Ref<Object> AddCopy(Ref<Object> pattern, Ref<Object> parent);

  // The arrows point to where a row of pages goes on.
  static void ShowArrows(const ScrollView& pages, Ref<Object> left, Ref<Object> right);

 protected:
  void OnEnable() override;
  void OnDisable() override;

  // A page leaves, and comes; none does nothing.
  static Task PlayOut(Ref<Animator> page);
  static void PlayIn(Ref<Animator> page);

  Ref<Object> SideGo, EpisodeSelectGo;
};
