#pragma once
#include "app/engine.h"

namespace Common {
// What a character on the stage is doing.
ENUM(ActionState, Wait, Walk, Talk, Wave, Unique, Decomotion, SearchMiniTalkPartner, SearchMiniAdvPartner, MiniWait,
     MiniAdv, MiniTalk, Hold, HoldUp, Land, Amazed, Joy, Jump, UpSet, Nod, Hit, Work, None, MiniStartAdv)

// Actions with their weights, from which a character draws what it does next.
class ActionLottery {
 public:
  // All that a hero of the room may draw: later on, and as its first action.
  static ActionLottery Regular();

  static ActionLottery First();

  void Remove(ActionState);
  int Total() const;

  // The action that a roll from 1 to Total() - 1 gives.
  ActionState At(int roll) const;

  ActionState Draw() const;

 private:
  std::vector<std::pair<ActionState, int>> weights_;
};
}  // namespace Common
