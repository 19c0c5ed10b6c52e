#include "tools/player.h"

#include <SDL.h>

#include "app/program.h"
#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "tools/finger.h"

namespace {
Vec2 OnScreen(Vec2 place) { return {place.x * float(Screen::Size().x), place.y * float(Screen::Size().y)}; }

void Collect(Ref<Object> object, std::string_view first, const std::string& rest, std::vector<Ref<Object>>& found) {
  if (!object->Active()) return;
  if (object->name == first) {
    if (Ref<Object> wanted = rest.empty() ? object : object->Child(rest)) found.push_back(wanted);
  }
  for (int i = 0; i < object->ChildCount(); ++i) Collect(object->Child(i), first, rest, found);
}

// Everything that the path leads to, from any object that is shown.
std::vector<Ref<Object>> AllNamed(const std::string& path) {
  const auto slash = path.find('/');
  const std::string first = path.substr(0, slash);
  const std::string rest = slash == std::string::npos ? "" : path.substr(slash + 1);
  std::vector<Ref<Object>> found;
  for (auto& root : Scenes::AllRoots()) Collect(root, first, rest, found);
  return found;
}

// The first of that name that a tap on its middle reaches.
Ref<Object> Reachable(const std::string& path) {
  for (auto& wanted : AllNamed(path)) {
    if (!wanted->ActiveInTree() || !wanted->Get<Rect>()) continue;
    const auto hits = Pointer::Hits(finger::Middle(wanted));
    for (Ref<Object> hit = hits.empty() ? Ref<Object>() : hits[0].object; hit; hit = hit->Parent())
      if (hit == wanted) return wanted;
  }
  return {};
}
}  // namespace

Player::Player(std::string server, std::string folder) : server_(std::move(server)), folder_(std::move(folder)) {
  Restart();
}

Player::~Player() { Loop::Reset(); }

void Player::Restart() {
  Loop::Reset();
  Paths::Use(folder_);
  Program::Begin(server_);
  Wait(.1);
}

void Player::Step() {
  const double before = Clock::realTime;
  if (whileWaiting) whileWaiting();
  interrupted_ += Clock::realTime - before;
  Loop::Step(1 / 60.0);
}

void Player::Wait(double seconds) {
  for (double end = PlayedTime() + seconds; PlayedTime() < end;) Step();
}

void Player::WaitFor(const std::string& what, Callback<bool()> test, double seconds) {
  for (double end = PlayedTime() + seconds; !test(); Step())
    if (PlayedTime() > end)
      throw Stuck("waited in vain for " + what + " in " + Scenes::Active() + "\n" + Loop::Report());
}

void Player::WaitForScene(const std::string& name, double seconds) {
  const auto hasStarted = [name] {
    return Scenes::Active() == name && *AppFw::SceneBase::isInitializeScene && !*LoadingManager::inLoading;
  };
  WaitFor(name, {anyone, hasStarted}, seconds);
  Wait(1);
}

void Player::EnterRoom() {
  WaitForScene("TitleScene");
  Tap(Vec2{.5f, .4f});
  WaitFor("the terms or the room", {anyone, [this] { return CanTap("AgreeBtn") || Scenes::Active() != "TitleScene"; }},
          600);
  if (CanTap("AgreeBtn")) Tap("AgreeBtn");
  WaitForScene("MyRoomScene", 600);
  ClearRoom();
}

void Player::ClearRoom() {
  // What closes the things that greet the player.
  static constexpr const char* waysOn[] = {
      "LoginPrompt",  // a stamp card takes two taps
      "Notice/Popup/PopupCanvas/Window/CloseBtn",
      "HelpCloseBtn",  // the pages that follow the tutorial
      "NextPageBtn",
  };
  constexpr int kQuietLooks = 4;
  for (int quiet = 0; quiet < kQuietLooks; ++quiet) {
    Wait(.3);
    for (const char* name : waysOn) {
      if (!CanTap(name)) continue;
      Tap(name);
      quiet = 0;
    }
  }
}

Ref<Object> Player::See(const std::string& name) {
  const auto all = AllNamed(name);
  const auto shown = std::ranges::find_if(all, [](auto& object) { return object->ActiveInTree(); });
  if (shown != all.end()) return *shown;
  return all.empty() ? Ref<Object>() : all.front();
}

void Player::WaitToSee(const std::string& name, double seconds) {
  WaitFor(name, {anyone, [&] { return Sees(name); }}, seconds);
}

bool Player::Sees(const std::string& name) {
  Ref<Object> object = See(name);
  return object && object->ActiveInTree();
}

bool Player::CanTap(const std::string& name) { return bool(Reachable(name)); }

Ref<Object> Player::WaitToReach(const std::string& name, double seconds) {
  WaitFor("a way to tap " + name, {anyone, [this, name] { return CanTap(name); }}, seconds);
  return Reachable(name);
}

void Player::Tap(const std::string& name, double seconds) {
  finger::Tap(WaitToReach(name, seconds));
  Wait(.3);
}

void Player::Tap(Vec2 place) {
  finger::Tap(OnScreen(place));
  Wait(.3);
}

void Player::TapPixel(Vec3 pixel) {
  finger::Tap(Vec2(pixel));
  Wait(.3);
}

void Player::Hold(const std::string& name, double seconds) {
  const Vec2 at = finger::Middle(WaitToReach(name, 30));
  finger::Press(at);
  Wait(seconds);
  finger::Release(at);
  Wait(.3);
}

void Player::Drag(Vec2 from, Vec2 to, double hold) {
  constexpr int kSteps = 15;
  finger::Press(OnScreen(from));
  Wait(hold);
  for (int step = 1; step <= kSteps; ++step) finger::Move(OnScreen(from + (to - from) * (float(step) / kSteps)));
  finger::Release(OnScreen(to));
  Wait(.3);
}

void Player::Back() {
  finger::Key(SDLK_ESCAPE);
  Wait(.3);
}

void Player::Type(const std::string& text) { finger::Type(text.c_str()); }

std::string Player::Text(const std::string& name) {
  Ref<Object> object = See(name);
  Ref<engine::Text> text = object ? object->GetBelow<engine::Text>() : Ref<engine::Text>();
  return text ? text->text : "";
}
