#pragma once
#include "app/engine.h"
class PreloadingProgressBar;

// The first screen of every run: waits a moment, fetches what every later screen draws from, and makes way for the
// title.
class SplashScene : public Component {
 public:
  FIELDS(waitSeconds, fadeAnimator, preloading)
  float waitSeconds = 3;
  Ref<Animator> fadeAnimator;
  Ref<PreloadingProgressBar> preloading;

 protected:
  void OnStart() override;
};
