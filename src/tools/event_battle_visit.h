#pragma once
// The world's battle event for a player made of code.
#include "app/engine.h"
class Visit;

namespace EventBattleVisit {
inline constexpr std::int64_t TeaParty = 3001;

// From any scene with a footer to the event's top, as somebody who has seen its opening.
void Enter(Visit& visit);

// Until the top can be used.
void WaitForTop(Visit& visit);

// Points without a battle, and the rewards that they pass.
void Earn(Visit& visit, int points);

// Moves the server's clock to that time, and starts the game anew.
void ComeBackAt(Visit& visit, DateTime time);

// The next request for the ranking gets these places of a made-up one with so many players, without profiles.
void FakeRanking(Visit& visit, int first, int last, int players);

// The next request to that path gets this result.
void FakeReply(Visit& visit, const std::string& path, const std::string& result);
}  // namespace EventBattleVisit
