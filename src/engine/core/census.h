#pragma once

// For tests and measurements that look for what is left behind.

namespace engine {
// How many of each kind are alive.
struct Census {
  // Objects, components, assets and all else that a Ref can point at, without the templates that ship.
  int entities = 0;

  int tasks = 0;
  int listeners = 0;  // of all events, without those whose owner has gone

  static Census Take();
};
}  // namespace engine
