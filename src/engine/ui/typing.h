#pragma once
// Between the events of SDL and the input field that is being edited. For engine source files only.
#include "engine/ui.h"

struct SDL_KeyboardEvent;

namespace engine {
struct Typing {
  static void OnText(const char* finished);

  // Of an input method, before the player has chosen the characters. A long text comes in pieces, the first at 0.
  static void OnHalfTyped(const char* piece, int start, int length);

  // True: the field took it.
  static bool OnKey(const SDL_KeyboardEvent&);

  // A touch elsewhere ends the edit.
  static void Touched(const Ref<Object>&);
};
}  // namespace engine
