#include "tools/player.h"

#include <SDL.h>

#include "app/program.h"
#include "app/scene_base.h"
#include "assets/loading_manager.h"
#include "tools/finger.h"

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

void Player::Wait(double seconds) {
  for (double end = Clock::realTime + seconds; Clock::realTime < end;) Loop::Step(1 / 60.0);
}

void Player::WaitFor(const std::string& what, Callback<bool()> test, double seconds) {
  for (double end = Clock::realTime + seconds; !test(); Loop::Step(1 / 60.0))
    if (Clock::realTime > end)
      throw Stuck("waited in vain for " + what + " in " + Scenes::Active() + "\n" + Loop::Report());
}

void Player::WaitForScene(const std::string& name, double seconds) {
  WaitFor(name,
          {anyone,
           [name] {
             return Scenes::Active() == name && *AppFw::SceneBase::isInitializeScene && !*LoadingManager::inLoading;
           }},
          seconds);
  Wait(1);
}

Ref<Object> Player::See(const std::string& name) {
  const auto slash = name.find('/');
  Ref<Object> found = FindObject(name.substr(0, slash));
  return found && slash != std::string::npos ? found->Child(name.substr(slash + 1)) : found;
}

void Player::Tap(const std::string& name, double seconds) {
  auto reached = [this, name] {
    Ref<Object> wanted = See(name);
    if (!wanted || !wanted->ActiveInTree() || !wanted->Get<Rect>()) return false;
    const auto hits = Pointer::Hits(finger::Middle(wanted));
    for (Ref<Object> hit = hits.empty() ? Ref<Object>() : hits[0].object; hit; hit = hit->Parent())
      if (hit == wanted) return true;
    return false;
  };
  WaitFor("a way to tap " + name, {anyone, reached}, seconds);
  finger::Tap(See(name));
  Wait(.3);
}

void Player::Tap(Vec2 part) {
  finger::Tap({part.x * float(Screen::Size().x), part.y * float(Screen::Size().y)});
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
