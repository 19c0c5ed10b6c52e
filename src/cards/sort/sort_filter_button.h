#pragma once
#include "ui/popup_ui_base.h"
enum class HeroCardSortType : int;

// Direction toggle and filter button of a list.
class SortFilterButton : public Component {
 public:
  FIELDS(sortButton, onFilterObject)
  Ref<Object> sortButton, onFilterObject;

  // The arrow follows Utility::SortAndFilter::heroCardSortType.
  void SetSortButton();

  // The mark is on while any filter is set.
  void CheckFilter();

  // Opens the popup for hero cards.
  void OnClickCardSort();

  // Opens the popup for the present box.
  void OnClickPresentSortFilter();

 protected:
  void OnEnable() override;

 private:
  void OnClickDirection();
};

// Content of the popup type Sort.
class SortFilterPopUp : public Component {
 public:
  MEMBER_ENUM(Type, PresentBox, HeroCard)
  FIELDS(presentBoxSort, heroCardSort)
  Ref<Object> presentBoxSort, heroCardSort;
  void Open(Type);

  void OpenHeroCardSort() { Open(Type::HeroCard); }

  void OpenPrensetBoxSort() { Open(Type::PresentBox); }
};

// The same choice as a panel inside a screen.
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
