#include "ui/sort_parts.h"

#include <algorithm>

REGISTER(SortParts, Component)

void SortParts::OnUpdate() {
  auto order = [](const Ref<Object>& part) {
    const Vec3 at = part->LocalPosition();
    return int(-1000 * at.y) - int(at.x + 1000);
  };
  auto parts = GetObject().Children();
  std::stable_sort(parts.begin(), parts.end(), [&](auto& a, auto& b) { return order(a) < order(b); });
  for (int i = 0; i < int(parts.size()); ++i)
    if (parts[std::size_t(i)]->Index() != i) parts[std::size_t(i)]->SetIndex(i);
}
