#pragma once
#include "app/engine.h"

// The menu that slides in over a title, moved by the panel's animator.
namespace SlideInMenu {
inline void Open(Ref<Animator> animator, Ref<Object> menu) {
  animator->SetEnabled(true);
  animator->Play("In", 0, 0);
  menu->SetActive(true);
}

inline Task Close(Ref<Animator> animator, Ref<Object> menu) {
  animator->Play("Out", 0, 0);
  co_await Until([animator] { return animator->State().name == "Out" && animator->State().time >= 1; });
  animator->SetEnabled(false);
  menu->SetActive(false);
}
}  // namespace SlideInMenu
