#pragma once
// A finger for tests: what it does reaches the program through SDL, like a player's. Points are screen pixels from the
// bottom left. The engine's own tests use it too: so it takes nothing from the game.
#include <SDL.h>
#include "engine/ui.h"

namespace finger {
inline void Push(SDL_Event e) {
  if (!SDL_WasInit(SDL_INIT_EVENTS)) SDL_InitSubSystem(SDL_INIT_EVENTS);
  SDL_PushEvent(&e);
}

inline void Frame(int n = 1) {
  for (int i = 0; i < n; ++i) engine::Loop::Step(1 / 60.);
}

inline void Button(Uint32 type, engine::Vec2 at) {
  SDL_Event e{};
  e.type = type;
  e.button.button = SDL_BUTTON_LEFT;
  e.button.x = int(at.x);
  e.button.y = engine::Screen::Size().y - int(at.y);
  Push(e);
}

inline void Press(engine::Vec2 at) {
  Button(SDL_MOUSEBUTTONDOWN, at);
  Frame();
}

inline void Move(engine::Vec2 to) {
  SDL_Event e{};
  e.type = SDL_MOUSEMOTION;
  e.motion.x = int(to.x);
  e.motion.y = engine::Screen::Size().y - int(to.y);
  Push(e);
  Frame();
}

inline void Release(engine::Vec2 at) {
  Button(SDL_MOUSEBUTTONUP, at);
  Frame();
}

inline void Tap(engine::Vec2 at) {
  Press(at);
  Release(at);
}

inline void Type(const char* finished) {
  SDL_Event e{};
  e.type = SDL_TEXTINPUT;
  SDL_strlcpy(e.text.text, finished, sizeof e.text.text);
  Push(e);
  Frame();
}

// In pieces that fit into an event, as SDL tells it.
inline void HalfType(const std::string& text) {
  int told = 0;
  for (std::size_t at = 0; at < text.size();) {
    SDL_Event e{};
    e.type = SDL_TEXTEDITING;
    at += SDL_utf8strlcpy(e.edit.text, text.c_str() + at, sizeof e.edit.text);
    e.edit.start = told;
    e.edit.length = int(SDL_utf8strlen(e.edit.text));
    told += e.edit.length;
    Push(e);
  }
  Frame();
}

// Above 0: towards the start of a list.
inline void Wheel(int notches) {
  SDL_Event e{};
  e.type = SDL_MOUSEWHEEL;
  e.wheel.y = notches;
  Push(e);
  Frame();
}

inline void Key(int key, int modifiers = 0) {
  SDL_Event e{};
  e.type = SDL_KEYDOWN;
  e.key.keysym.sym = key;
  e.key.keysym.mod = Uint16(modifiers);
  Push(e);
  Frame();
}

// Of a rectangle, on the screen.
inline engine::Vec2 Middle(const engine::Ref<engine::Object>& o) {
  auto r = o->Get<engine::Rect>();
  const engine::Vec2 size = r->Size();
  return engine::Vec2(r->ToScreen({(.5f - r->at.pivot.x) * size.x, (.5f - r->at.pivot.y) * size.y}));
}

inline void Tap(const engine::Ref<engine::Object>& o) { Tap(Middle(o)); }
}  // namespace finger
