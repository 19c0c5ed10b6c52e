#pragma once
#include "ui/popup_ui_base.h"
#include "ui/tap_outside.h"
class ScoutData;

// Pages about a draw: rates, contents.
class WebViewPopupUI : public PopupUIBase {
 public:
  FIELDS(rect, titleText)
  virtual void Initialize(const ScoutData&, bool details, bool boxContents);
  virtual void OnCancelBtnClicked();

 protected:
  void OnEnable() override;

 private:
  Task CancelBtnClicked();
  Ref<Rect> rect;
  Ref<Text> titleText;
  bool CanCancelBtn = true;  // false while it closes
  TapOutside tapOutside_;
};
