#pragma once
#include "app/engine.h"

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
