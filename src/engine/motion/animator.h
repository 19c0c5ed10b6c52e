#pragma once
// States and the clips that they play.
#include "engine/core.h"

namespace engine {
// A motion as game code sees it: its name and its length.
class Clip {
 public:
  std::string name;
  float length = 0;
  bool loop = false;
};

// States, and the clips they show.
class Controller : public Counted {
 public:
  std::string name;
  static Shared<Controller> Find(std::string_view name);

 protected:
  // motion/controllers.h reads them.
  Controller() = default;
};

// Name as given to Play; time: 0 start, 1 end, runs on past 1.
struct StateInfo {
  std::string_view name;
  float time, length;
};

// Plays the states of a controller, one on each layer, on its object or figure.
class Animator : public Component {
 public:
  FIELDS(controller, states, speed, unscaled)
  static constexpr float keep = -1e9f;  // "no time given"

  Shared<Controller> controller;
  std::string states;  // "In:stamp Warn:shake>Out", where they differ from the controller

  float speed = 1;
  bool unscaled = false;
  void Play(std::string_view state, int layer = 0, float time = keep);

  // Play from 0 on the first layer that has the state.
  void Trigger(std::string_view state);

  void SetBool(std::string_view name, bool);
  bool GetBool(std::string_view name) const;
  StateInfo State(int layer = 0) const;

  // Played but not shown yet.
  bool Pending(int layer = 0) const;

  // No controller, or shown, at its end, and no successor to come.
  bool Finished(int layer = 0) const;

  bool HasState(std::string_view state, int layer = 0) const;

  // "Base Layer" is 0.
  int Layer(std::string_view name) const;

  // Controller order.
  std::vector<const Clip*> Clips() const;

  // First whose name contains part.
  const Clip* FindClip(std::string_view part, bool anyCase = false) const;

  // A layer plays one clip or none.
  const Clip* Playing(int layer = 0) const;

  // < 0: the clip's end.
  void AddEvent(std::string_view clip, float seconds, Callback<void()>);

  // Authored and added ones, on this animator only.
  void ClearEvents(std::string_view clip);

  ~Animator() override;

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend struct AnimatorPass;
  struct Playback;

  // After a look at what changed since the last call.
  Playback& Now() const;

  mutable Playback* playback_ = nullptr;
};
}  // namespace engine
