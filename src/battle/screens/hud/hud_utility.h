#pragma once
#include "assets/audio_manager.h"

// What the parts of the battle's display share.
namespace HudUtility {
// Where a point of the field is seen, as a local position below that rectangle.
inline Vec2 FieldToLocal(const Rect& rect, Vec3 point) { return rect.ToLocal(Camera::Main()->ToScreen(point)); }

// That state has played to its end. What has been hidden meanwhile counts as ended: nobody waits for it for ever.
inline bool HasEnded(Ref<Animator> animator, std::string_view state) {
  if (!animator || !animator->GetObject().ActiveInTree()) return true;
  return animator->State().name == state && animator->State().time >= 1;
}

inline void PlaySound(const std::string& cue) { AudioManager::Play("SE_Common", cue); }
}  // namespace HudUtility
