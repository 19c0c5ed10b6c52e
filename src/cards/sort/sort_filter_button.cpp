#include "cards/sort/sort_filter_button.h"

#include "cards/sort/hero_card_sort_and_filter_ui.h"
#include "cards/sort/hero_card_sort_filter.h"
#include "rewards/preset_box_sort_and_filter.h"
#include "ui/pop_up_manager.h"

REGISTER(SortFilterButton, Component, SetSortButton, CheckFilter, OnClickCardSort, OnClickPresentSortFilter)
REGISTER(SortFilterPopUp, Component, OpenHeroCardSort, OpenPrensetBoxSort)
REGISTER(SortPopupUI, PopupUIBase, OnOkBtnClicked, OnCancelBtnClicked, OnResetBtnClicked)

namespace {
template <class Action>
void WithShownChoice(const SortPopupUI& popup, Action act) {
  if (popup.HeroCardSortGo->Active())
    act(*popup.HeroCardSortGo->GetBelow<HeroCardSortAndFilterUI>());
  else if (popup.PresetBoxSortGo && popup.PresetBoxSortGo->Active())
    act(*popup.PresetBoxSortGo->GetBelow<PresetBoxSortAndFilterUI>());
}
}  // namespace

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

void SortFilterPopUp::Open(Type type) {
  if (presentBoxSort) presentBoxSort->SetActive(type == Type::PresentBox);
  heroCardSort->SetActive(type == Type::HeroCard);
  Ref<PopUpBase> popup = GetObject().GetBelow<PopUpBase>(WithHidden);
  if (!popup) return;
  Ref<Object> first = GetObject().Child(0);
  popup->Open({}, {}, first ? first->Child(1) : Ref<Object>());
  StartTask(popup->HookOnShow());
}

void SortPopupUI::OpenHeroCardSortGo(Callback<void(HeroCardSortType, std::int64_t)> done, Callback<void()> cancelled) {
  Show();
  HeroCardSortGo->SetActive(true);
  HeroCardSortGo->GetBelow<HeroCardSortAndFilterUI>(WithHidden)->Initialize(done, cancelled);
  outSideButton->clicked.Set({this, &SortPopupUI::OnCancelBtnClicked});
}

void SortPopupUI::OpenPresentBoxSortGo(Callback<void(std::int64_t)> done) {
  Show();
  PresetBoxSortGo->SetActive(true);
  PresetBoxSortGo->GetBelow<PresetBoxSortAndFilterUI>(WithHidden)->Initialize(done);
  outSideButton->clicked.Set({this, &SortPopupUI::OnCancelBtnClicked});
}

void SortPopupUI::OnOkBtnClicked() {
  WithShownChoice(*this, [](auto& choice) { choice.OnOkBtnClicked(); });
}

void SortPopupUI::OnCancelBtnClicked() {
  WithShownChoice(*this, [](auto& choice) { choice.OnCancelBtnClicked(); });
}

void SortPopupUI::OnResetBtnClicked() {
  WithShownChoice(*this, [](auto& choice) { choice.OnResetBtnClicked(); });
}
