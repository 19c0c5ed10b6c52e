#pragma once
#include "app/engine.h"

// The list from which one changes to another team's area.
class AreaListUI : public Component {
 public:
  FIELDS()
  void Toggle();
};
