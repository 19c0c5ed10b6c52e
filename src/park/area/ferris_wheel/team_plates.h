#pragma once
#include "app/engine.h"

namespace FerrisWheel {
// Of one plate for each team, in the order of their numbers, shows that team's alone and returns it; none without one.
inline Ref<Object> ShowPlateOfTeam(const std::vector<Ref<Object>>& plates, int teamId) {
  constexpr int kFirstTeam = 2;
  Ref<Object> shown;
  for (int i = 0; i < std::ssize(plates); ++i) {
    const bool own = i + kFirstTeam == teamId;
    plates[i]->SetActive(own);
    if (own) shown = plates[i];
  }
  return shown;
}
}  // namespace FerrisWheel
