#pragma once
// Between the events of SDL and the input field that is being edited. For engine source files only.
#include "engine/ui.h"

struct SDL_KeyboardEvent;

namespace engine {
struct Typing {
  static void OnText(const char* finished);
  static void OnHalfTyped(const char* text, int caret);      // of an input method, before the player has chosen the characters
  static bool OnKey(const SDL_KeyboardEvent&);               // true: the field took it
  static void Touched(const Ref<Object>&);                   // a touch elsewhere ends the edit
};
}  // namespace engine
