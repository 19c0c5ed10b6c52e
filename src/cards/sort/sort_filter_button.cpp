#include "cards/sort/sort_filter_button.h"

#include "cards/sort/hero_card_sort_filter.h"
#include "cards/sort/sort_filter_pop_up.h"
#include "ui/pop_up_manager.h"

REGISTER(SortFilterButton, Component, SetSortButton, CheckFilter, OnClickCardSort, OnClickPresentSortFilter)

void SortFilterButton::OnEnable() {
  SetSortButton();
  if (Ref<Button> direction = sortButton->GetBelow<Button>())
    direction->clicked.Set({this, &SortFilterButton::OnClickDirection});
  CheckFilter();
}

void SortFilterButton::OnClickDirection() {
  HeroCardSortFilterData::SortChangeButton();
  SetSortButton();
}

void SortFilterButton::SetSortButton() {
  const bool up = *Utility::SortAndFilter::heroCardSortType == Utility::SortAndFilter::SortType::Upper;
  if (Ref<Object> mark = sortButton->Child(1)) mark->SetActive(up);
  if (Ref<Object> mark = sortButton->Child(2)) mark->SetActive(!up);
}

void SortFilterButton::CheckFilter() { onFilterObject->SetActive(HeroCardSortFilterData::IsFiltered()); }

void SortFilterButton::OnClickCardSort() {
  auto popup = PopUpManager::OpenPopUp<SortFilterPopUp>(PopUpManager::PopUpType::Sort);
  *HeroCardSortFilterData::changeSortKey = HeroCardSortFilterData::sortKey();
  popup->GetObject().GetBelow<HeroCardSortFilter>(WithHidden)->Initialized({this, [this] {
    HeroCardSortFilterData::OkAction()();
    CheckFilter();
  }});
  popup->Open(SortFilterPopUp::Type::HeroCard);
}

void SortFilterButton::OnClickPresentSortFilter() {
  PopUpManager::OpenPopUp<SortFilterPopUp>(PopUpManager::PopUpType::Sort)->Open(SortFilterPopUp::Type::PresentBox);
}
