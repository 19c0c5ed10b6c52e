#include "park/stage/action_lottery.h"

namespace Common {
using enum ActionState;

ActionLottery ActionLottery::Regular() {
  ActionLottery lottery;
  lottery.weights_ = {{Wait, 1000},
                      {Walk, 2000},
                      {Talk, 1000},
                      {Wave, 1000},
                      {Unique, 1000},
                      {Decomotion, 3000},
                      {SearchMiniTalkPartner, 1000},
                      {SearchMiniAdvPartner, 2000}};
  return lottery;
}

ActionLottery ActionLottery::First() {
  ActionLottery lottery;
  lottery.weights_ = {{Wait, 500},
                      {Walk, 500},
                      {Talk, 500},
                      {Wave, 500},
                      {Unique, 500},
                      {Decomotion, 1000},
                      {SearchMiniTalkPartner, 500},
                      {MiniStartAdv, 6000}};
  return lottery;
}

void ActionLottery::Remove(ActionState action) {
  std::erase_if(weights_, [action](const auto& entry) { return entry.first == action; });
}

int ActionLottery::Total() const {
  int total = 0;
  for (const auto& [action, weight] : weights_) total += weight;
  return total;
}

ActionState ActionLottery::At(int roll) const {
  for (const auto& [action, weight] : weights_) {
    if (roll < weight) return action;
    roll -= weight;
  }
  return Wait;
}

ActionState ActionLottery::Draw() const { return At(Random::LookInt(1, Total())); }
}  // namespace Common
