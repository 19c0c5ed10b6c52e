#pragma once
#include "cards/sort/hero_card_sort_filter_data.h"

// The choice inside popup Sort: one tab for the order of the growth lists, one for their filter. A button is marked by
// its child "On".
class HeroCardSortFilter : public Component {
 public:
  FIELDS(sortList, filterList, tabObject, sortButton, onFilterObject, sortListButton, okButton, resetButton,
         filterParent, heroFilterParent, heroFilterContent, HERO_NAME_OFFSET, HERO_FILTER_CONTENT_HEIGHT)

  // At each opening. `ok` runs when the lists' rows follow the new choice.
  void Initialized(Callback<void()> ok);

  // Marks that key; it counts from OK on.
  void ChangeSort(std::string key);

  // 0 order, 1 filter.
  void ChangeTab(int type);

  // Shows the direction, where the template has marks for it.
  void SetSortFilterButton();

  const std::vector<HeroCardData>& GetCardData() const;

 private:
  void MakeButtons();
  void MarkSortKey(const std::string& key);
  void OnFilterButton(int group, int button);
  void OnHeroButton(int team, int button);
  void OnOk();
  void OnReset();
  void SetFilterButton(int group);
  void SetHeroNameButton(int team);
  void MarkAllGroups();

  // Only the heroes of the chosen teams can be chosen.
  void SetHeroNameEnable();

  Ref<Object> sortList, filterList;  // the two pages
  Ref<Object> tabObject;             // their tabs; the second child of each shows while it is not the present one
  Ref<Object> sortButton, onFilterObject;
  Ref<Object> sortListButton;  // a child for each sort key
  Ref<Button> okButton, resetButton;
  std::vector<Ref<Object>> filterParent;      // a child for each button of the group
  std::vector<Ref<Object>> heroFilterParent;  // a heading, and then the same
  Ref<Rect> heroFilterContent;
  int HERO_NAME_OFFSET = 77;             // height of a team's heroes
  int HERO_FILTER_CONTENT_HEIGHT = 723;  // of all the rest
  bool initButton = false;
  Callback<void()> okAction;
};
