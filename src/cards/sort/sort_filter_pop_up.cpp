#include "cards/sort/sort_filter_pop_up.h"

#include "rewards/preset_box_sort_and_filter.h"
#include "ui/pop_up_manager.h"

REGISTER(SortFilterPopUp, Component, OpenHeroCardSort, OpenPrensetBoxSort)

void SortFilterPopUp::Open(Type type) {
  presentBoxSort->SetActive(type == Type::PresentBox);
  heroCardSort->SetActive(type == Type::HeroCard);
  if (type == Type::PresentBox) {
    const auto choice = presentBoxSort->GetBelow<PresetBoxSortAndFilterUI>(WithHidden);
    choice->Initialize({});
    Get<Button>("ResetBtn")->clicked.Set({choice, &PresetBoxSortAndFilterUI::OnResetBtnClicked});
  }
  Ref<PopUpBase> popup = GetObject().GetBelow<PopUpBase>(WithHidden);
  if (!popup) return;
  Ref<Object> first = GetObject().Child(0);
  popup->Open({}, {}, first ? first->Child(1) : Ref<Object>());
  StartTask(popup->HookOnShow());
}
