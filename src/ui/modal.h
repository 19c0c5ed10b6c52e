#pragma once
#include "app/engine.h"

// Takes all touches, shows nothing.
class Modal : public TouchCatcher {
 public:
  FIELDS()
};
