#pragma once
// Battles for a player made of code.
//   Visit visit;
//   BattleVisit::Start(visit, 119001);
//   BattleVisit::WaitFor(visit, BattleFSM::BattleState::BATTLE);
//   bool won = BattleVisit::FightToEnd(visit);
#include "battle/sim/flow/battle_fsm.h"
class Visit;

namespace BattleVisit {
// From any scene: asks the server to start the quest with that deck, and waits until the loading screen has gone.
void Start(Visit& visit, std::int64_t quest, std::int64_t event = 0, int deck = 0);

// The same without the server's consent, and so without drops: for quests that are not open to the player.
void Enter(Visit& visit, std::int64_t quest, std::int64_t event = 0, int deck = 0);

void WaitFor(Visit& visit, BattleFSM::BattleState state, double seconds = 60);

// Lets it run until it is won or lost, with the special attack whenever that is ready. True: won.
bool FightToEnd(Visit& visit, double seconds = 900);

// Waits for the fight and fells the living of one side with one blow each.
void StrikeDown(Visit& visit, bool heroOrEnemy);

// Strikes down wave after wave; ends as the last enemy falls.
void WinAtOnce(Visit& visit);

// Something after a victory that waits for the player.
struct Result {
  std::string name;      // "RankUp", "TrustUp", "Cards", "Reward", "Summary", "Sortie", "SpecialBoss"
  std::string button{};  // empty: a tap anywhere
};

// Waits for the next of them; none when the battle's scene has been left.
std::optional<Result> NextResult(Visit& visit);
void Dismiss(Visit& visit, const Result& result);

// Dismisses them all, a sortie with "later", and waits for the battle top. Returns their names.
std::vector<std::string> ReadResults(Visit& visit);
}  // namespace BattleVisit
