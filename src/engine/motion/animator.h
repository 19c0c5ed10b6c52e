#pragma once
// States and the clips that they play.
#include "engine/core.h"

namespace engine {
class Clip { public: std::string name; float length = 0; bool loop = false; };
class Controller : public Counted {                          // states, and the clips they show
 public:
  std::string name;
  static Shared<Controller> Find(std::string_view name);
 protected:
  Controller() = default;                                    // motion/controllers.h reads them
};
struct StateInfo { std::string_view name; float time, length; };         // name as given to Play; time: 0 start, 1 end, runs on past 1
class Animator : public Component {
 public:
  FIELDS(controller, states, speed, unscaled)
  static constexpr float keep = -1e9f;                       // "no time given"
  Shared<Controller> controller; std::string states;         // states: "In:stamp Warn:shake>Out", where they differ from the controller
  float speed = 1; bool unscaled = false;
  void Play(std::string_view state, int layer = 0, float time = keep);
  void Trigger(std::string_view state);                      // play from 0 on the first layer that has the state
  void SetBool(std::string_view name, bool); bool GetBool(std::string_view name) const;
  StateInfo State(int layer = 0) const;
  bool Pending(int layer = 0) const;                         // played but not shown yet
  bool Finished(int layer = 0) const;                        // no controller, or shown, at its end, and no successor to come
  bool HasState(std::string_view state, int layer = 0) const;
  int Layer(std::string_view name) const;                    // "Base Layer" is 0
  std::vector<const Clip*> Clips() const;                    // controller order
  const Clip* FindClip(std::string_view part, bool anyCase = false) const;   // first whose name contains part
  const Clip* Playing(int layer = 0) const;                  // a layer plays one clip or none
  void AddEvent(std::string_view clip, float seconds, Callback<void()>);     // < 0: the clip's end
  void ClearEvents(std::string_view clip);                   // authored and added ones, on this animator only
  ~Animator() override;
 protected:
  void OnCreate() override; void OnEnable() override; void OnDisable() override;
 private:
  friend struct AnimatorPass;
  struct Playback;
  Playback& Now() const;                                     // after a look at what changed since the last call
  mutable Playback* playback_ = nullptr;
};
}  // namespace engine
