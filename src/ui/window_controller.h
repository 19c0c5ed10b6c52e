#pragma once
#include "app/engine.h"

// A tap opens one object and closes another.
class WindowController : public Component {
 public:
  FIELDS(nonActiveFirst, selfClose, OpenObject, CloseObject, OnClick)
  bool nonActiveFirst = false, selfClose = false;
  Ref<Object> OpenObject, CloseObject;
  Event<void()> OnClick;

 protected:
  void OnCreate() override;

 private:
  void Switch();
};

// The same as a button.
class WindowControllerUI : public Button {
 public:
  FIELDS(nonActiveFirst, selfClose, OpenObject, CloseObject)
  bool nonActiveFirst = false, selfClose = false;
  Ref<Object> OpenObject, CloseObject;
  void OnPointerBeforeClick();

 protected:
  void OnCreate() override;
};
