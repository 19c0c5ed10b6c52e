#pragma once
#include <map>

#include "app/engine.h"

namespace ListUpDictionary {
// Every T on and below the object, by the name of its own object. Of two with one name, the first in the tree counts.
template <class T>
std::map<std::string, Ref<T>> ListupComponent(Ref<Object> root, bool includeInactive) {
  std::map<std::string, Ref<T>> byName;
  for (const Ref<T>& component : root->AllBelow<T>(includeInactive ? WithHidden : SkipHidden))
    byName.emplace(component->GetObject().name, component);
  return byName;
}
}  // namespace ListUpDictionary
