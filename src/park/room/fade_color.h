#pragma once
#include "app/engine.h"

namespace Effect {
// Lets the renderer beside it blink in a colour: the piece that is chosen.
class FadeColor : public Component {
 public:
  // Once; up, a long stay and down, for ever; up and down, for ever.
  MEMBER_ENUM(LoopType, NONE, DEFAULT, PINGPONG)
  FIELDS(color, duration, loopType, isPlayOnStart)
  Colour color;
  float duration = 1;  // of the way up, in seconds
  LoopType loopType = LoopType::NONE;
  bool isPlayOnStart = true;  // Init begins it

  // Notes the renderer's own colour; Play and Stop call it when nobody has.
  void Init();

  void Play();

  // Gives the renderer its own colour back.
  void Stop();

 private:
  Task _Play();
  void Paint(Colour);

  Ref<Renderer> render;
  Colour startColor;
};
}  // namespace Effect
