#include "tools/hasty_fingers.h"

#include <fmt/format.h>
#include <cmath>
#include <set>

#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "engine/data/slow_line.h"
#include "scenario/tutorial/tutorial_adv.h"
#include "scenario/tutorial/tutorial_manager.h"
#include "tools/finger.h"
#include "tools/newcomer.h"

namespace {
bool TakesPresses(Component& component) {
  auto* taker = dynamic_cast<PointerTaker*>(&component);
  if (!taker || !component.Enabled() || !component.Get<Rect>()) return false;
  return taker->Takes(PointerKind::click) || taker->Takes(PointerKind::down);
}

Ref<Object> FrontAt(Vec2 at) {
  const auto hits = Pointer::Hits(at);
  return hits.empty() ? Ref<Object>() : hits[0].object;
}

// Header and footer, which are in most scenes and lead away from them.
bool IsShell(const std::string& path) { return path.starts_with("Footer") || path.starts_with("Header"); }

bool Reaches(Vec2 at, Ref<Object> target) {
  if (at.x < 0 || at.y < 0 || at.x >= float(Screen::Size().x) || at.y >= float(Screen::Size().y)) return false;
  Ref<Object> hit = FrontAt(at);
  while (hit && hit != target) hit = hit->Parent();
  return bool(hit);
}

std::string Describe(Vec2 at) { return fmt::format("{:.0f},{:.0f} {}", at.x, at.y, Onlooker::PathOf(FrontAt(at))); }

// Whether a tap would reach anything but header and footer, or the page is only there to be read.
bool OffersSomething() {
  bool hasButtons = false, hasTexts = false;
  for (const Ref<Component>& component : FindAll<Component>()) {
    const bool isButton = TakesPresses(*component), isText = dynamic_cast<Text*>(component.Get());
    const Ref<Object> object = component->GetObject();
    if ((!isButton && !isText) || IsShell(Onlooker::PathOf(object))) continue;
    if (isButton && Reaches(finger::Middle(object), object)) return true;
    hasButtons |= isButton;
    hasTexts |= isText && object->GetScene() == Scenes::Get(Scenes::Active());
  }
  return hasTexts && !hasButtons;
}

// The paths of all that a tap would reach.
std::set<std::string> WithinReach() {
  std::set<std::string> paths;
  for (const Ref<Component>& component : FindAll<Component>()) {
    const Ref<Object> object = component->GetObject();
    if (TakesPresses(*component) && Reaches(finger::Middle(object), object)) paths.insert(Onlooker::PathOf(object));
  }
  return paths;
}

bool IsWayBack(const std::string& path) {
  return !path.starts_with("Footer") && (path.ends_with("/CloseBtn") || path.ends_with("BackBtn"));
}

bool IsTyping() {
  return std::ranges::any_of(FindAll<InputField>(), [](auto& field) { return field->Editing(); });
}
}  // namespace

// ---- aiming ---------------------------------------------------------------------------------------------------------
Vec2 HastyFingers::AnyPlace() {
  const int x = Below(Screen::Size().x);
  return {float(x), float(Below(Screen::Size().y))};
}

Vec2 HastyFingers::AnyTarget() {
  struct Target {
    double turn;
    Ref<Object> object;
    std::string path;
  };

  // The cells of a list share a path, and so count as one.
  std::vector<Target> targets;
  const int reluctance = Scenes::Active() == "MyRoomScene" ? 1 : 12;  // to leave: all ways back end in the room
  for (const Ref<Component>& component : FindAll<Component>()) {
    if (!TakesPresses(*component)) continue;
    std::string path = Onlooker::PathOf(component->GetObject());
    const double wear = (1 + tried_[path]) * (IsShell(path) ? reluctance : 1);
    targets.push_back({-std::log((1 + Below(1000)) / 1001.) * wear, component->GetObject(), std::move(path)});
  }
  std::ranges::stable_sort(targets, {}, &Target::turn);
  for (const Target& target : targets) {
    const Vec2 at = finger::Middle(target.object);
    if (!Reaches(at, target.object)) continue;
    ++tried_[target.path];
    return at;
  }
  return AnyPlace();
}

// ---- gestures -------------------------------------------------------------------------------------------------------
void HastyFingers::Tap(Vec2 at) {
  onlooker_.Note("tap " + Describe(at));
  finger::Tap(at);
  if (!IsTyping()) return;
  const char* const texts[] = {"あ", "ひなた", "1", "19900101", " ", "<b>%{}\\\"", "🎡", "Password1234567890"};
  const char* text = texts[Below(std::size(texts))];
  onlooker_.Note(std::string("type ") + text);
  finger::Type(text);
}

void HastyFingers::Back() {
  onlooker_.Note("back key");
  finger::Key(SDLK_ESCAPE);
}

// The other hand may press the back key meanwhile, or just as this one lets go.
void HastyFingers::Hold(Vec2 at) {
  onlooker_.Note("hold " + Describe(at));
  finger::Press(at);
  Pause(Below(3) * .6);
  const int otherHand = Below(4);
  if (otherHand == 0) Back();
  onlooker_.Note("let go");
  finger::Button(SDL_MOUSEBUTTONUP, at);
  if (otherHand == 1) {
    Back();
  } else {
    finger::Frame();
  }
}

void HastyFingers::Drag(Vec2 from) {
  const Vec2 to = AnyPlace();
  const int steps = 1 + Below(6);
  onlooker_.Note(fmt::format("drag to {:.0f},{:.0f} from {}", to.x, to.y, Describe(from)));
  finger::Press(from);
  if (Below(2) == 0) Pause(.8);
  for (int step = 1; step <= steps; ++step) finger::Move(from + (to - from) * (float(step) / float(steps)));
  if (Below(8) == 0) Back();
  finger::Release(to);
}

void HastyFingers::TurnWheel(Vec2 at) {
  onlooker_.Note("wheel " + Describe(at));
  finger::Move(at);
  finger::Wheel(Below(9) - 5);
}

void HastyFingers::Gesture() {
  const int kind = Below(20);
  if (kind == 0) return Back();
  const Vec2 at = Aim();
  if (kind < 3) return Hold(at);
  if (kind < 5) return Drag(at);
  if (kind < 6) return TurnWheel(at);
  const Vec2 second = kind < 10 ? AnyTarget() : at;  // chosen on the screen as it was before the first tap
  Tap(at);
  if (kind >= 13) return;
  finger::Frame(Below(2) * Below(12));
  if (Below(5) == 0) return Back();
  Tap(second);
}

void HastyFingers::Pause(double seconds) {
  for (const double end = Clock::realTime + seconds; Clock::realTime < end;) Loop::Step(frame_);
}

void HastyFingers::TapBlindly(int times) {
  constexpr double kDelays[] = {0, .1, .4, 1.2}, kFrames[] = {1 / 60., 1 / 30., 1 / 20., 1 / 10.};
  constexpr int kRestEvery = 12;
  const double delay = kDelays[Below(std::size(kDelays))];
  frame_ = kFrames[Below(std::size(kFrames))];
  onlooker_.Note(fmt::format("replies take {} s, frames {:.0f} ms", delay, frame_ * 1000));
  Http::DelayReplies(delay);
  const Finally quickAgain([] { Http::DelayReplies(0); });

  for (int i = 1; i <= times; ++i) {
    Gesture();
    Pause(Below(3) == 0 ? 0 : Below(10) * .1);
    // Mostly the next gesture meets the first frame in which the loading screen lets it through.
    if (Below(4) > 0) {
      for (const double end = Clock::realTime + 10; *LoadingManager::inLoading && Clock::realTime < end;) Pause(frame_);
    }
    onlooker_.Check();
    if (i % kRestEvery != 0) continue;
    Rest();
    if (Below(4) == 0) TryBackKey();
  }
}

void HastyFingers::Rest() {
  constexpr double kPatience = 90;  // seconds; a first download over the slowest line fits in
  constexpr int kLooksBeforeTap = 10;
  std::string disorder;
  int looks = 0;
  for (const double end = Clock::realTime + kPatience; Clock::realTime < end; Pause(.2)) {
    disorder = Onlooker::Disorder();
    if (!disorder.empty()) continue;
    if (OffersSomething()) return;
    disorder = "nothing can be tapped in " + Scenes::Active();
    // Stamp cards and results wait for a tap anywhere.
    if (++looks % kLooksBeforeTap == 0) Tap({float(Screen::Size().x / 2), float(Screen::Size().y / 2)});
  }
  onlooker_.Complain(disorder);
}

void HastyFingers::TryBackKey() {
  constexpr int kPresses = 4;
  constexpr double kSettling = 1.5;  // seconds
  Pause(kSettling);
  const std::set<std::string> before = WithinReach();
  const auto button = std::ranges::find_if(before, IsWayBack);
  if (button == before.end() || TutorialManager::instance() || Find<TutorialAdv>()) return;  // it rests in lessons
  for (int press = 0; press < kPresses; ++press) {
    Back();
    Pause(kSettling);
    if (WithinReach() != before) return;
  }
  onlooker_.Complain("the back key does not do what " + *button + " does");
}

// ---- the way home ---------------------------------------------------------------------------------------------------
bool HastyFingers::IsHome() {
  if (Scenes::Active() != "MyRoomScene" || !*AppFw::SceneBase::isInitializeScene || *LoadingManager::inLoading)
    return false;
  return player_.CanTap("Group/Menu");
}

void HastyFingers::TryWayOn() {
  if (player_.CanTap("Group/Home") && Below(2) == 0) {
    onlooker_.Note("tap the home tab");
    player_.Tap("Group/Home");
  } else if (player_.CanTap("NoBtn")) {
    player_.Tap("NoBtn");  // the phone asks whether to quit, or to buy
  } else if (const int kind = Below(4); kind <= 1 && Scenes::Active() != "TitleScene") {
    Back();
  } else {
    Tap(kind == 2 ? AnyTarget() : AnyPlace());
  }
}

void HastyFingers::FindWayHome() {
  constexpr int kTries = 600, kLessonTaps = 20;
  onlooker_.Note("on the way home");
  frame_ = 1 / 20.;
  for (int tried = 0; tried < kTries; ++tried) {
    for (int tap = 0; tap < kLessonTaps && TutorialManager::instance(); ++tap) Newcomer(player_).Act();
    Pause(1);
    Rest();
    onlooker_.Check();
    if (IsHome()) return;
    TryWayOn();
  }
  onlooker_.Complain("there is no way home from " + Scenes::Active());
}
