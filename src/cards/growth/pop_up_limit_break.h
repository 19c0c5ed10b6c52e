#pragma once
#include "cards/growth/card_growth_popup.h"

// Popup LimmitBreak: each break takes one item of the card's rarity and raises its cap by five levels. After the last
// one it gives way to a notice, or to the decoration that the card gives for it.
class PopUpLimitBreak : public CardGrowthPopup {
 public:
  FIELDS()

  // After a break `levelled` runs; without it the small card, if any, is drawn anew with that label.
  void Set(DB::UserCard&, Ref<CommonCardS>, CommonCardBase::AccessoriesFilter, Callback<void()> levelled = {});

  void ClickPlus() override;
  void ClickMinus() override;

  // The animation calls it.
  void PlayLimitBreakVoice();

 protected:
  bool CheckNext() override;
  bool CheckPrev() override;
  void ResetAmount() override;
  void OnConfirm() override;
  void Celebrate() override;
  void Celebrated() override;
  bool BroughtGift() const override;

 private:
  // Reads card and items anew; the amount goes back to one.
  void SetData();

  void UpdateDataText();

  Callback<void()> lvAction;
  int nowLimit = 0, upLimit = 1;  // breaks done; breaks chosen
  int nowAmount = 0;              // items held
};
