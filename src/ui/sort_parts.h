#pragma once
#include "app/engine.h"

// Keeps the objects below it in the order of their places: what is lower is drawn over what is higher.
class SortParts : public Component {
 public:
  FIELDS()
 protected:
  void OnUpdate() override;
};
