#pragma once
#include "ui/pop_up_base.h"

// Closes the popup that shows this content, be it a level of the popup manager or a panel of the scene's own.
inline void CloseEnclosingPopup(Ref<Object> content) {
  if (Ref<PopUpBase> level = content->GetAbove<PopUpBase>()) return level->ClosePopUp();
  content->SetActive(false);
  if (Ref<PopupUIBase> panel = content->GetAbove<PopupUIBase>()) panel->OnCloseBtnClicked();
}
