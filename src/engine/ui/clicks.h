#pragma once
#include "engine/core.h"

namespace engine::Clicks {
// Told of every click on a button or toggle, after its own listeners; its object may be gone by then.
void Listen(void (*listener)(Ref<Object> clicked));
}  // namespace engine::Clicks
