#pragma once
#include "ui/popup_ui_base.h"
enum class HeroCardSortType : int;

// The choice of order and filter as a panel inside a screen.
class SortPopupUI : public PopupUIBase {
 public:
  FIELDS(PresetBoxSortGo, HeroCardSortGo, outSideButton)
  Ref<Object> PresetBoxSortGo, HeroCardSortGo;
  Ref<Button> outSideButton;  // behind the panel
  void OpenHeroCardSortGo(Callback<void(HeroCardSortType, std::int64_t filter)> done, Callback<void()> cancelled = {});
  void OpenPresentBoxSortGo(Callback<void(std::int64_t filter)> done);
  void OnOkBtnClicked();
  void OnCancelBtnClicked();
  void OnResetBtnClicked();
};
