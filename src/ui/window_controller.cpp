#include "ui/window_controller.h"

REGISTER(WindowController, Component)
REGISTER(WindowControllerUI, Button, OnPointerBeforeClick)

namespace {
template <class Controller>
void SwitchWindows(Controller& controller) {
  if (controller.CloseObject) controller.CloseObject->SetActive(false);
  if (controller.OpenObject) controller.OpenObject->SetActive(true);
  if (controller.selfClose) controller.GetObject().SetActive(false);
}
}  // namespace

void WindowController::OnCreate() {
  GetObject().GetOrAdd<PointerEvents>()->click.Add({this, [this](const PointerEvent&) { Switch(); }});
  if (nonActiveFirst) GetObject().SetActive(false);
}

void WindowController::Switch() {
  OnClick();
  SwitchWindows(*this);
}

void WindowControllerUI::OnCreate() {
  clicked.Add({this, &WindowControllerUI::OnPointerBeforeClick});
  if (nonActiveFirst) GetObject().SetActive(false);
}

void WindowControllerUI::OnPointerBeforeClick() { SwitchWindows(*this); }
