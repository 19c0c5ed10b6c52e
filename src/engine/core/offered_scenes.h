#pragma once
#include <string>

namespace engine::Scenes {
// Makes a scene known that does not ship with the program, such as one from a bundle. It hides none that does.
void Offer(const std::string& name, std::string markup);
}  // namespace engine::Scenes
