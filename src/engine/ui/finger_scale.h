#pragma once

namespace engine {
// How far a finger may stray, or has to go, is told in pixels of a screen of 1280 x 720. So many times as far it is on
// this one: more on a larger one, whose pixels are smaller; never less, since no hand is steadier in a small window.
float FingerScale();
}  // namespace engine
