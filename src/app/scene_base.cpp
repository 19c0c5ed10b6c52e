#include "app/scene_base.h"

REGISTER(AppFw::ViewBase, Component)
REGISTER(AppFw::SceneBase, AppFw::ViewBase)

namespace AppFw {
void SceneBase::OnCreate() { *isInitializeScene = false; }
void SceneBase::OnStart() { currentScene = this; }
void SceneBase::OnUpdate() { DoUpdate(); }
void SceneBase::OnFixedUpdate() { DoFixedUpdate(); }
Task SceneBase::LoadedScene() { co_await NextFrame(); }
}  // namespace AppFw
