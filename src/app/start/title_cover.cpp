#include "assets/loading_manager.h"

// From the first download on, the loading screen's picture lies over the title until the next scene's loading screen
// has faded in: neither the title nor a half-built room shows for a moment between the two.
class TitleCover : public Component {
 public:
  FIELDS(picture)
  Ref<Object> picture;

 protected:
  void OnUpdate() override {
    if (titleHasGone_ && !*LoadingManager::inLoadingStart) return Destroy(GetObject());
    if (picture->Active() || *LoadingManager::inLoadingType != LoadingManager::LoadingType::PRE_LOADING) return;
    picture->SetActive(true);
    GetObject().Persist();
    Scenes::unloaded.Add({this, [this](const std::string&) { titleHasGone_ = true; }});
  }

 private:
  bool titleHasGone_ = false;
};

REGISTER(TitleCover, Component)
