#include "park/area/popups/base_popup.h"

REGISTER(Common::BasePopup, Component, Show, Hide)
REGISTER(Common::PopUpAnimation, Component)

namespace Common {
void PopUpAnimation::Show(Callback<void()> complete) {
  Play("In", complete);
  GetObject().SetActive(true);
}

void PopUpAnimation::Hide(Callback<void()> complete) { Play("Out", complete); }

void PopUpAnimation::Play(const char* state, Callback<void()> complete) {
  Get<Animator>()->Play(state, 0, 0);
  if (GetObject().ActiveInTree()) StartTask(Wait(complete));
}

Task PopUpAnimation::Wait(Callback<void()> complete) {
  co_await NextFrame();
  co_await Until([this] { return Get<Animator>()->State().time >= 1; });
  complete();
}
}  // namespace Common
