#pragma once
#include <optional>

#include "app/engine.h"

// What the words of a script mean. A script is outside input: every one of these takes any text.
namespace AdvEngine {
// No single command holds the player up for longer, in seconds, or repeats more often.
inline constexpr float kLongestHold = 60;
inline constexpr int kMostRepeats = 30;

// A number of seconds, kept between 0 and kLongestHold.
std::optional<float> ReadSeconds(std::string_view word);

// "Low", "Normal" and "High" as the seconds of a fade, a flash or a move; 0 for any other word.
float SpeedSeconds(std::string_view word);

// Letters, digits, "_" and "-" only: such a name may become part of an address or of a file's name.
bool IsPlainName(std::string_view name);
}  // namespace AdvEngine
