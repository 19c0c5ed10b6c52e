#pragma once
#include <string>

namespace engine {
// Gives the open window the drawing in this SVG file as its icon.
void SetWindowIcon(const std::string& file);
}  // namespace engine
