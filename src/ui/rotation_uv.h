#pragma once
#include "app/engine.h"

// Turns the picture beside it.
class rotationUV : public Component {
 public:
  FIELDS(rotationValue)
  float rotationValue = 0;

 protected:
  void OnFixedUpdate() override;
};
