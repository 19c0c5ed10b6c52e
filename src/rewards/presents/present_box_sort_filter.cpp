#include "rewards/presents/present_box_sort_filter.h"

#include "app/unity_android.h"
#include "net/own_rows.h"
#include "net/records/player.h"
#include "ui/sort_and_filter.h"
#include "ui/ui_common_utility.h"

REGISTER(PresentBoxSortFilter, Component, OpenFilter, CancelFilter, SortListButton, SortChangeButton)

using enum PresentBoxSortFilter::PresentFilterType;
using Utility::SortAndFilter::presentBoxSortType;
using Utility::SortAndFilter::SortType;

namespace {
constexpr PresentBoxSortFilter::PresentFilterType keyValues[] = {All, Diamond, Kiseki, Item, Card, Costume};
constexpr int kAll = int(All);
constexpr int kLastKind = 8;

bool HasKind(int key, int kind) { return kind >= 1 && kind <= kLastKind && (key & 1 << (kind - 1)); }
}  // namespace

void PresentBoxSortFilter::OnEnable() { changeSortKey = sortKey; }

void PresentBoxSortFilter::OnDisable() { CancelFilter(); }

void PresentBoxSortFilter::Initialized(Callback<void()> ok) {
  okAction = ok;
  okButton->clicked.Set(ok);
  sortKey = changeSortKey;
  CancelFilter();
  ShowMarks();
  SetData();
}

void PresentBoxSortFilter::SetData() {
  presentDataFilter = OwnRows<DB::UserPresentBox>(
      [this](auto& present) { return sortKey == kAll || HasKind(sortKey, present.present_type); });
  Utility::SortAndFilter::GetSortList(presentDataFilter, "created_at", *presentBoxSortType);
}

bool PresentBoxSortFilter::IsDefaultSortKey() const { return changeSortKey == kAll; }

std::string PresentBoxSortFilter::GetSortType() const {
  std::vector<int> kinds;
  for (int kind = 1; kind <= kLastKind && sortKey != kAll; ++kind)
    if (HasKind(sortKey, kind)) kinds.push_back(kind);
  return APIManager::Value(kinds).text;
}

void PresentBoxSortFilter::OpenFilter() {
  if (onFilterObject->Active()) return;
  ShowMarks();
  onFilterObject->SetActive(true);
  UnityAndroid::StackEscapeCallback({this, &PresentBoxSortFilter::CancelFilter});
}

void PresentBoxSortFilter::CancelFilter() {
  changeSortKey = sortKey;
  onFilterObject->SetActive(false);
  UnityAndroid::ReleaseEscapeCallback({this, &PresentBoxSortFilter::CancelFilter});
}

void PresentBoxSortFilter::SortListButton(int type) {
  const int bits = int(keyValues[type]);
  changeSortKey = bits == kAll || changeSortKey == kAll ? bits : changeSortKey ^ bits;
  if (changeSortKey == 0) changeSortKey = kAll;
  ShowMarks();
}

void PresentBoxSortFilter::SortChangeButton() {
  *presentBoxSortType = *presentBoxSortType == SortType::Downer ? SortType::Upper : SortType::Downer;
  ShowMarks();
  okAction();
}

void PresentBoxSortFilter::ShowMarks() {
  sortButton->Child(1)->SetActive(*presentBoxSortType == SortType::Upper);
  sortButton->Child(2)->SetActive(*presentBoxSortType == SortType::Downer);
  for (int i = 0; i < std::ssize(keyValues); ++i) {
    const bool chosen = IsDefaultSortKey() ? i == 0 : i != 0 && (changeSortKey & int(keyValues[i]));
    UICommonUtility::ShowHideButton(sortListButton->Child(i), chosen);
  }
}
