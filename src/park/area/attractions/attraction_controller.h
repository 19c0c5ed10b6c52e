#pragma once
// The attractions as they stand in an area.
#include "park/area/attractions/attraction_info.h"
class CommonAreaScene;

namespace Utility {
class CompletionCounter;
}

namespace Common {
class CommonAreaMenuPanel;

// A picture on the stage that gives way under the finger. Its parent has the controller "attraction", and as its second
// child the shine that lies over the picture while it is chosen.
class AttractionObject : public Component {
 public:
  FIELDS()
  virtual void OnClick() = 0;
  void OnDown();
  void OnUp();

 protected:
  // Listens to the pointer, and loads the picture while the counter waits.
  void SetUp(const std::string& picture, Ref<Utility::CompletionCounter>);

  // No character is being carried or dropped.
  virtual bool TakesTouches() const;

  Ref<Animator> objectAnimator;

 private:
  bool isDown = false;
};

// The main attraction with the marks over it: a tap collects a finished boost, or opens the menu.
class AttractionController : public AttractionObject {
 public:
  FIELDS(boosting, timer, boostComplete, lvBalloon, boostableBalloon, bonus)
  Ref<CommonAreaMenuPanel> menu;

  void Initialize(Ref<Utility::CompletionCounter>, Ref<CommonAreaScene>, Ref<CommonAreaMenuPanel>);
  void OnClick() override;
  void ShowBoostFinish();

 protected:
  void OnUpdate() override;

 private:
  Task Collect();

  Ref<CommonAreaScene> scene;
  Ref<Object> boosting, boostComplete, lvBalloon, boostableBalloon, bonus;
  Ref<Text> timer;
  bool isCollecting = false;
};

// A time attraction with its balloons: a tap collects done stock, or opens the menu.
class TimeAttractionController : public AttractionObject {
 public:
  FIELDS(index, balloon, stockNum, lvBalloon)

  void Initialize(Ref<Utility::CompletionCounter>, Ref<CommonAreaScene>, Ref<CommonAreaMenuPanel>);
  void OnClick() override;

  // Counts now, and again whenever a pending one is done.
  void CheckStockNum();

  // The next tap collects.
  void ShowBalloon();

  void PlayShortCutAnimation();

  // Collects the tutorial's stock, without the server.
  void TutorialShowBalloon();

 protected:
  void OnUpdate() override;
  bool TakesTouches() const override;

 private:
  TimeAttractionInfo& Model() const;
  void OpenMenu();
  void BeginCollecting();
  Task Collect();

  int index = 0;  // among the area's two
  Ref<CommonAreaScene> scene;
  Ref<CommonAreaMenuPanel> menu;
  Ref<Object> balloon, lvBalloon;
  Ref<Text> stockNum;
  TimeAttractionState prevState = TimeAttractionState::Default;
  Callback<void()> onClickAction;
  TaskHandle stockTimer;
};

// The three attractions of an area.
class CommonAreaUIManager : public Component {
 public:
  FIELDS(mainAttraction, subAttractionList)
  Ref<AttractionController> mainAttraction;
  std::vector<Ref<TimeAttractionController>> subAttractionList;

  // Sets all of them up from the scene's models, and ends when their pictures are there.
  Task Initialized(Ref<CommonAreaScene>, Ref<CommonAreaMenuPanel>);

  void SetShortCutAnimation();
};
}  // namespace Common
