#include <algorithm>

#include "ui/pop_up_manager.h"

// Makes room for the popup of the upper level: the player sees one title and one way out at a time.
class LowerPopup : public Component {
 public:
  FIELDS()

 protected:
  void OnEnable() override { GetObject().motion.opacity = 1; }

  // When both levels close at once, the lower one does not come back for its last moment.
  void OnLateUpdate() override {
    constexpr float fadeSeconds = .12f;
    const bool covered = PopUpManager::instance() && PopUpManager::GetOpenPopUpCount() != 1 &&
                         PopUpManager::GetPopUpParent(1)->ActiveInTree();
    const float step = Clock::unscaledDelta / fadeSeconds;
    float& opacity = GetObject().motion.opacity;
    opacity = std::clamp(opacity + (covered ? -step : step), 0.f, 1.f);
  }
};

REGISTER(LowerPopup, Component)
