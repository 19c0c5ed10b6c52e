#pragma once
#include <map>
#include "cards/sort/user_card_sort_and_filter.h"

// The choice of order and filter for UserCardSortAndFilter, inside a SortPopupUI. It keeps both between openings.
// Its buttons are found by their names: "RefineList/Rarity/Btn02" is the second bit of that group.
class HeroCardSortAndFilterUI : public Component {
 public:
  FIELDS(SortScrollRect, HeroCard)
  MEMBER_ENUM(Status, SORT, FILTER)

  // `cancelled` runs whenever it closes, also after `chosen`.
  void Initialize(Callback<void(HeroCardSortType, std::int64_t filter)> chosen, Callback<void()> cancelled = {});

  void OnSortTabClicked();
  void OnFilterTabClicked();
  void OnOkBtnClicked();
  void OnCancelBtnClicked();

  // What the open tab chooses.
  void OnResetBtnClicked();

 private:
  using Mask = UserCardSortAndFilter::Mask;

  void setUp();
  void setUpFilterGroup(Ref<Object> group);
  void showTab(Status tab);
  void onSortBtnClicked(HeroCardSortType type);
  void onAllBtnClicked(Mask group);
  void onFilterBtnClicked(Mask bit, Mask group);

  // Shows that filter. In a group that is chosen whole, only "all" is marked.
  void setFilterValue(Mask filter);

  // Only the chosen teams show their heroes.
  void onHeroTeamCheckAndDelete();

  Ref<ScrollView> SortScrollRect;  // takes the filter's list while that is shown
  Ref<Object> HeroCard;            // holds a group of buttons for each team
  Ref<Object> sortingListGo, sortingTabGo, refineListGo, refineTabGo;
  std::vector<Ref<Object>> sortingBtnGo;  // by HeroCardSortType
  std::map<Mask, Ref<Object>> AllBtnDict, NotAllBtnDict;

  Mask filterValue = 0;
  HeroCardSortType heroCardSortType = HeroCardSortType::LV;
  Callback<void(HeroCardSortType, std::int64_t)> sortingResultListCallback;
  Callback<void()> cancelCallback;
  TaskHandle closing_;
};
