#pragma once
#include <stdexcept>
#include <string>

#include "app/engine.h"

// A player made of code: looks for things by their names, taps them, reads texts, and waits like a person, in virtual
// time. Whatever does not come in time ends in a Stuck with the reason and everything that the program waits for.
class Player {
 public:
  struct Stuck : std::runtime_error {
    using runtime_error::runtime_error;
  };

  // Preferences and caches live in the folder.
  Player(std::string server, std::string folder);

  ~Player();

  // Ends the program and starts it again.
  void Restart();

  void Wait(double seconds);

  // Until it has started and nothing covers it.
  void WaitForScene(const std::string& name, double seconds = 60);

  void WaitFor(const std::string& what, Callback<bool()> test, double seconds = 30);

  // None: nothing of that name, or path of names, is on the screen.
  Ref<Object> See(const std::string& name);

  // Waits until a tap would reach it.
  void Tap(const std::string& name, double seconds = 30);

  // Of the screen, from its bottom left.
  void Tap(Vec2 part);

  // The phone's back key.
  void Back();

  // Into the field that was tapped.
  void Type(const std::string& text);

  // The first text on or below it.
  std::string Text(const std::string& name);

 private:
  std::string server_, folder_;
};
