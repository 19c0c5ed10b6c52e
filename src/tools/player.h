#pragma once
#include <functional>
#include <stdexcept>
#include <string>

#include "app/engine.h"

// A player made of code: looks for things by their names, taps them, reads texts, and waits like a person, in virtual
// time. Whatever does not come in time ends in a Stuck with the reason and everything that the program waits for.
//
// A thing is named by its object, or by a path of children from any object: "CloseBtn", "Notice/Window/CloseBtn".
// Places are parts of the screen, from its bottom left.
class Player {
 public:
  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Starts the program. Preferences and caches live in the folder.
  Player(std::string server, std::string folder);
  ~Player();

  // Ends the program and starts it again.
  void Restart();

  // From the splash or the title into the room, past the terms and whatever greets the player there.
  void EnterRoom();

  // Closes what the room shows by itself, until nothing lies over it.
  void ClearRoom();

  void Wait(double seconds);

  // Until it has started and nothing covers it.
  void WaitForScene(const std::string& name, double seconds = 60);

  void WaitFor(const std::string& what, Callback<bool()> test, double seconds = 30);

  // Until something of that name is shown.
  void WaitToSee(const std::string& name, double seconds = 90);

  // The first of that name that is shown, else a hidden child of something shown, else none.
  Ref<Object> See(const std::string& name);

  // Whether something of that name is shown.
  bool Sees(const std::string& name);

  // Whether a tap would reach something of that name now.
  bool CanTap(const std::string& name);

  // Waits until a tap would reach it.
  void Tap(const std::string& name, double seconds = 30);

  void Tap(Vec2 place);

  // In pixels, as cameras and rectangles give it.
  void TapPixel(Vec3 pixel);

  // Presses it, and lets go after so many seconds.
  void Hold(const std::string& name, double seconds);

  // Presses, rests for `hold` seconds, moves to the other place in a quarter of a second, and lets go.
  void Drag(Vec2 from, Vec2 to, double hold = 0);

  // The phone's back key.
  void Back();

  // Into the field that was tapped.
  void Type(const std::string& text);

  // The first text on or below it.
  std::string Text(const std::string& name);

  // Runs before each frame that the player waits through. It may throw, to end what the player is doing, or play
  // on by itself: that time does not count as waited.
  std::function<void()> whileWaiting;

 private:
  void Step();

  // In seconds, without those that `whileWaiting` has taken.
  double PlayedTime() const { return Clock::realTime - interrupted_; }

  Ref<Object> WaitToReach(const std::string& name, double seconds);

  std::string server_;
  std::string folder_;
  double interrupted_ = 0;
};
