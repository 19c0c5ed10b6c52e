#pragma once
// Shows scenes and templates as their markup stands. Only parts of the engine wake up (animators, texts, layouts);
// panels, popups and managers are left out, so nothing hides while it waits for data. For the picture tool and for
// tests.
#include "engine/ui.h"

namespace engine::Preview {
// All below resources/scenes or resources/templates, "Prefabs/Popup/BuyItem".
std::vector<std::string> Names(const char* folder);

// A scene, else a template; several templates are laid out side by side. False: there is neither.
bool Show(const std::string& name);

void Clear();
}  // namespace engine::Preview
