#pragma once
// The mouse or the first finger, and who gets its touches.
#include "engine/core.h"

namespace engine {
enum class PointerKind { enter, leave, down, up, click, potentialDrag, drag, endDrag };

// Screen points; the object on which the press began.
struct PointerEvent {
  Vec2 at, delta, pressedAt;
  Ref<Object> pressed;
};

// A component that touches are meant for.
struct PointerTaker {
  virtual bool Takes(PointerKind) const = 0;
  virtual void Take(PointerKind, const PointerEvent&) = 0;

 protected:
  ~PointerTaker() = default;
};

// For components that want more than a Button: GetOrAdd<PointerEvents>().
class PointerEvents : public Component, public PointerTaker {
 public:
  FIELDS(enter, leave, down, up, click, potentialDrag, drag, endDrag)

  // Takes only the kinds that have a listener.
  Event<void(const PointerEvent&)> enter, leave, down, up, click, potentialDrag, drag, endDrag;

  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
};

// Mouse button 1 or the first finger.
namespace Pointer {
Vec2 Position();
Vec2 Delta();

// In this frame, whatever lies below.
bool Pressed();

// From the frame of Pressed to the last before Released.
bool Held();

bool Released();

struct Hit {
  Ref<Object> object;
  Layer layer;
};

// Every target in drawing order, front first.
std::vector<Hit> Hits(Vec2 at);

// Whether a graphic takes the pointer.
bool OverUi();

Ref<Object> Selected();

// Hand an event on.
void Send(Ref<Object>, PointerKind, const PointerEvent&);
}  // namespace Pointer
}  // namespace engine
