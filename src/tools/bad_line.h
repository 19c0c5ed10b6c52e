#pragma once
#include "tools/visit.h"

// What can happen to a request between the game and its server, and what a player does about it. For tests and tours.
namespace BadLine {
enum class Mishap {
  Refused,         // the server has done nothing and says so; the popup offers to try again
  FalselyRefused,  // it has carried the request out, but the same popup comes
  Lost,            // on the way to the server; the popup leads to the title
  ReplyLost,       // the same popup, after the server has carried it out
  Emptied,         // carried out too, but the reply reports success and brings nothing
};

// The code of these refusals; the server has none like it.
inline constexpr int kRefusal = 499;

// It happens to the next request of that path.
void Arrange(Visit&, const std::string& path, Mishap);

// From now on that bundle, such as "images/park/mainattraction", cannot be had; and it can again.
void WithholdBundle(Visit&, const std::string& bundle);
void ReturnBundle(Visit&, const std::string& bundle);

void WaitForFailure(Player&);

// Taps the failure popup's button for it, and does not wait.
void TryAgain(Player&);

// By the failure popup's button, until the title is there.
void GiveUp(Player&);

// All that the server holds of the player, as a text to compare.
std::string RowsOnServer(Visit&);
}  // namespace BadLine
