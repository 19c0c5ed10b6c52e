#pragma once
#include <map>
#include <random>

#include "tools/onlooker.h"
#include "tools/player.h"

// Somebody who does not look where the finger goes, and does not wait for anything. The same seed does the same.
// Whatever goes wrong meanwhile (see Onlooker) ends in a Stuck: its first line says what, the rest how it came about.
class HastyFingers {
 public:
  HastyFingers(Player& player, unsigned seed) : player_(player), draw_(seed) {}

  // So many gestures: taps, double taps, two things in following frames, holds, drags, the wheel, typing and the back
  // key. Most of them meet something that takes touches, by preference what has not been tried yet. The seed also
  // decides how slow the connection and the frames are.
  void TapBlindly(int times);

  // From wherever the game is to a room that answers, by what a person would try. Stuck when there is no way.
  void FindWayHome();

  // What holds these words is no trouble.
  void Expect(std::string words) { onlooker_.expected = std::move(words); }

  // A trouble that only the caller can see.
  void Report(const std::string& trouble) {
    onlooker_.Found(trouble);
    onlooker_.Check();
  }

 private:
  int Below(int limit) { return int(draw_() % unsigned(limit)); }

  Vec2 AnyPlace();

  // The middle of something that a tap would reach; any place when there is nothing.
  Vec2 AnyTarget();

  Vec2 Aim() { return Below(5) == 0 ? AnyPlace() : AnyTarget(); }

  void Gesture();
  void Tap(Vec2 at);
  void Back();
  void Hold(Vec2 at);
  void Drag(Vec2 from);
  void TurnWheel(Vec2 at);
  void Pause(double seconds);

  // Hands off, until the game has come to rest; then it must be in order.
  void Rest();

  // Where a button leads back, the key must do so too.
  void TryBackKey();

  void TryWayOn();
  bool IsHome();

  Player& player_;
  std::mt19937 draw_;
  Onlooker onlooker_;
  std::map<std::string, int> tried_;  // how often, by the path of the object
  double frame_ = 1 / 60.;            // seconds, in the pauses
};
