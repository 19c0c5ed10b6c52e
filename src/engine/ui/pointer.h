#pragma once
// The mouse or the first finger, and who gets its touches.
#include "engine/core.h"

namespace engine {
enum class PointerKind { enter, leave, down, up, click, potentialDrag, drag, endDrag };
struct PointerEvent { Vec2 at, delta, pressedAt; Ref<Object> pressed; };       // screen points; the object on which the press began
struct PointerTaker {                                        // a component that touches are meant for
  virtual bool Takes(PointerKind) const = 0;
  virtual void Take(PointerKind, const PointerEvent&) = 0;
 protected:
  ~PointerTaker() = default;
};

class PointerEvents : public Component, public PointerTaker {                     // for components that want more than a Button: GetOrAdd<PointerEvents>()
 public:
  FIELDS(enter, leave, down, up, click, potentialDrag, drag, endDrag)
  Event<void(const PointerEvent&)> enter, leave, down, up, click, potentialDrag, drag, endDrag;     // takes only the kinds that have a listener
  bool Takes(PointerKind) const override;
  void Take(PointerKind, const PointerEvent&) override;
};
namespace Pointer {                                          // mouse button 1 or the first finger
Vec2 Position();
Vec2 Delta();
bool Pressed();                                              // in this frame, whatever lies below
bool Held();                                                 // from the frame of Pressed to the last before Released
bool Released();
struct Hit { Ref<Object> object; Layer layer; };
std::vector<Hit> Hits(Vec2 at);                              // every target in drawing order, front first
bool OverUi();                                               // whether a graphic takes the pointer
Ref<Object> Selected();
void Send(Ref<Object>, PointerKind, const PointerEvent&);    // hand an event on
}
}  // namespace engine
