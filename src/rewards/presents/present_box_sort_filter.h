#pragma once
#include "app/engine.h"
#include "net/records/names.h"

// Which presents the box lists, and in which order. The order holds for the whole run.
class PresentBoxSortFilter : public Component {
 public:
  // A present of kind n is chosen by bit n - 1. All takes every kind, also those without a bit of their own.
  MEMBER_ENUM(PresentFilterType, Diamond = 1, Kiseki = 2, Item = 4, Card = 16, Costume = 128, All = 151, Max = 5)
  FIELDS(sortButton, onFilterObject, sortListButton, okButton)

  // Applies what was chosen to the rows of the data store. `ok` runs when the player changes filter or order.
  void Initialized(Callback<void()> ok);

  const std::vector<DB::UserPresentBox*>& GetData() const { return presentDataFilter; }

  bool IsDefaultSortKey() const;

  // The kinds for the server, "1,5"; empty for all.
  std::string GetSortType() const;

  void OpenFilter();

  // Forgets what was chosen since it opened.
  void CancelFilter();

  // A button of the panel: 0 all, then diamonds, kiseki, items, cards, costumes.
  void SortListButton(int type);

  void SortChangeButton();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void SetData();
  void ShowMarks();

  Ref<Object> sortButton;      // its children 1 and 2 say "oldest first" and "newest first"
  Ref<Object> onFilterObject;  // the panel
  Ref<Object> sortListButton;  // holds its buttons
  Ref<Button> okButton;
  std::vector<DB::UserPresentBox*> presentDataFilter;
  int sortKey = int(PresentFilterType::All);        // applied
  int changeSortKey = int(PresentFilterType::All);  // being chosen
  Callback<void()> okAction;
};
