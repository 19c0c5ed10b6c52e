#include "app/panel_base.h"

REGISTER(AppFw::PanelBase, AppFw::ViewBase)

namespace AppFw {
void PanelBase::OnCreate() {}
void PanelBase::OnEnable() {}
void PanelBase::OnUpdate() { if (canStart) DoUpdate(); }
void PanelBase::OnFixedUpdate() { if (canStart) DoFixedUpdate(); }
Task PanelBase::OnShow() { co_await NextFrame(); }
Task PanelBase::HookOnShow() { co_await NextFrame(); }
Task PanelBase::HookOnHide() { co_await NextFrame(); }
}  // namespace AppFw
