#pragma once
#include <deque>

#include "app/engine.h"

// Base of overlays that hide themselves after a while and come back with a touch.
class Deb_Base : public Component {
 public:
  FIELDS(m_waitTime)
  int m_waitTime = 900;  // frames
  bool m_isDebugDispaly = true;

 protected:
  virtual void DoAwake() {}

  virtual void DoStart() {}

  virtual void DoUpdate() {}

  // Shows what there is to show; it asks m_isDebugDispaly itself.
  virtual void DoOnGUI() {}

  void OnCreate() override { DoAwake(); }

  void OnStart() override { DoStart(); }

  void OnUpdate() override { DoUpdate(); }

  void OnLateUpdate() override;

 private:
  int m_offCnt = 0;
};

// Two bars that rise with the level of the voices, left and right.
class Deb_VoiceLevel : public Component {
 public:
  FIELDS(m_boxRectL, m_boxRectR)
  Ref<Image> m_boxRectL, m_boxRectR;

 protected:
  void OnStart() override;
  void OnFixedUpdate() override;
};

// The last lines of the log, in a window that can be dragged and folded.
class DebugLogWindow : public Component {
 public:
  FIELDS(label, view, button, openWindow)
  std::deque<std::string> text;  // oldest first
  bool openWindow = true;

  // Folds or unfolds it.
  void OnButtonClicked();

 protected:
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void OnLog(const std::string& line, bool isError);
  void ShowState();

  Ref<Text> label, button;
  Ref<ScrollView> view;
  bool changed_ = false;
};

// One stopwatch for whoever wants to know how long something takes.
namespace DebugStopwatch {
// Also goes on with a running one.
void StartStopwatch();

// Logs the milliseconds, and begins at zero again.
void StopStopwatch();
}  // namespace DebugStopwatch
