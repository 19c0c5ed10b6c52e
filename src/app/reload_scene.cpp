#include "app/scene_base.h"
#include "home/shell/header_controller.h"

// Stands between a scene and its own fresh start, and is gone before it has loaded.
class ReloadScene : public AppFw::SceneBase {
 public:
  FIELDS()

  Task DoAwake() override { co_await NextFrame(); }

  Task LoadedScene() override {
    if (auto header = HeaderController::instance()) co_await header->SetTitleUI("ReloadScene");
    co_await NextFrame();
  }
};
REGISTER(ReloadScene, AppFw::SceneBase)
