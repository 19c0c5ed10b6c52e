#pragma once
// Shows scenes and templates as their markup stands. Only parts of the engine wake up (animators, texts, layouts); panels, popups and managers
// are left out, so nothing hides while it waits for data. For the picture tool and for tests.
#include "engine/ui.h"

namespace engine::Preview {
std::vector<std::string> Names(const char* folder);          // all below resources/scenes or resources/templates, "Prefabs/Popup/BuyItem"
bool Show(const std::string& name);                          // a scene, else a template; several templates are laid out side by side. False: there is neither
void Clear();
}  // namespace engine::Preview
