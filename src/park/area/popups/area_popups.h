#pragma once
// What the popups of an area do alike.
#include "ui/pop_up_manager.h"

namespace AreaPopups {
// In place of the open popup; anew when there is none, as when it has closed while its request was under way.
template <class T>
Ref<T> Next(PopUpManager::PopUpType type) {
  return PopUpManager::GetOpenPopUpCount() > 0 ? PopUpManager::SwitchPopUp<T>(type) : PopUpManager::OpenPopUp<T>(type);
}
}  // namespace AreaPopups
