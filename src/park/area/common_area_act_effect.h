#pragma once
#include "app/hold.h"
class CommonAreaScene;

namespace Common {
// Fills the screen when the area or one of its attractions has reached a new level; a tap ends it.
class CommonAreaActEffect : public Component {
 public:
  FIELDS(scene, button, areaLevelUp, attractionLevelUp, lvUpAnimator, areaBgImage, areaName, mainAttractionBefor,
         mainAttractionAfter, attractionImage, timeAttractionName, timeAttractionBefor, timeAttractionAfter)

  // storyPopupAct: when it has gone.
  void ShowAreaLevelUp(Callback<void()> storyPopupAct);

  // level: the new one. A time attraction is the scene's current one.
  void ShowAttractionLevelUp(const std::string& name, int level, const std::string& imagePath, bool isMainAttraction);

  void Hide();

  // From level 1 to 2; its tap lets the tutorial go on.
  void TutorialShowAreaLevelUp();

  void TutorialHide();

  // In real time.
  Task WaitTime(float time, Callback<void()> action);

 private:
  void ShowArea(int level, Callback<void()> onTap);
  void Begin(bool ofArea, Callback<void()> onTap);
  Task Arm(Callback<void()> onTap);
  Task Leave();
  void HideAll();
  void OnTutorialTap();

  Ref<CommonAreaScene> scene;
  Ref<Button> button;
  Ref<Object> areaLevelUp, attractionLevelUp;
  std::vector<Ref<Animator>> lvUpAnimator;
  Ref<Image> areaBgImage;
  Ref<Text> areaName, mainAttractionBefor, mainAttractionAfter;            // of the area
  std::vector<Ref<Object>> attractionImage;                                // main attraction, first and second stall
  Ref<Text> timeAttractionName, timeAttractionBefor, timeAttractionAfter;  // of any attraction
  Callback<void()> storyPopup;
  Hold backKeyRests_;  // until the new level has been seen
  Hold footerRests_;   // while an act lies over it
};

// For a clip that ends by hiding its object.
class AreaLevelUpAnimation : public Component {
 public:
  FIELDS()

  void Hide() { GetObject().SetActive(false); }
};
}  // namespace Common
