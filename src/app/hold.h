#pragma once
#include <memory>

#include "app/engine.h"

// Keeps something at rest until its last copy has gone, however the screen is left:
//   const auto stay = HeaderController::HoldBackButton();
// A member does it for longer than a task.
using Hold = std::shared_ptr<const void>;

// All holds on one thing.
class Holds {
 public:
  // `freed` runs when the last hold has gone; that of the first one counts.
  [[nodiscard]] Hold Take(Callback<void()> freed = {}) {
    Hold hold = shared_.lock();
    if (!hold) shared_ = hold = Hold(this, [freed](const void*) { freed(); });
    return hold;
  }

  bool Any() const { return !shared_.expired(); }

 private:
  std::weak_ptr<const void> shared_;
};
