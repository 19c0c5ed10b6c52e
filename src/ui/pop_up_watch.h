#pragma once
#include "app/engine.h"

// For tools that want to know which popups were shown.
namespace PopUpWatch {
// With the path of the content's template.
inline Event<void(const std::string& path)> opened;
}  // namespace PopUpWatch
