#include "engine/core/census.h"
#include "engine/core/internal.h"

namespace engine {
Census Census::Take() {
  return {Core::EntityCount() - Core::EntitiesOfTemplates(), Core::TaskCount(), Core::ListenerCount()};
}
}  // namespace engine
