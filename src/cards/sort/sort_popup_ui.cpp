#include "cards/sort/sort_popup_ui.h"

#include "cards/sort/hero_card_sort_and_filter_ui.h"
#include "rewards/preset_box_sort_and_filter.h"

REGISTER(SortPopupUI, PopupUIBase, OnOkBtnClicked, OnCancelBtnClicked, OnResetBtnClicked)

namespace {
template <class Action>
void WithShownChoice(const SortPopupUI& popup, Action act) {
  if (popup.HeroCardSortGo->Active())
    act(*popup.HeroCardSortGo->GetBelow<HeroCardSortAndFilterUI>());
  else if (popup.PresetBoxSortGo->Active())
    act(*popup.PresetBoxSortGo->GetBelow<PresetBoxSortAndFilterUI>());
}
}  // namespace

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
