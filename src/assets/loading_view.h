#pragma once
#include "app/engine.h"

// A part of the loading screen that a feature brings along, such as the battle's.
class LoadingView : public Component {
 public:
  FIELDS()

  // Shows how far the loading has come, from 0 to 1.
  virtual void UpdateProgressBar(float ratio) = 0;

  // Ends when the view lets the loading screen go.
  virtual Task WaitForLoadAllResources(bool isWait) = 0;

  virtual void OnHide() = 0;
};
