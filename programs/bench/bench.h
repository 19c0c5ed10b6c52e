#pragma once
// `bench scenes [NAME]` times the game's screens with the world's real data. A file of this folder brings its own:
//   void Time(Meter& meter) {
//     meter.Enter("Group/Menu", "MenuTopScene");
//     meter.Frames(5);
//   }
//   const TimedScene menu("menu", Begin::Advanced, Time);
// All figures are milliseconds; they only count in the release build on an idle machine.
#include "tools/visit.h"

// Microseconds of a steady clock.
double Now();

// Prints "name value unit".
void Report(const std::string& name, double value, const char* unit);

// How long some pieces of work took, in microseconds.
struct Times {
  template <class Work>
  void Add(Work work) {
    const double from = Now();
    work();
    all.push_back(Now() - from);
  }

  // What that part of them stays below.
  double Below(double part);

  double Median() { return Below(.5); }

  std::vector<double> all;
};

// A player with a stopwatch.
class Meter : public Visit {
 public:
  Meter(Begin begin, std::string name);

  // NAME.enter: the work of these moves, without frames that only wait, and of the first picture of the screen that
  // they lead to, in which its drawings are made.
  void Enter(Callback<void()> moves);

  // NAME.enter on a later day: once unmeasured, so that its downloads are on the disk, then after a new start.
  // `approach` leads from the room to where the moves begin.
  void EnterAgain(const std::function<void()>& moves, const std::function<void()>& approach = [] {});

  // NAME.enter for a tap on a button that leads to the scene.
  void Enter(const std::string& button, const std::string& scene);

  // Plays on. NAME.logic: a frame before rasterising, the median; NAME.worst: 99 of 100; NAME.draw: to rasterise one.
  void Frames(double seconds);

  // NAME.what: the action and the frame after it.
  void Once(const std::string& what, Callback<void()> action);

 private:
  std::string name_;
};

// Makes a measurement known. Each one begins with a device and a server of its own.
struct TimedScene {
  TimedScene(const char* name, Begin begin, void (*time)(Meter&));
};

// That one with those named "NAME-…", or all for an empty name. Returns the program's result.
int TimeScenes(const std::string& only);
