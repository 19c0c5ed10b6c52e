#pragma once
#include "app/engine.h"

class TutorialManager;

// Asks whether to skip the lessons of the park, or those of the battles.
class TutorialSkip : public Component {
 public:
  FIELDS(detailText)

  // After it was opened.
  void SetTutorialManager(Ref<TutorialManager> manager);

  void OkBtn();
  void CancelBtn();

 private:
  bool IsInPark() const;
  void Close(Callback<void()> closed);
  void GiveCameraBack();

  Ref<TutorialManager> tutorialManager;
  Ref<Text> detailText;
};
