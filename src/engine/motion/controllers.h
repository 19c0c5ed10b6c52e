#pragma once
// Controllers: named states, the clips they show, and what follows them. The format:
//   controller popup                      name; "like <earlier controller>"
//   states Default:rest In:pop-in Warn:shake>Out        state[:clip][>successor]
//   start In                              else the first one
//   when MainOut MainOut                  bool, state: played while the bool is true; "unless" while it is false
//   layer Lights                          the states after it lie on the next layer
//   mix .08                               seconds in which one picture passes into the next (figures)
// A downloaded controller may bring clips of its own, in front.
#include "engine/motion/clips.h"

namespace engine {
// A controller as it has been read: layers, their states and rules.
class ControllerData final : public Controller {
 public:
  struct State {
    std::string name, next;
    const ClipData* clip = nullptr;
  };

  struct Layer {
    std::string name;
    std::vector<State> states;
    int start = 0;
  };

  struct Rule {
    int layer;
    std::string parameter;
    bool wanted;
    std::string state;
  };

  std::vector<Layer> layers;
  std::vector<Rule> rules;
  float mix = 0;
  std::shared_ptr<ClipSet> ownClips;  // of a figure, or of a downloaded controller that brings some; else none
  bool ofFigure = false;              // its clips move bones

  // By name, else by the name of its clip; -1.
  int Find(std::string_view state, int layer) const;

  // -1.
  int FindLayer(std::string_view name) const;

  // Replaces one of the same name; false when there is no such clip.
  bool AddState(int layer, std::string_view word, const ClipSet&);
};

// A downloaded one: the first in the text.
Shared<ControllerData> ReadController(std::string_view text, const std::string& name);

// The controller of an Animator that changes some.
Shared<ControllerData> WithStates(const Shared<Controller>& base, const std::string& states);
}  // namespace engine
