#include "tools/hasty_fingers.h"

#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/finger.h"
#include "tools/newcomer.h"

Vec2 HastyFingers::AnyPlace() {
  const int x = Below(Screen::Size().x);
  return {float(x), float(Below(Screen::Size().y))};
}

Vec2 HastyFingers::AnyButton() {
  auto buttons = FindAll<Button>();
  std::ranges::shuffle(buttons, draw_);
  for (const Ref<Button>& button : buttons) {
    if (!button->interactable || !button->Get<Rect>()) continue;
    const Vec2 at = finger::Middle(button->GetObject());
    if (at.x < 0 || at.y < 0 || at.x >= float(Screen::Size().x) || at.y >= float(Screen::Size().y)) continue;
    const auto hits = Pointer::Hits(at);
    if (!hits.empty() && hits[0].object->GetAbove<Button>() == button) return at;
  }
  return AnyPlace();
}

void HastyFingers::TapBlindly(int times) {
  for (int i = 0; i < times; ++i) {
    const Vec2 at = Below(2) == 0 ? AnyButton() : AnyPlace();
    const int kind = Below(12);
    if (kind == 0) {
      finger::Key(SDLK_ESCAPE);
    } else if (kind <= 2) {
      const Vec2 to = AnyPlace();
      finger::Press(at);
      player_.Wait(Below(3) * .6);
      finger::Move(to);
      finger::Release(to);
    } else {
      finger::Tap(at);
      if (kind <= 5) finger::Tap(at);
    }
    player_.Wait(Below(3) == 0 ? 0 : Below(10) * .1);
  }
}

bool HastyFingers::IsHome() {
  if (Scenes::Active() != "MyRoomScene" || !*AppFw::SceneBase::isInitializeScene || *LoadingManager::inLoading)
    return false;
  return player_.CanTap("Group/Menu");
}

void HastyFingers::FindWayHome() {
  constexpr int kTries = 600, kLessonTaps = 20;
  for (int tried = 0; tried < kTries; ++tried) {
    for (int tap = 0; tap < kLessonTaps && TutorialManager::instance(); ++tap) Newcomer(player_).Act();
    player_.Wait(1);
    if (IsHome()) return;
    if (player_.CanTap("Group/Home") && Below(2) == 0) {
      player_.Tap("Group/Home");
    } else if (player_.CanTap("NoBtn")) {
      player_.Tap("NoBtn");  // the phone asks whether to quit, or to buy
    } else if (const int kind = Below(4); kind <= 1 && Scenes::Active() != "TitleScene") {
      player_.Back();
    } else {
      finger::Tap(kind == 2 ? AnyButton() : AnyPlace());
    }
  }
  throw Player::Stuck("there is no way home from " + Scenes::Active() + "\n" + Loop::Report());
}
