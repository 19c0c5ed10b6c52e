#include "rewards/preset_box_sort_and_filter.h"

#include "app/texts.h"
#include "cards/sort/sort_popup_ui.h"
#include "net/records/player.h"
#include "ui/showing.h"
#include "ui/ui_common_utility.h"

REGISTER(PresetBoxSortAndFilterUI, Component, OnOkBtnClicked, OnCancelBtnClicked, OnResetBtnClicked)

using PresentType = PresentDataManager::PresentType;

namespace {
enum Status { WAITING = 1, RECEIVED = 2 };

constexpr int kKinds[] = {1, 2, 3, 5};  // of bits 2 to 5: diamonds, kiseki, items, cards
}  // namespace

PresetBoxSortAndFilter::PresetBoxSortAndFilter() {
  addFilterGroup(0, 1);  // with and without an end
  addFilterGroup(2, 5);
}

void PresetBoxSortAndFilter::SePresentType(PresentType type) { type_ = type; }

bool PresetBoxSortAndFilter::filter(const DB::Record& row, std::int64_t bit) const {
  const auto& present = static_cast<const DB::UserPresentBox&>(row);
  if (present.status == (type_ == PresentType::WAIT_FOR_RECEIVE ? RECEIVED : WAITING)) return false;
  if (bit == 1 || bit == 2) return true;
  for (int i = 0; i < 4; ++i)
    if (bit == std::int64_t(4) << i) return present.present_type == kKinds[i];
  return false;
}

int PresetBoxSortAndFilter::Compare(const DB::Record& a, const DB::Record& b) const {
  const auto &left = static_cast<const DB::UserPresentBox&>(a), &right = static_cast<const DB::UserPresentBox&>(b);
  if (left.created_at != right.created_at) return left.created_at < right.created_at ? -1 : 1;
  return left.id < right.id ? -1 : left.id > right.id;
}

void PresetBoxSortAndFilterUI::Initialize(Callback<void(std::int64_t)> chosen) {
  chosen_ = chosen;
  if (choices_.empty()) FindChoices();
  OnResetBtnClicked();
}

void PresetBoxSortAndFilterUI::FindChoices() {
  for (auto& row : Child("List")->Children()) {
    if (NameHas(row, "Line")) continue;
    const std::int64_t all = row->name == "Period" ? PresetBoxSortAndFilter::GetAllTimeLimitFlag()
                                                   : PresetBoxSortAndFilter::GetAllTypeFlag();
    const std::int64_t firstBit = all & -all;
    for (auto& button : row->Children()) {
      const std::string& name = button->name;
      if (!Contains(name, "Btn")) continue;
      const bool isAll = Contains(name, "All");
      const Choice choice{button, isAll ? all : firstBit << (std::stoi(name.substr(name.size() - 2)) - 1), all};
      button->Get<Button>()->clicked.Add({this, [this, choice] { Choose(choice); }});
      choices_.push_back(choice);
    }
  }
}

void PresetBoxSortAndFilterUI::Choose(Choice choice) {
  if (choice.bits == choice.row || (filter_ & choice.row) == choice.row) filter_ &= ~choice.row;
  filter_ ^= choice.bits;
  ShowMarks();
}

// A row whose bits are all set shows that by its "All" alone.
void PresetBoxSortAndFilterUI::ShowMarks() {
  for (const Choice& choice : choices_) {
    const bool whole = (filter_ & choice.row) == choice.row;
    UICommonUtility::ShowHideButton(choice.button,
                                    choice.bits == choice.row ? whole : !whole && (filter_ & choice.bits));
  }
}

void PresetBoxSortAndFilterUI::OnResetBtnClicked() {
  filter_ = -1;
  ShowMarks();
}

void PresetBoxSortAndFilterUI::OnOkBtnClicked() {
  chosen_(filter_);
  OnCancelBtnClicked();
}

void PresetBoxSortAndFilterUI::OnCancelBtnClicked() {
  GetObject().SetActive(false);
  if (Ref<SortPopupUI> popup = GetObject().GetAbove<SortPopupUI>()) popup->OnCloseBtnClicked();
}

std::vector<DB::UserPresentBox*> SortUtility::GetPresentBoxList(int presentType, TableDataSortingOrder order,
                                                                std::int64_t filter) {
  PresetBoxSortAndFilter sorter;
  sorter.SePresentType(PresentDataManager::PresentType(presentType));
  return SortTableData<DB::UserPresentBox>(sorter, order, filter);
}
