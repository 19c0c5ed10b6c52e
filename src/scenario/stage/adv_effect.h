#pragma once
#include "app/engine.h"

namespace AdvEngine {
// Sparks that a script puts on the stage: they wait for their delay, play once with a sound, and go.
class AdvEffect : public Component {
 public:
  FIELDS(seName, startNum, tutorialMode)

  // In the middle.
  void SetPosition();

  // "Left", "Center", "Right", or "x_y" in units of the effect layer.
  void SetPosition(const std::string& pos);

  void SetStartNum(float seconds) { startNum = seconds; }

  std::string seName = "None";  // a cue of "SE_ADV"; "None": silent; "0": the effect never plays
  float startNum = 0;           // the delay
  bool tutorialMode = false;    // it belongs to the tutorial's panel

 protected:
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void Play();

  std::vector<Ref<ParticleSystem>> partcleSystem;
  double startTime = 0;
  bool playFlg = false;
};
}  // namespace AdvEngine
