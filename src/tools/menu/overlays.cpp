#include "tools/menu/overlays.h"

#include <fmt/format.h>
#include <algorithm>
#include <chrono>
#include <optional>

#include "engine/core/log_watch.h"

REGISTER(Deb_Base, Component)
REGISTER(Deb_VoiceLevel, Component)
REGISTER(DebugLogWindow, Component, OnButtonClicked)

void Deb_Base::OnLateUpdate() {
  if (!m_isDebugDispaly) {
    m_isDebugDispaly = Pointer::Pressed();
  } else if (m_offCnt++ > m_waitTime) {
    m_isDebugDispaly = false;
    m_offCnt = 0;
  }
  DoOnGUI();
}

void Deb_VoiceLevel::OnStart() { Sound::Meter(true); }

void Deb_VoiceLevel::OnFixedUpdate() {
  m_boxRectL->fill = std::min(Sound::Peak(Sound::Category::VO, 0), 1.f);
  m_boxRectR->fill = std::min(Sound::Peak(Sound::Category::VO, 1), 1.f);
}

void DebugLogWindow::OnCreate() {
  Log::written.Add({this, &DebugLogWindow::OnLog});
  ShowState();
}

void DebugLogWindow::OnLog(const std::string& line, bool) {
  constexpr std::size_t kKept = 200;
  if (text.size() > kKept) text.pop_front();
  text.push_back(line + "\n");
  changed_ = true;
}

// Once a frame, however many lines it has brought.
void DebugLogWindow::OnLateUpdate() {
  if (!openWindow || !std::exchange(changed_, false)) return;
  label->text.clear();
  for (const std::string& line : text) label->text += (label->text.empty() ? "" : "\n") + line;
}

void DebugLogWindow::OnButtonClicked() {
  openWindow = !openWindow;
  ShowState();
}

void DebugLogWindow::ShowState() {
  Get<Rect>()->size = openWindow ? Vec2{550, 350} : Vec2{100, 50};
  view->GetObject().SetActive(openWindow);
  Child("Title")->SetActive(openWindow);
  button->text = openWindow ? "Close" : "Open";
}

namespace DebugStopwatch {
using Watch = std::chrono::steady_clock;
static Lasting<std::optional<Watch::time_point>> since;

void StartStopwatch() {
  if (!*since) *since = Watch::now();
}

void StopStopwatch() {
  const auto now = Watch::now();
  const auto elapsed = std::chrono::duration_cast<std::chrono::milliseconds>(now - since->value_or(now));
  since->reset();
  Log::Debug(fmt::format("{} {}ms", std::string(44, '$'), elapsed.count()));
}
}  // namespace DebugStopwatch
