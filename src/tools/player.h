#pragma once
#include <stdexcept>
#include <string>

#include "app/engine.h"

// A player made of code: looks for things by their names, taps them, reads texts, and waits like a person, in virtual time.
// Whatever does not come in time ends in a Stuck with the reason and everything that the program waits for.
class Player {
 public:
  struct Stuck : std::runtime_error { using runtime_error::runtime_error; };
  Player(std::string server, std::string folder);            // preferences and caches live in the folder
  ~Player();
  void Restart();                                            // ends the program and starts it again
  void Wait(double seconds);
  void WaitForScene(const std::string& name, double seconds = 60);          // until it has started and nothing covers it
  void WaitFor(const std::string& what, Callback<bool()> test, double seconds = 30);
  Ref<Object> See(const std::string& name);                  // none: nothing of that name, or path of names, is on the screen
  void Tap(const std::string& name, double seconds = 30);    // waits until a tap would reach it
  void Tap(Vec2 part);                                       // of the screen, from its bottom left
  void Back();                                               // the phone's back key
  void Type(const std::string& text);                        // into the field that was tapped
  std::string Text(const std::string& name);                 // the first text on or below it
 private:
  std::string server_, folder_;
};
