#pragma once
#include <algorithm>

#include "app/engine.h"

namespace DropdownExtension {
// "" when it has no options.
inline std::string GetSelectedText(const DropDown& dropdown) { return dropdown.Selected(); }

// Its options become the members of the enumeration, in the order of their values.
template <class E>
void AddValueToDropdown(DropDown& dropdown) {
  auto members = AllOf<E>();
  std::ranges::stable_sort(members);
  dropdown.options.clear();
  for (E member : members) dropdown.options.emplace_back(ToText(member));
  dropdown.Refresh();
}
}  // namespace DropdownExtension
